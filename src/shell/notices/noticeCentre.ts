import type { Task } from '@/contracts/task';
import { createStore } from '@/core/signals';
import type { KeyValueStore } from '@/core/storage';
import { isAlreadyInstalledReleaseNotice } from '@/tasks/releaseNotices';
import { isSystemNotice } from '@/tasks/task';
import { canMarkNoticePopupRead, collapseSameDayMaintenanceNotices, resolveNoticePopupQueue } from './noticeQueue';
import { createShownIds } from './shownIds';

/** A real notification often arrives a moment after the task list; only without one does the app show its own. */
const ANNOUNCEMENT_FALLBACK_MS = 750;

export type NoticeCentrePorts = {
  store: Pick<KeyValueStore, 'get' | 'set'>;
  /** Shows a local notification; false when the phone does not let us. */
  notify(task: Task): Promise<boolean>;
};

export type CurrentNotice = { task: Task | null; pending: number };

const isStale = (task: Task) => isAlreadyInstalledReleaseNotice(task.description, task.link);

/** Decides from each task list which notice pops up and which ones the phone announces. */
export function createNoticeCentre({ store, notify }: NoticeCentrePorts) {
  const popups = createShownIds(store, 'shownPopupIds', 100);
  const announced = createShownIds(store, 'shownNotificationIds', 200);
  const timers = new Map<string, ReturnType<typeof setTimeout>>();
  const current = createStore<CurrentNotice>({ task: null, pending: 0 });
  let latest: Task[] | null = null;
  let loaded = false;

  function present() {
    const { active, pending } = resolveNoticePopupQueue({
      candidates: (latest ?? []).filter((task) => !isStale(task)),
      shownIds: popups.all(),
      activeId: current.get().task?.id ?? null,
    });
    current.set({ task: active, pending });
  }

  function cancelTimer(taskId: string) {
    clearTimeout(timers.get(taskId));
    timers.delete(taskId);
  }

  async function announce(task: Task) {
    timers.delete(task.id);
    if (announced.has(task.id)) return;
    // Noted before the call, so that a task list that comes meanwhile does not announce it twice.
    announced.note(task.id);
    if (await notify(task).catch(() => false)) await announced.save();
    else announced.forget(task.id);
  }

  function scheduleAnnouncementFallback(task: Task) {
    if (announced.has(task.id) || timers.has(task.id)) return;
    timers.set(task.id, setTimeout(announce, ANNOUNCEMENT_FALLBACK_MS, task));
  }

  async function process(tasks: Task[]) {
    const notices = tasks.filter((task) => task.popup);
    if (popups.isFirstRun()) await popups.seed(notices.filter((task) => task.done).map((task) => task.id));
    if (announced.isFirstRun()) {
      await announced.seed(tasks.filter((task) => isSystemNotice(task) && task.done).map((task) => task.id));
    }
    const { suppressedIds } = collapseSameDayMaintenanceNotices(notices.filter((task) => !isStale(task)));
    const settled = [...notices.filter(isStale).map((task) => task.id), ...suppressedIds];
    const fresh = settled.filter((id) => !popups.has(id));
    for (const id of fresh) popups.note(id);
    if (fresh.length > 0) await popups.save();
    // A newer list, or a sign-out, came while this one was being noted.
    if (latest !== tasks) return;
    present();
    for (const task of tasks) if (isSystemNotice(task) && !isStale(task)) scheduleAnnouncementFallback(task);
  }

  return {
    current,
    async load() {
      await Promise.all([popups.load(), announced.load()]);
      loaded = true;
      if (latest) await process(latest);
    },
    async takeTasks(tasks: Task[]) {
      latest = tasks;
      if (loaded) await process(tasks);
    },
    /** The user has met this task in a notification. */
    async markNotificationShown(taskId: string) {
      cancelTimer(taskId);
      if (announced.has(taskId)) return;
      announced.note(taskId);
      await announced.save();
    },
    /** True when the notice was the one on screen; the next one then takes its place. */
    dismiss(task: Task): boolean {
      const activeId = current.get().task?.id ?? null;
      if (!canMarkNoticePopupRead({ activeId, dismissedId: task.id })) return false;
      popups.note(task.id);
      void popups.save();
      current.set({ task: null, pending: 0 });
      present();
      return true;
    },
    cancelAnnouncements() {
      for (const taskId of [...timers.keys()]) cancelTimer(taskId);
    },
    /** Signed out: the notices of that account leave the screen, what this device has shown stays noted. */
    reset() {
      latest = null;
      current.set({ task: null, pending: 0 });
    },
  };
}

export type NoticeCentre = ReturnType<typeof createNoticeCentre>;
