/*
 * Runs `useAiFeature` behind a small screen with one button, through each way a press can end:
 * sent to the settings, a result, a failure with or without a notice, and a call on the user's own
 * key. `allowAi` sets what the account may use before the screen is drawn, and `platform` stands
 * in for the platform call.
 */
import { fireEvent, screen } from '@testing-library/react';
import { useState } from 'react';
import { expect, it, vi } from 'vitest';
import { BYOK_FEATURE_PATHS } from '@/ai/byokFeature';
import { setByokProfile } from '@/ai/byokRuntime';
import { allowAi } from '@/ai/testAiAccess';
import { AiConsentRequiredError, ApiError } from '@/api/errors';
import { Button, useAppDialog } from '@/components/ui';
import { navigationRef } from '@/navigation/navigationRef';
import { renderScreen } from '@/screens/testScreen';
import { useAiFeature } from './useAiFeature';

const platform = vi.fn<(token: string) => Promise<string>>();

function Drawing() {
  const dialog = useAppDialog();
  const drawing = useAiFeature('notes_diagram', dialog);
  const [drawn, setDrawn] = useState('');
  async function draw() {
    const diagram = await drawing.start({
      platform,
      paths: BYOK_FEATURE_PATHS.notesDiagram,
      request: {},
      parseResult: String,
      failed: { title: '没有画出来', fallback: '请稍后再试。' },
    });
    // `start` gives undefined when there is no result, and this text makes that visible.
    setDrawn(diagram ?? '什么也没有');
  }
  return (
    <>
      <Button label="画" onPress={draw} />
      {drawn}
      {dialog.dialog}
    </>
  );
}

const press = async (name: string) => fireEvent.click(await screen.findByRole('button', { name }));

it('shows the way to the settings where a feature needs a key', async () => {
  await allowAi({ ownKeys: true });
  renderScreen(Drawing);
  await press('画');
  await press('去填密钥');
  await vi.waitFor(() => expect(navigationRef.getCurrentRoute()?.name).toBe('AI密钥'));
  // The entry check comes before the call, so a press that ends in the settings has sent nothing.
  expect(platform).not.toHaveBeenCalled();
});

it('gives the result, or says why there is none unless the app has said it', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  await allowAi({ platform: true });
  renderScreen(Drawing);
  platform.mockResolvedValueOnce('一张图');
  await press('画');
  await screen.findByText(/一张图/u);
  // The hook hands the session's token to `platform`; the screen itself never supplies one.
  expect(platform).toHaveBeenCalledWith('token');

  // This error yields no message, so `start` ends with undefined and shows no notice under the
  // feature's title.
  platform.mockRejectedValueOnce(new AiConsentRequiredError());
  await press('画');
  await screen.findByText(/什么也没有/u);
  expect(screen.queryByText('没有画出来')).toBeNull();

  // Here the fallback is shown under the title, and "boom" is not what the user reads.
  platform.mockRejectedValueOnce(new ApiError(500, 'boom'));
  await press('画');
  await screen.findByText('没有画出来');
  await screen.findByText('请稍后再试。');
});

it('asks on the own key where that is all there is', async () => {
  await allowAi({ ownKeys: true, account: 'lin' });
  setByokProfile({ providerId: 'qwen', modelId: 'm', capabilities: ['chat'], maskedKey: '', updatedAt: 0 });
  // The reply is a 400 with words of its own, which take the place of the fallback in the notice.
  const fetch = vi.fn(async () => Response.json({ error: '服务器说了一句话。' }, { status: 400 }));
  vi.stubGlobal('fetch', fetch);
  renderScreen(Drawing);
  await press('画');
  await screen.findByText('服务器说了一句话。');
  // The path ending shows that the request took the own-key route.
  expect(fetch).toHaveBeenCalledWith(expect.stringMatching(/\/notes\/diagram\/byok\/plan$/u), expect.anything());
});
