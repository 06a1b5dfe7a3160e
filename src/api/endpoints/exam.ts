import type { ExamCatalogResponse } from '@/contracts/examCatalog';
import {
  PRACTICE_ANSWER_SYNC_PATH,
  type PracticeAnswerSyncInput,
  type PracticeAnswerSyncResult,
} from '@/contracts/practiceAnswer';
import type { LearningTaskTarget } from '@/contracts/task';
import { call, query, seg } from '../call';

/** A scope in the order of its keys; what is empty says nothing. */
const scopePairs = (scope: Readonly<Record<string, string | number | undefined>>) =>
  Object.entries(scope)
    .filter(([, value]) => value !== undefined && value !== '')
    .map(([key, value]) => `${seg(key)}=${seg(value ?? '')}`)
    .join('&');

const questionDetail = (questionId: string, attemptId?: string) =>
  `/exam/question/${seg(questionId)}/detail${
    attemptId ? `?attemptId=${seg(attemptId)}&supportsStructuredOptionExplanation=1` : ''
  }`;

export const exam = {
  getExamCatalog: (token: string) => call<ExamCatalogResponse>('GET', '/exam/catalog?caps=sa,multi', token),
  getExamQuestions: (token: string, request: object) => call('POST', '/exam/questions', token, request),
  generateTypedQuestions: (token: string, request: object) => call('POST', '/exam/generate-typed', token, request),
  submitSaAnswer: (token: string, questionId: string, answerText: string) =>
    call('POST', '/exam/sa/answer', token, { questionId, answerText }, { hint: 90_000 }),
  syncPracticeAnswer: (token: string, answer: PracticeAnswerSyncInput) =>
    call<PracticeAnswerSyncResult>('POST', PRACTICE_ANSWER_SYNC_PATH, token, answer, { noFallback: true }),
  getExamStats: (token: string) => call('GET', '/exam/stats', token),
  getExamWeakness: (token: string) => call('GET', '/exam/weakness', token),
  getExamStreak: (token: string) => call('GET', '/exam/streak', token),
  getExamCountdown: (token: string) => call('GET', '/exam/countdown', token),
  setExamCountdown: (token: string, examType: string, examDate: string, label: string) =>
    call('POST', '/exam/countdown', token, { examType, examDate, label }),
  clearExamCountdown: (token: string) => call('DELETE', '/exam/countdown', token),
  getEnrichedTaskQuestions: (token: string, taskId: string) => call('GET', `/exam/enriched/task/${seg(taskId)}`, token),
  getReviewQuestion: (token: string, taskId: string) => call('GET', `/exam/review/task/${seg(taskId)}`, token),
  getLearningAsyncTaskTarget: (token: string, taskId: string) =>
    call<LearningTaskTarget>('GET', `/learning/async-task/${seg(taskId)}`, token),
  getPracticeScopeInventory: (token: string, scope: Parameters<typeof scopePairs>[0]) =>
    call('GET', `/exam/practice-inventory?${scopePairs(scope)}`, token),
  getPracticeChapterCatalog: (token: string, scope: Parameters<typeof scopePairs>[0]) =>
    call('GET', `/exam/practice-chapters?${scopePairs(scope)}`, token),
  getQuestionDetail: (token: string, questionId: string, attemptId?: string) =>
    call('GET', questionDetail(questionId, attemptId), token),
  requestQuestionDetail: (token: string, questionId: string, attemptId?: string) =>
    call('POST', questionDetail(questionId, attemptId), token),
  getExamWrong: (token: string, supportsShuffle = false, supportsMultipleAnswer = false) => {
    const shuffle = supportsShuffle ? 1 : undefined;
    return call(
      'GET',
      `/exam/wrong${query({
        supportsOptionShuffle: shuffle,
        supportsStructuredOptionExplanation: shuffle,
        supportsMultipleAnswer: supportsMultipleAnswer ? 1 : undefined,
      })}`,
      token,
    );
  },
};
