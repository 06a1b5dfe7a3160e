/*
 * Checks what is handed to the phone's calendar and which answer the app gets back. A fake bridge
 * records each event and gives a fixed answer, and a fake permission is held, granted on request
 * or refused. Plans, lessons and a phone without the calendar module are each run through the real
 * createSystemCalendar.
 */
import { describe, expect, it } from 'vitest';
import type { ScheduleOccurrence } from '@/contracts/schedule';
import type { Task } from '@/contracts/task';
import type { CalendarIntent } from '@/native/calendarIntent';
import { testTask } from '@/tasks/testTask';
import { createSystemCalendar } from './systemCalendar';

/** A phone with a calendar, whose owner has allowed it, will allow it, or never will. */
function start(permission: 'held' | 'asked' | 'refused' = 'held', answer = 'created') {
  // Holds the arguments by position: 0 is the source key, 6 the description, 7 the repeat rule and
  // 8 the reminder minutes.
  const events: unknown[][] = [];
  let asked = 0;
  const bridge: CalendarIntent = {
    async upsertEvent(...event) {
      events.push(event);
      return answer;
    },
    deleteEvent: async () => 'deleted',
    openCalendarApp: async () => true,
  };
  const calendar = createSystemCalendar(bridge, {
    granted: async () => permission === 'held',
    // Saying yes here does not change what granted tells, so in the 'asked' case each further
    // write asks again.
    async request() {
      asked++;
      return permission === 'asked';
    },
  });
  // asked is handed out as a function, because a plain number would stay at the 0 it had on
  // return.
  return { ...calendar, events, asked: () => asked };
}

const plan = (given: Partial<Task> = {}) =>
  testTask({ dueAt: 1000, reminderDelivery: 'system_calendar', repeat: 'yearly', ...given });

it('writes a plan into the calendar, to come again as the plan does', async () => {
  const { handoffTaskReminder, events } = start('asked', 'updated');
  expect(await handoffTaskReminder(plan())).toEqual({ kind: 'calendar_saved', operation: 'updated' });
  // A system_alarm plan goes into the calendar just like a system_calendar one, and without a
  // repeat its rule is null.
  await handoffTaskReminder(plan({ repeat: 'none', reminderDelivery: 'system_alarm' }));
  const [yearly, once] = events;
  expect(yearly.slice(0, 6)).toEqual(['task:t1', '背书', 1000, 1000 + 30 * 60_000, false, null]);
  expect([yearly[7], yearly[8], once[0], once[7]]).toEqual(['FREQ=YEARLY', 0, 'task:t1', null]);
});

it.each<[string, Partial<Task>]>([
  ['none', { done: true }],
  ['none', { dueAt: undefined }],
  ['none', { reminderDelivery: 'needs_choice' }],
  ['none', { reminderDelivery: undefined }],
  ['app_notification_ready', { reminderDelivery: 'app_notification' }],
])('has nothing to write: %s for %j', async (kind, given) => {
  // The permission is refused here, yet nobody is asked for it: the plan is judged before the
  // calendar comes into it.
  const { handoffTaskReminder, events, asked } = start('refused');
  expect(await handoffTaskReminder(plan(given))).toEqual({ kind });
  expect([events.length, asked()]).toEqual([0, 0]);
});

it('tells a calendar that is refused from one that is not there', async () => {
  const refused = start('refused');
  expect(await refused.handoffTaskReminder(plan())).toEqual({ kind: 'calendar_permission_required' });
  expect(await refused.deleteTaskFromSystemCalendar('t1')).toBe('permission_required');
  // Only the handover asked. Deleting checks the permission without asking for it.
  expect(refused.asked()).toBe(1);
  expect(await start('held', 'no_account').handoffTaskReminder(plan())).toEqual({ kind: 'unavailable' });

  // Everything is permitted here, so the missing bridge alone must account for these answers.
  const none = createSystemCalendar(null, { granted: async () => true, request: async () => true });
  expect(await none.handoffTaskReminder(plan())).toEqual({ kind: 'unavailable' });
  expect([await none.openSystemCalendarApp(), await none.getSystemCalendarPermissionGranted()]).toEqual([false, false]);
  expect(none.recommendedReminderDelivery(1000)).toBe('app_notification');
  expect(refused.recommendedReminderDelivery(1000)).toBe('system_calendar');
  expect(refused.recommendedReminderDelivery(undefined)).toBe('none');
});

describe('a lesson', () => {
  const lesson: ScheduleOccurrence = {
    occurrenceId: 'e1-5',
    eventId: 'e1',
    bookId: 'b1',
    bookName: '课程表',
    kind: 'course',
    title: '解剖学',
    color: '#2f7d61',
    startAt: 5,
    endAt: 9,
    originalStartAt: 5,
    allDay: false,
    isCancelled: false,
    isException: false,
    reminders: [],
    links: {},
  };
  it('is written with what is known of it', async () => {
    const { upsertScheduleOccurrenceInSystemCalendar, events } = start();
    await upsertScheduleOccurrenceInSystemCalendar(lesson);
    await upsertScheduleOccurrenceInSystemCalendar({
      ...lesson,
      note: '带尺子',
      teacher: '周老师',
      reminders: [20, 60],
    });
    const footer = '由澄屿·珀珀日程创建，可在澄屿或系统日历中查看。';
    // No reminders give 0 minutes, and of 20 and 60 the first counts. What is not known of a
    // lesson leaves no blank line above the footer.
    expect([events[0][6], events[0][8]]).toEqual([footer, 0]);
    expect([events[1][6], events[1][8]]).toEqual([`带尺子\n教师：周老师\n${footer}`, 20]);
  });
});
