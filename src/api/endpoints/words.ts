import { call, query, seg, whenSet } from '../call';

export const words = {
  getLearningWordbooks: (token: string) => call('GET', '/learning/wordbooks', token),
  saveLearningWordbookGoal: (token: string, goal: object) =>
    call('PUT', '/learning/wordbook-goal', token, goal, { noFallback: true }),
  enrollLearningWordbook: (token: string, wordbookId: string) =>
    call('POST', `/learning/wordbooks/${seg(wordbookId)}/enroll`, token, {}),
  recallLearningCard: (token: string, cardId: string, recall: object) =>
    call('POST', `/learning/cards/${seg(cardId)}/recall`, token, recall, { noFallback: true }),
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
};
