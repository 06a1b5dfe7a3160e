/*
 * Decides which category a task belongs to and answers how that category looks and behaves.
 * `deriveCategory` gives a key of `CAT_META` for any task, and the small predicates then read the
 * traits of that entry. `TaskCategory` is derived from the table, so a new entry extends the type
 * by itself. Admin categories are the exception: they are recognised by the prefix of their key
 * and not by a trait, so the prefix is part of their behaviour.
 */
import { type LearningActionQuickLink, parseLearningActionQuickLink } from '@/contracts/learningActionLink';
import type { Task } from '@/contracts/task';
import { ownEntry } from '@/core/text';
import { isKnowledgeTreeReviewTask, isReviewQuestion } from './task';

export type TaskCategoryMeta = { icon: string; label: string; accent: string; tint: string };

/** What an entry of the table may say about its tasks, besides how they look. */
type Traits = TaskCategoryMeta & {
  /** Something to be read rather than done. */
  notice?: true;
  /** Its text is shown as it was written. */
  reminder?: true;
  /** Made by the learning side in the background. */
  studyJob?: true;
  /** Made anew each day, so that it may be put away for today. */
  daily?: true;
  /**
   * The one narrower list that holds the category. Without it, a category such as
   * `coach_daily_plan` shows up only under `all` and `done`; admin entries need none, since their
   * list goes by the prefix.
   */
  filter?: 'study' | 'notice' | 'schedule';
};

/**
 * Colour pairs that are spread into the entries below. Some share one half, as `LEAF` and `PLAY`
 * share the accent but not the tint, so changing one does not change the other.
 */
const GREEN = { accent: '#2f7d61', tint: '#eef7f1' };
const LEAF = { accent: '#3f8f6d', tint: '#f0f8f3' };
const PLAY = { accent: '#3f8f6d', tint: '#eef7f1' };
const BLUE = { accent: '#2f6fae', tint: '#eaf4fb' };
const AMBER = { accent: '#b5732a', tint: '#fdf3e6' };
const GREY = { accent: '#4a5b54', tint: '#f3f7f5' };
const VIOLET = { accent: '#6b4fb0', tint: '#f0ecfa' };
const DUSK = { accent: '#7a6cb0', tint: '#f0ecfa' };

/** Every kind of task: how it looks, and how it behaves. */
export const CAT_META = {
  study_review: { label: '复习提醒', icon: 'book-outline', ...GREEN, reminder: true, filter: 'study' },
  system_notice: { label: '系统通知', icon: 'megaphone-outline', ...BLUE, notice: true, filter: 'notice' },
  holiday: { label: '日程提醒', icon: 'calendar-outline', ...AMBER, reminder: true, filter: 'schedule' },
  manual_task: { label: '我的计划', icon: 'checkmark-circle-outline', ...GREY, reminder: true, filter: 'schedule' },
  pet_suggestion: { label: '珀珀建议', icon: 'leaf-outline', ...LEAF, reminder: true, filter: 'study' },
  admin_feedback: { label: '管理·反馈', icon: 'megaphone-outline', ...VIOLET, notice: true },
  admin_question_report: { label: '管理·题目报告', icon: 'flag-outline', ...VIOLET, notice: true },
  admin_mnemonic_submission: { label: '管理·口诀投稿', icon: 'leaf-outline', ...VIOLET, notice: true },
  admin_invite_alert: { label: '管理·邀请', icon: 'ticket-outline', ...VIOLET, notice: true },
  admin_system_alert: { label: '管理·系统', icon: 'settings-outline', ...VIOLET, notice: true },
  admin_ai_alert: { label: '管理·AI', icon: 'hardware-chip-outline', ...VIOLET, notice: true },
  admin_inventory_alert: { label: '管理·题库', icon: 'trending-down-outline', ...VIOLET, notice: true },
  admin_import_review: { label: '管理·题库导入', icon: 'download-outline', ...VIOLET, notice: true },
  game_unlock_notice: {
    label: '趣味练习解锁',
    icon: 'game-controller-outline',
    ...PLAY,
    notice: true,
    filter: 'notice',
  },
  game_daily_task: { label: '每日趣味练习', icon: 'game-controller-outline', ...PLAY, studyJob: true, daily: true },
  reward_notice: { label: '奖励', icon: 'gift-outline', ...AMBER, notice: true, filter: 'notice' },
  wrong_question_review: {
    label: '遗忘曲线复习',
    icon: 'book-outline',
    ...GREEN,
    studyJob: true,
    daily: true,
    filter: 'study',
  },
  exam_companion: { label: '考试陪伴', icon: 'school-outline', ...BLUE, notice: true, filter: 'study' },
  rest_notice: { label: '休息提醒', icon: 'moon-outline', ...DUSK, notice: true, filter: 'notice' },
  coach_daily_plan: { label: '学习教练', icon: 'compass-outline', ...BLUE },
  milestone_notice: { label: '学习成就', icon: 'medal-outline', ...AMBER, notice: true, filter: 'study' },
  mock_exam_graded: { label: '模拟考试', icon: 'document-text-outline', ...GREEN, notice: true, filter: 'study' },
  question_answer_ready: { label: '答案补齐', icon: 'reader-outline', ...BLUE, notice: true, filter: 'study' },
  question_detail_ready: {
    label: '详细解析',
    icon: 'document-text-outline',
    ...BLUE,
    notice: true,
    studyJob: true,
    filter: 'study',
  },
  knowledge_tree_ready: {
    label: '知识树',
    icon: 'git-network-outline',
    ...GREEN,
    notice: true,
    studyJob: true,
    filter: 'study',
  },
  question_supply_ready: {
    label: '题库补充',
    icon: 'library-outline',
    ...GREEN,
    notice: true,
    studyJob: true,
    filter: 'study',
  },
  memory_cards_ready: {
    label: '记忆卡',
    icon: 'layers-outline',
    ...GREEN,
    notice: true,
    studyJob: true,
    filter: 'study',
  },
  document_workshop_ready: {
    label: '文档工坊',
    icon: 'documents-outline',
    ...GREEN,
    notice: true,
    studyJob: true,
    filter: 'study',
  },
  learning_coach_follow: { label: '学习教练', icon: 'navigate-outline', ...GREEN, filter: 'study' },
  soft_plan: { label: '待确认计划', icon: 'bulb-outline', ...AMBER, reminder: true, filter: 'schedule' },
} as const satisfies Record<string, Traits>;

