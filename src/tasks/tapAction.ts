/*
 * Decides from a task's link, text and category what a tap opens, what its button says, and
 * whether it can be ticked off or is done by being read. The category comes in as an argument, so
 * it has to be derived beforehand. resolveTaskTapAction takes the first match, and tries links
 * before texts and categories; taskDetailActionLabel falls back on its result for tasks without a
 * link. isAnnouncementTask finds links that lead elsewhere, and through isPinnedNotice it decides
 * both ways of completing a task. Nothing here changes a task or opens anything itself.
 */
import type { LearningActionQuickLink } from '@/contracts/learningActionLink';
import { isMockExamQuickLink, type MockExamQuickLinkPlan, parseMockExamQuickLink } from '@/contracts/mockExamLink';
import type { Task } from '@/contracts/task';
import { WEBSITE_URL } from '@/core/hosts';
import { type BookkeepingReceiptRoute, parseBookkeepingReceiptLink } from '@/notifications/receiptRoute';
import { isNoticeCategory, learningActionForTask, type TaskCategory } from './categories';
import {
  isApkDownloadLink,
  isBookkeepingSummaryTask,
  isKnowledgeTreeReviewTask,
  isReviewQuestion,
  isSystemNotice,
  parsePersonalStudyPackLink,
} from './task';

/** What a tap on a task opens. */
export type TaskTapAction =
  | { kind: 'bookkeeping_receipt'; route: BookkeepingReceiptRoute }
  | { kind: 'personal_study_pack'; packId: string }
  | { kind: 'learning_action'; action: LearningActionQuickLink }
  | { kind: 'mock_exam_quick'; plan: MockExamQuickLinkPlan }
  | { kind: 'learning_coach' | 'knowledge_tree_review' | 'review_question' | 'wrong_question_review' }
  | { kind: 'mock_exam_result' | 'question_answers' | 'async_learning' | 'memory_cards' | 'notice' | 'detail' };

type Linked = Pick<Task, 'link'>;

const receiptOf = ({ link }: Linked) => (link ? parseBookkeepingReceiptLink(link) : null);

const [SCHEME, HOST] = WEBSITE_URL.toLowerCase().split('://');

