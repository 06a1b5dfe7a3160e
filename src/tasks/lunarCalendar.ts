import { LegalHoliday, LunarDay, LunarFestival, SolarDay, SolarTerm } from 'tyme4ts';
import type { HolidayDay } from '@/contracts/task';

// The one module that knows the calendar library. It is large: only screens and the server import this.

export type LunarDayLabel = {
  /** The short text below a day's number. */
  text: string;
  /** A solar term or a festival falls on the day. */
  highlight: boolean;
  full: string;
  festival?: string;
  jieQi?: string;
};

export type HolidayTable = Readonly<Record<string, HolidayDay>>;

const two = (value: number) => String(value).padStart(2, '0');
const keyOf = (day: SolarDay) => `${day.getYear()}-${two(day.getMonth())}-${two(day.getDay())}`;

function remembered<K, T>(make: (key: K) => T): (key: K) => T {
  const known = new Map<K, T>();
  return (key) => {
    if (!known.has(key)) known.set(key, make(key));
    return known.get(key) as T;
  };
}

/** The terms of a year and the festivals of a lunar one, by their days: the library takes long to find them day by day. */
const termsOf = remembered((year: number) => {
  const terms = Array.from({ length: 24 }, (_, at) => SolarTerm.fromIndex(year, at + 1));
  return new Map(terms.map((term) => [keyOf(term.getSolarDay()), term.getName()]));
});
const festivalsOf = remembered((lunarYear: number) => {
  // The first of two on one day is entered last and so stays.
  const festivals = LunarFestival.NAMES.map((_, at) => LunarFestival.fromIndex(lunarYear, at)).reverse();
  return new Map(festivals.flatMap((one) => (one ? [[keyOf(one.getDay().getSolarDay()), one.getName()]] : [])));
});

function labelOf(dayKey: string): LunarDayLabel {
  try {
    const [year, month, date] = dayKey.split('-').map(Number);
    const day = SolarDay.fromYmd(year, month, date).getLunarDay();
    const lunarMonth = day.getLunarMonth().getName();
    const jieQi = termsOf(year).get(dayKey);
    const festival = festivalsOf(day.getYear()).get(dayKey);
    return {
      text: jieQi ?? festival ?? (day.getDay() === 1 ? lunarMonth : day.getName()),
      highlight: Boolean(jieQi ?? festival),
      full: `农历${lunarMonth}${day.getName()}`,
      ...(festival && { festival }),
      ...(jieQi && { jieQi }),
    };
  } catch {
    return { text: '', highlight: false, full: '' };
  }
}

/** What the lunar calendar says of a day. Every drawing asks for every day that it shows. */
export const lunarOf = remembered(labelOf);

/** The seven festivals that bring days off, each on its own day. */
export function publicFestivals(year: number): HolidayTable {
  const lunar = (month: number, day: number) => keyOf(LunarDay.fromYmd(year, month, day).getSolarDay());
  const days = {
    [`${year}-01-01`]: '元旦',
    [lunar(1, 1)]: '春节',
    [keyOf(SolarTerm.fromName(year, '清明').getSolarDay())]: '清明节',
    [`${year}-05-01`]: '劳动节',
    [lunar(5, 5)]: '端午节',
    [lunar(8, 15)]: '中秋节',
    [`${year}-10-01`]: '国庆节',
  };
  return Object.fromEntries(Object.entries(days).map(([day, name]) => [day, { name, isOffDay: true }]));
}

/** The days off and the working days that make up for them; before they are published, the festivals alone. */
export const publicHolidays = remembered((year: number): HolidayTable => {
  const table: Record<string, HolidayDay> = {};
  try {
    for (let day = LegalHoliday.fromYmd(year, 1, 1); day?.getDay().getYear() === year; day = day.next(1)) {
      table[keyOf(day.getDay())] = { name: day.getName(), isOffDay: !day.isWork() };
    }
    return Object.keys(table).length > 0 ? table : publicFestivals(year);
  } catch {
    return table;
  }
});
