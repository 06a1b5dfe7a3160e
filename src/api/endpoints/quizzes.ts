import { call, form, seg } from '../call';

export const quizzes = {
  generateOrReuseLearningQuiz: (token: string, request: object) =>
    call('POST', '/learning/quizzes/generate-or-reuse', token, request, { noFallback: true }),
  answerLearningQuiz: (token: string, quizId: string, answer: object) =>
    call('POST', `/learning/quizzes/${seg(quizId)}/answer`, token, answer, { noFallback: true }),
  getLearningQuizSession: (
    token: string,
    { domain, kind, level, topic }: { domain: string; kind: string; level: string; topic: string },
  ) => call('GET', `/learning/quizzes/session?${form({ domain, kind, level, topic })}`, token),
};
