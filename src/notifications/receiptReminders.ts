/*
 * Defines what is kept of an account's receipt reminders and turns one wish into a daily
 * notification. Kept text goes through `readDocument`, which never throws, and then through the
 * validator, so damaged entries drop out instead of reaching the phone. `buildReceiptReminderPlan`
 * checks its input again, moves the time out of the quiet hours and notes whether that crossed
 * midnight. `receiptReminderDestination` later reads the plan's `data` to find the day that the
 * receipt is about.
 */
import { DEFAULT_REMINDER_PREFS, type ReminderPrefs, readReminderPrefs } from '@/contracts/reminders';
import type { AccountData } from '@/core/account';
import { isTimeOfDay } from '@/core/days';
import { isRecord } from '@/core/text';
import { validReceiptReminderId } from './receiptRoute';
import { shiftOutOfQuietHours } from './timing';

/**
 * None of the patterns in `reminderSets.ts` match this prefix, so `withdrawReminders` leaves these
 * notifications alone.
 */
export const RECEIPT_REMINDER_PREFIX = 'bookkeeping-receipt:';
export const MOST_RECEIPT_REMINDERS = 20;

/** Whether and when a book's receipt of the day is offered. */
export type ReceiptReminderPreference = {
  bookId: string;
  enabled: boolean;
  /** HH:MM */
  time: string;
  /** When it was switched on; 0 while it is off. */
  enabledAt: number;
};

/** One book's daily notification. */
export type ReceiptReminderPlan = {
  identifier: string;
  hour: number;
  minute: number;
  data: {
    kind: 'bookkeeping_receipt';
    userId: string;
    bookId: string;
    /** -1 when quiet hours have moved it past midnight: it is about the day before. */
    sourceDayOffset: 0 | -1;
    /**
     * Goes along so that a tap on a notification dated before this moment leads nowhere.
     */
    enabledAt: number;
  };
};

export const validReceiptReminderTime = isTimeOfDay;

export const defaultReceiptReminder = (bookId: string): ReceiptReminderPreference => ({
  bookId,
  enabled: false,
  time: '22:00',
  enabledAt: 0,
});

/**
 * Encoding the id keeps a `:` or `/` in it from looking like a part of the key.
 */
export const receiptReminderStorageKey = (userId: string) =>
  `norvane.bookkeeping.receipt-reminders.v1:${encodeURIComponent(userId)}`;
export const receiptReminderData: AccountData = {
  name: 'receipt reminders',
  keys: (accountId) => [receiptReminderStorageKey(accountId)],
};

export function isReceiptReminderPreference(value: unknown): value is ReceiptReminderPreference {
  if (!isRecord(value)) return false;
  const { bookId, enabled, time, enabledAt } = value;
  // On needs a positive moment; off passes with 0 and also with an older moment still in place.
  const sinceWhen = Number.isSafeInteger(enabledAt) && (enabledAt as number) >= 0 && !(enabled && enabledAt === 0);
  return validReceiptReminderId(bookId) && typeof enabled === 'boolean' && validReceiptReminderTime(time) && sinceWhen;
}

function readDocument(text: string | null): { version?: unknown; books?: unknown; quietPrefs?: unknown } {
  try {
    // Null becomes an empty string, which is no JSON, so it ends in the catch like any broken
    // text.
    const document: unknown = JSON.parse(text ?? '');
    return isRecord(document) ? document : {};
  } catch {
    return {};
  }
}

export function parseReceiptReminderPreferences(text: string | null): ReceiptReminderPreference[] {
  const { version, books } = readDocument(text);
  // Counted before the filter: 21 entries give an empty list even if some of them are invalid.
  if (version !== 1 || !Array.isArray(books) || books.length > MOST_RECEIPT_REMINDERS) return [];
  const found = new Map<string, ReceiptReminderPreference>();
  for (const book of books.filter(isReceiptReminderPreference)) {
    const { bookId, enabled, time, enabledAt } = book;
    // The first entry of a book wins, and copying the four fields leaves behind whatever else was
    // kept with them.
    if (!found.has(bookId)) found.set(bookId, { bookId, enabled, time, enabledAt });
  }
  return [...found.values()];
}

/** The quiet hours that were kept beside the books. */
export function parseReceiptReminderQuietPrefs(text: string | null): ReminderPrefs | null {
  const prefs = readReminderPrefs(readDocument(text).quietPrefs);
  // Null rather than the defaults, so that the caller can tell that nothing usable was kept.
  return prefs && validReceiptReminderTime(prefs.quietStart) && validReceiptReminderTime(prefs.quietEnd) ? prefs : null;
}

/** Any day does to see where quiet hours move a time to. */
const REFERENCE_DAY = '2026-01-15';

export function buildReceiptReminderPlan(
  userId: string,
  preference: ReceiptReminderPreference,
  prefs: ReminderPrefs = DEFAULT_REMINDER_PREFS,
): ReceiptReminderPlan | null {
  if (!validReceiptReminderId(userId) || !isReceiptReminderPreference(preference) || !preference.enabled) return null;
  const { bookId, time, enabledAt } = preference;
  // Without a zone the text is read as local time, which is what `getHours` and `getDate` give
  // back below.
  const asked = new Date(`${REFERENCE_DAY}T${time}`);
  const moved = new Date(shiftOutOfQuietHours(asked.getTime(), prefs));
  // With quiet hours until 8:00, 22:00 on the 15th moves to the 16th and gives -1; 07:30 stays on
  // the 15th and gives 0.
  const sourceDayOffset = moved.getDate() === asked.getDate() ? 0 : -1;
  return {
    identifier: `${RECEIPT_REMINDER_PREFIX}${userId}:${bookId}`,
    hour: moved.getHours(),
    minute: moved.getMinutes(),
    data: { kind: 'bookkeeping_receipt', userId, bookId, sourceDayOffset, enabledAt },
  };
}
