/*
 * Checks `nextFireTime` against a fixed moment. It reads local hours while the expected times
 * carry +08:00, so the daily and weekly cases need a local time of +08:00.
 */
import { expect, it } from 'vitest';
import { nextFireTime } from './notificationSchedule';
import type { NotificationTrigger } from './notifications.types';

const at = (text: string) => new Date(`${text}+08:00`).getTime();
/** A Tuesday. */
const now = at('2026-03-10T20:00:00');

it.each<[string, NotificationTrigger, string | null]>([
  ['what came due while nobody looked', { kind: 'after', seconds: 60 }, null],
  ['later today', { kind: 'daily', hour: 20, minute: 1 }, '2026-03-10T20:01:00'],
  ['this very minute', { kind: 'daily', hour: 20, minute: 0 }, '2026-03-11T20:00:00'],
  ['next Sunday', { kind: 'weekly', weekday: 1, hour: 8, minute: 0 }, '2026-03-15T08:00:00'],
  ['next week', { kind: 'weekly', weekday: 3, hour: 8, minute: 0 }, '2026-03-17T08:00:00'],
])('fires %s', (_, trigger, expected) => {
  // Set two minutes before `now`, the 60 second trigger came due a minute ago, hence null.
  expect(nextFireTime(trigger, now - 120_000, now)).toBe(expected && at(expected));
});
