/*
 * Turns plans and lessons into calendar events and passes them to the phone's calendar bridge.
 * Both kinds go through upsertSystemCalendarEvent, which checks for the bridge first, then for the
 * permission, and only then writes. Each event is named by a source key built from the id of its
 * plan or occurrence, and the same key is used to delete a plan's event. Failures that the bridge
 * reports come back as plain strings, which the plan handover narrows to a few kinds.
 */
import type { ScheduleOccurrence } from '@/contracts/schedule';
import type { ReminderDelivery, Task, TaskRepeat } from '@/contracts/task';
import { type CalendarIntent, calendarIntent } from '@/native/calendarIntent';
import { calendarPermission } from '@/native/calendarPermission';
import type { CalendarPermission } from '@/native/calendarPermission.types';

/**
 * A plan has a due time but no length, and an event needs an end: a plan due at 13:00 is entered
 * until 13:30.
 */
const PLAN_MS = 30 * 60_000;
const PLAN_NOTE = '由澄屿·珀珀计划创建。后续在澄屿修改、完成或删除时，会同步更新本安装创建的对应日程。';
const OCCURRENCE_NOTE = '由澄屿·珀珀日程创建，可在澄屿或系统日历中查看。';

/** Under which the phone keeps an event that this installation made. */
export type SystemCalendarSourceKey = `task:${string}` | `schedule:${string}`;

export type SystemCalendarEventRequest = {
  sourceKey: SystemCalendarSourceKey;
  title: string;
  startAt: number;
  endAt: number;
  allDay?: boolean;
  location?: string | null;
  description?: string | null;
  /** Such as FREQ=WEEKLY. */
  rrule?: string | null;
  defaultReminderMinutes?: number;
  /** Asks the user for the calendar where that is needed. */
  requestPermission?: boolean;
};

export type TaskReminderHandoffResult =
  | { kind: 'none' | 'app_notification_ready' | 'calendar_permission_required' | 'unavailable' }
  | { kind: 'calendar_saved'; operation: 'created' | 'updated' };

/**
 * The phone's calendar, into which plans and lessons can be handed over. It is never read: the app only writes and
 * deletes events of its own. Without the phone's module every answer is "unavailable".
 */
