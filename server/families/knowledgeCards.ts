import type { KnowledgeCard, KnowledgeCardEdge, KnowledgeGraphResponse } from '@/contracts/knowledgeCard';
import { createAi, jsonIn } from '../ai';
import { readContent } from '../content';
import { notFound } from '../errors';
import { plainText, questionMessages, readQuestions, readSections, rewriteMessages } from '../exam/cardWriting';
import { subjectsOf } from '../exam/scope';
import type { Call, Family } from '../family';
import { choice, text } from '../input';
import { createEvidence } from '../learning/evidence';
import { createReviews } from '../learning/reviews';

type WrittenCard = KnowledgeCard & { subject: string; chapter: string };
const { cards, edges } = readContent<{ cards: WrittenCard[]; edges: KnowledgeCardEdge[] }>('knowledge-cards');
const byId = new Map(cards.map((card) => [card.id, card]));

function known(id: string): WrittenCard {
  const card = byId.get(id);
  if (!card) throw notFound('这张知识卡');
  return card;
}

/** Cards that were written anew; everybody sees the newest text. */
const tables = `CREATE TABLE knowledge_card_texts (
    card_id TEXT PRIMARY KEY,
    sections TEXT NOT NULL,
    revision INTEGER NOT NULL DEFAULT 1
  ) WITHOUT ROWID;`;

/** Knowledge cards: the key points of each subject, and how they hang together. */
export default {
  name: 'knowledge cards',
  migrations: [tables],
  routes(route, services) {
    const { db, now } = services;
    const ai = createAi(services);
    const reviews = createReviews(db, now);
    const evidence = createEvidence(db, now);
    const newText = db.prepare('SELECT sections, revision FROM knowledge_card_texts WHERE card_id = ?');
    const rewrite = db.prepare(
      `INSERT INTO knowledge_card_texts (card_id, sections) VALUES (?, ?)
       ON CONFLICT DO UPDATE SET sections = excluded.sections, revision = revision + 1`,
    );

    function asShown({ subject, chapter, ...card }: WrittenCard): KnowledgeCard {
      const written = newText.get(card.id) as { sections: string; revision: number } | undefined;
      if (!written) return card;
      const contentSections = JSON.parse(written.sections);
      const contentVersion = `${card.contentVersion}-${written.revision}`;
      return { ...card, contentSections, content: plainText(contentSections), contentVersion };
    }

    route('GET', '/exam/graph', ({ query }): KnowledgeGraphResponse => {
      const subject = subjectsOf(query.examType ?? '').find((offered) => offered === query.subject);
      return {
        cards: cards.filter((card) => card.subject === subject).map(asShown),
        edges: edges.filter(({ fromId }) => byId.get(fromId)?.subject === subject),
        generating: false,
      };
    });

    route('POST', '/exam/cards/:id/recall', ({ userId, params, body }) => {
      const { id, subject } = known(params.id);
      const assessment = choice(body, 'assessment', ['remembered', 'fuzzy', 'forgotten']);
      const { dueAt, graded } = reviews.assess(userId, 'knowledge_card', id, assessment);
      if (graded) {
        evidence.add(userId, {
          type: 'memory_reviewed',
          sourceKind: 'memory_card_review',
          outcome: assessment,
          itemId: id,
          subject,
        });
      }
      return { card: { id, nextReviewAt: dueAt } };
    });

    const asked = ({ body }: Call) => known(text(body, 'cardId', { max: 100 }));

    const regenerate = ai.feature(route, {
      path: '/exam/cards/regenerate',
      forEverybody: true,
      request: asked,
      messages: (card) => rewriteMessages(asShown(card)),
      json: true,
      maxOutputTokens: 2_000,
      result(output, card) {
        rewrite.run(card.id, JSON.stringify(readSections(jsonIn(output))));
        return { card: asShown(card) };
      },
    });
    route('POST', '/exam/cards/regenerate', regenerate, { waits: true });

    const questions = ai.feature(route, {
      path: '/exam/cards/questions',
      request: asked,
      messages: (card) => questionMessages(asShown(card)),
      json: true,
      maxOutputTokens: 2_000,
      result: (output) => ({ questions: readQuestions(jsonIn(output)) }),
    });
    route('POST', '/exam/cards/questions', questions, { waits: true });
  },
} satisfies Family;
