import type { MemoryCard } from '@/contracts/flashcards';
import type { LearningCard, LearningCardSession } from '@/contracts/words';

/** A session under the learner's fingers: the cards that were graded stay in it, in front of the others. */
export type CardRound = { session: LearningCardSession; graded: readonly string[] };

export const toSessionCards = (cards: readonly LearningCard[]): MemoryCard[] =>
  cards.map(({ id, deckId, front, back, hint, nextReviewAt, payload }) => ({
    id,
    deckId,
    kind: 'word',
    front,
    back,
    hint,
    nextReviewAt,
    word: payload,
  }));

/** The session with the cards that are still to do. */
export const remainingSession = ({ session, graded }: CardRound): LearningCardSession => ({
  ...session,
  cards: session.cards.filter(({ id }) => !graded.includes(id)),
});

/**
 * Takes in what the server has selected while the learner has begun with an older selection: neither the card in hand
 * nor the count of those that are done changes.
 */
export function renewRound(held: CardRound | null, fresh: LearningCardSession): CardRound {
  if (!held || held.session.cards.length === 0) return { session: fresh, graded: [] };
  const { graded } = held;
  const open = remainingSession({ session: fresh, graded }).cards;
  const [inHand] = remainingSession(held).cards;
  // The end of a round stays its end; the next one brings what is new.
  if (!inHand) return held;
  const first = open.filter(({ id }) => id === inHand.id);
  const done = held.session.cards.filter(({ id }) => graded.includes(id));
  return {
    session: { ...fresh, cards: [...done, ...first, ...open.filter(({ id }) => id !== inHand.id)] },
    graded,
  };
}
