/*
 * Builds the list of actions offered for one plan, from its category, link, done state and way of
 * reminding. `planMenu` takes the entries that suit the task from `entriesOf` and puts the
 * deletion after them, so that one stands last in each menu. Entries carry no handlers, just a key
 * by which the caller can tell what was picked.
 */
import type { AppActionSheetAction } from '@/components/ui';
import type { Task } from '@/contracts/task';
import { deriveCategory, isNoticeCategory, learningActionForTask, type TaskCategory } from '@/tasks/categories';
import { isKnowledgeTreeReviewTask, isReviewQuestion } from '@/tasks/task';

type MenuAction =
  | 'tree'
  | 'review'
  | 'cards'
  | 'learn'
  | 'schedule'
  | 'toggle'
  | 'notice'
  | 'open'
  | 'star'
  | 'calendar'
  | 'deliver'
  | 'edit'
  | 'delete';

export type PlanMenuEntry = AppActionSheetAction & { key: MenuAction };

const entry = (key: MenuAction, label: string, icon: AppActionSheetAction['icon']): PlanMenuEntry => ({
  key,
  label,
  icon,
});

/** What is shown in a dialog of its own. */
const RESULTS: Partial<Record<TaskCategory, string>> = {
  mock_exam_graded: '查看详情',
  question_answer_ready: '查看补齐的题目',
  question_detail_ready: '打开对应内容',
  knowledge_tree_ready: '打开对应内容',
  question_supply_ready: '打开对应内容',
  document_workshop_ready: '打开对应内容',
};

/**
 * The first rule that matches returns, so the order decides. A task whose category is in `RESULTS`
 * gets that entry even if it also has a link, because links are looked at later. What matches no
 * rule falls through to the menu of a plain plan.
 */
function entriesOf(task: Task): PlanMenuEntry[] {
  const category = deriveCategory(task);
  // Label and icon follow the present state: a done task gets the second label and the undo arrow.
  const toggle = (undone: string, done: string) =>
    entry('toggle', task.done ? done : undone, task.done ? 'arrow-undo-outline' : 'checkmark-circle-outline');
  const read = toggle('标记已读', '标记未读');
  const schedule = entry('schedule', '⏰ 定个时间，转成正式提醒', 'time-outline');

  if (isKnowledgeTreeReviewTask(task)) return [entry('tree', '去巩固知识点', 'git-network-outline')];
  if (isReviewQuestion(task)) return [entry('open', '重做这道题', 'create-outline')];
  if (category === 'wrong_question_review') {
    return [entry('review', '去复习', 'book-outline'), toggle('今天先标记完成', '恢复今日提醒')];
  }
  const result = RESULTS[category];
  if (result) return [entry('open', result, 'reader-outline'), read];
  if (category === 'memory_cards_ready') return [entry('cards', '去背记忆卡', 'layers-outline'), read];
  const action = learningActionForTask(task);
  if (action) {
    const practice = action.activityType === 'practice_questions';
    return [
      entry('learn', practice ? '开始这组短练习' : '打开对应知识卡', practice ? 'create-outline' : 'reader-outline'),
      ...(category === 'soft_plan' ? [schedule] : []),
      toggle('标记完成', '标记未完成'),
    ];
  }
  // Reached by a soft plan without a learning action; one with an action has already got the same
  // schedule entry above.
  if (category === 'soft_plan') return [schedule, toggle('不做了，标记完成', '标记未完成')];
  if (task.link || isNoticeCategory(category)) return [entry('notice', '查看详情', 'reader-outline'), read];

  // A task that says nothing about its reminder counts as undecided, so with a due time it is
  // offered the choice further down.
  const { done, important, dueAt, reminderDelivery = 'needs_choice' } = task;
  const entries = [toggle('标记完成', '标记未完成')];
  // A finished plan can't be starred or unstarred, but it can still be edited.
  if (!done) {
    entries.push(entry('star', important ? '☆ 取消重要' : '⭐ 标为重要', 'bookmark-outline'));
  }
  if (reminderDelivery === 'system_alarm') {
    entries.push(entry('calendar', '打开系统日历（旧计划兼容）', 'calendar-outline'));
  }
  if (reminderDelivery === 'system_calendar') {
    entries.push(entry('calendar', '打开系统日历管理', 'calendar-outline'));
  }
  if (dueAt && reminderDelivery === 'needs_choice') {
    entries.push(entry('deliver', '选择提醒方式', 'notifications-outline'));
  }
  entries.push(entry('edit', '修改（时间与提醒方式）', 'create-outline'));
  return entries;
}

/** What can be done with a task, in the menu of its row. */
export const planMenu = (task: Task): PlanMenuEntry[] => [
  ...entriesOf(task),
  { ...entry('delete', '删除', 'trash-outline'), tone: 'danger' },
];
