import type { RecallAssessment } from '@/contracts/recall';
import type { JsonRecord } from '@/core/text';
import type { Db } from '../database';
import { notFound } from '../errors';
import { createDecks } from './decks';
import { createEvidence } from './evidence';
import { findKnowledgeCard } from './knowledgeCards';
import { createReviews } from './reviews';

/** What comes of a card that somebody has tried to recall, wherever that was. */
export function createCardReviews(db: Db, now: () => number) {
  const decks = createDecks(db, now);
  const reviews = createReviews(db, now);
  const evidence = createEvidence(db, now);
  /** A request that names itself can be told years later what it was answered, with what `more` says. */
  return function recall(
    userId: string,
    cardId: string,
    assessment: RecallAssessment,
    { at = now(), request }: { at?: number; request?: { id: string; more: JsonRecord } } = {},
  ) {
    const card = decks.find(userId, cardId);
    if (!card) throw notFound('这张卡片');
    const { id, deck } = card;
    const item = { kind: deck.reviewKind, id };
    const { dueAt, graded } = reviews.assess(userId, item, assessment, { deckId: deck.id, at });
    const answer = { card: { id, nextReviewAt: dueAt } };
    if (graded) {
      decks.revive(userId, deck.id);
      evidence.add(userId, {
        type: 'memory_reviewed',
        sourceKind: 'memory_card_review',
        outcome: assessment,
        itemId: id,
        subject: findKnowledgeCard(id)?.subject,
        at,
        request: request && { id: request.id, hash: '', reply: { ...answer, ...request.more } },
      });
    }
    return answer;
  };
}
