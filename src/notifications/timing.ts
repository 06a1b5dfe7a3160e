import type { ReminderIntensity, ReminderPrefs } from '@/contracts/reminders';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

/** How long ahead a plan is reminded of, by the time that was left when it was made. */
const LEADS: readonly [span: number, lead: number][] = [
  [HOUR, 0],
  [6 * HOUR, 30 * MINUTE],
  [DAY, HOUR],
  [3 * DAY, DAY],
  [14 * DAY, 3 * DAY],
  [Number.POSITIVE_INFINITY, 7 * DAY],
];

/** `span` is the due time minus the creation time. No reminder comes within a minute of the plan's making. */
export function computeReminderLeadMs(span: number): number {
  const lead = LEADS.find(([longest]) => span <= longest)?.[1] ?? 0;
  return Math.min(lead, Math.max(span - MINUTE, 0));
}

/** How long before the due time each reminder comes. The place in the list is its stage. */
export function getReminderSchedule(span: number): number[] {
  const lead = computeReminderLeadMs(span);
  return lead > 0 ? [lead, 0] : [0];
}

/** How long after a missed due time the reminders come. Those of "persist" have no end and count from now. */
export const getPostDueReminderOffsets = (intensity: ReminderIntensity): number[] =>
  intensity === 'gentle' ? [30 * MINUTE, 2 * HOUR, 6 * HOUR] : [];

/** Minutes of the day, from a time with one or two digits for the hour. */
function parseHHMM(text: string): number | null {
  const [, hour, minute] = /^(\d{1,2}):(\d{2})$/u.exec(text.trim()) ?? [];
  return Number(hour) <= 23 && Number(minute) <= 59 ? Number(hour) * 60 + Number(minute) : null;
}

/** The time itself, or the end of the quiet hours that it falls into, on the phone's own clock. */
export function shiftOutOfQuietHours(time: number, { quietEnabled, quietStart, quietEnd }: ReminderPrefs): number {
  const [start, end] = [parseHHMM(quietStart), parseHHMM(quietEnd)];
  if (!quietEnabled || start === null || end === null || start === end) return time;
  const date = new Date(time);
  const minute = date.getHours() * 60 + date.getMinutes();
  const quiet = start < end ? start <= minute && minute < end : minute >= start || minute < end;
  if (!quiet) return time;
  date.setHours(Math.floor(end / 60), end % 60, 0, 0);
  if (date.getTime() <= time) date.setDate(date.getDate() + 1);
  return date.getTime();
}
