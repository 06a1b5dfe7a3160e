import { api } from '@/api';
import type { Task } from '@/contracts/task';
import { fetchReminderPrefs } from './reminderPrefs';
import { beginTaskReminderSyncVersion, syncTaskReminders } from './taskReminders';

/** The account's plans after something other than the learner has changed them, with the phone's reminders in line. */
export async function plansWithReminders(token: string, isCurrent = () => true): Promise<Task[]> {
  const version = beginTaskReminderSyncVersion();
  const [tasks, prefs] = await Promise.all([api.getTasks(token), fetchReminderPrefs(token)]);
  if (isCurrent()) await syncTaskReminders(tasks, prefs, version);
  return tasks;
}
