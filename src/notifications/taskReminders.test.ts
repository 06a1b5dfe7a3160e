/*
 * Pins down when a plan reminds and what the sync does to the phone for it. The first half plans
 * one task at fixed times and compares short strings of stage and time. The second half runs the
 * sync against a test phone that keeps what is held, what is shown and a log of calls, so the
 * tests can tell a reminder left alone from one set again. Clock and permission are changed
 * between calls to play a phone that is late, restarted or no longer permitted.
 */
import { describe, expect, it } from 'vitest';
import { DEFAULT_REMINDER_PREFS, type ReminderPrefs } from '@/contracts/reminders';
import type { Task } from '@/contracts/task';
import { createAccountEpoch } from '@/core/account';
import { testTask } from '@/tasks/testTask';
import { createReminderSets } from './reminderSets';
import { createTaskReminders, planTaskReminders } from './taskReminders';
import { createTestPhone } from './testPhone';

/**
 * Without an offset the text is read in the local zone, the same one that getHours and getDate use
 * below.
 */
const at = (text: string) => Date.parse(text);
const NOW = at('2026-03-05T10:00');
/**
 * Adds the follow-ups after the due time, which the rows with the default preferences do not have.
 */
const gentle: ReminderPrefs = { ...DEFAULT_REMINDER_PREFS, intensity: 'gentle' };
/**
 * Without quiet hours each reminder keeps its own time, which lets a test look at the other rules
 * alone.
 */
const loud: ReminderPrefs = { ...DEFAULT_REMINDER_PREFS, quietEnabled: false };

/** A plan that reminds by notification, made an hour ago and due in three. */
const plan = (given: Partial<Task> = {}) =>
  testTask({
    category: 'manual_task',
    reminderDelivery: 'app_notification',
    createdAt: at('2026-03-05T09:00'),
    dueAt: at('2026-03-05T13:00'),
    ...given,
  });

const two = (value: number) => String(value).padStart(2, '0');
/** Each reminder as its stage and its time, the day only where it is another one. */
function planned(task: Task, prefs: ReminderPrefs, now: number) {
  return planTaskReminders([task], prefs, now).map(({ id, trigger }) => {
    // Works only for the plan t1, whose prefix has a fixed length. What is left is the stage: a
    // number, "post" with a number, or "daily".
    const suffix = id.slice('task-t1-'.length);
    if (trigger.kind === 'daily') return `${suffix} ${two(trigger.hour)}:${two(trigger.minute)}`;
    const time = new Date(trigger.kind === 'at' ? trigger.time : Number.NaN);
    // Only the day of the month is written, so in the weekly row "9th" stands first for March and
    // last for April.
    const day = time.getDate() === 5 ? '' : `${time.getDate()}th `;
    return `${suffix} ${day}${two(time.getHours())}:${two(time.getMinutes())}`;
  });
}

