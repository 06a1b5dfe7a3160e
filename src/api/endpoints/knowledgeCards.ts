import { call, seg } from '../call';

export const knowledgeCards = {
  getKnowledgeGraph: (token: string, examType: string, subject: string) =>
    call('GET', `/exam/graph?examType=${seg(examType)}&subject=${seg(subject)}`, token),
  regenerateKnowledgeCard: (token: string, cardId: string) => call('POST', '/exam/cards/regenerate', token, { cardId }),
  generateKnowledgeCardQuestions: (token: string, cardId: string) =>
    call('POST', '/exam/cards/questions', token, { cardId }),
  recallKnowledgeCard: (token: string, cardId: string, assessment: string) =>
    call('POST', `/exam/cards/${seg(cardId)}/recall`, token, { assessment }, { noFallback: true }),
};
