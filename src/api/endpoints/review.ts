/*
 * Serves the daily review of questions and the management of the review list. Assessing and
 * setting a status name an item by its question id, while restoring, trashing and purging take a
 * review id; both are plain strings, so the compiler does not catch a mix-up. Assessment,
 * completion, status and bulk management set `noFallback`; restoring, trashing and purging do not.
 */
import type {
  MemoryReviewAssessed,
  MemoryReviewCompletion,
  MemoryReviewLifecycleItem,
  MemoryReviewToday,
} from '@/contracts/memoryReview';
import type { RecallAssessment } from '@/contracts/recall';
import type {
  ReviewInsights,
  ReviewManagementPage,
  ReviewManagementRequest,
  ReviewScope,
  ReviewState,
  ReviewWrongBookFilter,
} from '@/contracts/reviewManagement';
import { call, form, seg, whenSet } from '../call';

export const review = {
  // Both flags in the query are constants, so whoever calls this declares support for shuffled
  // options and structured explanations and must be able to show them.
  getReviewToday: (token: string) =>
    call<MemoryReviewToday>(
      'GET',
      '/exam/review/today?supportsOptionShuffle=1&supportsStructuredOptionExplanation=1',
      token,
    ),
  assessReview: (token: string, questionId: string, assessment: RecallAssessment) =>
    call<MemoryReviewAssessed>('POST', '/exam/review/assess', token, { questionId, assessment }, { noFallback: true }),
  completeReview: (token: string) =>
    call<MemoryReviewCompletion>('POST', '/exam/review/complete', token, {}, { noFallback: true }),
  setReviewStatus: (token: string, questionId: string, status: string) =>
    call('POST', '/exam/review/status', token, { questionId, status }, { noFallback: true }),
  getReviewLifecycle: (token: string, state: string) =>
    call<{ items?: MemoryReviewLifecycleItem[] }>('GET', `/exam/review/lifecycle?state=${seg(state)}`, token),
  restoreReview: (token: string, reviewId: string) => call('POST', `/exam/review/${seg(reviewId)}/restore`, token, {}),
  // Uses the same verb and path as `purgeReview`, without the `permanent` flag.
  trashReview: (token: string, reviewId: string) => call('DELETE', `/exam/review/${seg(reviewId)}`, token),
  // `permanent=true` is all that sets this apart from `trashReview`; without it the request would
  // be the plain delete.
  purgeReview: (token: string, reviewId: string) =>
    call('DELETE', `/exam/review/${seg(reviewId)}?permanent=true`, token),
  manageReviews: (token: string, request: ReviewManagementRequest) =>
    call<{ changed: number }>('POST', '/learning/review-management', token, request, { noFallback: true }),
  getReviewInsights: (token: string) => call<ReviewInsights>('GET', '/learning/review-insights', token),
  // `wrongBook && 1` turns any filter object, even an empty one, into the flag 1 and leaves it
  // undefined when no filter is given. For example, offset 20 with `{ subject: 'x' }` asks for
  // `offset` 20, `wrongBook` 1 and `subject` x. The optional chaining lets both filter fields be
  // read when there is no filter.
  getReviewManagement: (
    token: string,
    scope: ReviewScope,
    state: ReviewState,
    offset = 0,
    wrongBook?: ReviewWrongBookFilter,
  ) =>
    call<ReviewManagementPage>(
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
};
