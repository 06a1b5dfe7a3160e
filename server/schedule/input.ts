/*
 * Checks JSON records field by field and turns them into plain objects for events, books and
 * exceptions. The repeat mode that readPlan finds decides which recurrence fields are read, and
 * readTimes puts the same limits on a plan and on a moved occurrence. Semester days take a longer
 * path: readBook keeps them as day strings, semesterOf turns them into moments, and inSemester
 * lays those over an event's weekly rule.
 */
import type { ScheduleBook, SchedulePlan } from '@/contracts/schedule';
import { isCalendarDay } from '@/core/days';
import type { JsonRecord } from '@/core/text';
import { badRequest } from '../errors';
import { choice, integer, optional, record, text, time } from '../input';
import type { Exception } from './occurrences';

const DAY = 24 * 60 * 60_000;
const KINDS = ['course', 'shift', 'custom'] as const;
const COLOR = { pattern: /^#[0-9A-Fa-f]{6}$/ };

const readDetail = (body: JsonRecord, key: string) => optional(body, key, () => text(body, key, { min: 0 })) ?? '';

const LINKS = ['focusSubject', 'planId', 'noteBookId'] as const;

/** What an event is linked to: the subject to focus on, a plan, a page of notes. Left out is what was not sent. */
export function readLinks(body: JsonRecord): Partial<Record<(typeof LINKS)[number], string>> {
  if (body.links === undefined) return {};
  const links = record(body.links);
  // A null counts as not sent, while an empty string is kept as a link, since the minimum length
  // is 0.
  const sent = LINKS.filter((name) => links[name] !== undefined && links[name] !== null);
  return Object.fromEntries(sent.map((name) => [name, text(links, name, { min: 0, max: 200 })]));
}

function numbers(body: JsonRecord, key: string, min: number, max: number): number[] {
  const list = body[key];
  if (!Array.isArray(list) || list.length > 100) throw badRequest();
  return list.map((value) => integer({ value }, 'value', min, max));
}

/**
 * An end equal to the start passes, and so does a length of exactly 31 days.
 */
function readTimes(body: JsonRecord, start: string, end: string) {
  const [startAt, endAt] = [time(body, start), time(body, end)];
  if (endAt < startAt) throw badRequest('结束时间需要在开始时间之后。');
  if (endAt - startAt > 31 * DAY) throw badRequest('一项安排最长 31 天，请分成几项。');
  return { startAt, endAt };
}

function readPlan(body: JsonRecord): SchedulePlan {
  const { startAt, endAt } = readTimes(body, 'startAt', 'endAt');
  const repeatMode = choice(body, 'repeatMode', ['none', 'weekly', 'rotation']);
  const rule = record(body.recurrence);
  // Cycle days count from the event's first day as day 0: a length of 4 with days 0 and 1 is two
  // days on, two off.
  if (repeatMode === 'rotation') {
    const cycleLengthDays = integer(rule, 'cycleLengthDays', 1, 60);
    return {
      startAt,
      endAt,
      repeatMode,
      recurrence: { cycleLengthDays, activeCycleDays: numbers(rule, 'activeCycleDays', 0, 59) },
    };
  }
  // An event that takes place once comes through here too, so its body needs a full weekly
  // recurrence, though fallsOn then looks at the first day alone.
  const recurrence = {
    weekAnchorAt: time(rule, 'weekAnchorAt'),
    weekdays: numbers(rule, 'weekdays', 0, 6),
    weekParity: choice(rule, 'weekParity', ['all', 'odd', 'even']),
    weekNumbers: numbers(rule, 'weekNumbers', 0, 60),
    intervalWeeks: integer(rule, 'intervalWeeks', 1, 52),
    until: optional(rule, 'until', () => time(rule, 'until')),
  };
  return { startAt, endAt, repeatMode, recurrence };
}

/** The event as it is kept: its plan, its texts, and what it is linked to. */
export const readEvent = (body: JsonRecord) => ({
  kind: choice(body, 'kind', KINDS),
  title: text(body, 'title', { max: 200 }),
  ...readPlan(body),
  color: text(body, 'color', COLOR),
  location: readDetail(body, 'location'),
  note: readDetail(body, 'note'),
  teacher: readDetail(body, 'teacher'),
  department: readDetail(body, 'department'),
  position: readDetail(body, 'position'),
  shiftType: readDetail(body, 'shiftType'),
  reminders: numbers(body, 'reminders', 0, 100_000),
  links: readLinks(body),
});

function semesterDay(body: JsonRecord, key: string) {
  const day = optional(body, key, () => text(body, key, { min: 0, max: 20 })) || undefined;
  if (day && !isCalendarDay(day)) throw badRequest('学期的开始和结束需要是真实的日期，例如 2026-09-01。');
  return day;
}

export function readBook(body: JsonRecord) {
  const [semesterStartDate, semesterEndDate] = [
    semesterDay(body, 'semesterStartDate'),
    semesterDay(body, 'semesterEndDate'),
  ];
  // Days written like 2026-09-01 sort as text in date order. A semester of a single day passes.
  if (semesterStartDate && semesterEndDate && semesterEndDate < semesterStartDate) {
    throw badRequest('学期结束需要在学期开始之后。');
  }
  return {
    kind: choice(body, 'kind', KINDS),
    name: text(body, 'name', { max: 60 }),
    color: text(body, 'color', COLOR),
    semesterStartDate,
    semesterEndDate,
    archived: false,
  };
}

/** The semester's first and last moment on the calendar of UTC+8. A book can lack both. */
export function semesterOf({ semesterStartDate, semesterEndDate }: Partial<ScheduleBook>) {
  // The offset is spelled out so that the server's own time zone plays no part: an end of
  // 2026-03-15 becomes 15:59:59 UTC, which dayOf still counts as 15 March.
  const at = (day: string | undefined, time: string) =>
    day && isCalendarDay(day) ? Date.parse(`${day}T${time}+08:00`) : undefined;
  return { weekAnchorAt: at(semesterStartDate, '00:00:00'), until: at(semesterEndDate, '23:59:59') };
}

/** The book knows its semester best: an app may be in another time zone, or not see the book any more. */
export function inSemester<T extends SchedulePlan>(event: T, book: ScheduleBook): T {
  if (event.repeatMode === 'rotation') return event;
  // Defaults step in for undefined alone, so a semester date of the book wins, and the event keeps
  // its own value where the book has none.
  const { weekAnchorAt = event.recurrence.weekAnchorAt, until = event.recurrence.until } = semesterOf(book);
  return { ...event, recurrence: { ...event.recurrence, weekAnchorAt, until } };
}

export function readException(body: JsonRecord): Omit<Exception, 'id'> {
  const originalStartAt = time(body, 'originalStartAt');
  const action = choice(body, 'action', ['override', 'cancel']);
  if (action === 'cancel') return { originalStartAt, action };
  const { startAt, endAt } = readTimes(body, 'overrideStartAt', 'overrideEndAt');
  // Empty texts pass, but the store reads them differently: an empty title falls back to the
  // event's, while an empty location or note replaces it.
  return {
    originalStartAt,
    action,
    overrideStartAt: startAt,
    overrideEndAt: endAt,
    title: text(body, 'overrideTitle', { min: 0, max: 200 }),
    location: text(body, 'overrideLocation', { min: 0 }),
    note: text(body, 'overrideNote', { min: 0 }),
  };
}
