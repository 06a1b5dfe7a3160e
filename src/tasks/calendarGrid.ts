import { shiftDayKey, startOfDayMs } from '@/core/days';

export type CalendarMode = 'month' | 'week';

/** What the calendar shows of one day's plans. */
export type CalendarDayMark = { undone: number; overdue: boolean; done: number };

/** The Sunday on or before a day: weeks run from Sunday to Saturday here. */
export const weekStartOf = (dayKey: string) => shiftDayKey(dayKey, -new Date(startOfDayMs(dayKey)).getDay());

const two = (value: number) => String(value).padStart(2, '0');

/** A month fills six weeks, with days of its neighbours; `month` counts from 0. */
export function calendarDays(mode: CalendarMode, year: number, month: number, selectedKey: string): string[] {
  const first = weekStartOf(mode === 'week' ? selectedKey : `${year}-${two(month + 1)}-01`);
  return Array.from({ length: mode === 'week' ? 7 : 42 }, (_, at) => shiftDayKey(first, at));
}
