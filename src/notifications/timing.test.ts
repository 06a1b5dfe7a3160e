/*
 * These tests pin down how far ahead of its due time a plan is reminded of, and where a time lands
 * that falls into quiet hours. Both are driven by tables: a span gives a list of leads, and a
 * clock time gives the time it moves to. The last test fixes the time zone, because the quiet
 * hours are read from the local clock.
 */
import { describe, expect, it, vi } from 'vitest';
import { DEFAULT_REMINDER_PREFS, type ReminderPrefs } from '@/contracts/reminders';
import { computeReminderLeadMs, getReminderSchedule, shiftOutOfQuietHours } from './timing';

const SECOND = 1000;
const MINUTE = 60 * SECOND;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

it.each([
  ['due before it was made', -HOUR, [0]],
  ['an hour', HOUR, [0]],
  ['a little more', HOUR + 1, [30 * MINUTE, 0]],
  ['six hours', 6 * HOUR, [30 * MINUTE, 0]],
  ['a day', DAY, [HOUR, 0]],
  ['a day and half a minute: not within a minute of its making', DAY + 30 * SECOND, [DAY - 30 * SECOND, 0]],
  ['three days and ten seconds', 3 * DAY + 10 * SECOND, [3 * DAY - 50 * SECOND, 0]],
  ['a month', 30 * DAY, [7 * DAY, 0]],
])('reminds ahead of a plan with this time left: %s', (_, span, schedule) => {
  // With a day and 30 seconds left, the lead would be a whole day, but it is cut to the span less
  // one minute, which gives a day less 30 seconds.
  expect(getReminderSchedule(span)).toEqual(schedule);
  // A schedule of one entry holds just the due time itself, which stands for a lead of 0.
  expect(computeReminderLeadMs(span)).toBe(schedule.length > 1 ? schedule[0] : 0);
});

describe('quiet hours', () => {
  const night = DEFAULT_REMINDER_PREFS;
  const noon: ReminderPrefs = { ...night, quietStart: '12:00', quietEnd: '14:00' };
  it.each<[string, ReminderPrefs, string, string]>([
    ['before midnight', night, '2026-03-05T23:30', '2026-03-06T08:00'],
    ['after midnight', night, '2026-03-05T06:15', '2026-03-05T08:00'],
    ['at their start', night, '2026-12-31T22:00', '2027-01-01T08:00'],
    ['at their end', night, '2026-03-05T08:00', '2026-03-05T08:00'],
    ['a minute too early', night, '2026-03-05T21:59', '2026-03-05T21:59'],
    ['at noon', noon, '2026-03-05T13:00', '2026-03-05T14:00'],
    ['after noon', noon, '2026-03-05T14:00', '2026-03-05T14:00'],
    ['that are written loosely', { ...night, quietEnd: ' 8:05 ' }, '2026-03-05T02:00', '2026-03-05T08:05'],
    ['that are off', { ...night, quietEnabled: false }, '2026-03-05T02:00', '2026-03-05T02:00'],
    ['without length', { ...night, quietEnd: '22:00' }, '2026-03-05T22:00', '2026-03-05T22:00'],
    ['with an hour that is none', { ...night, quietStart: '25:00' }, '2026-03-05T02:00', '2026-03-05T02:00'],
    ['with half a minute', { ...night, quietEnd: '8:5' }, '2026-03-05T02:00', '2026-03-05T02:00'],
  ])('%s', (_, prefs, time, moved) => {
    // The times in the table carry no offset, so they are parsed as local time and the cases hold
    // in whatever zone the tests run.
    expect(shiftOutOfQuietHours(Date.parse(time), prefs)).toBe(Date.parse(moved));
  });

  it('are those of the phone, wherever it is and also in the night in which clocks change', () => {
    vi.stubEnv('TZ', 'America/New_York');
    const evening = Date.parse('2026-03-07T23:00:00-05:00');
    // Clocks go forward in this night, so 23:00 to 08:00 is eight hours and not nine. Adding a
    // fixed duration would miss the mark.
    expect(shiftOutOfQuietHours(evening, night)).toBe(Date.parse('2026-03-08T08:00:00-04:00'));
    // 23:00 at +08:00 is 10:00 in New York, outside the quiet hours, so the time stays.
    expect(shiftOutOfQuietHours(Date.parse('2026-03-07T23:00:00+08:00'), night)).toBe(
      Date.parse('2026-03-07T23:00:00+08:00'),
    );
  });
});
