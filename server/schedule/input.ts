import type { SchedulePlan } from '@/contracts/schedule';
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
  const sent = LINKS.filter((name) => links[name] !== undefined && links[name] !== null);
  return Object.fromEntries(sent.map((name) => [name, text(links, name, { min: 0, max: 200 })]));
}

function numbers(body: JsonRecord, key: string, min: number, max: number): number[] {
  const list = body[key];
  if (!Array.isArray(list) || list.length > 100) throw badRequest();
  return list.map((value) => integer({ value }, 'value', min, max));
}

function readPlan(body: JsonRecord): SchedulePlan {
  const [startAt, endAt] = [time(body, 'startAt'), time(body, 'endAt')];
  if (endAt < startAt || endAt - startAt > 31 * DAY) throw badRequest('结束时间需要在开始时间之后。');
  const repeatMode = choice(body, 'repeatMode', ['none', 'weekly', 'rotation']);
  const rule = record(body.recurrence);
  if (repeatMode === 'rotation') {
    const cycleLengthDays = integer(rule, 'cycleLengthDays', 1, 60);
    return {
      startAt,
      endAt,
      repeatMode,
      recurrence: { cycleLengthDays, activeCycleDays: numbers(rule, 'activeCycleDays', 0, 59) },
    };
  }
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
export type ScheduleEvent = ReturnType<typeof readEvent>;

export const readBook = (body: JsonRecord) => ({
  kind: choice(body, 'kind', KINDS),
  name: text(body, 'name', { max: 60 }),
  color: text(body, 'color', COLOR),
  semesterStartDate: optional(body, 'semesterStartDate', () => text(body, 'semesterStartDate', { min: 0, max: 20 })),
  semesterEndDate: optional(body, 'semesterEndDate', () => text(body, 'semesterEndDate', { min: 0, max: 20 })),
  archived: false,
});
export type ScheduleBook = ReturnType<typeof readBook> & { id: string };

export const readException = (body: JsonRecord): Omit<Exception, 'id'> & JsonRecord => ({
  originalStartAt: time(body, 'originalStartAt'),
  action: choice(body, 'action', ['override', 'cancel']),
  ...(body.action === 'override' && {
    overrideStartAt: time(body, 'overrideStartAt'),
    overrideEndAt: time(body, 'overrideEndAt'),
    title: text(body, 'overrideTitle', { min: 0, max: 200 }),
    location: text(body, 'overrideLocation', { min: 0 }),
    note: text(body, 'overrideNote', { min: 0 }),
  }),
});
