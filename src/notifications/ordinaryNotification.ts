import { api } from '@/api';
import type { Task } from '@/contracts/task';
import { reminderAccount } from './reminderAccount';
import { fetchReminderPrefs } from './reminderPrefs';
import { syncTaskReminders } from './taskReminders';

/** Lets the app itself remind of a plan that the phone's calendar could not take. Gives back the account's new list. */
export async function fallbackTaskToOrdinaryNotification(token: string, task: Task): Promise<Task[]> {
  const asking = reminderAccount.bind();
  const tasks = await api.editTask(token, task.id, { reminderDelivery: 'app_notification' });
  const prefs = await fetchReminderPrefs(token);
  if (asking.isCurrent()) await syncTaskReminders(tasks, prefs);
  return tasks;
}
