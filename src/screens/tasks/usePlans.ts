import { useIsFocused } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { api } from '@/api';
import { useServerData } from '@/components/useServerData';
import type { Task } from '@/contracts/task';
import { useStableCallback } from '@/core/react';
import { appState } from '@/native/appState';
import { syncTaskReminders } from '@/notifications/taskReminders';

const NONE: Task[] = [];

/** Kept for a screen that reads each task as tolerantly as the server's own answer. */
const snapshot = {
  name: 'tasks-list',
  version: 1,
  decode: (json: unknown) => (Array.isArray(json) && json.length > 0 ? (json as Task[]) : null),
};

/** The account's one list: what the phone saw last, until the server has answered. */
export function usePlans() {
  const focused = useIsFocused();
  const [loaded, setLoaded] = useState(false);
  const { data, error, reload, replace } = useServerData<Task[]>({
    ask: api.getTasks,
    accepted: () => setLoaded(true),
    failed: '计划没有加载出来，请检查网络后重试。',
    snapshot,
  });
  const tasks = data ?? NONE;

  // A list that is only remembered may be old: reminders are made from the server's.
  const remind = useStableCallback(() => {
    if (loaded) syncTaskReminders(tasks).catch(() => undefined);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each new list is told
  useEffect(remind, [remind, tasks, loaded]);
  // Away from the app, the plans may have changed elsewhere: an old list must not be reminded of again.
  useEffect(() => {
    if (focused) return appState.subscribe((state) => void (state === 'active' && reload()));
  }, [focused, reload]);

  return {
    tasks,
    loaded,
    /** Something is known of the list, be it an older state. */
    known: data !== null,
    page: { data, error, reload },
    /** The server answers every change with the whole list. */
    setTasks: useStableCallback((next: Task[]) => {
      replace(next);
      setLoaded(true);
    }),
  };
}

export type Plans = ReturnType<typeof usePlans>;
