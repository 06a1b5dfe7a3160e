import type { Task } from '@/contracts/task';

/** Plans of the user's own: no holidays, notices or advice. */
const OWN = ['manual_task', 'soft_plan', 'study_review'];

/** The plan that the home page talks about: the one due first, overdue ones included. */
export function selectUpcomingPlan(tasks: readonly Task[]): Task | null {
  let first: (Task & { dueAt: number }) | null = null;
  for (const task of tasks) {
    const { done, dueAt, popup, link, category } = task;
    if (done || popup || link || !Number.isFinite(dueAt) || (category && !OWN.includes(category))) continue;
    if (!first || (dueAt as number) < first.dueAt) first = { ...task, dueAt: dueAt as number };
  }
  return first;
}
