import type { ReminderDelivery, Task, TaskRepeat } from '@/contracts/task';
import { calendarIntent } from '@/native/calendarIntent';

type HandoffResult =
  | { kind: 'none' | 'app_notification_ready' | 'calendar_permission_required' | 'unavailable' }
  | { kind: 'calendar_saved'; operation: string };

/** What the plan tab asks of the reminders. */
export type PlanReminders = {
  /** What the form for new plans begins with. */
  firstDelivery: ReminderDelivery;
  /** How a plan with this due time will remind, when this was chosen for it. */
  chosenDelivery(choice: ReminderDelivery, dueAt: number | null, repeat: TaskRepeat): ReminderDelivery;
  handoffTaskReminder(task: Task): Promise<HandoffResult>;
  deleteTaskFromSystemCalendar(taskId: string): Promise<string>;
  openSystemCalendarApp(): Promise<boolean>;
  fallbackTaskToOrdinaryNotification(token: string, task: Task): Promise<Task[]>;
  guideReminderPermissions(why: { alarm: boolean; reason: string }): Promise<unknown>;
  syncTaskReminders(tasks: Task[]): Promise<unknown>;
};

const firstDelivery = calendarIntent ? 'system_calendar' : 'app_notification';

export const planReminders: PlanReminders = {
  firstDelivery,
  chosenDelivery: (choice, dueAt) => (dueAt === null ? 'none' : choice === 'needs_choice' ? firstDelivery : choice),
  handoffTaskReminder: async () => ({ kind: 'none' }),
  deleteTaskFromSystemCalendar: async () => 'not_found',
  openSystemCalendarApp: async () => (await calendarIntent?.openCalendarApp()) ?? false,
  fallbackTaskToOrdinaryNotification: async () => [],
  guideReminderPermissions: async () => undefined,
  syncTaskReminders: async () => undefined,
};
