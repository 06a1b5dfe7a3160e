/*
 * Turns the loose data of a tapped notification into one typed destination. The kind picks the
 * branch; `text` and `finite` then reduce each field to a usable value or undefined. Receipts are
 * handed to `receiptReminderDestination`, which also needs the date of the notification.
 */
import { isRecord } from '@/core/text';
import { type BookkeepingReceiptRoute, receiptReminderDestination } from './receiptRoute';

/** Where a tapped notification leads. */
export type NotificationDestination =
  | { kind: 'task'; taskId: string }
  | { kind: 'focus'; sessionId?: string }
  | { kind: 'schedule'; eventId?: string; occurrenceStartAt?: number }
  | { kind: 'bookkeeping_receipt'; userId: string; route: BookkeepingReceiptRoute }
  | { kind: 'none' };

export const taskNotificationData = (taskId: string) => ({ kind: 'task', taskId });

/**
 * A number is not turned into text, so a numeric `taskId` leads nowhere.
 */
const text = (value: unknown) => (typeof value === 'string' && value.trim()) || undefined;

function finite(value: unknown): number | undefined {
  // `Number` would turn both a blank string and null into 0, a real moment in 1970. Here they
  // become NaN and then undefined, while `'17'` gives 17.
  const number = typeof value === 'string' && value.trim() === '' ? Number.NaN : Number(value ?? Number.NaN);
  return Number.isFinite(number) ? number : undefined;
}

/** Reads the data that a notification carries. Anything can be in there, so whatever is not understood leads nowhere. */
export function resolveNotificationDestination(data: unknown, date = Number.NaN): NotificationDestination {
  // Left out, `date` is NaN, and a receipt then leads nowhere; the other kinds don't look at it.
  const nowhere = { kind: 'none' } as const;
  if (!isRecord(data)) return nowhere;
  if (data.kind === 'bookkeeping_receipt') {
    const receipt = receiptReminderDestination(data, date);
    return receipt ? { kind: 'bookkeeping_receipt', ...receipt } : nowhere;
  }
  if (data.kind === 'task') {
    const taskId = text(data.taskId);
    return taskId ? { kind: 'task', taskId } : nowhere;
  }
  if (data.kind === 'focus_complete' || data.kind === 'focus_active') {
    // Without a session id this still leads to the focus, unlike a task without its id.
    return { kind: 'focus', sessionId: text(data.sessionId) };
  }
  // Data may name the schedule under `type` or under `kind`.
  if (data.type === 'schedule' || data.kind === 'schedule') {
    return { kind: 'schedule', eventId: text(data.eventId), occurrenceStartAt: finite(data.occurrenceStartAt) };
  }
  return nowhere;
}
