/*
 * Tests the dates behind the calendar: day keys in several time zones, lunar names, holidays from
 * three sources and the days a grid shows.
 */
import { describe, expect, it, vi } from 'vitest';
import { localDayKey, shiftDayKey, startOfDayMs } from '@/core/days';
import { calendarDays } from './calendarGrid';
import { createHolidays } from './holidays';
import { type HolidayTable, lunarOf, publicHolidays } from './lunarCalendar';

describe('days on the phone', () => {
  it.each([
    ['Asia/Shanghai', '2026-01-01'],
    ['America/New_York', '2025-12-31'],
    ['Pacific/Auckland', '2026-01-01'],
  ])('begin at its own midnight in %s', (zone, day) => {
    vi.stubEnv('TZ', zone);
    // Midnight in UTC, which is 19:00 on the day before in New York and 13:00 on the same day in
    // Auckland.
    const moment = Date.parse('2026-01-01T08:00:00+08:00');
    expect(localDayKey(moment)).toBe(day);
    expect(localDayKey(startOfDayMs(day))).toBe(day);
    // With the line above, this pins the start of the day to the millisecond.
    expect(localDayKey(startOfDayMs(day) - 1)).toBe(shiftDayKey(day, -1));
  });

  it('are whole days also where clocks change', () => {
    vi.stubEnv('TZ', 'America/New_York');
    // Clocks go back on 1 November, so this week has 169 hours. Adding 7 × 24 hours would end at
    // 23:00 on 6 November.
    expect(shiftDayKey('2026-10-31', 7)).toBe('2026-11-07');
    expect(shiftDayKey('2026-03-08', 1)).toBe('2026-03-09');
  });
});

it.each([
  ['2026-02-17', '春节', '农历正月初一', true],
  ['2026-04-05', '清明', '农历二月十八', true],
  ['2025-07-25', '闰六月', '农历闰六月初一', false],
  ['2026-12-24', '十六', '农历十一月十六', false],
  ['no day', '', '', false],
])('names %s %s', (day, text, full, highlight) => {
  expect(lunarOf(day)).toMatchObject({ text, full, highlight });
});

describe('holidays', () => {
  it('come with their working days once they are published', () => {
    expect(publicHolidays(2026)['2026-02-18']).toEqual({ name: '春节', isOffDay: true });
    expect(publicHolidays(2026)['2026-02-14']).toEqual({ name: '春节', isOffDay: false });
    expect(Object.keys(publicHolidays(2049))).toHaveLength(7);
  });

  it('follow the server, then its last answer, then the app itself', async () => {
    const off = { name: '元旦', isOffDay: true };
    const work = { name: '元旦', isOffDay: false };
    // Plays the stored copy. Both instances share it, so the second finds what the first one
    // wrote.
    const kept: HolidayTable[] = [];
    let answer = async () => ({ days: [{ date: '2026-01-02', ...work }] });
    const begin = () =>
      createHolidays({
        builtIn: () => ({ '2026-01-01': off, '2026-01-02': off }),
        copyOf: () => ({ read: async () => kept.at(-1) ?? null, write: async (table) => void kept.push(table) }),
        ask: () => answer(),
      });
    const merged = { '2026-01-01': off, '2026-01-02': work };

    const online = begin();
    expect(online.holidaysOf(2026)['2026-01-02']).toEqual(off);
    expect(await online.loadHolidays('token', 2026)).toEqual(merged);
    expect(online.holidaysOf(2026)).toEqual(merged);
    // Only the server's own days are stored, without the built-in ones.
    expect(kept).toEqual([{ '2026-01-02': work }]);

    answer = () => Promise.reject(new Error('offline'));
    const offline = begin();
    expect(await offline.loadHolidays('token', 2026)).toEqual(merged);
    answer = async () => ({ days: [{ date: '2026-01-03', ...off }] });
    // A new answer replaces the last one instead of adding to it: 2 January, a working day before,
    // falls back to the built-in day off.
    expect(await offline.loadHolidays('token', 2026)).toMatchObject({ '2026-01-02': off, '2026-01-03': off });
  });
});

// Months count from 0. February 2026 starts on a Sunday and needs no days in front; August starts
// on a Saturday and takes six from July. A week follows the selected day and ignores year and
// month.
it.each([
  ['month', 2026, 1, '2026-02-01', '2026-03-14'],
  ['month', 2026, 7, '2026-07-26', '2026-09-05'],
  ['month', 2026, 11, '2026-11-29', '2027-01-09'],
  ['week', 2026, 11, '2026-12-27', '2027-01-02'],
] as const)('shows the days of a %s of %i from Sunday on', (mode, year, month, first, last) => {
  const days = calendarDays(mode, year, month, '2026-12-31');
  expect([days[0], days.at(-1), days.length]).toEqual([first, last, mode === 'month' ? 42 : 7]);
});
