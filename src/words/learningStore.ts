/*
 * Stores an account's learning data under one key for each kind and checks its shape when it is
 * read back. The caches share a helper that adds the time of writing, while the outbox of unsent
 * grades is a plain array with a decoder of its own. The exported readers turn missing or unfit
 * content into an empty list or null. Changes that depend on what is held go through update rather
 * than a read and a separate write, since calls can overlap.
 */
import type { RecallAssessment } from '@/contracts/recall';
import type {
  LearningCard,
  LearningCardSession,
  LearningQuizQuery,
  LearningQuizSet,
  LearningWordbook,
  WordbookGoal,
} from '@/contracts/words';
import { createStoredValue, type KeyValueStore } from '@/core/storage';
import { isRecord } from '@/core/text';
import { type LearningMockExamDraft, normalizeLearningMockExamDraft } from './learningMockExam';
import { type LearningSlot, learningSlotKey } from './learningSlots';

/**
 * The limits are applied with a negative slice, which keeps the end of a list, so entries at the
 * front go first.
 */
const MAX_BANK_CARDS = 500;
const MAX_QUIZ_SETS = 12;
const MAX_OUTBOX_ITEMS = 200;

/** A grade that the server has not confirmed yet. */
export type LearningAssessmentOutboxItem = {
  /**
   * Names the grade both in the outbox and to the server, so it must stay the same over all
   * attempts.
   */
  clientRequestId: string;
  cardId: string;
  assessment: RecallAssessment;
  sessionToken: string;
  /**
   * Sent along as the time of the assessment, however late the grade goes out.
   */
  createdAt: number;
};

/** What one slot holds, together with the time at which it was written. */
function slot<T extends object>(name: LearningSlot, decode: (json: Record<string, unknown>) => T | null) {
  return (store: KeyValueStore, userId: string) => {
    // Building the key throws for a blank user id. The exported functions are async, so their
    // callers get a rejection instead.
    const { read, write, update, remove } = createStoredValue(store)({
      key: learningSlotKey(userId, name),
      decode: (json) => (isRecord(json) ? decode(json) : null),
    });
    // The decoders return only their own fields, without the earlier time, so a changed value gets
    // a new one.
    const stamped = (value: T) => ({ savedAt: Date.now(), ...value });
    return {
      read,
      remove,
      write: (value: T) => write(stamped(value)),
      update: (change: (held: T | null) => T | null) =>
        update((held) => {
          const value = change(held);
          // Null is passed on as it is, because spreading it would make an object with nothing but
          // a time.
          return value && stamped(value);
        }),
    };
  };
}

const wordbooksIn = slot('wordbooks', ({ wordbooks }) =>
  Array.isArray(wordbooks) ? { wordbooks: wordbooks as LearningWordbook[] } : null,
);
/**
 * A stored null says that there is no goal. The reader gives null for that and for an empty slot
 * alike.
 */
const goalIn = slot('wordbook-goal', ({ goal }) => ({ goal: isRecord(goal) ? (goal as WordbookGoal) : null }));
const sessionIn = slot('session', ({ wordbookId, response }) =>
  isRecord(response) && Array.isArray(response.cards)
    ? { wordbookId, response: response as LearningCardSession }
    : null,
);
/**
 * Cut on reading as well as on merging, so a longer stored list comes back within the limit.
 */
const bankIn = slot('word-card-bank', ({ cards }) =>
  Array.isArray(cards) ? { cards: (cards as LearningCard[]).slice(-MAX_BANK_CARDS) } : null,
);
const quizSetsIn = slot('quiz-sets', ({ sets }) =>
  isRecord(sets) ? { sets: sets as Record<string, LearningQuizSet> } : null,
);
const examDraftIn = slot('mock-exam-draft', ({ draft }) => {
  // Another version counts as no bundle, and the next line then rejects the draft.
  const bundle = isRecord(draft) && draft.version === 1 ? draft.bundle : null;
  if (!isRecord(bundle) || !Array.isArray(bundle.sections)) return null;
  // The repair goes through the sections, so it must come after the check that they are a list.
  return { draft: normalizeLearningMockExamDraft(draft as LearningMockExamDraft) };
});

export const cacheLearningWordbooks = async (store: KeyValueStore, userId: string, wordbooks: LearningWordbook[]) =>
  wordbooksIn(store, userId).write({ wordbooks });

export const readCachedLearningWordbooks = async (store: KeyValueStore, userId: string) =>
  (await wordbooksIn(store, userId).read())?.wordbooks ?? [];

export const cacheLearningWordbookGoal = async (store: KeyValueStore, userId: string, goal: WordbookGoal | null) =>
  goalIn(store, userId).write({ goal });

export const readCachedLearningWordbookGoal = async (store: KeyValueStore, userId: string) =>
  (await goalIn(store, userId).read())?.goal ?? null;

/** Only the last session is kept. The key names what it was opened for. */
export const cacheLearningCardSession = async (
  store: KeyValueStore,
  userId: string,
  key: string,
  response: LearningCardSession,
) => sessionIn(store, userId).write({ wordbookId: key, response });

/**
 * Without a key any session held is returned, with one only the session that was opened for it.
 */
