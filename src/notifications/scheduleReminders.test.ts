/*
 * Pins down which schedule reminders are planned, how they are worded and when the sync asks for
 * the schedule again. The planner and the wording are tested as plain functions with fixed times.
 * The sync runs against a test phone with real reminder sets and a real account epoch, while
 * schedule, permission and clock come from one changeable object. Each sync test builds its own
 * set through start, so nothing carries over between tests.
 */
import { describe, expect, it } from 'vitest';
import { DEFAULT_REMINDER_PREFS } from '@/contracts/reminders';
import type { ScheduleOccurrence } from '@/contracts/schedule';
import { createAccountEpoch } from '@/core/account';
import { createReminderSets } from './reminderSets';
import { createScheduleReminders, planScheduleReminders } from './scheduleReminders';
import { scheduleReminderText, type WeatherContext } from './scheduleReminderText';
import { createTestPhone } from './testPhone';

const MINUTE = 60_000;
/**
 * A text without an offset is read in the local zone, and toTimeString below writes in that zone
 * too, so the expected hours do not depend on where the tests run.
 */
const at = (text: string) => Date.parse(text);
const NOW = at('2026-03-05T10:00:00');

const lesson = (startAt: number, given: Partial<ScheduleOccurrence> = {}): ScheduleOccurrence => ({
  occurrenceId: `e1-${startAt}`,
  eventId: 'e1',
  bookId: 'b1',
  bookName: '课程表',
  kind: 'course',
  title: '解剖学',
  color: '#2f7d61',
  location: '教学楼A',
  startAt,
  endAt: startAt + 45 * MINUTE,
  originalStartAt: startAt,
  allDay: false,
  isCancelled: false,
  isException: false,
  reminders: [10],
  links: {},
  ...given,
});

// NOW is 10:00. A lesson at 10:10:03 would be announced at 10:00:03, less than the five seconds
// ahead that the planner needs. For the lesson at 08:10, leads of 60 and 20 minutes give 07:10 and
// 07:50; both move to 08:00, one is kept, and it says 10 minutes.
it.each([
  ['ten minutes ahead', '2026-03-05T10:12', [10], ['10:02 10 分钟后']],
  ['not when it is about to come anyway', '2026-03-05T10:10:03', [10], []],
  ['not when the phone was off at that time', '2026-03-05T10:15', [60, 10], ['10:05 10 分钟后']],
  ['a day and an hour ahead', '2026-03-06T15:00', [1440, 60], ['15:00 24 小时后', '14:00 1 小时后']],
  ['after the quiet hours, with the time that is left', '2026-03-06T08:10', [60, 20], ['08:00 10 分钟后']],
  ['not when it has begun by then', '2026-03-06T08:00', [10], []],
])('reminds of a lesson %s', (_, start, reminders, expected) => {
  const planned = planScheduleReminders([lesson(at(start), { reminders })], DEFAULT_REMINDER_PREFS, null, NOW);
  expect(
    planned.map(({ trigger, body }) => {
      // Any other kind of trigger would give an invalid date and fail the comparison, since a
      // lesson's reminder has one fixed moment.
      const time = new Date(trigger.kind === 'at' ? trigger.time : Number.NaN);
      return `${time.toTimeString().slice(0, 5)} ${body.slice(0, body.indexOf('后') + 1)}`;
    }),
  ).toEqual(expected);
});

