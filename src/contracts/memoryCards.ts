import type { MemoryCard } from './flashcards';

export type MemoryCardDeck = {
  id: string;
  title: string;
  /** "custom" for decks that the learner had made; only their cards can be changed. */
  deckKind: string;
  reviewKind: 'memory_card' | 'knowledge_card' | (string & {});
  cardCount: number;
  dueCount: number;
  /** Of a deleted one: when it is gone for good. */
  purgeAfter?: number | null;
};

/** A single card that was archived or deleted. */
export type DeletedMemoryCard = MemoryCard & {
  deckTitle?: string;
  deckKind?: string;
  lifecycle?: { state?: string; purgeAfter?: number | null };
};

export type MemoryCardJob = { status?: string; deckId?: string | null; errorCode?: string | null };

export type MemoryCardAction = 'archive' | 'trash' | 'restore' | 'purge';
