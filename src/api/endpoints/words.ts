import { call, form, query, seg, whenSet } from '../call';

export const words = {
  getLearningWordbooks: (token: string) => call('GET', '/learning/wordbooks', token),
  saveLearningWordbookGoal: (token: string, goal: object) =>
    call('PUT', '/learning/wordbook-goal', token, goal, { noFallback: true }),
  enrollLearningWordbook: (token: string, wordbookId: string) =>
    call('POST', `/learning/wordbooks/${seg(wordbookId)}/enroll`, token, {}),
  recallLearningCard: (token: string, cardId: string, recall: object) =>
    call('POST', `/learning/cards/${seg(cardId)}/recall`, token, recall, { noFallback: true }),
  generateOrReuseLearningQuiz: (token: string, request: object) =>
    call('POST', '/learning/quizzes/generate-or-reuse', token, request, { noFallback: true }),
  answerLearningQuiz: (token: string, quizId: string, answer: object) =>
    call('POST', `/learning/quizzes/${seg(quizId)}/answer`, token, answer, { noFallback: true }),

  getLearningCardSession: (
    token: string,
    { reviewOnly, wordbookId, limit }: { reviewOnly?: boolean; wordbookId?: string; limit?: number } = {},
  ) =>
    call(
      'GET',
      `/learning/card-session${query({
        reviewOnly: reviewOnly ? 1 : undefined,
        wordbookId: whenSet(wordbookId),
        limit: limit ? Math.min(100, Math.max(1, Math.floor(limit))) : undefined,
      })}`,
      token,
    ),
  getLearningQuizSession: (
    token: string,
    { domain, kind, level, topic }: { domain: string; kind: string; level: string; topic: string },
  ) => call('GET', `/learning/quizzes/session?${form({ domain, kind, level, topic })}`, token),
};
