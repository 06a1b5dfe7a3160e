/*
 * Turns wordbooks and cards into the figures of a learning dashboard. For each wordbook the
 * server's counts are taken if it sent them, else the cards of its deck are counted, and a flag
 * tells which happened. The summary adds these results up over the enrolled wordbooks, and the
 * choice of the current wordbook uses the same counts to find the one furthest in. Nothing passed
 * in is changed.
 */
import type {
  LearningCard,
  LearningCardSession,
  LearningWordbook,
  WordbookCounts,
  WordbookGoal,
  WordbookProgress,
} from '@/contracts/words';
import { WORDBOOK_SCOPE_LABELS } from '@/contracts/words';
import { finiteCount } from './goalPlan';

/** `authoritative`: counted by the server, not from the cards on this phone. */
type KnownProgress = WordbookProgress & { authoritative: boolean };
type LearningDashboardSummary = KnownProgress & { enrolledWordbooks: number; totalWords: number };

/**
 * An empty title gets the label of the scope too, not only a missing one.
 */
export const wordbookTitle = ({ title, scope }: LearningWordbook): string => title || WORDBOOK_SCOPE_LABELS[scope];

/** The size of the whole list, also while not all of its words are ready. */
export const plannedWords = ({ plannedWordCount, entryCount }: LearningWordbook): number =>
  plannedWordCount ?? entryCount;

/**
 * Asks the same function for each count by name, so server figures, cards and sums all yield the
 * same set of fields.
 */
const countsOf = (count: (name: keyof WordbookCounts) => number): WordbookCounts => ({
  newCount: count('newCount'),
  dueReviewCount: count('dueReviewCount'),
  learningCount: count('learningCount'),
  masteredCount: count('masteredCount'),
  strugglingCount: count('strugglingCount'),
  reviewedCount: count('reviewedCount'),
});

/**
 * The groups overlap: a struggling card whose time has come is in dueReviewCount, strugglingCount
 * and reviewedCount. Their sum is therefore not the number of cards.
 */
const BELONGS: Readonly<Record<keyof WordbookCounts, (card: LearningCard, now: number) => boolean>> = {
  // A card without reviews is new whatever its nextReviewAt, and dueReviewCount leaves it out.
  newCount: ({ reviewCount }) => reviewCount === 0,
  dueReviewCount: ({ reviewCount, nextReviewAt }, now) => reviewCount > 0 && nextReviewAt <= now,
  learningCount: ({ status }) => status === 'learning',
  masteredCount: ({ status }) => status === 'mastered',
  strugglingCount: ({ status }) => status === 'struggling',
  reviewedCount: ({ reviewCount }) => reviewCount > 0,
};

export function progressForWordbook(
  { progress, deckId }: LearningWordbook,
  cards: readonly LearningCard[],
  now = Date.now(),
): KnownProgress {
  if (progress) {
    const { retentionPercent } = progress;
    return {
      ...countsOf((name) => finiteCount(progress[name])),
      retentionPercent:
        typeof retentionPercent === 'number' ? Math.min(100, Math.max(0, Math.round(retentionPercent))) : null,
      authoritative: true,
    };
  }
  // Without a deck id nothing is counted, instead of the cards of all decks.
  const own = deckId ? cards.filter((card) => card.deckId === deckId) : [];
  return {
    ...countsOf((name) => own.filter((card) => BELONGS[name](card, now)).length),
    retentionPercent: null,
    authoritative: false,
  };
}

/** The enrolled wordbooks taken together. */
export function summarizeLearningDashboard(
  wordbooks: readonly LearningWordbook[],
  cards: readonly LearningCard[],
  now = Date.now(),
): LearningDashboardSummary {
  const enrolled = wordbooks.filter((wordbook) => wordbook.enrolled);
  const known = enrolled.map((wordbook) => progressForWordbook(wordbook, cards, now));
  const sum = (numbers: readonly number[]) => numbers.reduce((total, number) => total + number, 0);
  // A wordbook with unknown retention is left out, not taken as 0 percent. The weight of at least
  // 1 lets one without reviews still have a say and keeps the divisor above zero.
  const remembered = known.flatMap(({ retentionPercent, reviewedCount }) =>
    retentionPercent === null ? [] : [{ retentionPercent, weight: Math.max(1, reviewedCount) }],
  );
  // The check for an empty list is needed because every() is true on one, and no wordbooks would
  // then pass as counted by the server. One wordbook counted from cards makes the whole sum not
  // authoritative.
  return {
    ...countsOf((name) => sum(known.map((progress) => progress[name]))),
    retentionPercent:
      remembered.length === 0
        ? null
        : Math.round(
            sum(remembered.map(({ retentionPercent, weight }) => retentionPercent * weight)) /
              sum(remembered.map(({ weight }) => weight)),
          ),
    authoritative: known.length > 0 && known.every(({ authoritative }) => authoritative),
    enrolledWordbooks: enrolled.length,
    totalWords: sum(enrolled.map(({ entryCount }) => finiteCount(entryCount))),
  };
}

/** The one wordbook that is learned now: the one chosen, else one for the goal, else the one furthest in. */
export function activeWordbook(
  wordbooks: readonly LearningWordbook[],
  goal: WordbookGoal | null,
  cards: readonly LearningCard[] = [],
): LearningWordbook | null {
  // A chosen wordbook that is not in the list gives null, with no fall back to another.
  if (goal?.wordbookId) return wordbooks.find(({ id }) => id === goal.wordbookId) ?? null;
  // The wordbook for the goal need not be enrolled. Without a goal the kind is undefined and
  // matches no scope.
  const aimedAt = wordbooks.find(({ scope }) => scope === goal?.targetKind);
  if (aimedAt) return aimedAt;
  // The id settles equal review counts, so the answer doesn't depend on the order of the list. The
  // sort works on the new array from filter and map.
  const enrolled = wordbooks
    .filter((wordbook) => wordbook.enrolled)
    .map((wordbook) => ({ wordbook, reviewed: progressForWordbook(wordbook, cards).reviewedCount }))
    .sort((a, b) => b.reviewed - a.reviewed || a.wordbook.id.localeCompare(b.wordbook.id));
  return enrolled[0]?.wordbook ?? null;
}

/** Only the words that were learned before. */
export function reviewOnlySession(session: LearningCardSession): LearningCardSession {
  const cards = session.cards.filter(({ reviewCount }) => reviewCount > 0);
  const { mix } = session;
  // The due count becomes the number of cards kept: 9 due with one old card in the session turns
  // into 1. A session without a mix stays without one.
  return {
    ...session,
    cards,
    ...(mix && { mix: { ...mix, dueReviewCount: cards.length, newCount: 0, remainingNewCount: 0 } }),
  };
}
