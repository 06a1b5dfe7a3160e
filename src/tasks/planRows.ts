/*
 * Turns tasks into the rows, calendar marks and sentences of the plan tab. `entryOf` first settles
 * category, day and lateness against one moment, and the lists, marks and counts read only these
 * entries, so lateness stays as it was until entries are built anew. `dayRows` and `listRows` then
 * share them out among titled sections, and empty sections vanish. Days are compared as text,
 * which follows the calendar because their keys run from year to day with padded numbers.
 */
import type { Task } from '@/contracts/task';
import { localDayKey, shiftDayKey, startOfDayMs } from '@/core/days';
import { type CalendarDayMark, weekStartOf } from './calendarGrid';
import {
  deriveCategory,
  isAdminCategory,
  isAutoStudyTask,
  matchesFilter,
  type TaskCategory,
  type TaskListFilter,
} from './categories';
import { isPinnedNotice } from './tapAction';

/** A task with what its lists ask about it. */
export type TaskCalendarEntry = {
  t: Task;
  cat: TaskCategory;
  /**
   * True only for an undone task whose time has passed, so a done one never counts as late.
   */
  overdue: boolean;
  /** The day that it is due, on the phone's own calendar. */
  day: string | null;
  pinned: boolean;
};

export type TaskListSection = {
  kind: 'section';
  title: string;
  /** Also of a closed section. */
  count: number;
  collapsible?: true;
  open?: boolean;
  onToggle?(): void;
};
export type TaskListRow = TaskListSection | { kind: 'task'; e: TaskCalendarEntry };

export type TaskDaySummary = { todo: number; done: number; isToday: boolean };

/**
 * A due time of 0 counts as none, for the day as well as for lateness. A task due exactly at `now`
 * is not late yet.
 */
export function entryOf(t: Task, now: number): TaskCalendarEntry {
  const cat = deriveCategory(t);
  const { dueAt } = t;
  return {
    t,
    cat,
    overdue: !t.done && !!dueAt && dueAt < now,
    day: dueAt ? localDayKey(dueAt) : null,
    pinned: isPinnedNotice(t, cat),
  };
}

/** What is meant for administrators is shown to them alone. */
export const entriesFor = (entries: readonly TaskCalendarEntry[], isAdmin: boolean) =>
  isAdmin ? entries : entries.filter(({ cat }) => !isAdminCategory(cat));

/** The important ones first, then by their time; what has none comes last. */
const inOrder = (entries: readonly TaskCalendarEntry[]) =>
  [...entries].sort(
    (a, b) =>
      Number(b.t.important ?? false) - Number(a.t.important ?? false) ||
      (a.t.dueAt || Number.MAX_VALUE) - (b.t.dueAt || Number.MAX_VALUE),
  );

const taskRow = (e: TaskCalendarEntry): TaskListRow => ({ kind: 'task', e });

type Fold = { open: boolean; onToggle(): void };

/**
 * Without a fold the section is always open. A closed one gives its header alone, whose count
 * still tells how many rows are hidden.
 */
function section(title: string, entries: readonly TaskCalendarEntry[], fold?: Fold): TaskListRow[] {
  if (entries.length === 0) return [];
  const header: TaskListSection = { kind: 'section', title, count: entries.length };
  if (fold) Object.assign(header, { collapsible: true, ...fold });
  return fold && !fold.open ? [header] : [header, ...entries.map(taskRow)];
}

export function calendarMarks(entries: readonly TaskCalendarEntry[]): Record<string, CalendarDayMark> {
  const marks: Record<string, CalendarDayMark> = {};
  for (const { t, day, overdue } of entries) {
    // A task without a day has no place in the calendar.
    if (!day) continue;
    marks[day] ??= { undone: 0, overdue: false, done: 0 };
    const mark = marks[day];
    if (t.done) mark.done += 1;
    else mark.undone += 1;
    // One late task is enough to mark the day, and later ones that are on time don't clear it.
    mark.overdue ||= overdue;
  }
  return marks;
}

/** From so many pinned notices on, they are folded away. */
const MOST_NOTICES = 2;

type Day = { selectedKey: string; todayKey: string };

