/*
 * Checks what the user is told when a plan goes into the phone's calendar or comes out of it.
 * `phone` puts a fake bridge and fake permissions under the real `createSystemCalendar` and passes
 * the result to `createTaskEditActions`, so each case runs through both. Notices and dialogs alike
 * end up as titles in `shown`, which the tables compare with what they expect.
 */
import { expect, it, vi } from 'vitest';
import type { AppDialogRequest } from '@/components/ui';
import type { Task } from '@/contracts/task';
import { createSystemCalendar } from '@/notifications/systemCalendar';
import { testTask } from '@/tasks/testTask';
import { createTaskEditActions } from './taskEditActions';

const plan = testTask({ dueAt: 1, reminderDelivery: 'system_calendar' });

/** A phone whose calendar answers as told, and the titles of what the user is shown. */
function phone({ answer = '', granted = true, fallsBack = true } = {}) {
  const shown: (string | undefined)[] = [];
  const show = ({ title }: Pick<AppDialogRequest, 'title'>) => void shown.push(title);
  // Stands in for both writing and deleting an event, so one `answer` describes the calendar in
  // either table. 'broken' is thrown, not returned.
  const say = async () => {
    if (answer === 'broken') throw new Error('The calendar broke');
    return answer;
  };
  const bridge = { upsertEvent: say, deleteEvent: say, openCalendarApp: async () => true };
  const calendar = createSystemCalendar(bridge, { granted: async () => granted, request: async () => granted });
  const setTasks = vi.fn<(tasks: Task[]) => void>();
  const actions = createTaskEditActions(
    {
      token: 'token',
      tasks: [plan],
      setTasks,
      reload() {},
      edit: null,
      setEdit() {},
      showNotice: show,
      showDialog: show,
      confirmDialog: async () => true,
    },
    {
      ...calendar,
      // An empty list is enough for success, since `setTasks` is a mock whose calls are merely
      // counted.
      fallbackTaskToOrdinaryNotification: async () => (fallsBack ? [] : Promise.reject(new Error('offline'))),
      guideReminderPermissions: async () => ({ notification: true }),
    },
  );
  return { ...actions, shown, setTasks };
}

// The last column tells whether a new task list was set, which here happens only in the change to
// ordinary notifications. If that change fails too, it rejects before `setTasks` is reached, hence
// false in the last row.
it.each([
  [{ answer: 'created' }, '已创建系统日程', false],
  [{ answer: 'updated' }, '系统日程已更新', false],
  [{ granted: false }, '需要日历访问权限', false],
  [{ answer: 'no_account' }, '已改为仅保存 + 普通通知', true],
  [{ answer: 'broken' }, '已改为仅保存 + 普通通知', true],
  [{ answer: 'broken', fallsBack: false }, '提醒方式没能切换', false],
])('hands a plan over to a calendar that is %j', async (calendar, title, changed) => {
  const { finishReminderHandoff, shown, setTasks } = phone(calendar);
  await finishReminderHandoff(plan);
  expect(shown).toEqual([title]);
  expect(setTasks).toHaveBeenCalledTimes(Number(changed));
});

// An empty list of titles means that the user hears nothing. 'not_found' is silent for a
// 'system_calendar' plan but not for a 'system_alarm' one, whose entry may still exist.
it.each([
  [{ answer: 'deleted' }, plan, []],
  [{ answer: 'not_found' }, plan, []],
  [
    { answer: 'not_found' },
    { ...plan, reminderDelivery: 'system_alarm' as const },
    ['计划已完成，旧版日历条目可能仍在'],
  ],
  [{ granted: false }, plan, ['澄屿计划已更新']],
  [{ answer: 'broken' }, plan, ['计划已完成，系统日历同步未完成']],
])('takes a plan out of a calendar that is %j', async (calendar, task, titles) => {
  const { removeCalendarTask, shown } = phone(calendar);
  await removeCalendarTask(task, '计划已完成');
  expect(shown).toEqual(titles);
});
