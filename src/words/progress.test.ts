/*
 * Checks the progress figures of wordbooks with hand-made cards and server counts. Times are plain
 * small numbers passed in as the present moment, so the due counts don't hang on the clock. Both
 * sources of progress are covered, then their sum, the choice of the current wordbook and the
 * trimming of a session.
 */
import { expect, it } from 'vitest';
import type { WordbookGoal } from '@/contracts/words';
import { activeWordbook, progressForWordbook, reviewOnlySession, summarizeLearningDashboard } from './progress';
import { testCard, testGoal, testWordbook } from './testWords';

/**
 * Two cards are due in each such wordbook, so two enrolled ones add up to 4.
 */
const counted = (reviewedCount: number, retentionPercent: number | null = null) => ({
  progress: {
    newCount: 0,
    dueReviewCount: 2,
    learningCount: 0,
    masteredCount: 0,
    strugglingCount: 0,
    reviewedCount,
    retentionPercent,
  },
});

it('counts from the cards on the phone until the server has counted', () => {
  const wordbook = testWordbook('cet4', { deckId: 'deck-cet4' });
  const cards = [
    testCard('new'),
    testCard('due', { reviewCount: 2, nextReviewAt: 50, status: 'struggling' }),
    testCard('later', { reviewCount: 3, nextReviewAt: 500, status: 'mastered' }),
    testCard('elsewhere', { deckId: 'deck-cet6', reviewCount: 1 }),
  ];
  // At time 100 the card due at 50 counts and the one at 500 doesn't. The new card has time 0 but
  // was not reviewed yet, so it is new and not due.
  expect(progressForWordbook(wordbook, cards, 100)).toMatchObject({
    newCount: 1,
    dueReviewCount: 1,
    strugglingCount: 1,
    masteredCount: 1,
    reviewedCount: 2,
    authoritative: false,
  });
  // Server counts replace those of the cards entirely, and 101 percent is held to 100.
  expect(progressForWordbook({ ...wordbook, ...counted(7, 101) }, cards, 100)).toMatchObject({
    reviewedCount: 7,
    retentionPercent: 100,
    authoritative: true,
  });
  // Without a deck id no card belongs to the wordbook, not even the new one.
  expect(progressForWordbook(testWordbook('other'), cards).newCount).toBe(0);
});

it('weighs what is remembered by how much was reviewed', () => {
  const wordbooks = [
    testWordbook('a', counted(0, 90)),
    testWordbook('b', counted(9, 60)),
    testWordbook('c', { enrolled: false }),
  ];
  // The weights are 1 and 9, as no reviews still weigh 1: (90 × 1 + 60 × 9) / 10 = 63.
  expect(summarizeLearningDashboard(wordbooks, [])).toMatchObject({
    retentionPercent: 63,
    dueReviewCount: 4,
    enrolledWordbooks: 2,
    totalWords: 640,
    authoritative: true,
  });
  expect(summarizeLearningDashboard([], [])).toMatchObject({ retentionPercent: null, authoritative: false });
});

it('finds the wordbook that is learned now', () => {
  const wordbooks = [
    testWordbook('b', counted(5)),
    testWordbook('a', counted(5)),
    testWordbook('six', { scope: 'cet6', enrolled: false }),
  ];
  const active = (goal: Partial<WordbookGoal> | null) => activeWordbook(wordbooks, goal && testGoal(goal))?.id ?? null;
  expect(active({ wordbookId: 'six' })).toBe('six');
  expect(active({ wordbookId: 'gone' })).toBe(null);
  expect(active({ targetKind: 'cet6' })).toBe('six');
  // Nothing has this scope and both enrolled wordbooks have 5 reviews, so the lower id wins.
  expect(active({ targetKind: 'medical_english' })).toBe('a');
  expect(active({ targetKind: 'custom' })).toBe('a');
  expect(active(null)).toBe('a');
});

it('leaves new words out of a review', () => {
  const mix = { dueReviewCount: 9, newCount: 4, remainingNewCount: 30, newAllowanceRemaining: 0 };
  const cards = [testCard('new'), testCard('old', { reviewCount: 1 })];
  expect(reviewOnlySession({ sessionToken: 't', cards, mix })).toEqual({
    sessionToken: 't',
    cards: [cards[1]],
    mix: { dueReviewCount: 1, newCount: 0, remainingNewCount: 0, newAllowanceRemaining: 0 },
  });
});
