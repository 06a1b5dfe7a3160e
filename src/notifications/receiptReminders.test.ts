/*
 * Follows a receipt reminder from the wish to the phone: first the pure functions that read kept
 * wishes and turn one into a plan, then the manager that stores wishes and brings the phone in
 * line with them. The manager runs on a test phone and a memory store, so the tests can look
 * directly at what is planned, shown, logged and kept. Each manager test gets a fresh set from
 * `start()` and names the account with `setAccount` before it saves.
 */
import { describe, expect, it } from 'vitest';
import { DEFAULT_REMINDER_PREFS } from '@/contracts/reminders';
import { createMemoryStore } from '@/core/storage';
import { createReceiptReminderManager } from './receiptReminderManager';
import {
  buildReceiptReminderPlan,
  parseReceiptReminderPreferences,
  type ReceiptReminderPlan,
  type ReceiptReminderPreference,
  receiptReminderStorageKey,
} from './receiptReminders';
import { createTestPhone } from './testPhone';

/**
 * A valid wish that is switched on. 1 is the smallest `enabledAt` that passes for such a wish.
 */
const book = (bookId: string, given: Partial<ReceiptReminderPreference> = {}): ReceiptReminderPreference => ({
  bookId,
  enabled: true,
  time: '21:30',
  enabledAt: 1,
  ...given,
});
const awake = { ...DEFAULT_REMINDER_PREFS, quietEnabled: false };

// Hours and minutes print unpadded, so 8:00 reads `8:0`. Under the default prefs 22:00 lands on
// 8:00 the next morning, 07:30 on 8:00 the same morning, and 21:30 stays.
it.each([
  ['22:00', DEFAULT_REMINDER_PREFS, '8:0 about the day before'],
  ['07:30', DEFAULT_REMINDER_PREFS, '8:0 about the day'],
  ['07:30', awake, '7:30 about the day'],
  ['21:30', DEFAULT_REMINDER_PREFS, '21:30 about the day'],
])('a receipt wished for %s comes at a time of day that suits', (time, prefs, expected) => {
  const plan = buildReceiptReminderPlan('lin', book('b1', { time }), prefs);
  const { hour, minute, data } = plan as ReceiptReminderPlan;
  expect(`${hour}:${minute} about the day${data.sourceDayOffset ? ' before' : ''}`).toBe(expected);
});

it('reads of what is kept only what can be true', () => {
  // Of the two `b1` the first wins, `../b` is no valid id, and `8:00` lacks its leading zero.
  const books = [book('b1'), book('b1', { time: '08:00' }), book('../b'), book('b2', { time: '8:00' }), book('b3')];
  // `b4` is on but has no moment since when, so it drops out. `b5` is off, where 0 is right.
  books.push(book('b4', { enabledAt: 0 }), book('b5', { enabled: false, enabledAt: 0 }));
  const read = (version: number) => parseReceiptReminderPreferences(JSON.stringify({ version, books }));
  expect(read(1).map(({ bookId, time }) => `${bookId} ${time}`)).toEqual(['b1 21:30', 'b3 21:30', 'b5 21:30']);
  expect([read(2), parseReceiptReminderPreferences('{'), parseReceiptReminderPreferences(null)]).toEqual([[], [], []]);
});

