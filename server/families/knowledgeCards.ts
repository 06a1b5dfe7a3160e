/*
 * Serves the cards of one subject with the edges between them, records how well a card was
 * recalled, and has the model rewrite a card or write questions on it. The routes for single cards
 * resolve the id through `known`, and answers and prompts both take their wording from
 * texts.shown.
 */
import type { KnowledgeGraphResponse } from '@/contracts/knowledgeCard';
import { createAi, jsonIn } from '../ai';
import { notFound } from '../errors';
import { questionMessages, readQuestions, readSections, rewriteMessages } from '../exam/cardWriting';
import { subjectsOf } from '../exam/scope';
import type { Call, Family } from '../family';
import { choice, text } from '../input';
import { createCardReviews } from '../learning/cardReviews';
import {
  createKnowledgeCards,
  findKnowledgeCard,
  knowledgeCards,
  knowledgeCardTexts,
  knowledgeEdges,
} from '../learning/knowledgeCards';

function known(id: string) {
  const card = findKnowledgeCard(id);
  if (!card) throw notFound('这张知识卡');
  return card;
}

/** Knowledge cards: the key points of each subject, and how they hang together. */
export default {
  name: 'knowledge cards',
  migrations: [knowledgeCardTexts],
  routes(route, services) {
    const { db, now } = services;
    const ai = createAi(services);
    const texts = createKnowledgeCards(db);
    const recall = createCardReviews(db, now);

    route('GET', '/exam/graph', ({ query }): KnowledgeGraphResponse => {
      // A subject that the exam type does not offer becomes undefined, so no card matches and the
      // list is empty; it is not an error.
      const subject = subjectsOf(query.examType ?? '').find((offered) => offered === query.subject);
      // An edge goes by the card it starts from; the subject of its other end is not looked at.
      return {
        cards: knowledgeCards.filter((card) => card.subject === subject).map(texts.shown),
        edges: knowledgeEdges.filter(({ fromId }) => findKnowledgeCard(fromId)?.subject === subject),
        generating: false,
      };
    });

    route('POST', '/exam/cards/:id/recall', ({ userId, params, body }) => {
      const { id } = known(params.id);
      return recall(userId, id, choice(body, 'assessment', ['remembered', 'fuzzy', 'forgotten']));
    });

    const asked = ({ body }: Call) => known(text(body, 'cardId', { max: 100 }));

    const regenerate = ai.feature(route, {
      path: '/exam/cards/regenerate',
      forEverybody: true,
      request: asked,
      messages: (card) => rewriteMessages(texts.shown(card)),
      json: true,
      maxOutputTokens: 2_000,
      // Reading the output comes before storing it, so if that throws, the old text stays. The
      // card is shown after the write, to return the new wording.
      result(output, card) {
        texts.rewrite(card.id, readSections(jsonIn(output)));
        return { card: texts.shown(card) };
      },
    });
    route('POST', '/exam/cards/regenerate', regenerate, { waits: true });

    const questions = ai.feature(route, {
      path: '/exam/cards/questions',
      request: asked,
      messages: (card) => questionMessages(texts.shown(card)),
      json: true,
      maxOutputTokens: 2_000,
      // The questions go straight into the answer and are not written to the card.
      result: (output) => ({ questions: readQuestions(jsonIn(output)) }),
    });
    route('POST', '/exam/cards/questions', questions, { waits: true });
  },
} satisfies Family;
