/*
 * Runs a round at the start, every minute and on a return to the front, as long as there is a
 * token and a user id. A round reports finished alarms, reads the task list, hands it on, and then
 * brings task and schedule reminders up to date, each step waiting for the one before. A new
 * token, account or permission grant ends the effect and begins another, and the older round stops
 * at its next check.
 */
import { useEffect } from 'react';
import { api } from '@/api';
import type { ReminderPrefs } from '@/contracts/reminders';
import type { Task } from '@/contracts/task';
import { dropWhileRunning } from '@/core/overlap';
import { useStableCallback } from '@/core/react';
import { useStore } from '@/core/signals';
import { appState } from '@/native/appState';
import { keyValue } from '@/native/keyValue';
import {
  isPermanentAlarmCompletionFailure,
  pendingAlarmCompletionKey,
  syncPendingAlarmCompletions,
} from '@/notifications/alarmCompletions';
import { ackPendingDoneAlarms, drainPendingDoneAlarms } from '@/notifications/planAlarms';
import { receiptReminderManager } from '@/notifications/receiptReminderManager';
import { permissionGrants } from '@/notifications/reminderChannel';
import { fetchReminderPrefs } from '@/notifications/reminderPrefs';
import { hurryReminders } from '@/notifications/reminderSets';
import { syncScheduleReminders } from '@/notifications/scheduleReminders';
import { beginTaskReminderSyncVersion, syncTaskReminders } from '@/notifications/taskReminders';

const EVERY_MS = 60_000;
const FOREGROUND_GAP_MS = 5_000;

/** Tells the server what was marked done on the phone's alarm screens, before its list is read. */
async function reportAlarmCompletions(token: string, userId: string) {
  const drainedIds = await drainPendingDoneAlarms();
  const { durablyQueued } = await syncPendingAlarmCompletions({
    storage: keyValue,
    storageKey: pendingAlarmCompletionKey(userId),
    drainedIds,
    markDone: (taskId) => api.toggleTask(token, taskId, true),
    isPermanentFailure: isPermanentAlarmCompletionFailure,
  });
  // The phone's alarms are acknowledged only after the sync says their ids are durably queued;
  // done earlier, a crash in between could lose a completion.
  if (durablyQueued) void ackPendingDoneAlarms(drainedIds);
}

/** A failure is for the log alone: the next round comes within a minute. */
const logged = (failure: string, work: Promise<unknown>) =>
  work.catch((error: unknown) => console.warn(failure, error));

/** Keeps the phone's reminders in line with the account while the app runs, and hands on each list of tasks. */
export function useTaskReminderSync(
  token: string | null,
  userId: string | null,
  onTasks: (tasks: Task[]) => Promise<void>,
) {
  // The effect depends on this function, so one that changed with each render would restart the
  // timer and the round every time.
  const handOn = useStableCallback(onTasks);
  const grants = useStore(permissionGrants);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a permission that was just given begins it anew
  useEffect(() => {
    if (!token || !userId) return;
    let stopped = false;
    let lastStart = 0;

    async function remind(tasks: Task[], prefs: ReminderPrefs | undefined, version: number) {
      await syncTaskReminders(tasks, prefs, version);
      // The account may have changed while the task reminders were being synced, so receipts
      // follow only if this user is still the active one.
      if (!stopped && receiptReminderManager.getActiveAccount() === userId) await receiptReminderManager.sync(prefs);
    }

    const run = dropWhileRunning(async () => {
      // The gap counts from the start of a round, not from its end: coming back three seconds
      // after a start begins no new one.
      lastStart = Date.now();
      await reportAlarmCompletions(token, userId);
      if (stopped) return;
      // Taken before the request, so that the version belongs to the moment the list was asked for
      // and not to when it arrived.
      const version = beginTaskReminderSyncVersion();
      const tasks = await api.getTasks(token).catch((error: unknown) => {
        console.warn('getTasks failed', error);
        return null;
      });
      // A failed read gives null and ends the round with the reminders untouched. An empty list is
      // not null and goes on, so reminders are synced against no tasks.
      if (stopped || !tasks) return;
      // A failure in the handed-on work is logged and swallowed here, so the reminders below are
      // still synced.
      await logged('onTasks (update popup/announcement) failed', handOn(tasks));
      const prefs = await fetchReminderPrefs(token);
      if (stopped) return;
      await logged('task reminder sync failed', remind(tasks, prefs, version));
      if (!stopped) await logged('schedule reminder sync failed', syncScheduleReminders(token, { prefs }));
      await hurryReminders();
    });

    void run();
    const timer = setInterval(run, EVERY_MS);
    const unsubscribe = appState.subscribe((state) => {
      if (state === 'active' && Date.now() - lastStart >= FOREGROUND_GAP_MS) void run();
    });
    return () => {
      // Clearing the timer does not halt a round that is already waiting for an answer; this flag
      // does, at its next check.
      stopped = true;
      clearInterval(timer);
      unsubscribe();
    };
  }, [handOn, token, userId, grants]);
}