/** One day's plans. Today also gathers what is late and what has no day. */
export function dayRows(
  entries: readonly TaskCalendarEntry[],
  { selectedKey, todayKey }: Day,
  { notices, done }: { notices: Fold; done: Fold },
): TaskListRow[] {
  const isToday = selectedKey === todayKey;
  const open = entries.filter(({ t }) => !t.done);
  // Pinned notices have a section of their own and must not appear a second time among the plans.
  const own = open.filter(({ pinned }) => !pinned);
  const ofDay = own.filter(({ day }) => day === selectedKey);
  // Finished tasks keep the order in which they came. Those without a day are listed under today
  // only.
  const finished = entries.filter(({ t, day }) => t.done && (day === selectedKey || (isToday && day === null)));
  if (!isToday) return [...section('当天安排', inOrder(ofDay)), ...section('已完成', finished, done)];

  const pinned = open.filter((entry) => entry.pinned);
  const undated = own.filter(({ day }) => day === null);
  // Only undated study tasks are set apart; one with a day stands among the plans of that day.
  const isStudy = ({ t, cat }: TaskCalendarEntry) => isAutoStudyTask(t, cat);
  // A task due at 9:00 today is both late and of today by noon. Leaving late ones out of the
  // section for today keeps each row single.
  return [
    ...section('置顶通知', pinned, pinned.length > MOST_NOTICES ? notices : undefined),
    ...section('已过期', inOrder(own.filter(({ overdue }) => overdue))),
    ...section('无具体时间', inOrder(undated.filter((entry) => !isStudy(entry)))),
    ...section('今天', inOrder(ofDay.filter(({ overdue }) => !overdue))),
    ...section('学习计划', undated.filter(isStudy)),
    ...section('已完成', finished, done),
  ];
}

export function daySummary(entries: readonly TaskCalendarEntry[], { selectedKey, todayKey }: Day): TaskDaySummary {
  const isToday = selectedKey === todayKey;
  // A late task that is also due today passes two of these tests but is counted once, since they
  // are joined in one filter.
  const counted = entries.filter(({ day, overdue }) => day === selectedKey || (isToday && (day === null || overdue)));
  const done = counted.filter(({ t }) => t.done).length;
  return { todo: counted.length - done, done, isToday };
}

/**
 * The order here is the order of the sections on the screen.
 */
const BUCKETS = ['置顶通知', '已过期', '今天', '明天', '本周', '以后', '无截止时间'] as const;

/** All plans under a filter, open or done, that hold the searched text. */
export function listRows(
  entries: readonly TaskCalendarEntry[],
  { filter, search, todayKey }: { filter: TaskListFilter; search: string; todayKey: string },
): TaskListRow[] {
  const wanted = search.trim().toLowerCase();
  const found = entries.filter(
    ({ t, cat }) =>
      matchesFilter(filter, cat) &&
      t.done === (filter === 'done') &&
      (!wanted || t.description.toLowerCase().includes(wanted)),
  );
  // Finished tasks are one plain list without headers, in the order in which they came.
  if (filter === 'done') return found.map(taskRow);

  const tomorrow = shiftDayKey(todayKey, 1);
  // First day of the following week. For Wednesday 2026-12-23 the week began on Sunday the 20th,
  // so this is the 27th and Saturday the 26th is still this week.
  const nextWeek = shiftDayKey(weekStartOf(todayKey), 7);
  // The first test that fits decides, so the order matters: a pinned notice stays on top even when
  // late, and tomorrow wins over the week when the two meet on a Saturday.
  function bucketOf({ pinned, day, overdue }: TaskCalendarEntry): (typeof BUCKETS)[number] {
    if (pinned) return '置顶通知';
    if (!day) return '无截止时间';
    if (overdue) return '已过期';
    if (day <= todayKey) return '今天';
    if (day === tomorrow) return '明天';
    return day < nextWeek ? '本周' : '以后';
  }
  const buckets = found.map(bucketOf);
  // Titles are matched by position in `found`, so the buckets must be worked out from the same
  // unsorted list; sorting happens within each section.
  return BUCKETS.flatMap((title) => section(title, inOrder(found.filter((_, at) => buckets[at] === title))));
}

/** Where a day lies, seen from today. */
export function dayDeltaLabel({ selectedKey, todayKey }: Day): string {
  // Rounded because a day with a clock change lasts 23 or 25 hours: 47 hours over two days give
  // 1.96, which must still be 2.
  const days = Math.round((startOfDayMs(selectedKey) - startOfDayMs(todayKey)) / 86_400_000);
  const near: Record<number, string> = { 0: '今天', 1: '明天', 2: '后天', [-1]: '昨天', [-2]: '前天' };
  return near[days] ?? (days < 0 ? `${-days} 天前` : `${days} 天后`);
}

/** What the pet says about the rest of today. */
export function petLine(entries: readonly TaskCalendarEntry[], todayKey: string): string {
  // Earlier days and undated tasks count as left for today; later days don't.
  const left = entries.filter(({ t, day }) => !t.done && (day === null || day <= todayKey));
  const count = (...categories: TaskCategory[]) => left.filter(({ cat }) => categories.includes(cat)).length;
  if (left.length === 0) return '今天的计划都完成啦，辛苦了，早点休息～';
  // Study reminders are spoken of first, then notices, and only without either the number of all
  // that is left.
  const study = count('study_review', 'pet_suggestion');
  if (study > 0) return `今天还有 ${study} 个学习提醒，我陪你一起完成。`;
  const notices = count('system_notice');
  if (notices > 0) return `有 ${notices} 条新通知，记得看一下哦。`;
  return `今天还有 ${left.length} 件事要做，一件一件来，不着急～`;
}
