/*
 * Checks how the calendar views cut time into days, weeks and months, and the texts and figures
 * made from that. Expected days are written as local dates, and two tests switch the time zone to
 * show where local days part from plain hours or from another zone's days.
 */
import { expect, test, vi } from 'vitest';
import { localDayKey } from '@/core/days';
import {
  byLocalDay,
  monthDays,
  occurrenceSubtitle,
  rangeFor,
  rangeTitle,
  scheduleStats,
  shiftCursor,
} from './scheduleDays';
import { testOccurrence } from './testOccurrence';

/**
 * Takes the month counted from 1. Noon keeps the cursor well away from midnight, so an hour gained
 * or lost does not change its day.
 */
const noon = (year: number, month: number, day: number) => new Date(year, month - 1, day, 12).getTime();

test.each<[Parameters<typeof rangeTitle>[0], number, string, string]>([
  ['today', noon(2026, 3, 4), '3月4日 周三', '2026-03-05'],
  ['week', noon(2026, 3, 8), '3月2日 – 3月8日', '2026-03-15'],
  ['week', noon(2026, 12, 31), '12月28日 – 1月3日', '2027-01-07'],
  ['month', noon(2027, 1, 31), '2027年1月', '2027-02-28'],
])('%s of %i is %s, and the next one follows', (view, cursor, title, next) => {
  expect(rangeTitle(view, cursor)).toBe(title);
  expect(localDayKey(shiftCursor(view, cursor, 1))).toBe(next);
});

test('a week ends at midnight where the clocks change on its Sunday', () => {
  vi.stubEnv('TZ', 'America/New_York');
  // These Sundays last 23 and 25 hours in New York. Seven times 24 hours from Monday would end at
  // 01:00 on the next Monday in March and at 23:00 on Sunday in November.
  for (const [month, day] of [
    [3, 8],
    [11, 1],
  ]) {
    const { to } = rangeFor('week', noon(2026, month, day));
    expect(to).toBe(new Date(2026, month - 1, day + 1).getTime());
    expect(rangeTitle('week', noon(2026, month, day))).toMatch(new RegExp(`– ${month}月${day}日$`, 'u'));
  }
});

test.each([
  [noon(2026, 6, 15), '2026-06-01', '2026-07-12'],
  [noon(2026, 3, 1), '2026-02-23', '2026-04-05'],
])('a month begins with the Monday of its first week', (cursor, first, last) => {
  const days = monthDays(cursor);
  expect([days.length, days[0], days[41]]).toEqual([42, first, last]);
});

test('a lesson stands on the day that the phone shows', () => {
  vi.stubEnv('TZ', 'America/New_York');
  // 08:00 at UTC+8 is 19:00 on the evening before in New York, hence 1 March.
  const lesson = testOccurrence({ startAt: Date.parse('2026-03-02T08:00:00+08:00') });
  expect([...byLocalDay([lesson]).keys()]).toEqual(['2026-03-01']);
});

test('counts what takes place', () => {
  const shift = (shiftType: string, day: number, change = {}) =>
    testOccurrence({ kind: 'shift', shiftType, startAt: noon(2026, 3, day), ...change });
  // Both shifts that take place fall on one day, so they make one working day. The cancelled night
  // shift adds to none of the figures.
  const held = [shift('夜班', 2), shift('白班', 2), shift('夜班', 3, { isCancelled: true })];
  expect(scheduleStats(held).map(({ value, label }) => `${value} ${label}`)).toEqual([
    '2 个班次',
    '1 上班天',
    '1 夜班',
    '3 总小时',
  ]);
  expect(scheduleStats([...held, testOccurrence()])[2]).toEqual({ label: '种日程', value: 2 });
  expect(scheduleStats([], 'course')[0].label).toBe('节课程');
  expect(occurrenceSubtitle(testOccurrence({ teacher: '王老师' }))).toBe('08:00–09:30 · A201 · 王老师');
});
