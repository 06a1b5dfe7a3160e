import { parseMockExamQuickLinkPlan } from '@/contracts/mockExamLink';
import { call, form, seg, whenSet } from '../call';

export const review = {
  getReviewToday: (token: string) =>
    call('GET', '/exam/review/today?supportsOptionShuffle=1&supportsStructuredOptionExplanation=1', token),
  assessReview: (token: string, questionId: string, assessment: string) =>
    call('POST', '/exam/review/assess', token, { questionId, assessment }, { noFallback: true }),
  completeReview: (token: string) => call('POST', '/exam/review/complete', token, {}, { noFallback: true }),
  setReviewStatus: (token: string, questionId: string, status: string) =>
    call('POST', '/exam/review/status', token, { questionId, status }, { noFallback: true }),
  getReviewLifecycle: (token: string, state: string) =>
    call('GET', `/exam/review/lifecycle?state=${seg(state)}`, token),
  restoreReview: (token: string, reviewId: string) => call('POST', `/exam/review/${seg(reviewId)}/restore`, token, {}),
  trashReview: (token: string, reviewId: string) => call('DELETE', `/exam/review/${seg(reviewId)}`, token),
  purgeReview: (token: string, reviewId: string) =>
    call('DELETE', `/exam/review/${seg(reviewId)}?permanent=true`, token),
  manageReviews: (token: string, request: object) =>
    call('POST', '/learning/review-management', token, request, { noFallback: true }),
  getReviewInsights: (token: string) => call('GET', '/learning/review-insights', token),
  recordMockWish: (token: string, examType: string, unitId: string, unitName: string, target: number) =>
    call('POST', '/exam/mock/wish', token, { examType, unitId, unitName, target }),
  submitMockExam: (token: string, examType: string, answers: readonly unknown[], totalQuestions: number) =>
    call('POST', '/exam/mock/submit', token, { examType, answers, totalQuestions }),
  getMockExamAttemptStatus: (token: string, attemptId: string) =>
    call('GET', `/exam/mock/attempt/${seg(attemptId)}`, token),
  getMockExamAttemptDetail: (token: string, attemptId: string) =>
    call('GET', `/exam/mock/attempt/${seg(attemptId)}/detail`, token),
  getMockExamAttemptByTask: (token: string, taskId: string) =>
    call('GET', `/exam/mock/attempt/task/${seg(taskId)}`, token),
  syncCompanion: (token: string) => call('POST', '/exam/companion/sync', token),
  getCompanionSettings: (token: string) => call('GET', '/exam/companion/settings', token),
  setCompanionSettings: (token: string, enabled: boolean) =>
    call('POST', '/exam/companion/settings', token, { enabled }),
  getKnowledgeGraph: (token: string, examType: string, subject: string) =>
    call('GET', `/exam/graph?examType=${seg(examType)}&subject=${seg(subject)}`, token),
  regenerateKnowledgeCard: (token: string, cardId: string) => call('POST', '/exam/cards/regenerate', token, { cardId }),
  generateKnowledgeCardQuestions: (token: string, cardId: string) =>
    call('POST', '/exam/cards/questions', token, { cardId }),
  recallKnowledgeCard: (token: string, cardId: string, assessment: string) =>
    call('POST', `/exam/cards/${seg(cardId)}/recall`, token, { assessment }, { noFallback: true }),

  getReviewManagement: (
    token: string,
    scope: string,
    state: string,
    offset = 0,
    wrongBook?: { examType?: string; subject?: string },
  ) =>
    call(
      'GET',
      `/learning/review-management?${form({
        scope,
        state,
        offset,
        wrongBook: wrongBook && 1,
        examType: whenSet(wrongBook?.examType),
        subject: whenSet(wrongBook?.subject),
      })}`,
      token,
    ),
  getMockExamPlan: async (token: string, examType: string, unitId: string) => {
    const path = `/exam/mock/plan?examType=${seg(examType)}&unitId=${seg(unitId)}`;
    const { status, plan } = await call<{ status?: string; plan?: unknown }>('GET', path, token);
    return {
      status: status === 'ready' || status === 'probing' ? status : ('unavailable' as const),
      plan: parseMockExamQuickLinkPlan(plan),
    };
  },
};
