/*
 * Turns a cursor, any moment within the chosen day, week or month, into the range, title and day
 * list of a view, and groups and sums up the occurrences. The ranges rest on local midnights and
 * are moved by calendar days, so they hold across clock changes. Each range includes its start and
 * excludes its end.
 */
import type { ScheduleKind, ScheduleOccurrence } from '@/contracts/schedule';
import { localDayKey, shiftDayKey, shiftLocalCalendarMonth, shortDateLabel, timeLabel } from '@/core/days';

export type ScheduleView = 'today' | 'week' | 'month';

/**
 * 42 days are six whole weeks, enough for a month of 31 days that begins on a Sunday.
 */
const DAYS: Record<ScheduleView, number> = { today: 1, week: 7, month: 42 };
const WEEKDAYS = '日一二三四五六';
const HOUR = 60 * 60_000;

const atStartOfDay = (at: number) => new Date(at).setHours(0, 0, 0, 0);

function atStartOfWeek(at: number): number {
  const date = new Date(atStartOfDay(at));
  // getDay() counts from Sunday as 0, and adding 6 modulo 7 turns that into days since Monday.
  // Sunday 8 March 2026 gives 6 and goes back to 2 March. setDate also copes with results below 1
  // by going into the month before.
  return date.setDate(date.getDate() - ((date.getDay() + 6) % 7));
}

const atStartOfMonth = (at: number) => new Date(atStartOfDay(at)).setDate(1);

/** The time that a view shows, weeks beginning on Monday. A month fills whole weeks. */
export function rangeFor(view: ScheduleView, cursor: number): { from: number; to: number } {
  const from = { today: atStartOfDay, week: atStartOfWeek, month: (at: number) => atStartOfWeek(atStartOfMonth(at)) }[
    view
  ](cursor);
  // Not by hours: where clocks change, a day can have 23 or 25 of them.
  return { from, to: new Date(from).setDate(new Date(from).getDate() + DAYS[view]) };
}

/**
 * A month moves by the calendar and not by the 42 days of its view, which would skip past a whole
 * month. A negative step goes back.
 */
export function shiftCursor(view: ScheduleView, cursor: number, step: number): number {
  const date = new Date(cursor);
  if (view === 'month') return shiftLocalCalendarMonth(date, step).getTime();
  return date.setDate(date.getDate() + step * DAYS[view]);
}

/** The days of a month's view, which is six weeks long. */
export function monthDays(cursor: number): string[] {
  const first = localDayKey(rangeFor('month', cursor).from);
  return Array.from({ length: DAYS.month }, (_, days) => shiftDayKey(first, days));
}

/** 3月4日 周三 */
export const dateLabel = (at: number) => `${shortDateLabel(at)} 周${WEEKDAYS[new Date(at).getDay()]}`;

export function rangeTitle(view: ScheduleView, cursor: number): string {
  const { from, to } = rangeFor(view, cursor);
  if (view === 'today') return dateLabel(cursor);
  // The end is the midnight after the last day, so one millisecond is taken off to name the Sunday
  // and not the Monday.
  if (view === 'week') return `${shortDateLabel(from)} – ${shortDateLabel(to - 1)}`;
  const date = new Date(cursor);
  return `${date.getFullYear()}年${date.getMonth() + 1}月`;
}

export function occurrenceSubtitle(occurrence: ScheduleOccurrence): string {
  const { startAt, endAt, location, teacher, department, shiftType } = occurrence;
  const times = `${timeLabel(startAt)}–${timeLabel(endAt)}`;
  return [times, location, teacher, department, shiftType].filter(Boolean).join(' · ');
}

/** By the phone's own days, which can differ from those that the server counts. */
export function byLocalDay(occurrences: readonly ScheduleOccurrence[]): Map<string, ScheduleOccurrence[]> {
  // Days stand in the order in which they first occur, and each list keeps the order of the input;
  // nothing is sorted here. An occurrence that runs past midnight is found only under the day it
  // starts.
  const days = new Map<string, ScheduleOccurrence[]>();
  for (const occurrence of occurrences) {
    const key = localDayKey(occurrence.startAt);
    const held = days.get(key);
    if (held) held.push(occurrence);
    else days.set(key, [occurrence]);
  }
  return days;
}

type Figure = { label: string; value: number };

/**
 * The four labels match the four values in scheduleStats by position, so both have to change
 * together.
 */
const LABELS: Record<ScheduleKind | 'mixed', [string, string, string, string]> = {
  course: ['节课程', '上课天', '门课程', '课时'],
  shift: ['个班次', '上班天', '夜班', '总小时'],
  custom: ['项日程', '安排天', '类事项', '总小时'],
  mixed: ['项安排', '安排天', '种日程', '总小时'],
};

/** Four figures on what takes place. They fit the kind of the chosen book, or the one that everything here has. */
export function scheduleStats(occurrences: readonly ScheduleOccurrence[], chosen?: ScheduleKind): Figure[] {
  const held = occurrences.filter(({ isCancelled }) => !isCancelled);
  const count = (values: readonly unknown[]) => new Set(values).size;
  const kinds = new Set(held.map(({ kind }) => kind));
  // With exactly one kind there is at least one occurrence, so held[0] exists. An empty list
  // without a chosen kind falls to the mixed labels.
  const kind = chosen ?? (kinds.size === 1 ? held[0].kind : 'mixed');
  const titles = () => count(held.map(({ title }) => title));
  const third = {
    course: titles,
    shift: () => held.filter(({ shiftType }) => shiftType?.includes('夜')).length,
    custom: titles,
    mixed: () => kinds.size,
  }[kind]();
  // An end before its start counts as 0 and takes nothing from the others. Rounding happens once,
  // on the sum: two lessons of 90 minutes give 3 hours, not 4.
  const hours = held.reduce((sum, { startAt, endAt }) => sum + Math.max(0, endAt - startAt), 0) / HOUR;
  const values = [held.length, count(held.map(({ startAt }) => localDayKey(startAt))), third, Math.round(hours)];
  return LABELS[kind].map((label, at) => ({ label, value: values[at] }));
}