describe('the reminders of a plan', () => {
  // A plan due at 13:00 reminds at 12:30 and 13:00. The gentle follow-ups come 30 minutes, 2 hours
  // and 6 hours after the due time. For a plan due at 21:00 that is 21:30, 23:00 and 03:00; the
  // last two fall into the quiet hours, meet at 08:00 and become one. In that row the plan was
  // made only 30 minutes ahead, so there is no earlier reminder and stage 0 is the due time
  // itself.
  it.each<[string, Partial<Task>, ReminderPrefs, string[], string?]>([
    ['come ahead and on time', {}, DEFAULT_REMINDER_PREFS, ['0 12:30', '1 13:00']],
    ['come on time when the first was delivered', { remindedCount: 1 }, DEFAULT_REMINDER_PREFS, ['1 13:00']],
    ['come on time when the phone was off before', {}, DEFAULT_REMINDER_PREFS, ['1 13:00'], '2026-03-05T12:45'],
    ['are over when the phone was off', {}, DEFAULT_REMINDER_PREFS, [], '2026-03-05T18:00'],
    ['break the quiet hours only on time', { dueAt: at('2026-03-06T02:00') }, DEFAULT_REMINDER_PREFS, ['1 6th 02:00']],
    [
      'follow up gently, and once after the night',
      { dueAt: at('2026-03-05T21:00'), createdAt: at('2026-03-05T20:30') },
      gentle,
      ['0 21:00', 'post0 21:30', 'post1 6th 08:00'],
    ],
    ['go on after the phone was off', {}, gentle, ['post1 15:00', 'post2 19:00'], '2026-03-05T14:00'],
    ['come daily after the quiet hours', { repeat: 'daily', dueAt: at('2026-03-05T23:15') }, gentle, ['daily 08:00']],
    [
      'come back every week, with a lead that does not reach the last one',
      { repeat: 'weekly', createdAt: at('2026-01-01T09:00'), dueAt: at('2026-03-12T13:00') },
      DEFAULT_REMINDER_PREFS,
      ['0 9th 13:00', '1 12th 13:00', '2 19th 13:00', '3 26th 13:00', '4 2th 13:00', '5 9th 13:00'],
    ],
    [
      'come back every month, though the last one was never ticked off',
      { repeat: 'monthly', dueAt: at('2026-01-31T13:00') },
      DEFAULT_REMINDER_PREFS,
      ['2 31th 13:00', '3 30th 13:00', '4 31th 13:00', '5 30th 13:00'],
    ],
    ['belong to the calendar', { reminderDelivery: 'system_calendar' }, gentle, []],
    ['are over once it is done', { done: true }, gentle, []],
    ['need a time', { dueAt: undefined }, gentle, []],
    ['were never chosen', { reminderDelivery: undefined }, gentle, []],
    [
      'of study come all the same',
      { reminderDelivery: undefined, category: 'study_review' },
      gentle,
      ['0 12:30', '1 13:00'],
    ],
  ])('%s', (_, given, prefs, reminders, now = '2026-03-05T10:00') => {
    // A row without a fifth entry is planned at 10:00. The monthly row then starts with stage 2,
    // as 31 January and the one in February are past; a short month takes its last day, and the
    // next long one goes back to the 31st.
    expect(planned(plan(given), prefs, at(now))).toEqual(reminders);
  });

  it('of every day begin on the day of the plan, and are over for a day on which it is done', () => {
    const daily = plan({ repeat: 'daily', dueAt: at('2026-03-06T13:00') });
    // A daily trigger has an hour but no date, so it would already come at 13:00 today, a day
    // before the plan begins. Dated reminders stand in for it until then.
    const reminders = planned(daily, loud, NOW);
    expect(reminders.slice(0, 2)).toEqual(['0 6th 13:00', '1 7th 13:00']);
    // At 13:00 sharp the next 13:00 is that of the 6th, the plan's first day, so the daily trigger
    // can take over.
    expect(planned(daily, loud, at('2026-03-05T13:00'))).toEqual(['daily 13:00']);
    const late = plan({ repeat: 'daily', dueAt: at('2026-03-05T23:15') });
    // The quiet hours move 23:15 to 08:00 of the next morning. At 07:00 a daily trigger would come
    // within the hour, long before the plan's own first time, so the first reminder has to carry
    // the date of the 6th.
    expect(planned(late, DEFAULT_REMINDER_PREFS, at('2026-03-05T07:00'))[0]).toBe('0 6th 08:00');
  });

  it('are as many as a phone takes, the next first', () => {
    const far = Array.from({ length: 200 }, (_, id) => plan({ id: `far${id}`, dueAt: at('2026-04-05T13:00') }));
    // The plan that is due today is passed last and must still come first, which shows that the
    // order is settled before the list is cut to 300.
    const reminders = planTaskReminders([...far, plan()], loud, NOW);
    expect([reminders.length, reminders[0].id, reminders[1].id]).toEqual([300, 'task-t1-0', 'task-t1-1']);
  });

  it('never end for an important one that stays undone', () => {
    // The plan was due at 05:00, five hours before NOW. The numbering starts with the next
    // reminder to come, so post0 is at 11:00, and post11 reaches 09:00 the next morning.
    const reminders = planned(plan({ important: true, dueAt: at('2026-03-05T05:00') }), loud, NOW);
    expect(reminders).toHaveLength(12);
    expect([reminders[0], reminders[1], reminders[11]]).toEqual(['post0 11:00', 'post1 13:00', 'post11 6th 09:00']);
  });
});

