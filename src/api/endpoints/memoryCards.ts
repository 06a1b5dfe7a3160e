/*
 * Covers memory cards from generation to review and removal. Generating answers with a job id,
 * which `getMemoryCardJob` takes; decks, their cards and the due cards are then read by separate
 * calls. Recalls and lifecycle actions on a card carry a `clientRequestId` from the caller and set
 * `noFallback`, whereas deck changes do neither.
 */
import type { MemoryCard } from '@/contracts/flashcards';
import type { DeletedMemoryCard, MemoryCardAction, MemoryCardDeck, MemoryCardJob } from '@/contracts/memoryCards';
import type { RecallAssessment } from '@/contracts/recall';
import { call, query, seg, whenSet } from '../call';

export const memoryCards = {
  getMemoryCardJob: (token: string, jobId: string) =>
    call<MemoryCardJob>('GET', `/memory-cards/jobs/${seg(jobId)}`, token),
  // Asks for `active` decks unless another state is named.
  getMemoryCardDecks: (token: string, state = 'active') =>
    call<{ decks?: MemoryCardDeck[] }>('GET', `/memory-cards/decks?state=${seg(state)}`, token),
  getMemoryCardDeckCards: (token: string, deckId: string) =>
    call<{ cards?: MemoryCard[] }>('GET', `/memory-cards/decks/${seg(deckId)}/cards`, token),
  // `card` and `nextReviewAt` are both optional in the answer, so a caller cannot count on getting
  // a next review time.
  recallMemoryCard: (token: string, cardId: string, assessment: RecallAssessment, clientRequestId: string) =>
    call<{ card?: { nextReviewAt?: number } }>(
      'POST',
      `/memory-cards/${seg(cardId)}/recall`,
      token,
      { assessment, clientRequestId },
      { noFallback: true },
    ),
  // Front, back and hint are all required, so an edit sends the full text of the card. A null hint
  // is written into the JSON as null, whereas `undefined` would vanish from it.
  updateMemoryCard: (token: string, cardId: string, changes: { front: string; back: string; hint: string | null }) =>
    call<{ card: MemoryCard }>('PATCH', `/memory-cards/${seg(cardId)}`, token, changes),
  mutateMemoryCardItemLifecycle: (token: string, cardId: string, action: MemoryCardAction, clientRequestId: string) =>
    call('POST', `/memory-cards/${seg(cardId)}/lifecycle`, token, { action, clientRequestId }, { noFallback: true }),
  archiveMemoryCardDeck: (token: string, deckId: string) =>
    call('POST', `/memory-cards/decks/${seg(deckId)}/archive`, token, {}),
  restoreMemoryCardDeck: (token: string, deckId: string) =>
    call('POST', `/memory-cards/decks/${seg(deckId)}/restore`, token, {}),
  // Same path and verb as `purgeMemoryCardDeck`, which adds `?permanent=true`; that parameter is
  // the whole difference between the two.
  trashMemoryCardDeck: (token: string, deckId: string) => call('DELETE', `/memory-cards/decks/${seg(deckId)}`, token),
  purgeMemoryCardDeck: (token: string, deckId: string) =>
    call('DELETE', `/memory-cards/decks/${seg(deckId)}?permanent=true`, token),
  // Without a source both source fields are `undefined` and drop out of the JSON, leaving only
  // `requestText`. The job id may be missing from the answer.
  generateMemoryCards: (token: string, requestText: string, source?: { sourceKind?: string; sourceId?: string }) =>
    call<{ jobId?: string }>('POST', '/memory-cards/generate', token, {
      requestText,
      sourceKind: source?.sourceKind,
      sourceId: source?.sourceId,
    }),
  // The options may be left out as a whole or one by one; with none set the path is plain
  // `/memory-cards/due`.
  getDueMemoryCards: (
    token: string,
    { deckId, limit, reviewKind }: { deckId?: string; limit?: number; reviewKind?: string } = {},
  ) =>
    call<{ cards?: MemoryCard[] }>(
      'GET',
      `/memory-cards/due${query({ deckId: whenSet(deckId), limit: whenSet(limit), reviewKind: whenSet(reviewKind) })}`,
      token,
    ),
  // An empty deck id counts as none, so the request then covers no particular deck.
  // `getArchivedMemoryCards` builds its address the same way.
  getRecentlyDeletedMemoryCards: (token: string, deckId?: string) =>
    call<{ cards?: DeletedMemoryCard[] }>(
      'GET',
      `/memory-cards/recently-deleted${deckId ? `?deckId=${seg(deckId)}` : ''}`,
      token,
    ),
  getArchivedMemoryCards: (token: string, deckId?: string) =>
    call<{ cards?: DeletedMemoryCard[] }>(
      'GET',
      `/memory-cards/archived${deckId ? `?deckId=${seg(deckId)}` : ''}`,
      token,
    ),
};
