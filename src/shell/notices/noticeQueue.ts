/*
 * Holds the pure rules for what the user meets next: the entry stage after a start, the modal that
 * may open, and the notice that pops up. Nothing here keeps state or reads storage; callers pass
 * in the present facts and get a decision back. The functions that work on lists sort the copies
 * that filter makes, so the caller's array keeps its order.
 */
import type { Task } from '@/contracts/task';
import { localDayKey } from '@/core/days';

export type ProductEntryStage = 'installed_build_entry' | 'settled_entry';

export function resolveProductEntrySessionStage({
  currentBuild,
  lastOpenedBuild,
  storageReadable,
}: {
  currentBuild: string;
  lastOpenedBuild: string | null;
  storageReadable: boolean;
}): ProductEntryStage {
  // Unreadable storage counts as settled, because a null build then says nothing about an earlier
  // opening. When storage is readable, null differs from the current build and gives the installed
  // stage.
  return storageReadable && lastOpenedBuild !== currentBuild ? 'installed_build_entry' : 'settled_entry';
}

/** Who may speak now; nobody speaks before those above have had their say. */
export type ProductModalPhase = 'config_loading' | 'update_available' | 'feature_guide' | 'normal_notice' | 'idle';

export function resolveProductModalPhase(state: {
  configReady: boolean;
  updateAvailable: boolean;
  featureGuidePending: boolean;
  normalNoticePending: boolean;
}): ProductModalPhase {
  if (!state.configReady) return 'config_loading';
  if (state.updateAvailable) return 'update_available';
  if (state.featureGuidePending) return 'feature_guide';
  return state.normalNoticePending ? 'normal_notice' : 'idle';
}

export const isServiceMaintenanceNotice = ({ id, description }: Pick<Task, 'id' | 'description'>) =>
  id.startsWith('maintenance-notice-') || description.trimStart().startsWith('服务器维护现已结束');

type Dated = Pick<Task, 'id' | 'createdAt'>;
/**
 * At equal times the smaller id goes first, so the result does not depend on the order in which
 * the list arrived.
 */
const newestFirst = (a: Dated, b: Dated) => b.createdAt - a.createdAt || (a.id < b.id ? -1 : 1);

/** Of the maintenance notices of one day only the last has anything left to tell. */
export function collapseSameDayMaintenanceNotices<T extends Pick<Task, 'id' | 'description' | 'createdAt'>>(
  tasks: readonly T[],
): { kept: T[]; suppressedIds: string[] } {
  const shownOfDay = new Map<string, T>();
  // With the newest first, the first task met for a day is the one to keep, and later ones find
  // that day taken.
  for (const task of tasks.filter(isServiceMaintenanceNotice).sort(newestFirst)) {
    const day = localDayKey(task.createdAt);
    if (!shownOfDay.has(day)) shownOfDay.set(day, task);
  }
  const isKept = (task: T) => !isServiceMaintenanceNotice(task) || shownOfDay.get(localDayKey(task.createdAt)) === task;
  return {
    kept: tasks.filter(isKept),
    suppressedIds: tasks.filter((task) => !isKept(task)).map((task) => task.id),
  };
}

export type NoticePopupQueue<T> = { active: T | null; pending: number; order: T[] };

/** The newest notice comes first, but the one on screen stays there. */
export function resolveNoticePopupQueue<T extends Pick<Task, 'id' | 'popup' | 'createdAt'>>({
  candidates,
  shownIds,
  activeId,
}: {
  candidates: readonly T[];
  shownIds: ReadonlySet<string>;
  activeId: string | null;
}): NoticePopupQueue<T> {
  const waiting = candidates.filter((task) => task.popup && !shownIds.has(task.id)).sort(newestFirst);
  // The notice on screen goes to the front only while it is still waiting. With b on screen and a
  // newer c, the order is b, c; once b is among the shown ids, c leads.
  const order = [...waiting.filter((task) => task.id === activeId), ...waiting.filter((task) => task.id !== activeId)];
  return { active: order[0] ?? null, pending: Math.max(0, order.length - 1), order };
}

export const canMarkNoticePopupRead = ({ activeId, dismissedId }: { activeId: string | null; dismissedId: string }) =>
  activeId !== null && activeId === dismissedId;