export function createSystemCalendar(bridge: CalendarIntent | null, permission: CalendarPermission) {
  // The user is asked only when the permission is not held already. A refusal is an ordinary
  // answer here, not an error.
  async function requestSystemCalendarPermission(): Promise<'granted' | 'denied' | 'unavailable'> {
    if (!bridge) return 'unavailable';
    return (await permission.granted()) || (await permission.request()) ? 'granted' : 'denied';
  }

  /** "created", "updated", "permission_required", "unavailable", or what else the phone says of a failure. */
  async function upsertSystemCalendarEvent(event: SystemCalendarEventRequest): Promise<string> {
    if (!bridge) return 'unavailable';
    // Without requestPermission no question appears; a missing permission just ends the write as
    // permission_required.
    const allowed = event.requestPermission
      ? (await requestSystemCalendarPermission()) === 'granted'
      : await permission.granted();
    if (!allowed) return 'permission_required';
    // The bridge takes its arguments by position, so their order matters. Missing texts become
    // null, and the minutes are made whole and not negative: 12.6 becomes 13, -5 becomes 0.
    return bridge.upsertEvent(
      event.sourceKey,
      event.title,
      event.startAt,
      event.endAt,
      event.allDay ?? false,
      event.location ?? null,
      event.description ?? null,
      event.rrule ?? null,
      Math.max(0, Math.round(event.defaultReminderMinutes ?? 0)),
    );
  }

  // Checks the permission but does not ask for it. Without it the caller gets permission_required
  // and the bridge is not called.
  async function deleteSystemCalendarEvent(sourceKey: SystemCalendarSourceKey): Promise<string> {
    if (!bridge) return 'unavailable';
    return (await permission.granted()) ? bridge.deleteEvent(sourceKey) : 'permission_required';
  }

  return {
    getSystemCalendarBridge: () => bridge,
    getSystemCalendarPermissionGranted: async () => bridge !== null && permission.granted(),
    requestSystemCalendarPermission,
    upsertSystemCalendarEvent,
    deleteSystemCalendarEvent,
    openSystemCalendarApp: async () => (await bridge?.openCalendarApp()) ?? false,

    /** Hands a saved plan to whatever is to remind of it. */
    async handoffTaskReminder(task: Task): Promise<TaskReminderHandoffResult> {
      const { id, description, dueAt, repeat, reminderDelivery } = task;
      // A due time of 0 counts as none. An event written earlier is not removed here; that takes
      // deleteTaskFromSystemCalendar.
      if (task.done || !dueAt) return { kind: 'none' };
      if (reminderDelivery === 'app_notification') return { kind: 'app_notification_ready' };
      if (reminderDelivery !== 'system_calendar' && reminderDelivery !== 'system_alarm') return { kind: 'none' };
      // The key depends on the plan's id alone, so a later handover names the same event even if
      // title, time or repeat have changed. A yearly plan gets FREQ=YEARLY, and as no minutes are
      // given, the reminder is set to 0.
      const result = await upsertSystemCalendarEvent({
        sourceKey: `task:${id}`,
        title: description,
        startAt: dueAt,
        endAt: dueAt + PLAN_MS,
        description: PLAN_NOTE,
        rrule: repeat === 'none' ? null : `FREQ=${repeat.toUpperCase()}`,
        requestPermission: true,
      });
      // Any other answer of the bridge, such as no_account, is reported as unavailable.
      if (result === 'created' || result === 'updated') return { kind: 'calendar_saved', operation: result };
      return { kind: result === 'permission_required' ? 'calendar_permission_required' : 'unavailable' };
    },
    deleteTaskFromSystemCalendar: (taskId: string) => deleteSystemCalendarEvent(`task:${taskId}`),

    upsertScheduleOccurrenceInSystemCalendar(occurrence: ScheduleOccurrence): Promise<string> {
      const { occurrenceId, title, startAt, endAt, allDay, location, reminders } = occurrence;
      const { note, teacher, department, position } = occurrence;
      // Parts that are missing or empty are filtered out before joining, so only the closing line
      // is sure to be there.
      const lines = [
        note,
        teacher && `教师：${teacher}`,
        department && `科室：${department}`,
        position && `岗位：${position}`,
        OCCURRENCE_NOTE,
      ];
      // Each occurrence gets an event of its own, hence no repeat rule. Only the first of its
      // reminders is passed on: 20 and 60 give 20, an empty list gives 0.
      return upsertSystemCalendarEvent({
        sourceKey: `schedule:${occurrenceId}`,
        title,
        startAt,
        endAt,
        allDay,
        location,
        description: lines.filter(Boolean).join('\n'),
        defaultReminderMinutes: reminders[0],
        requestPermission: true,
      });
    },

    /** How a plan reminds when its owner has not said so. Only plans with a time do. */
    recommendedReminderDelivery(
      dueAt: number | null | undefined,
      _repeat?: TaskRepeat,
      _now?: number,
    ): ReminderDelivery {
      // Without the calendar module a plan with a time falls back to the app's own notifications.
      // The permission plays no part in this choice.
      if (!dueAt) return 'none';
      return bridge ? 'system_calendar' : 'app_notification';
    },
  };
}

/**
 * These can be taken out of their object because none of them uses this; they share the bridge and
 * the permission through the closure.
 */
export const {
  getSystemCalendarBridge,
  getSystemCalendarPermissionGranted,
  requestSystemCalendarPermission,
  upsertSystemCalendarEvent,
  deleteSystemCalendarEvent,
  openSystemCalendarApp,
  handoffTaskReminder,
  deleteTaskFromSystemCalendar,
  upsertScheduleOccurrenceInSystemCalendar,
  recommendedReminderDelivery,
} = createSystemCalendar(calendarIntent, calendarPermission);

const DELIVERY_LABELS: Partial<Record<string, string>> = {
  system_alarm: '系统日历（旧计划兼容）',
  system_calendar: '系统日历（自动同步）',
  app_notification: '仅保存 + 澄屿普通通知',
  needs_choice: '请选择提醒方式',
};
/**
 * Both 'none' and undefined have no entry in the table and read as 不提醒, as would a value the table
 * does not know.
 */
export const reminderDeliveryLabel = (delivery: ReminderDelivery | undefined): string =>
  DELIVERY_LABELS[delivery ?? ''] ?? '不提醒';
