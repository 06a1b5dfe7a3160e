/*
 * Runs the whole reminder page against a faked `api` and checks what is sent to the server and
 * which notices appear. `beforeEach` gives the mocks working answers, and a test replaces just the
 * call it is about with a single failure. Elements are found by their visible words, and `notice`
 * also closes the dialog it finds, so the steps of a test depend on their order.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { api } from '@/api';
import { NetworkError } from '@/api/errors';
import { DEFAULT_REMINDER_PREFS } from '@/contracts/reminders';
import { defaultWellbeingCarePreferences, type WellbeingCarePreferences } from '@/contracts/wellbeingCare';
import { localDayKey } from '@/core/days';
import { renderScreen } from '../testScreen';
import { ReminderSettingsScreen } from './ReminderSettingsScreen';

const { cycle, partner, ...rest } = defaultWellbeingCarePreferences();
/**
 * A period that starts today makes this day 1 of the cycle, whatever the date of the run, which is
 * the heading the first test waits for.
 */
const stored: WellbeingCarePreferences = {
  ...rest,
  cycle: { ...cycle, enabled: true, lastPeriodStart: localDayKey(), cycleLengthDays: 30 },
  partner,
};

// By their words: looking for roles takes seconds on a page of this size.
const press = (label: string) => fireEvent.click(screen.getByText(label, { ignore: 'h1' }));
const switchOf = (name: string) => screen.getByLabelText(name, { selector: '[role=switch]' });
const toggle = (name: string) => fireEvent.click(switchOf(name));
const type = (label: string, text: string) =>
  fireEvent.change(screen.getByLabelText(label), { target: { value: text } });
/**
 * The last wait matters: without it, a search for the same title could still find the dialog that
 * is closing.
 */
async function notice(title: string) {
  await screen.findByText(title, { selector: 'h1' });
  press('知道了');
  await waitFor(() => expect(screen.queryByText(title, { selector: 'h1' })).toBeNull());
}

const getCare = vi.fn();
const saveCare = vi.fn();
const savePrefs = vi.fn();
beforeEach(() => {
  getCare.mockReset().mockResolvedValue(stored);
  // The fake server sends back what it was given, because the form takes the answer as the record
  // it now knows. `rest` fills in the fields that the page does not send.
  saveCare.mockReset().mockImplementation(async (_, care) => ({ ...rest, ...care, updatedAt: 1 }));
  savePrefs.mockReset().mockImplementation(async (_, prefs) => prefs);
  vi.spyOn(api, 'getWellbeingCare').mockImplementation(getCare);
  vi.spyOn(api, 'updateWellbeingCare').mockImplementation(saveCare);
  vi.spyOn(api, 'getReminderPrefs').mockResolvedValue(DEFAULT_REMINDER_PREFS);
  vi.spyOn(api, 'setReminderPrefs').mockImplementation(savePrefs);
  vi.spyOn(api, 'getCompanionSettings').mockResolvedValue({ enabled: true });
  vi.spyOn(api, 'getScheduleOccurrences').mockResolvedValue({ occurrences: [] });
});

test('a cycle that is no longer cared for leaves the server, and what was typed wrongly never reaches it', async () => {
  renderScreen(ReminderSettingsScreen, { route: '提醒设置' });
  await screen.findByText('今天 · 周期第 1 天');
  // This has the right form but is no day of the calendar, so the estimate disappears and saving
  // is refused.
  type('最近一次开始日期', '2026-02-30');
  expect(screen.queryByText('周期估算图')).toBeNull();
  press('保存关怀设置');
  await notice('请填写有效日期');
  press('今天');
  type('提醒时间（24 小时制）', '25:00');
  press('保存关怀设置');
  await notice('请填写有效时间');
  type('提醒时间（24 小时制）', '21:00');
  expect(saveCare).not.toHaveBeenCalled();

  toggle('我的周期关怀');
  press('保存关怀设置');
  await notice('关怀设置已保存');
  // Switching the care off is expected to clear the date too, while the corrected time of 21:00
  // stays.
  const sent = { ...stored.cycle, enabled: false, lastPeriodStart: null, reminderTime: '21:00' };
  expect(saveCare).toHaveBeenCalledExactlyOnceWith('token', { cycle: sent, partner });
});

test('a record that could not be read is not overwritten with what a new one holds', async () => {
  // Only the first reading fails. Saving then reads again and gets `stored`, so the cycle that is
  // sent is the stored one and not the default, with just the partner switch changed.
  getCare.mockRejectedValueOnce(new NetworkError('网络断开了，请重试。'));
  renderScreen(ReminderSettingsScreen, { route: '提醒设置', params: { careTarget: 'partner' } });
  await waitFor(() => expect(switchOf('伴侣关怀提醒').ariaDisabled).not.toBe('true'));
  toggle('伴侣关怀提醒');
  press('保存关怀设置');
  // No browser here shows notifications.
  await notice('设置已保存');
  expect(saveCare.mock.calls[0][1]).toEqual({ cycle: stored.cycle, partner: { ...partner, enabled: true } });
});

test('quiet hours are saved as times that have an effect', async () => {
  renderScreen(ReminderSettingsScreen, { route: '提醒设置' });
  await waitFor(() => expect(switchOf('免打扰时段').ariaDisabled).not.toBe('true'));
  // "7:00" lacks its leading zero. "22:00" is a proper time but equals the start in the defaults,
  // which leaves no quiet time at all.
  for (const [end, title] of [
    ['7:00', '请填写有效时间'],
    ['22:00', '这样等于没开启'],
  ]) {
    type('结束', end);
    press('保存免打扰与强度');
    await notice(title);
  }
  // An empty end may be saved here, since the times are checked only while quiet hours are on.
  type('结束', '');
  toggle('免打扰时段');
  savePrefs.mockRejectedValueOnce(new NetworkError('网络断开了，请重试。'));
  press('保存免打扰与强度');
  await screen.findByText(/提醒设置没有改动。\s*网络断开了，请重试。/u);
  await notice('保存失败');
  // The failed save kept the edits, so a second press sends them without any new input.
  press('保存免打扰与强度');
  await notice('提醒设置已保存');
  expect(savePrefs).toHaveBeenLastCalledWith('token', {
    ...DEFAULT_REMINDER_PREFS,
    quietEnabled: false,
    quietEnd: '',
  });
});

test('a device without a calendar and notifications says so', async () => {
  renderScreen(ReminderSettingsScreen, { route: '提醒设置' });
  press('授权日历访问');
  await notice('没有找到系统日历');
  press('发送测试通知');
  await notice('还没有通知权限');
  press('开启通知权限');
  await screen.findByText('需要去系统设置开启');
  // This dialog is an alert with its own two buttons, so `notice` could not close it.
  press('取消');
});
