/*
 * Records mock exam wishes, submits answers and reads attempts, plans and question groups. An
 * attempt can be looked up by its own id or by a task id. Plans and question groups pass through
 * contract parsers before they reach the caller; the other answers are handed on as `call` gives
 * them.
 */
import type { ExamQuestionGroupServingRequest } from '@/contracts/examQuestionGroups';
import type {
  MockExamAnswer,
  MockExamAnswerDetail,
  MockExamAttemptStatus,
  MockExamWishResult,
} from '@/contracts/mockExam';
import { parseMockExamQuickLinkPlan } from '@/contracts/mockExamLink';
import { call, seg } from '../call';

/**
 * Leaves out the three fields that `getMockExamQuestionGroups` fills in itself, so callers cannot
 * pass them in a literal.
 */
type QuestionGroupsWish = Omit<
  ExamQuestionGroupServingRequest,
  'schemaVersion' | 'supportsQuestionGroups' | 'supportsOptionShuffle'
>;

export const mockExams = {
  recordMockWish: (token: string, examType: string, unitId: string, unitName: string, target: number) =>
    call<MockExamWishResult>('POST', '/exam/mock/wish', token, { examType, unitId, unitName, target }),
  submitMockExam: (token: string, examType: string, answers: readonly MockExamAnswer[], totalQuestions: number) =>
    call<{ attemptId?: string }>('POST', '/exam/mock/submit', token, { examType, answers, totalQuestions }),
  getMockExamAttemptStatus: (token: string, attemptId: string) =>
    call<MockExamAttemptStatus>('GET', `/exam/mock/attempt/${seg(attemptId)}`, token),
  getMockExamAttemptDetail: (token: string, attemptId: string) =>
    call<{ answers?: MockExamAnswerDetail[] }>('GET', `/exam/mock/attempt/${seg(attemptId)}/detail`, token),
  getMockExamAttemptByTask: (token: string, taskId: string) =>
    call<MockExamAttemptStatus & { attemptId?: string }>('GET', `/exam/mock/attempt/task/${seg(taskId)}`, token),
  getMockExamPlan: async (token: string, examType: string, unitId: string) => {
    const path = `/exam/mock/plan?examType=${seg(examType)}&unitId=${seg(unitId)}`;
    const { status, plan } = await call<{ status?: string; plan?: unknown }>('GET', path, token);
    // Any status other than `ready` or `probing`, a missing one included, becomes `unavailable`.
    // The plan is parsed whatever the status is, so check both.
    return {
      status: status === 'ready' || status === 'probing' ? status : ('unavailable' as const),
      plan: parseMockExamQuickLinkPlan(plan),
    };
  },
  getMockExamQuestionGroups: async (token: string, request: QuestionGroupsWish) => {
    // Loaded on the first call instead of with this module; the import at the top is for types
    // only and leaves nothing at run time.
    const groups = await import('@/contracts/examQuestionGroups');
    // `request` is spread first, so the fixed fields win over the same names in it. The body is
    // parsed before sending, so a request the parser throws on is never sent.
    const body = groups.parseExamQuestionGroupServingRequest({
      ...request,
      schemaVersion: groups.EXAM_QUESTION_GROUP_SERVING_SCHEMA_VERSION,
      supportsQuestionGroups: true,
      supportsOptionShuffle: true,
    });
    const answer = await call('POST', '/exam/mock/question-groups', token, body, { hint: 30_000 });
    return groups.parseExamQuestionGroupServingResponse(answer);
  },
};
