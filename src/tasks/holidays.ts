import { api } from '@/api';
import type { HolidayDay } from '@/contracts/task';
import { isRecord } from '@/core/text';
import { storedValue } from '@/native/storage';
import { type HolidayTable, publicHolidays } from './lunarCalendar';

/** One year's list of the server, kept for the whole phone. */
type Copy = { read(): Promise<HolidayTable | null>; write(table: HolidayTable): Promise<void> };

type Sources = {
  builtIn(year: number): HolidayTable;
  copyOf(year: number): Copy;
  ask(token: string, year: number): Promise<{ days: readonly ({ date: string } & HolidayDay)[] }>;
};

/** The public holidays of each year: those that the app knows by itself, and over them what the server says. */
export function createHolidays({ builtIn, copyOf, ask }: Sources) {
  const tables = new Map<number, HolidayTable>();
  const answered = new Set<number>();

  function holidaysOf(year: number): HolidayTable {
    const known = tables.get(year) ?? builtIn(year);
    tables.set(year, known);
    return known;
  }

  const adopt = (year: number, newer: HolidayTable) => tables.set(year, { ...builtIn(year), ...newer });

  /** Refreshes a year. Never fails: `holidaysOf` then gives the best that there is. */
  async function loadHolidays(token: string | null, year: number): Promise<HolidayTable | null> {
    if (answered.has(year)) return tables.get(year) ?? null;
    const kept = await copyOf(year)
      .read()
      .catch(() => null);
    let found = kept !== null;
    if (kept) adopt(year, kept);
    try {
      if (token) {
        const { days } = await ask(token, year);
        if (days.length > 0) {
          const told = Object.fromEntries(days.map(({ date, name, isOffDay }) => [date, { name, isOffDay }]));
          adopt(year, told);
          copyOf(year)
            .write(told)
            .catch(() => undefined);
          found = true;
        }
        answered.add(year);
      }
    } catch {
      // The next call asks again.
    }
    return found ? (tables.get(year) ?? null) : null;
  }

  return { holidaysOf, loadHolidays };
}

const isHoliday = (value: unknown): value is HolidayDay =>
  isRecord(value) && typeof value.name === 'string' && typeof value.isOffDay === 'boolean';

function decode(json: unknown): HolidayTable | null {
  if (!isRecord(json)) return null;
  const days = Object.entries(json).filter((entry): entry is [string, HolidayDay] => isHoliday(entry[1]));
  return days.length > 0 ? Object.fromEntries(days) : null;
}

export const { holidaysOf, loadHolidays } = createHolidays({
  builtIn: publicHolidays,
  copyOf: (year) => storedValue({ key: `zp-holidays-${year}`, decode }),
  ask: api.getHolidays,
});
