/*
 * Reads and changes the tasks. Adding, toggling, editing and deleting declare a `Task[]` answer
 * just as `getTasks` does, so callers get a list back from each change. `syncHolidays` declares no
 * type for its answer.
 */
import type { ReminderDelivery, Task, TaskRepeat } from '@/contracts/task';
import { localTimeZone } from '@/core/days';
import { call, seg } from '../call';

export const tasks = {
  getTasks: (token: string) => call<Task[]>('GET', '/tasks', token),
  // The optional values are positional, so skipping one means passing undefined in its place.
  // `clientRequestId` is sent as given and none is made up here: a caller who repeats a request
  // under the same id has to keep that id.
  addTask: (
    token: string,
    description: string,
    dueAt?: number,
    repeat?: TaskRepeat,
    category?: string,
    important?: boolean,
    reminderDelivery?: ReminderDelivery,
    clientRequestId?: string,
  ) => {
    const task = { description, dueAt, repeat, category, important, reminderDelivery };
    return call<Task[]>('POST', '/tasks', token, { ...task, clientRequestId });
  },
  /** A repeating plan moves on by the phone's own calendar. */
  toggleTask: (token: string, taskId: string, done: boolean) =>
    call<Task[]>('POST', `/tasks/${seg(taskId)}/toggle`, token, { done, timeZone: localTimeZone() }),
  editTask: (token: string, taskId: string, changes: object) =>
    call<Task[]>('PATCH', `/tasks/${seg(taskId)}`, token, changes),
  deleteTask: (token: string, taskId: string) => call<Task[]>('DELETE', `/tasks/${seg(taskId)}`, token),
  syncHolidays: (token: string) => call('POST', '/tasks/sync-holidays', token),
};
