/*
 * Lists wordbooks, enrolls in one, saves a goal, and runs card practice, where a session supplies
 * cards and `recallLearningCard` reports how each went. Saving the goal and reporting a recall set
 * `noFallback`; enrolling does not.
 */
import type {
  LearningCardSession,
  LearningRecall,
  LearningRecallResult,
  LearningWordbooks,
  WordbookGoal,
  WordbookGoalDraft,
} from '@/contracts/words';
import { call, query, seg, whenSet } from '../call';

export const words = {
  getLearningWordbooks: (token: string) => call<LearningWordbooks>('GET', '/learning/wordbooks', token),
  saveLearningWordbookGoal: (token: string, goal: WordbookGoalDraft) =>
    call<{ goal: WordbookGoal }>('PUT', '/learning/wordbook-goal', token, goal, { noFallback: true }),
  enrollLearningWordbook: (token: string, wordbookId: string) =>
    call<{ deck: { id: string } }>('POST', `/learning/wordbooks/${seg(wordbookId)}/enroll`, token, {}),
  recallLearningCard: (token: string, cardId: string, recall: LearningRecall) =>
    call<LearningRecallResult>('POST', `/learning/cards/${seg(cardId)}/recall`, token, recall, { noFallback: true }),
  // `limit` is rounded down and then kept between 1 and 100: 12.7 gives 12, 250 gives 100, and 0.5
  // or -3 gives 1. Zero and NaN count as not given and become undefined, as does a false
  // `reviewOnly`.
  getLearningCardSession: (
    token: string,
    { reviewOnly, wordbookId, limit }: { reviewOnly?: boolean; wordbookId?: string; limit?: number } = {},
  ) =>
    call<LearningCardSession>(
      'GET',
      `/learning/card-session${query({
        reviewOnly: reviewOnly ? 1 : undefined,
        wordbookId: whenSet(wordbookId),
        limit: limit ? Math.min(100, Math.max(1, Math.floor(limit))) : undefined,
      })}`,
      token,
    ),
};
