/*
 * Works out which word cards a user sees next, how far each wordbook has come, and what a graded
 * card changes. Nothing here keeps a count of its own: progress and the day's allowance are
 * derived on each call from the review items, the learning evidence and the stored choice of
 * wordbooks and goal. `session` hands out cards without writing, and `recall` records a grade,
 * which the next `session` then sees. Days are told apart by `cnDayKey`, and the time comes from
 * the `now` passed in.
 */
import type { RecallAssessment } from '@/contracts/recall';
import type {
  LearningCard,
  LearningCardSession,
  LearningRecallResult,
  LearningWordbook,
  WordbookGoal,
  WordbookGoalDraft,
} from '@/contracts/words';
import { cnDayKey } from '@/core/days';
import { sha256Hex } from '@/core/sha256';
import { clampDailyNewWords, planWordbookGoal, resolveDailyNewWords } from '@/words/goalPlan';
import type { Db } from '../database';
import { ApiFailure, notFound } from '../errors';
import { gainExp } from '../pet/care';
import { createPets } from '../pet/record';
import { createPreference } from '../preferences';
import { createCardReviews } from './cardReviews';
import { createEvidence } from './evidence';
import { IN_REVIEW } from './reviews';
import { findWord, WORDBOOKS, type Wordbook } from './wordbooks';

/** For a word that was recalled, once a day. */
const EXP_OF_A_WORD = 1;
/** A phone's clock may be this slow. Every word rests for longer, so one that was graded twice is still told. */
const CLOCK_ERROR_MS = 6 * 60 * 60_000;

/**
 * The goal is stored as it was drafted, plus a version. Its daily number is worked out anew when
 * it is read.
 */
type Choice = { enrolled: string[]; goal: WordbookGoal | null };
type Item = { id: string; dueAt: number; stage: number; streak: number; status: string; active: 0 | 1 };
/**
 * Times of a word's first and latest recall and their number, gathered from the evidence. A word
 * can have an Item and no Recalled, when it was put away before it was learned.
 */
type Recalled = { id: string; first: number; latest: number; times: number };

/**
 * Mastered wins over the numbers. Otherwise a word struggles only while both stage and streak are
 * 0, so a streak of 1 at stage 0 already counts as learning.
 */
const statusOf = ({ status, stage, streak }: Item): LearningCard['status'] =>
  status === 'mastered' ? 'mastered' : stage === 0 && streak === 0 ? 'struggling' : 'learning';