describe('the manager', () => {
  function start() {
    const phone = createTestPhone();
    const storage = createMemoryStore();
    // Looked at on each call, so a test can take the permission away or break the phone halfway
    // through.
    const device = { permitted: true, overlay: [] as string[], broken: false };
    const manager = createReceiptReminderManager({
      ...phone,
      // Has to come after the spread of `phone`, or the phone's own `scheduled` would win.
      scheduled: () => (device.broken ? Promise.reject(new Error('broken')) : phone.scheduled()),
      storage,
      permission: async () => device.permitted,
      configureOverlay(plans) {
        device.overlay = plans.map(({ identifier }) => identifier);
      },
      schedule: ({ identifier: id, hour, minute, data }) =>
        phone.schedule({ id, channelId: '', title: '', body: '', data, trigger: { kind: 'daily', hour, minute } }),
    });
    return { phone, storage, device, manager, planned: () => [...phone.held.keys()] };
  }

  it('keeps the phone in line with what the account wishes', async () => {
    const { phone, device, manager, planned } = start();
    await manager.setAccount('lin');
    await manager.save('lin', book('b1', { time: '22:30' }));
    await manager.save('lin', book('b2'));
    expect(planned()).toEqual(['bookkeeping-receipt:lin:b1', 'bookkeeping-receipt:lin:b2']);
    expect(device.overlay).toEqual(planned());

    phone.log.length = 0;
    await manager.sync();
    expect(phone.log).toEqual([]);
    // Without quiet hours `b1` goes from 8:00 back to 22:30 and has to be set anew. `b2` at 21:30
    // was not moved in the first place, so the log doesn't name it.
    await manager.sync(awake);
    expect(phone.log).toEqual(['cancel bookkeeping-receipt:lin:b1', 'schedule bookkeeping-receipt:lin:b1']);
    await manager.save('lin', book('b2', { enabled: false }));
    expect(planned()).toEqual(['bookkeeping-receipt:lin:b1']);

    // The quiet hours are known again before the server has said them.
    await manager.setAccount(null);
    await manager.setAccount('lin');
    expect(manager.getReminderPrefs()).toEqual(awake);
    device.permitted = false;
    phone.shown.add('bookkeeping-receipt:lin:b1');
    await manager.sync();
    expect([...planned(), ...phone.shown, ...device.overlay]).toEqual([]);
  });

  it('leaves nothing to the next account, whenever the first one leaves', async () => {
    // Each round waits one microtask longer before the stop, so that it falls at another point of
    // the unfinished save.
    for (let steps = 0; steps < 40; steps++) {
      const { storage, device, manager, planned } = start();
      await manager.setAccount('zhou');
      await manager.save('zhou', book('b9'));
      await manager.setAccount('lin');
      // Not awaited, so that the stop can overtake it. The save may be refused for that reason,
      // which is fine here.
      const saving = manager.save('lin', book('b1')).catch(() => undefined);
      for (let step = 0; step < steps; step++) await undefined;
      const stopped = manager.stop('lin', true);
      // Looked at before `stop` is awaited: the overlay has to be empty at once.
      expect(device.overlay).toEqual([]);
      await Promise.all([saving, stopped]);
      // The lone null is the storage key read back empty; a plan left on the phone would stand
      // before it.
      expect([...planned(), await storage.get(receiptReminderStorageKey('lin'))]).toEqual([null]);
      await manager.setAccount('zhou');
      expect(planned()).toEqual(['bookkeeping-receipt:zhou:b9']);
    }
  });

  it('says why it could not keep a wish', async () => {
    const { device, manager, planned } = start();
    await manager.setAccount('lin');
    await expect(manager.save('zhou', book('b1'))).rejects.toThrow('账号已变更，请重新打开小票。');
    await expect(manager.save('lin', book('b1', { time: '7:30' }))).rejects.toThrow('请填写有效的提醒时间。');
    await expect(manager.load('')).rejects.toThrow('请重新登录后设置提醒。');
    for (let count = 0; count < 20; count++) await manager.save('lin', book(`b${count}`));
    // A book that is switched off counts as well: this would be the 21st.
    await expect(manager.save('lin', book('b20', { enabled: false }))).rejects.toThrow('最多可为 20 个账本');
    expect(planned()).toHaveLength(20);
    device.broken = true;
    // `b0` is one of the 20 already, so the limit lets it through and the save gets as far as the
    // phone, whose list now fails.
    await expect(manager.save('lin', book('b0', { time: '09:00' }))).rejects.toThrow('提醒尚未完整同步');
  });
});