describe('the sync', () => {
  // A test that passes in a phone used before plays a restart of the app: the phone still holds
  // its reminders, but the sets and the account begin anew.
  function start(phone = createTestPhone()) {
    const account = createAccountEpoch();
    account.activate('lin');
    const device = { permitted: true, now: NOW };
    const now = () => device.now;
    const sets = createReminderSets(phone, now);
    const reminders = createTaskReminders({
      ...sets,
      account,
      prepare: async () => device.permitted,
      // Used when a sync is given no preferences, so most syncs below plan without quiet hours.
      lastPrefs: async () => loud,
      now,
    });
    return { phone, account, device, ...sets, ...reminders };
  }

  it('asks nothing of the phone that is there already, and takes away what no longer holds', async () => {
    const { phone, device, syncTaskReminders } = start();
    // Two reminders are there beforehand. The first belongs to a plan that is no longer in the
    // list and must go; the second belongs to the schedule, which a sync of plans may not touch.
    await phone.schedule({ id: 'task-gone-0', channelId: '', title: '', body: '', trigger: { kind: 'at', time: 1 } });
    await phone.schedule({ id: 'schedule-1:10', channelId: '', title: '', body: '', trigger: { kind: 'at', time: 1 } });
    // The id a-1 has a dash of its own, so a plan's id cannot be told from its stage by the first
    // dash.
    await syncTaskReminders([plan(), plan({ id: 'a-1' })]);
    const reminders = ['task-t1-0', 'task-a-1-0', 'task-t1-1', 'task-a-1-1'];
    expect([...phone.held.keys()]).toEqual(['schedule-1:10', ...reminders]);

    phone.log.length = 0;
    device.now += 60_000;
    await syncTaskReminders([plan(), plan({ id: 'a-1' })]);
    expect(phone.log).toEqual([]);
    // The first plan trades its two dated reminders for a daily one. The second loses the stage
    // already delivered, and its other one is set again under the same id because the text has
    // changed, without a cancel.
    await syncTaskReminders([plan({ repeat: 'daily' }), plan({ id: 'a-1', description: '背完了', remindedCount: 1 })]);
    expect(phone.log.sort()).toEqual([
      'cancel task-a-1-0',
      'cancel task-t1-0',
      'cancel task-t1-1',
      'schedule task-a-1-1',
      'schedule task-t1-daily',
    ]);

    // Without permission the plans' reminders are cleared although both plans still hold.
    device.permitted = false;
    await syncTaskReminders([plan(), plan({ id: 'a-1' })]);
    expect([...phone.held.keys()]).toEqual(['schedule-1:10']);
  });

  it('keeps the account’s own quiet hours when it is not told any', async () => {
    const { phone, syncTaskReminders } = start();
    await syncTaskReminders([plan({ dueAt: at('2026-03-06T02:00') })]);
    // Stage 0 at 01:30 shows that the account's preferences were used: with the default quiet
    // hours only stage 1 would be left, as in the table above.
    expect([...phone.held.keys()]).toEqual(['task-t1-0', 'task-t1-1']);
  });

  it('does not repeat a reminder that comes just then', async () => {
    const { phone, device, syncTaskReminders } = start();
    await syncTaskReminders([plan({ remindedCount: 1 })]);
    // One millisecond before the due time the reminder still lies ahead when the sync starts.
    // While the phone lists what it holds, 20 ms pass and the reminder is delivered, so setting it
    // again would show it twice.
    device.now = at('2026-03-05T13:00') - 1;
    const { scheduled } = phone;
    phone.scheduled = async () => {
      device.now += 20;
      phone.held.delete('task-t1-1');
      return scheduled();
    };
    await syncTaskReminders([plan({ remindedCount: 1 })]);
    expect([...phone.held.keys()]).toEqual([]);
  });

  it('leaves a phone that is late with a reminder the time for it, and brings it while the app is open', async () => {
    const { phone, device, syncTaskReminders, hurryReminders } = start();
    const both = [plan({ remindedCount: 1 }), plan({ id: 't2', remindedCount: 1 })];
    await syncTaskReminders(both);
    // Both reminders are 30 seconds late and still held. The one whose plan is in the list is left
    // alone, the other is cancelled.
    device.now = at('2026-03-05T13:00:30');
    phone.log.length = 0;
    await syncTaskReminders([both[0]]);
    expect(phone.log).toEqual(['cancel task-t2-1']);
    await hurryReminders();
    // Hurrying sets the late reminder again, one second from now, and the sync after it must
    // accept this new time.
    expect(phone.held.get('task-t1-1')?.trigger).toEqual({ kind: 'at', time: device.now + 1000 });
    await syncTaskReminders([both[0]]);
    expect([...phone.held.keys()]).toEqual(['task-t1-1']);
    await syncTaskReminders([plan({ remindedCount: 1, dueAt: at('2026-03-05T18:00') })]);
    // The due time moves to 12:50, over ten minutes ago. That is too late to bring, so the
    // reminder set for 18:00 goes and none takes its place.
    await syncTaskReminders([plan({ remindedCount: 1, dueAt: at('2026-03-05T12:50') })]);
    expect([...phone.held.keys()]).toEqual([]);
  });

  it('sets anew at each start what the phone only lists, as after the app was stopped by force', async () => {
    const { phone, ...first } = start();
    // The second plan reminds daily at 09:30, which is half an hour ago at NOW.
    const plans = [plan(), plan({ id: 't2', repeat: 'daily', dueAt: at('2026-03-04T09:30') })];
    await first.syncTaskReminders(plans);
    phone.log.length = 0;
    const { device, syncTaskReminders, hurryReminders } = start(phone);
    await syncTaskReminders(plans);
    // Today's daily one may still come, and setting it anew would begin tomorrow.
    expect(phone.log).toEqual(['schedule task-t1-0', 'schedule task-t1-1']);
    device.now += 60 * 60_000;
    await syncTaskReminders(plans);
    // At 11:00 the daily one is far enough past to be set again. The two dated ones were already
    // set by this start and are not repeated.
    expect(phone.log.slice(2)).toEqual(['schedule task-t2-daily']);

    const missed = { kind: 'at', time: at('2026-03-03T09:50') } as const;
    await phone.schedule({ id: 'schedule-1:10', channelId: '', title: '', body: '', trigger: missed });
    await hurryReminders();
    // A reminder that is two days late is no longer hurried and keeps its old time.
    expect(phone.held.get('schedule-1:10')?.trigger).toEqual(missed);
  });

  it('gives way to a newer list', async () => {
    const { phone, syncTaskReminders, beginTaskReminderSyncVersion } = start();
    // Reserves a place in the order before the other syncs begin. The call that uses it comes last
    // but counts as the oldest, so its list is ignored; of the two that run at once, the later
    // call wins.
    const older = beginTaskReminderSyncVersion();
    await Promise.all([syncTaskReminders([plan()]), syncTaskReminders([plan({ id: 't2' })])]);
    await syncTaskReminders([plan({ id: 't3' })], loud, older);
    expect([...phone.held.keys()]).toEqual(['task-t2-0', 'task-t2-1']);
  });

  it('leaves nothing after a sign-out, at whatever step it comes, and nothing for who signs in next', async () => {
    // Each round lets the sync get one step further before the sign-out, so that each gap between
    // two awaits within these steps is tried once.
    for (let steps = 0; steps < 60; steps++) {
      const { phone, account, withdrawReminders, syncTaskReminders, beginTaskReminderSyncVersion } = start();
      // A notification already on the screen has to disappear with the sign-out too.
      phone.shown.add('task-t9-0');
      const version = beginTaskReminderSyncVersion();
      const running = syncTaskReminders([plan(), plan({ id: 't2' })], loud, version);
      for (let step = 0; step < steps; step++) await undefined;
      account.activate(null);
      const withdrawn = withdrawReminders();
      // Nobody is signed in at this point, so this list must not reach the phone.
      await syncTaskReminders([plan({ id: 't3' })]);
      account.activate('zhou');
      // The version was drawn while lin was signed in, so it must not bring anything to the phone
      // for zhou.
      await syncTaskReminders([plan({ id: 't4' })], loud, version);
      await Promise.all([running, withdrawn]);
      expect([...phone.held.keys(), ...phone.shown]).toEqual([]);
    }
  });
});