/** Words of the wordbooks: how far somebody has come, which ones are next, and what a recall changes. */
export function createWords(db: Db, now: () => number) {
  const choices = createPreference<Choice>(db, now, 'wordbooks', () => ({ enrolled: [], goal: null }));
  const review = createCardReviews(db, now);
  const evidence = createEvidence(db, now);
  const pets = createPets(db, now);
  // The order matters: the maps built from these rows keep it, so `session` takes the longest
  // overdue words first when the limit cuts some off. The id settles ties, which keeps the session
  // token steady.
  const items = db.prepare(
    `SELECT item_id AS id, due_at AS dueAt, stage, streak, status, ${IN_REVIEW} AS active
     FROM review_items WHERE user_id = ? AND kind = 'word_card' ORDER BY due_at, item_id`,
  );
  const recalls = db.prepare(
    `SELECT item_id AS id, min(occurred_at) AS first, max(occurred_at) AS latest, count(*) AS times
     FROM learning_evidence WHERE user_id = ? AND source_kind = 'memory_card_review' GROUP BY item_id`,
  );

  /** Only words that are still in a wordbook. */
  const known = <T extends { id: string }>(rows: unknown[]) =>
    new Map((rows as T[]).filter(({ id }) => findWord(id)).map((row) => [row.id, row]));
  const itemsOf = (userId: string) => known<Item>(items.all(userId));
  const recallsOf = (userId: string) => known<Recalled>(recalls.all(userId));
  const isSameDay = (one: number, other: number) => cnDayKey(one) === cnDayKey(other);
  const isToday = (time: number) => isSameDay(time, now());
  const bookOf = (id: string) => {
    const book = WORDBOOKS.find((wordbook) => wordbook.id === id);
    if (!book) throw notFound('这本词书');
    return book;
  };

  // Words taken out of review still count as begun, but not as due, learning, mastered or
  // struggling. With 320 words and 3 begun, one of them with a streak, newCount is 317 and
  // retentionPercent 33. With none begun the percentage is null, which avoids dividing by zero.
  function progressOf({ id, words }: Wordbook, held: ReadonlyMap<string, Item>): LearningWordbook['progress'] {
    const begun = [...held.values()].filter((item) => findWord(item.id)?.book.id === id);
    const studied = begun.filter(({ active }) => active);
    const count = (status: string) => studied.filter((item) => statusOf(item) === status).length;
    const remembered = begun.filter(({ streak }) => streak > 0).length;
    return {
      newCount: words.length - begun.length,
      dueReviewCount: studied.filter(({ dueAt }) => dueAt <= now()).length,
      learningCount: count('learning'),
      masteredCount: count('mastered'),
      strugglingCount: count('struggling'),
      reviewedCount: begun.length,
      retentionPercent: begun.length > 0 ? Math.round((remembered / begun.length) * 100) : null,
    };
  }

  /** A goal with a day asks for more words whenever some were left out. Those begun today don't make today's fewer. */
  function goalAsOfToday(userId: string, goal: WordbookGoal | null, held: ReadonlyMap<string, Item>) {
    // No goal gives null, and a goal without a day needs no plan.
    if (goal?.pace !== 'target_date') return goal && { ...goal, dailyNewWords: resolveDailyNewWords(goal) };
    // A goal that names no wordbook takes the first one whose scope is its targetKind. If there is
    // none, the plan is made for zero words.
    const book = WORDBOOKS.find(({ id, scope }) =>
      goal.wordbookId ? id === goal.wordbookId : scope === goal.targetKind,
    );
    const all = book?.words.length ?? 0;
    const before = recallsOf(userId);
    // A word without a recall gets time 0, which is not today, so a held word that was never
    // recalled counts as started earlier.
    const begunToday = (id: string) => isToday(before.get(id)?.first ?? 0);
    // If 10 words were begun yesterday and 4 today, startedWordCount is 10. `session` takes
    // today's 4 off the daily number later, so leaving them in here would count them twice.
    const plan = planWordbookGoal({
      plannedWordCount: all,
      readyWordCount: all,
      startedWordCount: book?.words.filter(({ id }) => held.has(id) && !begunToday(id)).length ?? 0,
      dailyNewWords: null,
      targetDate: goal.targetDate,
      todayKey: cnDayKey(now()),
    });
    return { ...goal, dailyNewWords: clampDailyNewWords(plan.requiredDailyWords) };
  }

  // An unknown id throws before anything is written, and enrolling twice writes once.
  function enroll(userId: string, wordbookId: string) {
    const { id } = bookOf(wordbookId);
    const { value } = choices.read(userId);
    if (!value.enrolled.includes(id)) choices.write(userId, { ...value, enrolled: [...value.enrolled, id] });
    return { deck: { id } };
  }

  // Gives an empty list for an id that is in no wordbook, so flatMap in `session` drops it. A word
  // without an item is shown as learning, due now, with a reviewCount of 0.
  const shown = (id: string, item: Item | undefined, times: number): LearningCard[] => {
    const found = findWord(id);
    if (!found) return [];
    const { front, back, hint, payload } = found.word;
    const status = item ? statusOf(item) : 'learning';
    const deckId = found.book.id;
    // One that was put away before it was learned has its place in the reviews, and none among the new words.
    const reviewCount = item ? Math.max(1, times) : 0;
    return [{ id, deckId, front, back, hint, payload, status, nextReviewAt: item?.dueAt ?? now(), reviewCount }];
  };

  return {
    enroll,
    overview(userId: string): { wordbooks: LearningWordbook[]; goal: WordbookGoal | null } {
      const held = itemsOf(userId);
      const { enrolled, goal } = choices.read(userId).value;
      const wordbooks = WORDBOOKS.map((book) => {
        // Takes the word list out, so that the overview carries only the facts about each
        // wordbook.
        const { words: _, ...about } = book;
        const isOwn = enrolled.includes(book.id);
        return { ...about, enrolled: isOwn, deckId: isOwn ? book.id : undefined, progress: progressOf(book, held) };
      });
      return { wordbooks, goal: goalAsOfToday(userId, goal, held) };
    },
    saveGoal(userId: string, draft: WordbookGoalDraft): WordbookGoal | null {
      if (draft.wordbookId) enroll(userId, draft.wordbookId);
      // Read after `enroll`, which may have just written. A value read earlier would put back the
      // old list of wordbooks. Each save raises the version, even if the draft is the same.
      const { value } = choices.read(userId);
      const goal = { ...draft, version: (value.goal?.version ?? 0) + 1 };
      choices.write(userId, { ...value, goal });
      return goalAsOfToday(userId, goal, itemsOf(userId));
    },
    /** What is due, then new words as far as the day allows. Looking at them uses nothing up. */
    session(userId: string, { wordbookId, reviewOnly, limit }: SessionWish): LearningCardSession {
      const held = itemsOf(userId);
      const before = recallsOf(userId);
      const { goal } = choices.read(userId).value;
      const book = wordbookId ? bookOf(wordbookId) : null;
      // Without a wordbookId, due words of all wordbooks come together. The new words further down
      // still come from a single one.
      const due = [...held.values()]
        .filter(({ id, dueAt, active }) => active && dueAt <= now() && (!book || findWord(id)?.book === book))
        .slice(0, limit);

      const daily = resolveDailyNewWords(goalAsOfToday(userId, goal, held));
      // Counts first recalls in all wordbooks, so switching to another one does not open a new
      // allowance.
      const begunToday = [...before.values()].filter(({ first }) => isToday(first)).length;
      const newAllowanceRemaining = Math.max(0, daily - begunToday);
      // Falls back from the wordbook asked for to that of the goal, then to the first in the list.
      const fresh = (book ?? bookOf(goal?.wordbookId ?? WORDBOOKS[0].id)).words.filter(({ id }) => !held.has(id));
      // Reviews fill the limit first. With a limit of 20, 18 due and 5 allowed, 2 new words begin.
      // Since `due` is cut to the limit, the difference never falls below zero.
      const begins = reviewOnly ? [] : fresh.slice(0, Math.min(newAllowanceRemaining, limit - due.length));

      const ids = [...due, ...begins].map(({ id }) => id);
      // The token depends only on the ids and their order, so the same cards give the same token.
      return {
        sessionToken: sha256Hex(ids.join('\n')),
        cards: ids.flatMap((id) => shown(id, held.get(id), before.get(id)?.times ?? 0)),
        mix: {
          dueReviewCount: due.length,
          newCount: begins.length,
          remainingNewCount: fresh.length,
          newAllowanceRemaining,
        },
      };
    },
    /**
     * Counts for the day on which it was given, which may be long before it arrives. Sent again, also with another time, a
     * recall gets its first answer.
     */
    recall(userId: string, cardId: string, { requestId, assessment, assessedAt }: Recall): LearningRecallResult {
      // Must come before the check of the due time. The first recall has already put the word off,
      // so a resend would otherwise be refused.
      const earlier = evidence.replyTo(userId, requestId);
      if (earlier) return earlier.reply as LearningRecallResult;
      if (!findWord(cardId)) throw notFound('这张单词卡');
      const item = itemsOf(userId).get(cardId);
      const dueAt = item?.dueAt ?? 0;
      // Then it was graded on two phones: the second grade says nothing new, also when it arrives after days.
      if (dueAt > Math.min(now(), assessedAt + CLOCK_ERROR_MS)) {
        // Take a word due at 12:00 and a grade that arrives at 15:00. Given at 05:00 it reaches to
        // 11:00 with the six hours added and is refused; given at 07:00 it reaches to 13:00 and
        // passes. A word without an item has dueAt 0.
        throw new ApiFailure(409, '这个词还没到复习时间。', 'memory_card_not_due');
      }
      // Not before the word was due and not after the present: the grade of 07:00 for a word due
      // at 12:00 counts as given at 12:00.
      const at = Math.min(now(), Math.max(assessedAt, dueAt));
      const latest = recallsOf(userId).get(cardId)?.latest;
      // Settled before `review` is called, because it goes along with the request and so belongs
      // to the answer that a resend gets.
      const expGain = latest !== undefined && isSameDay(latest, at) ? 0 : EXP_OF_A_WORD;
      const answer = review(userId, cardId, assessment, { at, request: { id: requestId, more: { expGain } } });
      pets.change(userId, (pet) => gainExp(pet, expGain));
      return { ...answer, expGain };
    },
  };
}

type Recall = { requestId: string; assessment: RecallAssessment; assessedAt: number };
/**
 * `limit` covers reviews and new words together.
 */
type SessionWish = { wordbookId?: string; reviewOnly: boolean; limit: number };
