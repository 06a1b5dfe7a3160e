/*
 * Runs one shared set of tasks through the day view, the full list, the calendar marks and the
 * pet's line. Lateness is judged at a fixed noon, so the results don't depend on the real clock.
 * Rows are flattened to short texts, which lets a case compare sections, counts and order at once.
 */
import { describe, expect, it, vi } from 'vitest';
import type { Task } from '@/contracts/task';
import { startOfDayMs } from '@/core/days';
import {
  calendarMarks,
  dayDeltaLabel,
  dayRows,
  daySummary,
  entriesFor,
  entryOf,
  listRows,
  petLine,
  type TaskListRow,
} from './planRows';
import { testTask } from './testTask';

/** A Wednesday, at noon. */
const todayKey = '2026-12-23';
/**
 * Without an hour a task is due at noon, the same moment as `now`, and so is not late on that day.
 */
const at = (day: string, hour = 12) => startOfDayMs(day) + hour * 3_600_000;
const now = at(todayKey);

const task = (id: string, given: Partial<Task> = {}) => testTask({ id, description: id, ...given });
const entriesOf = (tasks: Task[]) => tasks.map((one) => entryOf(one, now));

/** "今天 2: a b" for each section, with the rows that are shown. */
function shown(rows: TaskListRow[]): string[] {
  const lines: string[] = [];
  for (const row of rows) {
    // A section starts a new line and a task is added to the last one. Rows without any header, as
    // in the done list, therefore begin with a space.
    if (row.kind === 'section') lines.push(`${row.title} ${row.count}:`);
    else lines.push(`${lines.pop() ?? ''} ${row.e.t.id}`);
  }
  return lines;
}

/**
 * The description equals the id, so a search for text finds tasks by these names.
 */
const tasks = [
  task('late', { dueAt: at('2026-12-21') }),
  task('morning', { dueAt: at(todayKey, 9) }),
  task('evening', { dueAt: at(todayKey, 20) }),
  task('starred', { dueAt: at(todayKey, 21), important: true }),
  task('sometime'),
  task('review', { category: 'wrong_question_review' }),
  task('done', { dueAt: at(todayKey, 8), done: true }),
  task('done sometime', { done: true }),
  task('tomorrow', { dueAt: at('2026-12-24') }),
  task('saturday', { dueAt: at('2026-12-26', 23) }),
  task('sunday', { dueAt: at('2026-12-27', 0) }),
  task('notice', { category: 'system_notice' }),
  task('pinned study', { category: 'question_detail_ready', popup: true }),
  task('admin', { category: 'admin_feedback' }),
];
/**
 * Seen by someone who is no administrator: the task 'admin' is already gone here, while the test
 * of the full list starts again from all tasks.
 */
const entries = entriesFor(entriesOf(tasks), false);
const folded = { open: false, onToggle: vi.fn() };
const unfolded = { open: true, onToggle: vi.fn() };
const onDay = (selectedKey: string, done = folded, list = entries) =>
  shown(dayRows(list, { selectedKey, todayKey }, { notices: folded, done }));

describe('a day', () => {
  it('gathers today what is late, what is due and what has no day', () => {
    // 'morning' is due today but was missed by noon, so it stands only among the late ones. The
    // two notices stay visible although their fold is closed, because folding begins with the
    // third.
    expect(onDay(todayKey)).toEqual([
      '置顶通知 2: notice pinned study',
      '已过期 2: late morning',
      '无具体时间 1: sometime',
      '今天 2: starred evening',
      '学习计划 1: review',
      '已完成 2:',
    ]);
    // The 8 are two notices, two late tasks, two later today, one without a day and one review.
    expect(daySummary(entries, { selectedKey: todayKey, todayKey })).toEqual({ todo: 8, done: 2, isToday: true });
  });

  it('holds only its own plans on any other date', () => {
    expect(onDay('2026-12-21')).toEqual(['当天安排 1: late']);
    expect(onDay('2026-12-22', unfolded)).toEqual([]);
    expect(onDay(todayKey, unfolded).at(-1)).toBe('已完成 2: done done sometime');
  });

  it('folds many notices away', () => {
    const notices = entriesOf(['a', 'b', 'c'].map((id) => task(id, { category: 'system_notice' })));
    expect(onDay(todayKey, folded, notices)).toEqual(['置顶通知 3:']);
  });
});

it('lists all plans by when they are due, in weeks that end on Saturday', () => {
  const list = (filter: Parameters<typeof listRows>[1]['filter'], search = '', today = todayKey) =>
    shown(listRows(entriesOf(tasks), { filter, search, todayKey: today }));
  expect(list('schedule')).toEqual([
    '已过期 2: late morning',
    '今天 2: starred evening',
    '明天 1: tomorrow',
    '本周 1: saturday',
    '以后 1: sunday',
    '无截止时间 1: sometime',
  ]);
  // The search ignores case and outer spaces.
  expect(list('all', ' SUN ')).toEqual(['以后 1: sunday']);
  // On a Saturday the next day already belongs to another week, yet it is still called tomorrow.
  expect(list('schedule', 'sunday', '2026-12-26')).toEqual(['明天 1: sunday']);
  expect(list('done')).toEqual([' done done sometime']);
  expect(list('admin')).toEqual(['无截止时间 1: admin']);
});

it('marks the days that have plans', () => {
  const marks = calendarMarks(entries);
  // Only tasks with this very day count, so 'late' and the undated ones are missing from the 3.
  expect(marks[todayKey]).toEqual({ undone: 3, overdue: true, done: 1 });
  expect(marks['2026-12-27']).toEqual({ undone: 1, overdue: false, done: 0 });
  expect(marks['2026-12-22']).toBeUndefined();
});

it.each([
  ['2026-12-23', '今天'],
  ['2026-12-21', '前天'],
  ['2026-12-25', '后天'],
  ['2026-12-20', '3 天前'],
  ['2027-01-02', '10 天后'],
])('calls %s %s', (selectedKey, label) => {
  expect(dayDeltaLabel({ selectedKey, todayKey })).toBe(label);
});

// Notices go before the plain count, and a task due tomorrow doesn't keep today from being
// complete.
it.each([
  [['late', 'evening'], '今天还有 2 件事要做，一件一件来，不着急～'],
  [['notice', 'evening'], '有 1 条新通知，记得看一下哦。'],
  [['done', 'tomorrow'], '今天的计划都完成啦，辛苦了，早点休息～'],
])('lets the pet speak of %j', (ids, line) => {
  expect(
    petLine(
      entries.filter(({ t }) => ids.includes(t.id)),
      todayKey,
    ),
  ).toBe(line);
});
