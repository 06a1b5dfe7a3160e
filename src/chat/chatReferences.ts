/*
 * Cuts one of the user's own items down to a draft that can go along with a question, and notices
 * when a question points at such an item without one being chosen. Both halves share the kinds and
 * their labels.
 */
import type { ChatInputContext, ChatUserReferenceDraft } from '@/contracts/chatContext';
import { blankControls, oneLine, takeUnits } from '@/core/text';

type Kind = ChatUserReferenceDraft['kind'];

export const CHAT_USER_REFERENCE_LABELS: Readonly<Record<Kind, string>> = {
  footprint: '足迹',
  note: '笔记',
  collection: '收藏',
};

/**
 * At most 128 characters, the first a letter or digit. A longer id is refused, not cut, since a
 * shortened one would name something else.
 */
const ID = /^[A-Za-z0-9][A-Za-z0-9._:-]{0,127}$/;

/**
 * Null and undefined become empty text, so a missing title or excerpt ends in a null draft and not
 * in the word 'undefined'.
 */
const lineOf = (value: unknown, count: number) => takeUnits(oneLine(blankControls(String(value ?? ''))), count);

type Item = { kind: Kind; id?: unknown; title?: unknown; excerpt?: unknown; updatedAt?: unknown };

/** One of the user's own items, cut to what may go along with a question. Null for one that can't be quoted. */
export function createChatUserReferenceDraft({ kind, ...item }: Item): ChatUserReferenceDraft | null {
  const id = String(item.id ?? '').trim();
  const title = lineOf(item.title, 120);
  const excerpt = lineOf(item.excerpt, 1_200);
  // '2026' becomes 2026; a missing value gives NaN and null gives 0, and both end as null below.
  const updatedAt = Number(item.updatedAt);
  if (!ID.test(id) || !title || !excerpt) return null;
  return {
    kind,
    id,
    title,
    excerpt,
    updatedAt: Number.isFinite(updatedAt) && updatedAt > 0 ? Math.floor(updatedAt) : null,
  };
}

export const chatUserReferenceInputContext = (reference: ChatUserReferenceDraft): ChatInputContext => ({
  origin: 'user_reference',
  contextVersion: 1,
  reference,
});

export type PrivateReferenceSuggestion = Readonly<{ kind: Kind; normalizedKey: string; label: string }>;

const LONGEST = 240;
/**
 * Up to five characters between the time word and the item: in '刚才写的那条足迹' it takes '写的'.
 */
const NEAR = '.{0,5}?';

/** How people point at something of their own, which the pet doesn't look through by itself. */
const POINTING: readonly (readonly [Kind, RegExp])[] = [
  [
    'footprint',
    new RegExp(
      `(?:刚才|刚刚|之前|上次|前面|最近)${NEAR}(?:那|这|一)?(?:条|个)?足迹|足迹(?:里|中的)(?:那|这)(?:条|个)?` +
        '|我(?:刚才|之前|最近)(?:写|记|留)(?:下)?的?(?:那|这)?(?:条)?足迹',
      'u',
    ),
  ],
  [
    'note',
    new RegExp(
      `(?:刚才|刚刚|之前|以前|上次|前面|最近)${NEAR}(?:那|这|一)?(?:篇|条|个)?笔记` +
        '|我(?:刚才|之前|以前|最近)?(?:写|记|保存)?的(?:那|这|一)?(?:篇|条|个)?笔记|笔记(?:里|中的)(?:那|这)(?:篇|条|个)?',
      'u',
    ),
  ],
  [
    'collection',
    new RegExp(
      `(?:收藏里|收藏夹里|收藏中的|我收藏的)${NEAR}(?:那|这)(?:条|个|篇)?` +
        `|(?:刚才|之前|上次|最近)${NEAR}(?:那|这|一)?(?:条|个|篇)?收藏`,
      'u',
    ),
  ],
];

/** A question about something private that was not chosen yet. */
export function detectPrivateReferenceSuggestion(text: string): PrivateReferenceSuggestion | null {
  // Punctuation and spaces go first, so '我的笔记？' and '我的 笔记' share the key 'note:我的笔记'.
  const question = text
    .trim()
    .toLocaleLowerCase('zh-CN')
    .replace(/[，。！？、,.!?；;：:\s]+/gu, '');
  if (question === '' || question.length > LONGEST) return null;
  // The first kind that matches wins: '刚才的足迹和我的笔记' is a footprint.
  const kind = POINTING.find(([, pattern]) => pattern.test(question))?.[0];
  return kind ? { kind, normalizedKey: `${kind}:${question}`, label: CHAT_USER_REFERENCE_LABELS[kind] } : null;
}