describe('the text of a reminder', () => {
  const start = at('2026-03-06T12:00:00+08:00');
  const weather = (given: Partial<WeatherContext> = {}): WeatherContext => ({
    snapshot: { condition: 'sunny', currentTempC: 20, windLevel: 2 },
    hourly24: [],
    daily7: [],
    ...given,
  });

  // The last two rows mark the window for the weather: rain 180 minutes before the start counts, a
  // storm 181 minutes after it does not, and then the forecast of the day with its low of 3
  // degrees decides.
  it.each<[string, Partial<ScheduleOccurrence>, WeatherContext | null]>([
    ['20 分钟后解剖学 · 教学楼A，珀珀提醒你留好准备时间。', {}, null],
    ['20 分钟后夜班：急诊 · 教学楼A，记得提前准备。', { kind: 'shift', shiftType: '夜班', title: '急诊' }, weather()],
    ['20 分钟后解剖学，珀珀提醒你留好准备时间。', { location: null, kind: 'shift' }, null],
    [
      '20 分钟后解剖学 · 教学楼A，珀珀提醒你留好准备时间，预计有雨，记得带伞。',
      {},
      weather({ hourly24: [{ forecastAt: start - 3 * 60 * MINUTE, condition: 'rain' }] }),
    ],
    [
      '20 分钟后解剖学 · 教学楼A，珀珀提醒你留好准备时间，天气偏凉，带件外套。',
      {},
      weather({
        hourly24: [{ forecastAt: start + 181 * MINUTE, condition: 'storm' }],
        daily7: [{ date: '2026-03-06', condition: 'cloudy', lowTempC: 3 }],
      }),
    ],
  ])('%s', (body, given, context) => {
    expect(scheduleReminderText(lesson(start, given), start - 20 * MINUTE, context).body).toBe(body);
  });
});

describe('the sync', () => {
  function start() {
    const phone = createTestPhone();
    const account = createAccountEpoch();
    account.activate('lin');
    const device = { now: NOW, permitted: true, asked: [] as string[], lessons: [lesson(at('2026-03-05T12:00'))] };
    const now = () => device.now;
    const sets = createReminderSets(phone, now);
    const reminders = createScheduleReminders({
      ...sets,
      account,
      prepare: async () => device.permitted,
      // The lessons are picked up before the wait, so a change made while a run waits here does
      // not reach that run.
      async occurrences(token) {
        device.asked.push(token);
        const { lessons } = device;
        await undefined;
        return lessons;
      },
      weather: async () => null,
      prefs: async () => DEFAULT_REMINDER_PREFS,
      now,
    });
    return { phone, account, device, ...sets, ...reminders };
  }

  it('keeps the 64 that come first', async () => {
    const { phone, device, syncScheduleReminders } = start();
    // The stub ignores the range it is asked for, so all 70 days arrive and only the cut to 64
    // limits them.
    device.lessons = Array.from({ length: 70 }, (_, day) => lesson(at('2026-03-06T12:00') + day * 24 * 60 * MINUTE));
    await syncScheduleReminders('lin');
    expect(phone.held.size).toBe(64);
    device.lessons = device.lessons.slice(0, 3);
    await syncScheduleReminders('lin', { force: true });
    expect(phone.held.size).toBe(3);
  });

  it('rests for 15 minutes, unless the schedule has changed, also during a run', async () => {
    const { device, syncScheduleReminders } = start();
    await syncScheduleReminders('lin');
    device.now += 5 * MINUTE;
    await syncScheduleReminders('lin');
    expect(device.asked).toHaveLength(1);
    // The second call joins the run of the first and marks it as outdated. That is why the
    // unforced call after it asks a third time, and only the one after that rests.
    await Promise.all([1, 2].map(() => syncScheduleReminders('lin', { force: true })));
    expect(device.asked).toHaveLength(2);
    await syncScheduleReminders('lin');
    await syncScheduleReminders('lin');
    expect(device.asked).toHaveLength(3);
  });

  it('comes as soon as the user lets the phone show notifications', async () => {
    const { phone, device, syncScheduleReminders } = start();
    device.permitted = false;
    await syncScheduleReminders('lin');
    expect(phone.held.size).toBe(0);
    device.permitted = true;
    await syncScheduleReminders('lin');
    expect(phone.held.size).toBe(1);
  });

  it('plans for who is signed in, however soon the accounts change', async () => {
    const { phone, account, device, withdrawReminders, syncScheduleReminders } = start();
    // Nothing is awaited before the second sync starts, so the run for lin is still under way
    // then. It goes on to ask for lessons, but may no longer write to the phone.
    const running = syncScheduleReminders('lin');
    account.activate(null);
    const withdrawn = withdrawReminders();
    account.activate('zhou');
    device.lessons = [lesson(at('2026-03-05T18:00'))];
    await Promise.all([running, withdrawn, syncScheduleReminders('zhou')]);
    expect(device.asked).toEqual(['lin', 'zhou']);
    expect([...phone.held.keys()]).toEqual([`schedule-e1-${at('2026-03-05T18:00')}:10`]);
  });
});
