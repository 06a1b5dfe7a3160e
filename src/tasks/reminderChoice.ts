import type { Task } from '@/contracts/task';
import { deriveCategory } from './categories';

/** A plan of one's own that has a time, but nobody has said yet how it is to remind. */
export const needsReminderDeliveryChoice = (task: Task): boolean =>
  !task.done &&
  Boolean(task.dueAt) &&
  (task.reminderDelivery ?? 'needs_choice') === 'needs_choice' &&
  deriveCategory(task) === 'manual_task';

export const pendingReminderChoiceTasks = (tasks: readonly Task[]): Task[] =>
  tasks.filter(needsReminderDeliveryChoice).sort((a, b) => (a.dueAt ?? 0) - (b.dueAt ?? 0));

export const reminderChoiceBannerLabel = (count: number) => `🔔 还有 ${count} 条计划没选提醒方式 · 点此逐条处理`;