export async function readCachedLearningCardSession(store: KeyValueStore, userId: string, key?: string) {
  const held = await sessionIn(store, userId).read();
  return held && (key === undefined || held.wordbookId === key) ? held.response : null;
}

/** The session without a card that is done, for whoever opens it again. */
export const dropCachedSessionCard = async (store: KeyValueStore, userId: string, key: string, cardId: string) =>
  sessionIn(store, userId).update((held) => {
    // Another session may have taken the slot since then, and its cards must stay. An empty slot
    // is passed on as null.
    if (held?.wordbookId !== key) return held;
    const cards = held.response.cards.filter(({ id }) => id !== cardId);
    return { ...held, response: { ...held.response, cards } };
  });

export const readLearningWordCardBank = async (store: KeyValueStore, userId: string) =>
  (await bankIn(store, userId).read())?.cards ?? [];

/** A card that is known already is renewed in its place; the first ones make way for new ones. */
export const mergeWordCards = (bank: readonly LearningCard[], cards: readonly LearningCard[]): LearningCard[] =>
  [...new Map([...bank, ...cards].map((card) => [card.id, card])).values()].slice(-MAX_BANK_CARDS);

/**
 * The merge runs inside the update, on the cards held at that moment. A Map keeps the first place
 * of a key that is set again: a and b merged with a new b and c give a, the new b, c.
 */
export const mergeLearningWordCardBank = async (
  store: KeyValueStore,
  userId: string,
  cards: readonly LearningCard[],
): Promise<LearningCard[]> =>
  (await bankIn(store, userId).update((held) => ({ cards: mergeWordCards(held?.cards ?? [], cards) })))?.cards ?? [];

/**
 * Case and outer spaces in level and topic make no difference, so two spellings share one set.
 */
export const learningQuizCacheKey = ({ domain, kind, level, topic }: LearningQuizQuery) =>
  [domain, kind, level.trim().toLowerCase(), topic.trim().toLowerCase()].join('|');

export const cacheLearningQuizSet = async (
  store: KeyValueStore,
  userId: string,
  query: LearningQuizQuery,
  set: LearningQuizSet,
) =>
  quizSetsIn(store, userId).update((held) => {
    const key = learningQuizCacheKey(query);
    // Taking the old entry out first puts a renewed set at the end, where the cut spares it. Age
    // is read from the insertion order of the object, which holds because a key with bars in it is
    // never taken for an array index.
    const others = Object.entries(held?.sets ?? {}).filter(([other]) => other !== key);
    return { sets: Object.fromEntries([...others, [key, set] as const].slice(-MAX_QUIZ_SETS)) };
  });

export const readCachedLearningQuizSet = async (store: KeyValueStore, userId: string, query: LearningQuizQuery) =>
  (await quizSetsIn(store, userId).read())?.sets[learningQuizCacheKey(query)] ?? null;

/**
 * Repaired before writing and again on reading, so neither side depends on the other.
 */
export const cacheLearningMockExamDraft = async (store: KeyValueStore, userId: string, draft: LearningMockExamDraft) =>
  examDraftIn(store, userId).write({ draft: normalizeLearningMockExamDraft(draft) });

export const readLearningMockExamDraft = async (store: KeyValueStore, userId: string) =>
  (await examDraftIn(store, userId).read())?.draft ?? null;

export const clearLearningMockExamDraft = async (store: KeyValueStore, userId: string) =>
  examDraftIn(store, userId).remove();

/**
 * Sending needs the card id and removal the request id, so entries without them are left out.
 */
const isOutboxItem = (item: unknown): item is LearningAssessmentOutboxItem =>
  isRecord(item) && typeof item.clientRequestId === 'string' && typeof item.cardId === 'string';

const outboxIn = (store: KeyValueStore, userId: string) =>
  createStoredValue(store)({
    key: learningSlotKey(userId, 'assessment-outbox'),
    decode: (json) => (Array.isArray(json) ? json.filter(isOutboxItem).slice(-MAX_OUTBOX_ITEMS) : null),
  });

/**
 * Null stands for an outbox that holds nothing yet.
 */
const without = (held: readonly LearningAssessmentOutboxItem[] | null, clientRequestId: string) =>
  (held ?? []).filter((item) => item.clientRequestId !== clientRequestId);

/** The oldest first. */
export const readLearningAssessmentOutbox = async (store: KeyValueStore, userId: string) =>
  (await outboxIn(store, userId).read()) ?? [];

/**
 * A grade put in again under the same id replaces the earlier one and goes to the end. With 200
 * held, a further one pushes out the oldest.
 */
export const putLearningAssessmentOutboxItem = async (
  store: KeyValueStore,
  userId: string,
  item: LearningAssessmentOutboxItem,
) => outboxIn(store, userId).update((held) => [...without(held, item.clientRequestId), item].slice(-MAX_OUTBOX_ITEMS));

/**
 * Filters what is held at that moment, so a grade added during a delivery remains. An id that is
 * not there changes nothing.
 */
export const removeLearningAssessmentOutboxItem = async (
  store: KeyValueStore,
  userId: string,
  clientRequestId: string,
) => outboxIn(store, userId).update((held) => without(held, clientRequestId));
