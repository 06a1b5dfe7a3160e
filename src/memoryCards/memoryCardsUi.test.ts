/*
 * Checks the wording of review times, badges and job failures around the values where it changes.
 */
import { expect, it } from 'vitest';
import { deckDueBadge, memoryCardJobErrorCopy, nextReviewCopy } from './memoryCardsUi';

// 35.5 hours round to 36, which is 1.5 days and rounds to 2.
it.each([
  [0, '现在就可以复习'],
  [29, '1 小时内再见'],
  [30, '约 1 小时后再见'],
  [23 * 60 + 30, '约 1 天后再见'],
  [35 * 60 + 30, '约 2 天后再见'],
])('says when a card comes back in %i minutes', (minutes, text) => {
  expect(nextReviewCopy(minutes * 60_000, 0)).toBe(text);
});

it('counts what is due, and explains every failure', () => {
  expect([0, 99, 100].map(deckDueBadge)).toEqual([null, '99 张待复习', '99+ 张待复习']);
  // Plain objects inherit 'constructor', so a careless lookup would return a function.
  expect(memoryCardJobErrorCopy('constructor')).toBe(memoryCardJobErrorCopy(undefined));
});
