/*
 * Turns exam actions into server calls: catalog, questions, answers, progress, countdown and wrong
 * questions. The methods take the token first and return the promise of `call`; only
 * `getExamQuestions` reshapes its answer. `scopePairs` and `questionDetail` each build the address
 * for two methods, so a change in either helper reaches both.
 */
import type { ExamCatalogResponse } from '@/contracts/examCatalog';
import type { ExamCountdown, ExamStats, ExamStreak, ExamWeakness } from '@/contracts/examProgress';
import type { ExamQuestion, WrongQuestion } from '@/contracts/examQuestion';
import type {
  ExamQuestionsRequest,
  ExamQuestionsResponse,
  PracticeChapterCatalog,
  PracticeScope,
  PracticeScopeInventory,
  QuestionDetail,
  SaGrade,
} from '@/contracts/practice';
import {
  PRACTICE_ANSWER_SYNC_PATH,
  type PracticeAnswerSyncInput,
  type PracticeAnswerSyncResult,
} from '@/contracts/practiceAnswer';
import type { LearningTaskTarget } from '@/contracts/task';
import { call, query, seg } from '../call';

/** A scope in the order of its keys; what is empty says nothing. */
const scopePairs = (scope: Partial<PracticeScope>) =>
  Object.entries(scope)
    .filter(([, value]) => value !== undefined && value !== '')
    .map(([key, value]) => `${seg(key)}=${seg(value ?? '')}`)
    .join('&');

/**
 * The option explanation flag travels only together with an attempt. `('q/1', 'a')` gives
 * `/exam/question/q%2F1/detail?attemptId=a&supportsStructuredOptionExplanation=1`; a missing or
 * empty attempt id gives the path without a query.
 */
const questionDetail = (questionId: string, attemptId?: string) =>
  `/exam/question/${seg(questionId)}/detail${
    attemptId ? `?attemptId=${seg(attemptId)}&supportsStructuredOptionExplanation=1` : ''
  }`;

export const exam = {
  getExamCatalog: (token: string) => call<ExamCatalogResponse>('GET', '/exam/catalog?caps=sa,multi', token),
  /** Some answers are the bare list. */
  getExamQuestions: async (token: string, request: ExamQuestionsRequest): Promise<ExamQuestionsResponse> => {
    const answer = await call<ExamQuestionsResponse | ExamQuestion[]>('POST', '/exam/questions', token, request);
    // Callers get one shape either way: `[q1, q2]` becomes `{ questions: [q1, q2] }`, and an
    // object passes through as it is.
    return Array.isArray(answer) ? { questions: answer } : answer;
  },
  generateTypedQuestions: (token: string, request: object) =>
    call<{ generated: number }>('POST', '/exam/generate-typed', token, request),
  submitSaAnswer: (token: string, questionId: string, answerText: string) =>
    call<SaGrade>('POST', '/exam/sa/answer', token, { questionId, answerText }, { hint: 90_000 }),
  // The path comes from the contract module, next to the input and result types. `noFallback` is
  // set here, unlike in `submitSaAnswer`.
  syncPracticeAnswer: (token: string, answer: PracticeAnswerSyncInput) =>
    call<PracticeAnswerSyncResult>('POST', PRACTICE_ANSWER_SYNC_PATH, token, answer, { noFallback: true }),
  getExamStats: (token: string) => call<ExamStats>('GET', '/exam/stats', token),
  getExamWeakness: (token: string) => call<ExamWeakness[]>('GET', '/exam/weakness', token),
  getExamStreak: (token: string) => call<ExamStreak>('GET', '/exam/streak', token),
  // The countdown can be null in this answer, so callers must handle that; the answer to
  // `setExamCountdown` is typed without null.
  getExamCountdown: (token: string) => call<{ countdown: ExamCountdown | null }>('GET', '/exam/countdown', token),
  setExamCountdown: (token: string, examType: string, examDate: string, label: string) =>
    call<{ countdown: ExamCountdown }>('POST', '/exam/countdown', token, { examType, examDate, label }),
  clearExamCountdown: (token: string) => call('DELETE', '/exam/countdown', token),
  getEnrichedTaskQuestions: (token: string, taskId: string) =>
    call<{ questions?: ExamQuestion[] }>('GET', `/exam/enriched/task/${seg(taskId)}`, token),
  /** Nothing when the question is gone. */
  getReviewQuestion: (token: string, taskId: string) =>
    call<ExamQuestion | undefined>('GET', `/exam/review/task/${seg(taskId)}`, token),
  // The path lies under `/learning`, not `/exam` like its neighbours.
  getLearningAsyncTaskTarget: (token: string, taskId: string) =>
    call<LearningTaskTarget>('GET', `/learning/async-task/${seg(taskId)}`, token),
  // The question mark is fixed in the path, so a scope with nothing set sends
  // `/exam/practice-inventory?`, which the endpoint tests pin.
  getPracticeScopeInventory: (token: string, scope: Partial<PracticeScope>) =>
    call<PracticeScopeInventory>('GET', `/exam/practice-inventory?${scopePairs(scope)}`, token),
  getPracticeChapterCatalog: (token: string, scope: Partial<PracticeScope>) =>
    call<PracticeChapterCatalog>('GET', `/exam/practice-chapters?${scopePairs(scope)}`, token),
  // Shares its address with `requestQuestionDetail`; only the verb differs, GET here and POST
  // there.
  getQuestionDetail: (token: string, questionId: string, attemptId?: string) =>
    call<QuestionDetail>('GET', questionDetail(questionId, attemptId), token),
  requestQuestionDetail: (token: string, questionId: string, attemptId?: string) =>
    call<QuestionDetail>('POST', questionDetail(questionId, attemptId), token),
  // Both flags default to false, and then the path is plain `/exam/wrong`. With `supportsShuffle`
  // alone it ends in `?supportsOptionShuffle=1&supportsStructuredOptionExplanation=1`.
  getExamWrong: (token: string, supportsShuffle = false, supportsMultipleAnswer = false) => {
    // One argument drives two parameters, so shuffling and structured explanations are announced
    // together or not at all. `undefined` rather than 0 keeps them out of the query.
    const shuffle = supportsShuffle ? 1 : undefined;
    return call<WrongQuestion[]>(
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
