/*
 * Tables of tasks run through the whole chain: deriveCategory gives the kind, and titles, tap
 * actions, labels and completion are worked out from it. Further tests cover the list filters, the
 * release page and the reading of typed due times.
 */
import { describe, expect, it } from 'vitest';
import type { Task } from '@/contracts/task';
import { WEBSITE_URL } from '@/core/hosts';
import { deriveCategory, isAutoStudyTask, matchesFilter } from './categories';
import { formatDueFull, parseDueInput } from './dueTime';
import {
  acknowledgeCompletesTask,
  canManuallyCompleteTask,
  isOfficialReleasePageLink,
  resolveTaskTapAction,
  taskDetailActionLabel,
} from './tapAction';
import { taskSubtitle, taskTitle } from './taskText';
import { testTask } from './testTask';

const LEARNING =
  'exp+zounpet-mobile://quick/learning-action?v=1&activity=practice_questions&program=p&node=n&name=N&exam=E&subject=S&card=';
const RECEIPT =
  'exp+zounpet-mobile://quick/bookkeeping-receipt?receiptFromDate=2026-02-01&receiptToDate=2026-02-28&receiptRequestId=r1';

describe('a task', () => {
  // Columns: given fields, kind, title, subtitle. '🎯 跑步' keeps its emoji as a manual_task and
  // loses it as a system_notice. 'constructor' is a name that every plain object inherits; it must
  // count as an unknown category, so that the text decides. '🎉🎉' would be empty without its emoji
  // and therefore stays whole.
  it.each<[Partial<Task>, string, string, string]>([
    [{ description: '🎉 放假' }, 'holiday', '放假', '日程提醒'],
    [{ description: '⏳ 倒数日 · 考研', category: 'holiday' }, 'holiday', '考研', '倒数日'],
    [{ description: '🎈 纪念日 · 相识', category: 'holiday' }, 'holiday', '相识', '纪念日'],
    [{ description: '🎯 跑步', category: 'manual_task' }, 'manual_task', '🎯 跑步', '我的计划'],
    [{ description: '🎯 跑步', category: 'system_notice' }, 'system_notice', '跑步', '系统通知'],
    [{ description: '📚 复习提醒：今日错题复习 12 道' }, 'study_review', '复习提醒', '复习提醒 · 12 道'],
    [{ description: '🎉🎉', category: 'constructor' }, 'holiday', '🎉🎉', '日程提醒'],
    [{ description: '看看', link: 'https://x.example' }, 'system_notice', '看看', '系统通知'],
    [{ description: '练习', link: LEARNING }, 'soft_plan', '练习', '待确认计划'],
  ])('%j is of kind %s, titled %s', (given, category, title, subtitle) => {
    const task = testTask(given);
    // The derived kind is passed on, not the given category, which many rows leave out or which
    // may be unknown.
    const kind = deriveCategory(task);
    expect([kind, taskTitle(task, kind), taskSubtitle(task, kind)]).toEqual([category, title, subtitle]);
  });

  // Columns: given fields, tap action, button label, can be ticked off, done once read. The two
  // reward_notice rows differ only in popup, which pins the task and turns both answers to false.
  // The two '📒 一周' rows show that without its link a summary opens as 'detail' but keeps a
  // bookkeeping label.
  it.each<[Partial<Task>, string, string | null, boolean, boolean]>([
    [{}, 'detail', null, true, false],
    [{ category: 'system_notice', link: LEARNING }, 'learning_action', '▶️ 开始学习', false, false],
    [
      { category: 'pet_suggestion', description: '📒 一周', link: RECEIPT },
      'bookkeeping_receipt',
      '📒 查看收支小票',
      true,
      true,
    ],
    [{ category: 'pet_suggestion', description: '📒 一周' }, 'detail', '📒 打开记账', true, true],
    [{ category: 'holiday', link: RECEIPT }, 'detail', '📒 查看收支小票', true, false],
    [{ description: '📚 复习提醒：今日错题复习 12 道' }, 'review_question', null, true, false],
    [{ category: 'wrong_question_review' }, 'wrong_question_review', '🔁 去复习错题', true, true],
    [{ category: 'reward_notice', popup: true }, 'notice', null, false, false],
    [{ category: 'reward_notice' }, 'notice', null, true, true],
    [{ link: 'https://x.example/a.APK?x' }, 'notice', '⬇️ 下载更新', false, false],
  ])('%j opens as %s', (given, kind, label, canTick, doneWhenRead) => {
    const task = testTask(given);
    const category = deriveCategory(task);
    expect(resolveTaskTapAction(task, category).kind).toBe(kind);
    expect(taskDetailActionLabel(task, category)).toBe(label);
    expect(canManuallyCompleteTask(task, category)).toBe(canTick);
    expect(acknowledgeCompletesTask(task, category)).toBe(doneWhenRead);
  });

  it('belongs in the lists of its kind', () => {
    expect(matchesFilter('done', 'admin_feedback')).toBe(false);
    expect(matchesFilter('admin', 'admin_feedback')).toBe(true);
    expect(matchesFilter('study', 'game_daily_task')).toBe(false);
    expect(matchesFilter('schedule', 'soft_plan')).toBe(true);
    // The marker in the text is enough, although the category passed in is manual_task.
    expect(isAutoStudyTask(testTask({ description: '知识树待巩固' }), 'manual_task')).toBe(true);
  });
});

it('knows the release page of the website', () => {
  const page = `${WEBSITE_URL}/download/index.html`;
  expect([page, `${page}?a`, `${page}#b`].map(isOfficialReleasePageLink)).toEqual([true, true, true]);
  // A longer path and another host are both refused, even though each contains the right path.
  expect([`${page}/x`, 'https://x.example/download/index.html'].map(isOfficialReleasePageLink)).toEqual([false, false]);
});

// Parts out of range roll over. February 2026 has 28 days, so day 30 becomes 2 March; month 13 is
// January 2027, and 24:00 on its first day is 00:00 on the second. A date without a year is not
// read.
it.each([
  ['2026-7-5 9:05', '2026-07-05 09:05'],
  ['2026-07-16', '2026-07-16 00:00'],
  ['2026-07-16T09:00', '2026-07-16 09:00'],
  ['2026-02-30', '2026-03-02 00:00'],
  ['2026-13-01 24:00', '2027-01-02 00:00'],
  ['  ', ''],
  ['明天', ''],
  ['7-16', ''],
])('reads the due time "%s"', (typed, shown) => {
  // What cannot be read comes back as null, is handed on as undefined and is shown as ''.
  expect(formatDueFull(parseDueInput(typed) ?? undefined)).toBe(shown);
});
