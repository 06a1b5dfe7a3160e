import { useEffect } from 'react';
import { api } from '@/api';
import type { Task } from '@/contracts/task';
import { dropWhileRunning } from '@/core/overlap';
import { useStableCallback } from '@/core/react';
import { appState } from '@/native/appState';

const EVERY_MS = 60_000;
const FOREGROUND_GAP_MS = 5_000;

/**
 * Fetches the account's tasks while the app runs and hands each list on. What the phone schedules from them joins the
 * run here, step by step, with the reminders themselves.
 */
export function useTaskReminderSync(
  token: string | null,
  userId: string | null,
  onTasks: (tasks: Task[]) => Promise<void>,
) {
  const handOn = useStableCallback(onTasks);
  useEffect(() => {
    if (!token || !userId) return;
    let stopped = false;
    let lastStart = 0;

    const run = dropWhileRunning(async () => {
      lastStart = Date.now();
      const tasks = await api.getTasks(token).catch((error: unknown) => {
        console.warn('getTasks failed', error);
        return null;
      });
      if (stopped || !tasks) return;
      await handOn(tasks).catch((error: unknown) => console.warn('onTasks (update popup/announcement) failed', error));
    });

    void run();
    const timer = setInterval(run, EVERY_MS);
    const unsubscribe = appState.subscribe((state) => {
      if (state === 'active' && Date.now() - lastStart >= FOREGROUND_GAP_MS) void run();
    });
    return () => {
      stopped = true;
      clearInterval(timer);
      unsubscribe();
    };
  }, [handOn, token, userId]);
}