/**
 * The keys stay literal because the table is `as const`, while `satisfies` still checks each entry
 * against `Traits`.
 */
export type TaskCategory = keyof typeof CAT_META;

/**
 * Widens the entry to `Traits`. The literal type of an entry lacks the traits it does not set, so
 * reading `.daily` from the table directly would not compile for every category.
 */
const traitsOf = (category: TaskCategory): Traits => CAT_META[category];

/**
 * Only used for tasks with neither a known category nor a link. The emoji has to be the very start
 * of the description.
 */
const OPENINGS: readonly (readonly [emoji: string, category: TaskCategory])[] = [
  ['📚', 'study_review'],
  ['🎯', 'holiday'],
  ['🎉', 'holiday'],
  ['🧧', 'holiday'],
  ['🎊', 'holiday'],
  ['🌱', 'pet_suggestion'],
];

/**
 * Takes just the link, so it can be asked before a category is known; `deriveCategory` does so.
 */
export const learningActionForTask = ({ link }: Pick<Task, 'link'>): LearningActionQuickLink | null =>
  link ? parseLearningActionQuickLink(link) : null;

/** Old records name no category, and newer servers may name one that this app does not know. */
export function deriveCategory(task: Pick<Task, 'category' | 'link' | 'description'>): TaskCategory {
  const { category, link } = task;
  // The cast holds because the name was just found in the table. An unknown name is not an error
  // but falls through to the rules below.
  if (category && ownEntry<TaskCategoryMeta>(CAT_META, category)) return category as TaskCategory;
  // Has to come before the plain test for a link, which would otherwise turn these tasks into
  // system notices.
  if (learningActionForTask(task)) return 'soft_plan';
  // A link outweighs the description: a task that starts with 📚 but has a link is a
  // `system_notice`.
  if (link) return 'system_notice';
  const description = task.description ?? '';
  // `📚 第三章` gives `study_review`, while `第三章 📚` gives `manual_task`, as does an empty or missing
  // description.
  return OPENINGS.find(([emoji]) => description.startsWith(emoji))?.[1] ?? 'manual_task';
}

/**
 * Takes any string, so it also works on a category name that the table does not hold.
 */
export const isAdminCategory = (category: string) => category.startsWith('admin_');
/**
 * A trait is either true or absent, never false, so the comparison turns undefined into a proper
 * boolean.
 */
export const isNoticeCategory = (category: TaskCategory) => traitsOf(category).notice === true;
export const isReminderCategory = (category: TaskCategory) => traitsOf(category).reminder === true;
/**
 * Being a study job is not enough: `knowledge_tree_ready` is one but is not made anew each day, so
 * it gives false.
 */
export const isDismissibleDailyTask = (category: TaskCategory) => traitsOf(category).daily === true;

/**
 * The task itself is asked as well, because its category may lack the `studyJob` trait. The
 * category is passed in by the caller and not derived here, so it should belong to the same task.
 */
export const isAutoStudyTask = (task: Pick<Task, 'description'>, category: TaskCategory) =>
  traitsOf(category).studyJob === true || isKnowledgeTreeReviewTask(task) || isReviewQuestion(task);

/**
 * Wider than the `filter` trait: `all`, `admin` and `done` are no traits and are handled apart in
 * `matchesFilter`.
 */
export type TaskListFilter = 'all' | 'study' | 'notice' | 'schedule' | 'admin' | 'done';

/** Whether a list under this filter holds tasks of the category. What is done is another question. */
export function matchesFilter(filter: TaskListFilter, category: TaskCategory): boolean {
  if (filter === 'admin') return isAdminCategory(category);
  // Admin tasks stay out of `all` too and appear under `admin` alone. For `done` the answer is the
  // same as for `all`, so the caller still has to test whether a task is finished.
  if (filter === 'all' || filter === 'done') return !isAdminCategory(category);
  // `holiday` matches `schedule` here and nothing else. A category without a filter compares
  // undefined with a name and is left out.
  return traitsOf(category).filter === filter;
}
