/*
 * Drives the guide dialog through a mocked config call, then checks the date filter for its pages
 * on its own. The first test is one continuous story: an update holds the guide back, its removal
 * lets it open, and a button in it navigates. Its last part depends on the reading recorded by the
 * earlier one.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { loadAppConfig } from '@/ai/appConfig';
import { api } from '@/api';
import type { AppConfig } from '@/contracts/appConfig';
import { renderInSession } from '../testScreen';
import { FeatureGuideModal } from './FeatureGuideModal';
import { visibleCampaignSteps } from './featureGuideSteps';

const CONFIG: AppConfig = { liveAiDisabled: true, byokEnabled: true, chatMode: 'curated', chatInputEnabled: true };
const RELEASE = {
  noticeId: 'next',
  latestVersion: '99.0.0',
  title: '新版本',
  message: '',
  downloadUrl: 'https://norvane.example',
  required: false,
  enforceMinimumVersion: false,
};

test('the guide waits for its turn, gives way to an update and is read once', async () => {
  const getAppConfig = vi.spyOn(api, 'getAppConfig').mockResolvedValue({ ...CONFIG, appRelease: RELEASE });
  const onPendingChange = vi.fn();
  const onNavigate = vi.fn();
  const guide = <FeatureGuideModal enabled userId="reader" onNavigate={onNavigate} onPendingChange={onPendingChange} />;
  const shown = () => screen.queryByText('珀珀带你看看新变化') !== null;
  const reported = (pending: boolean) =>
    waitFor(() => expect(onPendingChange).toHaveBeenLastCalledWith(pending), { timeout: 2000 });

  const first = renderInSession(guide);
  await act(() => loadAppConfig());
  expect(shown()).toBe(false);
  // The same config without a release ends the hold and starts the 650 ms wait afresh, so the
  // limit of 2000 ms leaves room for it.
  getAppConfig.mockResolvedValue(CONFIG);
  await act(() => loadAppConfig());
  await waitFor(() => expect(shown()).toBe(true), { timeout: 2000 });

  fireEvent.click(await screen.findByRole('button', { name: '下一步' }));
  fireEvent.click(screen.getByRole('button', { name: '去设置 AI 密钥' }));
  await waitFor(() => expect(onNavigate.mock.calls).toEqual([['aiKeySettings']]));
  await reported(false);

  // A new mount starts with an empty closedFor, so the guide can stay hidden only through what was
  // stored for "reader". Clearing the mock keeps the earlier false from satisfying the next check.
  first.unmount();
  onPendingChange.mockClear();
  renderInSession(guide);
  await reported(false);
  expect(shown()).toBe(false);
});

test('pages of a campaign come and go with it, but the guide is never empty', () => {
  const always = {};
  const during = { visibleOn: (now: number) => now < 10 };
  expect(visibleCampaignSteps([always, during], 9)).toEqual([always, during]);
  expect(visibleCampaignSteps([always, during], 10)).toEqual([always]);
  // The only page ended at 10, so filtering would leave nothing and the full list comes back
  // instead.
  expect(visibleCampaignSteps([during], 10)).toEqual([during]);
});
