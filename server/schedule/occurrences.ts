import type { SchedulePlan } from '@/contracts/schedule';

const MINUTE = 60_000;
export const DAY = 24 * 60 * MINUTE;
/** The server's calendar is that of UTC+8. */
export const ZONE = 8 * 60 * MINUTE;

export type Exception = {
  id: string;
  originalStartAt: number;
  action: 'override' | 'cancel';
  overrideStartAt?: number;
  overrideEndAt?: number;
  title?: string;
  location?: string;
  note?: string;
};

/** Days since 1970 on the calendar of UTC+8; day 0 was a Thursday. */
export const dayOf = (at: number) => Math.floor((at + ZONE) / DAY);
export const weekdayOf = (day: number) => (day + 4) % 7;
export const weekOf = (day: number) => Math.floor((day + 3) / 7);

function fallsOn({ startAt, repeatMode, recurrence }: SchedulePlan, day: number): boolean {
  const first = dayOf(startAt);
  if (day < first) return false;
  if (repeatMode === 'none') return day === first;
  if (repeatMode === 'rotation') {
    return recurrence.activeCycleDays.includes((day - first) % recurrence.cycleLengthDays);
  }
  const { weekAnchorAt, weekdays, weekParity, weekNumbers, intervalWeeks, until } = recurrence;
  // The week that holds the first day of the semester is week 1.
  const week = weekOf(day) - weekOf(dayOf(weekAnchorAt)) + 1;
  return (
    weekdays.includes(weekdayOf(day)) &&
    (weekParity === 'all' || Math.abs(week % 2) === (weekParity === 'odd' ? 1 : 0)) &&
    (weekNumbers.length === 0 || weekNumbers.includes(week)) &&
    (week - 1) % intervalWeeks === 0 &&
    (until === undefined || day <= dayOf(until))
  );
}

const startOn = ({ startAt }: SchedulePlan, day: number) => day * DAY - ZONE + ((startAt + ZONE) % DAY);

/**
 * When the event's rule, apart from exceptions, lets it start on the day of this moment; null on other days. Exceptions
 * are for a day: they hold when the event moves to another hour.
 */
export const startOnDayOf = (event: SchedulePlan, at: number): number | null =>
  fallsOn(event, dayOf(at)) ? startOn(event, dayOf(at)) : null;

/** Every time an event takes place that touches the range, with what an exception has changed. */
export function occurrencesOf(event: SchedulePlan, exceptions: readonly Exception[], from: number, to: number) {
  const length = event.endAt - event.startAt;
  const starts = new Set<number>();
  for (let day = dayOf(from - length); day <= dayOf(to); day++)
    if (fallsOn(event, day)) starts.add(startOn(event, day));
  // An occurrence can have been moved here from a day outside the range.
  for (const { originalStartAt } of exceptions) {
    const start = startOnDayOf(event, originalStartAt);
    if (start !== null) starts.add(start);
  }
  const changes = new Map(exceptions.map((each) => [dayOf(each.originalStartAt), each]));
  return [...starts]
    .map((originalStartAt) => {
      const exception = changes.get(dayOf(originalStartAt));
      const startAt = exception?.overrideStartAt ?? originalStartAt;
      return { originalStartAt, startAt, endAt: exception?.overrideEndAt ?? startAt + length, exception };
    })
    .filter(({ startAt, endAt }) => startAt < to && (endAt > from || startAt >= from));
}
