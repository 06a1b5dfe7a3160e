/*
 * Checks three pages that send a person's records, each at a moment when the server fails or
 * answers late. Preferences must not be overwritten by initial values, a profile must be read
 * before it can be edited, and a late crisis answer must not close a page that it does not belong
 * to. Each test stubs the API calls it needs and then works the page by its visible labels.
 */
import { act, cleanup, fireEvent, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { api } from '@/api';
import { CrisisInterventionError, NetworkError } from '@/api/errors';
import { EMPTY_PROFILE, type OptionalProfile } from '@/contracts/optionalProfile';
import { navigationRef } from '@/navigation/navigationRef';
import { renderScreen } from '../testScreen';
import { FeedbackScreen } from './FeedbackScreen';
import { OptionalProfileCard } from './OptionalProfileCard';
import { PreferencesScreen } from './PreferencesScreen';

const press = async (name: string | RegExp, role = 'button') =>
  fireEvent.click(await screen.findByRole(role, { name }));
const type = async (name: string, value: string) =>
  fireEvent.change(await screen.findByRole('textbox', { name }), { target: { value } });

beforeEach(() => {
  // The failures below are intended, and the pages log them; this keeps them out of the test
  // output.
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
});
afterEach(cleanup);

// The load fails, and so does the second read that save makes, hence nothing may be sent. Once
// reading works, the same press fetches the record and sends it with the one typed field replaced.
test('learning preferences that never came are not replaced by what the page began with', async () => {
  const kept = { specialty: '儿科', topics: '哮喘', style: 'exam', difficulty: 'deep' } as const;
  const load = vi.spyOn(api, 'getPreferences').mockRejectedValue(new NetworkError());
  const save = vi.spyOn(api, 'savePreferences').mockResolvedValue(undefined);
  renderScreen(PreferencesScreen);
  await waitFor(() => expect(load).toHaveBeenCalled());
  await type('关注主题', '川崎病');
  await press('保存偏好');
  await screen.findByText('偏好没有保存');
  expect(save).not.toHaveBeenCalled();

  // The page is not mounted again, so the topic typed before the failure has to survive it.
  load.mockResolvedValue(kept);
  await press('知道了');
  await press('保存偏好');
  await screen.findByText('已保存');
  expect(save).toHaveBeenCalledExactlyOnceWith('token', { ...kept, topics: '川崎病' });
});

// Moves from a full date to year and month. The month 13 is refused before anything is sent, and
// 07 goes out as the number 7.
test('the optional profile is edited only once it is known, and sent with the parts that its precision names', async () => {
  const kept: OptionalProfile = {
    ...EMPTY_PROFILE,
    gender: 'man',
    birthdayPrecision: 'day',
    birthdayYear: 1995,
    birthdayMonth: 6,
    birthdayDay: 3,
  };
  // Just the first read fails; the press on the card's button then leads to one that succeeds.
  const load = vi.spyOn(api, 'getOptionalProfile').mockRejectedValueOnce(new NetworkError());
  // Returns what it was given, so the summary on the page shows exactly what was sent.
  const save = vi.spyOn(api, 'updateOptionalProfile').mockImplementation(async (_, profile) => profile);
  renderScreen(OptionalProfileCard);
  await screen.findByText(/没有读取到/u);
  load.mockResolvedValue(kept);
  await press('可选个人资料');
  await screen.findByRole('textbox', { name: '日期' });
  await screen.findByText(/性别：男性 · 1995 年 6 月 3 日/u);

  await press('年月', 'radio');
  await type('月份', '13');
  await press('保存选择');
  await screen.findByText('请检查生日');
  expect(save).not.toHaveBeenCalled();
  await press('知道了');
  await type('月份', '07');
  await press('保存选择');
  await screen.findByText(/性别：男性 · 1995 年 7 月/u);
  // The day was 3 before, but a precision of month does not name it, so it has to be sent as null.
  expect(save).toHaveBeenCalledExactlyOnceWith('token', {
    ...kept,
    birthdayPrecision: 'month',
    birthdayMonth: 7,
    birthdayDay: null,
  });
});

// The answer is held back until the feedback page has been left for another one.
test('a feedback that brings help closes its own page, and no other', async () => {
  let answer = (_: Error) => {};
  vi.spyOn(api, 'submitFeedback').mockReturnValue(
    new Promise((_, reject) => {
      answer = reject;
    }),
  );
  renderScreen(FeedbackScreen, { route: '反馈', params: { prefill: '我不想活了' } });
  await press('提交反馈');
  act(() => navigationRef.goBack());
  act(() => navigationRef.navigate('关于'));
  // By now the current page is 关于. Going back without checking which page is in front would close
  // that one.
  await act(async () => answer(new CrisisInterventionError()));
  expect(navigationRef.getCurrentRoute()?.name).toBe('关于');
});
