/*
 * Obtains a quiz set, sends answers to it, and looks up the set of a session. Both POSTs set
 * `noFallback`, as each may change something on the server; the lookup does not.
 */
import type {
  LearningQuizAnswer,
  LearningQuizAnswerResult,
  LearningQuizGeneration,
  LearningQuizQuery,
  LearningQuizSet,
} from '@/contracts/words';
import { call, form, seg } from '../call';

export const quizzes = {
  generateOrReuseLearningQuiz: (token: string, request: LearningQuizGeneration) =>
    call<{ set: LearningQuizSet; source: string }>('POST', '/learning/quizzes/generate-or-reuse', token, request, {
      noFallback: true,
    }),
  answerLearningQuiz: (token: string, quizId: string, answer: LearningQuizAnswer) =>
    call<LearningQuizAnswerResult>('POST', `/learning/quizzes/${seg(quizId)}/answer`, token, answer, {
      noFallback: true,
    }),
  // The query is built from the four named fields, so extra properties on the object never reach
  // the URL. `set` may be null, and callers need a case for that.
  getLearningQuizSession: (token: string, { domain, kind, level, topic }: LearningQuizQuery) =>
    call<{ set: LearningQuizSet | null }>(
      'GET',
      `/learning/quizzes/session?${form({ domain, kind, level, topic })}`,
      token,
    ),
};
