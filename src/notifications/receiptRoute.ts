/*
 * Decides which days and which book a receipt opens on, from a link or from a tapped reminder.
 * Both ways end in `parseBookkeepingReceiptRoute`, so the same checks on dates, span and ids hold
 * for each. Whatever fails a check gives null for the whole route; nothing is repaired or left
 * half filled.
 */
import { localDayKey } from '@/core/days';
import { QUICK_LINK_BASE } from '@/core/links';
import { isRecord } from '@/core/text';

const DAY_MS = 24 * 60 * 60 * 1000;
/**
 * Counts the days between the two dates: 2026-01-01 to 2027-01-01 is 365 and still passes.
 */
const LONGEST_SPAN_DAYS = 365;
const LONGEST_LINK = 800;
export const RECEIPT_LINK_PREFIX = `${QUICK_LINK_BASE}bookkeeping-receipt`;

/** Which days of which book the life receipt opens on. */
export type BookkeepingReceiptRoute = {
  bookId?: string;
  receiptFromDate: string;
  receiptToDate: string;
  receiptRequestId: string;
};

/**
 * The first character must be a letter or digit and slashes are out, so `../b` and the empty
 * string both fail.
 */
const isId = (value: unknown, longest: number): value is string =>
  typeof value === 'string' && value.length <= longest && /^[A-Za-z0-9][A-Za-z0-9._:-]*$/u.test(value);
export const validReceiptReminderId = (value: unknown): value is string => isId(value, 128);

export function receiptDateIsValid(value: unknown): value is string {
  if (typeof value !== 'string' || !/^20\d{2}-\d{2}-\d{2}$/u.test(value)) return false;
  const date = new Date(`${value}T00:00:00Z`);
  // 2026-02-30 has the right shape. Whether the engine refuses it or rolls it over into March, it
  // doesn't come back as the same text.
  return !Number.isNaN(date.getTime()) && date.toISOString().startsWith(value);
}

export function parseBookkeepingReceiptRoute(value: unknown): BookkeepingReceiptRoute | null {
  if (!isRecord(value)) return null;
  const { bookId, receiptFromDate, receiptToDate, receiptRequestId } = value;
  if (!receiptDateIsValid(receiptFromDate) || !receiptDateIsValid(receiptToDate)) return null;
  // Dates without a time are read as UTC, so a change of the clocks can't bend the division. A
  // single day gives 0.
  const span = (Date.parse(receiptToDate) - Date.parse(receiptFromDate)) / DAY_MS;
  if (span < 0 || span > LONGEST_SPAN_DAYS || !isId(receiptRequestId, 192)) return null;
  // A bad book refuses the route, while a missing one is allowed.
  if (bookId !== undefined && !validReceiptReminderId(bookId)) return null;
  return { ...(bookId === undefined ? {} : { bookId }), receiptFromDate, receiptToDate, receiptRequestId };
}

export function parseBookkeepingReceiptLink(url: string): BookkeepingReceiptRoute | null {
  const prefix = `${RECEIPT_LINK_PREFIX}?`;
  if (!url.startsWith(prefix) || url.length > LONGEST_LINK || url.includes('#')) return null;
  const entries = [...new URLSearchParams(url.slice(prefix.length))];
  const known = ['bookId', 'receiptFromDate', 'receiptToDate', 'receiptRequestId'];
  const names = new Set(entries.map(([name]) => name));
  // A name given twice makes the set smaller than the list. `Object.fromEntries` would quietly
  // keep the last one.
  if (names.size !== entries.length || [...names].some((name) => !known.includes(name))) return null;
  return parseBookkeepingReceiptRoute(Object.fromEntries(entries));
}

/** Where a tapped receipt reminder leads: the day it was about, in the book it was set for. */
export function receiptReminderDestination(
  data: unknown,
  date: number,
): { userId: string; route: BookkeepingReceiptRoute } | null {
  if (!isRecord(data) || data.kind !== 'bookkeeping_receipt' || !Number.isFinite(date)) return null;
  const { userId, bookId, sourceDayOffset, enabledAt } = data;
  if (
    !validReceiptReminderId(userId) ||
    !validReceiptReminderId(bookId) ||
    (sourceDayOffset !== 0 && sourceDayOffset !== -1)
  )
    return null;
  // A notification from before the reminder was last switched on belongs to an older wish.
  if (!Number.isSafeInteger(enabledAt) || (enabledAt as number) <= 0 || date < (enabledAt as number)) return null;
  const source = new Date(date);
  // A reminder that comes at 8:00 on 5 March with -1 is about 4 March. `setDate` also steps back
  // over the start of a month.
  source.setDate(source.getDate() + sourceDayOffset);
  const day = localDayKey(source.getTime());
  const route = parseBookkeepingReceiptRoute({
    bookId,
    receiptFromDate: day,
    receiptToDate: day,
    receiptRequestId: `receipt:${bookId}:${day}`,
  });
  // The day can still be refused, for instance when `date` lies outside the years 2000 to 2099.
  return route && { userId, route };
}