/** Where the maker's website tells about the newest version, and offers it. */
export function isOfficialReleasePageLink(link: string | null | undefined): boolean {
  // Query and fragment are cut off first: '/download/index.html?a' still counts, while
  // '/download/index.html/x' does not. A missing link becomes '' and matches neither form.
  const page = (link ?? '').toLowerCase().split(/[?#]/u)[0];
  return ['', 'www.'].some((www) => page === `${SCHEME}://${www}${HOST}/download/index.html`);
}

/** A link that leads out of the app, or to nothing that the app knows. */
export const isAnnouncementTask = (task: Linked): boolean =>
  Boolean(task.link) &&
  !learningActionForTask(task) &&
  !parsePersonalStudyPackLink(task.link) &&
  !receiptOf(task) &&
  !isMockExamQuickLink(task.link);

/**
 * Categories whose tap depends on nothing but the category. One that is not listed gives
 * undefined, and resolveTaskTapAction goes on to its last checks.
 */
const BY_CATEGORY: Partial<Record<TaskCategory, 'mock_exam_result' | 'question_answers' | 'async_learning'>> = {
  mock_exam_graded: 'mock_exam_result',
  question_answer_ready: 'question_answers',
  question_detail_ready: 'async_learning',
  knowledge_tree_ready: 'async_learning',
  question_supply_ready: 'async_learning',
  document_workshop_ready: 'async_learning',
};

export function resolveTaskTapAction(task: Task, category: TaskCategory): TaskTapAction {
  // Both the summary and the receipt link are needed. A holiday task with a receipt link passes on
  // from here and ends as 'detail', since isAnnouncementTask does not count receipt links either.
  const route = isBookkeepingSummaryTask(task, category) && receiptOf(task);
  if (route) return { kind: 'bookkeeping_receipt', route };
  const packId = parsePersonalStudyPackLink(task.link);
  if (packId) return { kind: 'personal_study_pack', packId };
  // Comes before the category checks, so a system_notice with a learning link starts the learning
  // action instead of opening as a notice. It stays pinned all the same.
  const action = learningActionForTask(task);
  if (action) return { kind: 'learning_action', action };
  const plan = parseMockExamQuickLink(task.link);
  if (plan) return { kind: 'mock_exam_quick', plan };
  if (category === 'learning_coach_follow') return { kind: 'learning_coach' };
  // Must come before isReviewQuestion: a text can start with the review prefix and also contain
  // the knowledge tree marker, and then the knowledge tree wins.
  if (isKnowledgeTreeReviewTask(task)) return { kind: 'knowledge_tree_review' };
  if (isReviewQuestion(task)) return { kind: 'review_question' };
  if (category === 'wrong_question_review') return { kind: 'wrong_question_review' };
  const result = BY_CATEGORY[category];
  if (result) return { kind: result };
  if (category === 'memory_cards_ready') return { kind: 'memory_cards' };
  // A link that leads elsewhere makes a notice even of a plan of one's own, whatever its category.
  return { kind: isAnnouncementTask(task) || isNoticeCategory(category) ? 'notice' : 'detail' };
}

/** Notices that stay on top until the server takes them away: nobody can tick them off. */
export const isPinnedNotice = (task: Task, category: TaskCategory): boolean =>
  isAnnouncementTask(task) || task.popup === true || isSystemNotice({ category });

export const canManuallyCompleteTask = (task: Task, category: TaskCategory) => !isPinnedNotice(task, category);

const OF_THE_DAY: readonly TaskCategory[] = ['wrong_question_review', 'game_daily_task', 'coach_daily_plan'];
const ADVICE: readonly TaskCategory[] = ['pet_suggestion', 'learning_coach_follow'];

/** Whether a task is done once it was read. What people have planned themselves never is. */
export function acknowledgeCompletesTask(task: Task, category: TaskCategory): boolean {
  // Asked first, so that reading never completes a pinned task: a wrong_question_review with popup
  // set stays open.
  if (isPinnedNotice(task, category)) return false;
  // The knowledge tree check has to precede the next line, where a text that also starts with the
  // review prefix would give false.
  if (isKnowledgeTreeReviewTask(task) || OF_THE_DAY.includes(category)) return true;
  // A review question stays open after reading even when its category is a notice or advice.
  return !isReviewQuestion(task) && (isNoticeCategory(category) || ADVICE.includes(category));
}

/**
 * Looks at the link alone, so a receipt link is labelled as a receipt in any category. The order
 * matters where two checks hit: a release page link whose query ends in '.apk' is labelled as a
 * download.
 */
export function taskLinkActionLabel(task: Linked): string {
  const { link } = task;
  if (receiptOf(task)) return '📒 查看收支小票';
  if (isApkDownloadLink(link)) return '⬇️ 下载更新';
  if (isOfficialReleasePageLink(link)) return '查看这次更新';
  if (parsePersonalStudyPackLink(link)) return '📚 打开学习包';
  if (learningActionForTask(task)) return '▶️ 开始学习';
  if (isMockExamQuickLink(link)) return '📝 开始答题';
  return '🔗 打开链接';
}

/**
 * Used for tasks without a link. Kinds that are not listed, such as 'review_question', get no
 * label from here.
 */
const LEADS_ON: Partial<Record<TaskTapAction['kind'], string>> = {
  memory_cards: '🗂️ 去背记忆卡',
  learning_coach: '🎯 去看学习目标',
  knowledge_tree_review: '🌳 去巩固知识点',
  wrong_question_review: '🔁 去复习错题',
};

/** The button below a task's text, or null when it leads nowhere else. */
export function taskDetailActionLabel(task: Task, category: TaskCategory): string | null {
  if (task.link) return taskLinkActionLabel(task);
  const label = LEADS_ON[resolveTaskTapAction(task, category).kind];
  // Without a link a bookkeeping summary resolves to 'detail', which has no entry in LEADS_ON, so
  // it is recognised here once more.
  return label ?? (isBookkeepingSummaryTask(task, category) ? '📒 打开记账' : null);
}
