import type { KnowledgeCard, KnowledgeCardEdge, KnowledgeGraphResponse } from '@/contracts/knowledgeCard';
import { readContent } from '../content';
import { ApiFailure, notFound } from '../errors';
import { subjectsOf } from '../exam/scope';
import type { Family } from '../family';
import { choice } from '../input';
import { createEvidence } from '../learning/evidence';
import { createReviews } from '../learning/reviews';

type WrittenCard = KnowledgeCard & { subject: string; chapter: string };
const { cards, edges } = readContent<{ cards: WrittenCard[]; edges: KnowledgeCardEdge[] }>('knowledge-cards');
const byId = new Map(cards.map((card) => [card.id, card]));

/** The cards are written by hand, the same for everybody. */
const needsModel = () => {
  throw new ApiFailure(409, '这项功能要等澄屿的 AI 服务开启后才能用。', 'live_ai_disabled');
};

/** Knowledge cards: the key points of each subject, and how they hang together. */
export default {
  name: 'knowledge cards',
  routes(route, { db, now }) {
    const reviews = createReviews(db, now);
    const evidence = createEvidence(db, now);

    route('GET', '/exam/graph', ({ query }): KnowledgeGraphResponse => {
      const subject = subjectsOf(query.examType ?? '').find((offered) => offered === query.subject);
      const shown = cards.filter((card) => card.subject === subject);
      return {
        cards: shown.map(({ subject: _, chapter, ...card }) => card),
        edges: edges.filter(({ fromId }) => byId.get(fromId)?.subject === subject),
        generating: false,
      };
    });

    route('POST', '/exam/cards/:id/recall', ({ userId, params, body }) => {
      const card = byId.get(params.id);
      if (!card) throw notFound('这张知识卡');
      const assessment = choice(body, 'assessment', ['remembered', 'fuzzy', 'forgotten']);
      const { dueAt, graded } = reviews.assess(userId, 'knowledge_card', card.id, assessment);
      if (graded) {
        evidence.add(userId, {
          type: 'memory_reviewed',
          sourceKind: 'memory_card_review',
          outcome: assessment,
          itemId: card.id,
          subject: card.subject,
        });
      }
      return { card: { id: card.id, nextReviewAt: dueAt } };
    });

    route('POST', '/exam/cards/regenerate', needsModel);
    route('POST', '/exam/cards/questions', needsModel);
  },
} satisfies Family;
