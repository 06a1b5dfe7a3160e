const DAY_OFFSET_CN = 8 * 60 * 60 * 1000;

/** The calendar day in UTC+8, YYYY-MM-DD, wherever the phone is. */
export function cnDayKey(ms = Date.now()): string {
  return new Date(ms + DAY_OFFSET_CN).toISOString().slice(0, 10);
}

const two = (value: number) => String(value).padStart(2, '0');

/** The calendar day on the phone's own clock, YYYY-MM-DD. */
export function localDayKey(ms = Date.now()): string {
  const date = new Date(ms);
  return `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`;
}

/** 3月4日 */
export function shortDateLabel(ms = Date.now()): string {
  const date = new Date(ms);
  return `${date.getMonth() + 1}月${date.getDate()}日`;
}

/** 09:05 */
export function timeLabel(ms = Date.now()): string {
  const date = new Date(ms);
  return `${two(date.getHours())}:${two(date.getMinutes())}`;
}

/** The same day and time some months later or earlier, held to the last day of a shorter month. */
export function shiftLocalCalendarMonth(date: Date, months: number): Date {
  const shifted = new Date(date);
  shifted.setDate(1);
  shifted.setMonth(shifted.getMonth() + months);
  const lastDay = new Date(shifted.getFullYear(), shifted.getMonth() + 1, 0).getDate();
  shifted.setDate(Math.min(date.getDate(), lastDay));
  return shifted;
}

/** Whether the text is a day that exists, written YYYY-MM-DD. */
export function isCalendarDay(text: string): boolean {
  if (!/^\d{4}-\d{2}-\d{2}$/.test(text)) return false;
  const [year, month, day] = text.split('-').map(Number);
  // A day that does not exist comes back as another one.
  return new Date(Date.UTC(year, month - 1, day)).toISOString().startsWith(text);
}

/** Whether it is a time of day, written HH:MM. */
export const isTimeOfDay = (value: unknown): value is string =>
  typeof value === 'string' && /^(?:[01]\d|2[0-3]):[0-5]\d$/u.test(value);

function dateOf(dayKey: string): Date {
  const [year, month, day] = dayKey.split('-').map(Number);
  return new Date(year, month - 1, day);
}

/** Midnight on the phone's own clock, at which a day written YYYY-MM-DD begins. */
export const startOfDayMs = (dayKey: string): number => dateOf(dayKey).getTime();

/** The day some days later or earlier. */
export function shiftDayKey(dayKey: string, days: number): string {
  const date = dateOf(dayKey);
  // Not by hours: where clocks change, a day can have 23 or 25 of them.
  date.setDate(date.getDate() + days);
  return localDayKey(date.getTime());
}

/** Whole days from one day to another, below 0 when that one came before. */
export const dayKeyDifference = (from: string, to: string): number => (Date.parse(to) - Date.parse(from)) / 86_400_000;

/** The name of the phone's time zone, such as Asia/Shanghai. */
export const localTimeZone = (): string => Intl.DateTimeFormat().resolvedOptions().timeZone;
