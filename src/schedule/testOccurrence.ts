/*
 * Builds a complete occurrence for tests, in which any field can be replaced.
 */
import type { ScheduleOccurrence } from '@/contracts/schedule';

/** A lesson on Monday 2 March 2026 at eight. */
export function testOccurrence(change: Partial<ScheduleOccurrence> = {}): ScheduleOccurrence {
  // The id, the end 90 minutes later and the original start all follow a changed start, unless
  // they are given too.
  const startAt = change.startAt ?? new Date(2026, 2, 2, 8).getTime();
  return {
    occurrenceId: `e1-${startAt}`,
    eventId: 'e1',
    bookId: 'b1',
    bookName: '我的课程表',
    kind: 'course',
    title: '病理学',
    color: '#4F7CAC',
    startAt,
    endAt: startAt + 90 * 60_000,
    originalStartAt: startAt,
    allDay: false,
    location: 'A201',
    reminders: [20],
    links: {},
    isCancelled: false,
    isException: false,
    ...change,
  };
}
