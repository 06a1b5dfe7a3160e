/*
 * Runs one sample course through occurrencesOf under each kind of repeat rule, then with a moved
 * and a cancelled lesson. Times go in with an explicit +08:00 and come out shifted by the same
 * amount, so the machine's time zone doesn't matter.
 */
import { expect, test } from 'vitest';
import type { SchedulePlan } from '@/contracts/schedule';
import { occurrencesOf } from './occurrences';

const at = (text: string) => Date.parse(`${text}+08:00`);
/**
 * Adding eight hours makes toISOString print the UTC+8 clock; the slice leaves month, day, hour
 * and minute.
 */
const shown = (event: SchedulePlan, from: string, to: string, exceptions: Parameters<typeof occurrencesOf>[1] = []) =>
  occurrencesOf(event, exceptions, at(from), at(to))
    .map(({ startAt }) => new Date(startAt + 8 * 3600_000).toISOString().slice(5, 16))
    .sort();

const course: SchedulePlan = {
  startAt: at('2026-02-24T08:00'),
  endAt: at('2026-02-24T09:30'),
  repeatMode: 'weekly',
  recurrence: {
    weekAnchorAt: at('2026-02-23T00:00'),
    weekdays: [2, 4],
    weekParity: 'all',
    weekNumbers: [],
    intervalWeeks: 1,
    until: at('2026-03-15T23:59:59'),
  },
};
const only = (change: object): SchedulePlan =>
  ({ ...course, recurrence: { ...course.recurrence, ...change } }) as SchedulePlan;

// Week 1 is that of Monday 23 February, so the one even week before the end is 2 to 8 March. The
// rotation has no end and runs past 15 March; 20 March is day 24, again a working day, but its
// 08:00 start lies beyond the range.
test.each<[string, SchedulePlan, string[]]>([
  ['each week until the semester ends', course, ['02-24', '02-26', '03-03', '03-05', '03-10', '03-12']],
  ['even weeks', only({ weekParity: 'even' }), ['03-03', '03-05']],
  ['chosen weeks', only({ weekNumbers: [1, 3] }), ['02-24', '02-26', '03-10', '03-12']],
  ['once', { ...course, repeatMode: 'none' } as SchedulePlan, ['02-24']],
  [
    'two of four days',
    { ...course, repeatMode: 'rotation', recurrence: { cycleLengthDays: 4, activeCycleDays: [0, 1] } },
    ['02-24', '02-25', '02-28', '03-01', '03-04', '03-05', '03-08', '03-09', '03-12', '03-13', '03-16', '03-17'],
  ],
])('%s', (_, event, days) => {
  expect(shown(event, '2026-02-01T00:00', '2026-03-20T00:00')).toEqual(days.map((day) => `${day}T08:00`));
});

test('a lesson moved to another week is found there and not where it was', () => {
  const moved = {
    id: 'x',
    originalStartAt: at('2026-03-03T08:00'),
    action: 'override' as const,
    overrideStartAt: at('2026-03-14T10:00'),
    overrideEndAt: at('2026-03-14T11:00'),
  };
  expect(shown(course, '2026-03-02T00:00', '2026-03-04T00:00', [moved])).toEqual([]);
  // 14 March is a Saturday, which the rule never yields, so the lesson is found through its
  // exception alone.
  expect(shown(course, '2026-03-14T00:00', '2026-03-15T00:00', [moved])).toEqual(['03-14T10:00']);
});

test('a cancelled lesson stays cancelled when the course moves to another hour', () => {
  const cancelled = { id: 'x', originalStartAt: at('2026-03-03T08:00'), action: 'cancel' as const };
  const later = { ...course, startAt: at('2026-02-24T10:00'), endAt: at('2026-02-24T11:00') };
  // Exceptions match by day, so one made for 08:00 still meets the lesson at 10:00. Cancelled
  // lessons are returned too, with their exception attached.
  const [first, second] = occurrencesOf(later, [cancelled], at('2026-03-02T00:00'), at('2026-03-06T00:00'));
  expect([first.startAt, first.exception, second.exception]).toEqual([at('2026-03-03T10:00'), cancelled, undefined]);
});
