/*
 * Recognises kinds of tasks by fixed markers in their text, and reads two kinds of links. The
 * checks are independent of each other, so one text can pass several and the caller's order
 * decides.
 */
import type { Task } from '@/contracts/task';
import { APP_SCHEME } from '@/core/links';

/** What the text of a task says about its kind. The texts are written by the server or by the form for new plans. */
export const REVIEW_PREFIX = '📚 复习提醒';
/**
 * Searched for anywhere in the text, whereas the prefixes must stand at its very start.
 */
export const KNOWLEDGE_TREE_REVIEW_MARKER = '知识树待巩固';
export const COUNTDOWN_PREFIX = '⏳ 倒数日 ·';
export const ANNIVERSARY_PREFIX = '🎈 纪念日 ·';

type Described = Pick<Task, 'description'>;

const textOf = ({ description }: Described) => description ?? '';

export const isSystemNotice = (task: Pick<Task, 'category'>) => task.category === 'system_notice';
export const isReviewQuestion = (task: Described) => textOf(task).startsWith(REVIEW_PREFIX);
export const isKnowledgeTreeReviewTask = (task: Described) => textOf(task).includes(KNOWLEDGE_TREE_REVIEW_MARKER);
export const isCountdown = (task: Described) => textOf(task).startsWith(COUNTDOWN_PREFIX);
export const isAnniversary = (task: Described) => textOf(task).startsWith(ANNIVERSARY_PREFIX);
export const isBookkeepingSummaryTask = (task: Described, category: string) =>
  category === 'pet_suggestion' && textOf(task).startsWith('📒 ');

export const isApkDownloadLink = (link: string | null | undefined) => /\.apk(?:$|[?#])/iu.test(link ?? '');

/**
 * The '+' of the scheme is escaped, or it would mean repetition. Exactly one path segment is taken
 * as the id; a closing slash, query or fragment may follow.
 */
const STUDY_PACK_LINK = new RegExp(
  `^(?:norvane|${APP_SCHEME.replace('+', '\\+')})://personal-study-pack/([^/?#]+)/?(?:[?#].*)?$`,
  'iu',
);
const LONGEST_PACK_ID = 180;

export function parsePersonalStudyPackLink(link: string | null | undefined): string | null {
  const segment = STUDY_PACK_LINK.exec(link?.trim() ?? '')?.[1];
  if (!segment) return null;
  // decodeURIComponent throws on a broken escape such as '%E0%A4'; such a link then counts as no
  // study pack.
  try {
    const packId = decodeURIComponent(segment).trim();
    // Checked after decoding: '%20' becomes blank and gives null, and 180 characters are still
    // accepted.
    return packId && packId.length <= LONGEST_PACK_ID ? packId : null;
  } catch {
    return null;
  }
}
