/*
 * Reads the knowledge graph for one exam type and subject, and works on single cards by id:
 * regenerating, making questions and recording a recall.
 */
import type { KnowledgeCard, KnowledgeCardQuestion, KnowledgeGraphResponse } from '@/contracts/knowledgeCard';
import type { RecallAssessment } from '@/contracts/recall';
import { call, seg } from '../call';

export const knowledgeCards = {
  getKnowledgeGraph: (token: string, examType: string, subject: string) =>
    call<KnowledgeGraphResponse>('GET', `/exam/graph?examType=${seg(examType)}&subject=${seg(subject)}`, token),
  regenerateKnowledgeCard: (token: string, cardId: string) =>
    call<{ card: KnowledgeCard }>('POST', '/exam/cards/regenerate', token, { cardId }),
  generateKnowledgeCardQuestions: (token: string, cardId: string) =>
    call<{ questions: KnowledgeCardQuestion[] }>('POST', '/exam/cards/questions', token, { cardId }),
  // Alone among these methods it sets `noFallback`, and its answer is typed with just the card's
  // `nextReviewAt`, not a full card to replace the old one with.
  recallKnowledgeCard: (token: string, cardId: string, assessment: RecallAssessment) =>
    call<{ card: { nextReviewAt: number } }>(
      'POST',
      `/exam/cards/${seg(cardId)}/recall`,
      token,
      { assessment },
      { noFallback: true },
    ),
};
