import { isCalendarDay } from '@/core/days';

/** Days are written YYYY-MM-DD and months YYYY-MM, so that both compare as texts. */
const two = (value: number) => String(value).padStart(2, '0');
const WEEKDAYS = '日一二三四五六';
const numbersOf = (text: string) => text.split('-').map(Number);

export const monthOf = (day: string) => day.slice(0, 7);

export function shiftMonth(month: string, by: number): string {
  const [year, at] = numbersOf(month);
  const months = year * 12 + at - 1 + by;
  return `${String(Math.floor(months / 12)).padStart(4, '0')}-${two((months % 12) + 1)}`;
}

const weekday = (day: string) => new Date(`${day}T00:00:00Z`).getUTCDay();

/** The days of a month in its weeks, which begin on Monday; null where a week belongs to another month. */
export function weeksOf(month: string): (string | null)[][] {
  const days = Array.from({ length: 31 }, (_, at) => `${month}-${two(at + 1)}`).filter(isCalendarDay);
  const before = (weekday(days[0]) + 6) % 7;
  const cells = [...Array<null>(before).fill(null), ...days];
  return Array.from({ length: Math.ceil(cells.length / 7) }, (_, week) =>
    Array.from({ length: 7 }, (_, at) => cells[week * 7 + at] ?? null),
  );
}

export const monthText = (month: string) => `${numbersOf(month)[0]}年${numbersOf(month)[1]}月`;

/** As a day is read aloud: 2026年9月27日，星期日. */
export const dayText = (day: string) => `${monthText(day)}${numbersOf(day)[2]}日，星期${WEEKDAYS[weekday(day)]}`;
