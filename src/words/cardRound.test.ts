/*
 * Checks how a round that has begun takes in a fresh selection. Card ids are single letters, so a
 * whole order reads as one string.
 */
import { expect, it } from 'vitest';
import { type CardRound, remainingSession, renewRound } from './cardRound';
import { testCard } from './testWords';

const session = (...ids: string[]) => ({ sessionToken: ids.join(), cards: ids.map((id) => testCard(id)) });
const shown = (round: CardRound) => round.session.cards.map(({ id }) => id).join('');

it.each([
  ['takes everything from the server before the learner has begun', null, 'abc', 'abc'],
  ['leaves the card in hand where it is', { session: session('b', 'c'), graded: [] }, 'abcd', 'bacd'],
  ['keeps what was graded in front', { session: session('a', 'b', 'c'), graded: ['a'] }, 'dcba', 'abdc'],
  ['gives up a card that is no longer to do', { session: session('a', 'b'), graded: ['a'] }, 'cd', 'acd'],
  ['does not go on after the end', { session: session('a', 'b'), graded: ['a', 'b'] }, 'cd', 'ab'],
  ['fills a session that had nothing left', { session: session(), graded: [] }, 'cd', 'cd'],
])('%s', (_, held, fresh, expected) => {
  // In the second row b is in hand, so the fresh abcd becomes b, then a, c and d in the order of
  // the server.
  const round = renewRound(held, session(...fresh));
  expect(shown(round)).toBe(expected);
  // However the two were joined, a graded card must not come back among those still to do.
  expect(remainingSession(round).cards.some(({ id }) => round.graded.includes(id))).toBe(false);
});
