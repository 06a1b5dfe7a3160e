/*
 * Reads untyped answers into the record shapes that `importFormat` writes out. The small readers
 * at the top turn a value of the wrong type into undefined or an empty list, so a malformed answer
 * gives fewer or emptier items instead of an error. The exported functions combine them and set
 * the limits.
 */
import { isRecord, type JsonRecord, takeUnits } from '@/core/text';
import type { NoteChatMessage, NoteMemoryCard, NoteWrongQuestion } from './importFormat';

/** What the imports of a note read of the study records, however much the server says about them. */

const MOST_QUESTIONS = 50;
const MOST_MESSAGES = 40;
const LONGEST_MESSAGE = 2000;

export type ReviewKind = 'memory_card' | 'knowledge_card';
export type ImportedDeck = { id: string; title: string; reviewKind: ReviewKind; cardCount: number };

const records = (value: unknown): JsonRecord[] => (Array.isArray(value) ? value.filter(isRecord) : []);
const member = (value: unknown, key: string) => (isRecord(value) ? value[key] : undefined);
const text = (value: unknown) => (typeof value === 'string' ? value : undefined);
const number = (value: unknown) => (typeof value === 'number' ? value : undefined);
/**
 * Items that `read` gives back as undefined are dropped, and later ones move up. A caller that
 * counts by place must return a fallback, as the options do with an empty string.
 */
const listOf = <T>(value: unknown, read: (one: unknown) => T | undefined): T[] | undefined =>
  Array.isArray(value) ? value.map(read).filter((one) => one !== undefined) : undefined;

/**
 * The limit is applied before blank questions are removed, so fewer than fifty can come back even
 * if usable ones follow.
 */
export const wrongQuestionsOf = (answer: unknown): NoteWrongQuestion[] =>
  records(answer)
    .slice(0, MOST_QUESTIONS)
    .map((each) => ({
      question: text(each.question) ?? '',
      // One that is no text keeps its place: the answers are counted by it.
      options: listOf(each.options, (option) => text(option) ?? '') ?? [],
      answer: number(each.answer),
      correctAnswers: listOf(each.correctAnswers, number),
      explanation: text(each.explanation),
      subject: text(each.subject),
      wrongCount: number(each.wrongCount),
    }))
    .filter(({ question }) => question.trim());

/**
 * Here the filter runs before the limit, so skipped messages take no place among the last forty,
 * which stay in order.
 */
export const chatMessagesOf = (answer: unknown): NoteChatMessage[] =>
  records(answer)
    .flatMap(({ role, content }) =>
      (role === 'user' || role === 'assistant') && typeof content === 'string' && content.trim()
        ? [{ role, content: takeUnits(content, LONGEST_MESSAGE) } as const]
        : [],
    )
    .slice(-MOST_MESSAGES);

export const decksOf = (answer: unknown, kind: ReviewKind): ImportedDeck[] =>
  records(member(answer, 'decks')).flatMap(({ id, title, reviewKind, cardCount }) =>
    typeof id === 'string' && reviewKind === kind && typeof cardCount === 'number' && cardCount > 0
      ? [{ id, title: text(title) ?? '', reviewKind: kind, cardCount }]
      : [],
  );

/**
 * A card without a front is kept, because `formatMemoryCardsForNote` gives it a numbered name.
 */
export const cardsOf = (answer: unknown): NoteMemoryCard[] =>
  records(member(answer, 'cards')).map(({ front, back, hint }) => ({
    front: text(front) ?? '',
    back: text(back) ?? '',
    hint: text(hint),
  }));
