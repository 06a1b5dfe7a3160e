/*
 * Hands in a mock exam and follows it until grade and details are in the state. `submitExam`
 * checks the paper, sends it and dispatches `START_MOCK_GRADING`. One poll then does two jobs: it
 * asks for the grade while the screen is `grading`, and later for the details as long as a result
 * has none. `mockAttemptId` ties these steps together; without it the poll does nothing.
 */
import { useEffect, useState } from 'react';
import { api } from '@/api';
import { type AppDialogApi, userFacingErrorMessage } from '@/components/ui';
import type { MockExamAnswer } from '@/contracts/mockExam';
import { useStableCallback } from '@/core/react';
import { isCompleteSelection, MIN_MULTIPLE_SELECTIONS } from '@/exam/answerSelection';
import { minReviewableIdx } from '@/exam/sections';
import type { ExamSessionState } from '@/exam/session';
import { examSaveKey } from '@/exam/sessionKeys';
import { savedSessions } from '@/exam/useExamSavedSession';
import { useForegroundPolling } from '@/navigation/useForegroundPolling';
import { useAuth } from '@/session/authContext';
import type { Session } from './useSession';

const POLL_MS = 2000;
/** Nobody is held longer than this: the grade also comes as a task of the plan. */
const HOLD_MS = 30_000;

/** The first question with too few options chosen, among those that can still be changed. */
function halfChosenAt({ questions, answers, maxSection }: ExamSessionState): number {
  const floor = minReviewableIdx(questions, maxSection, true);
  // Blank questions do not count, and neither do half-chosen ones before the floor. With a floor
  // of 50, one at index 12 is passed over and one at 63 is returned; -1 means there is none.
  return questions.findIndex(
    (question, at) =>
      at >= floor && answers[question.id] !== undefined && !isCompleteSelection(question, answers[question.id]),
  );
}

/** What is handed in; a question without a whole answer is left out, as one that was left blank. */
function answersOf({ questions, answers }: ExamSessionState): MockExamAnswer[] {
  return questions.flatMap((question) => {
    const { id, subject, attemptId } = question;
    const selectedAnswer = answers[id];
    // This also drops a half-chosen answer before the floor of `halfChosenAt`, which did not stop
    // the hand-in because it can no longer be changed.
    if (selectedAnswer === undefined || !isCompleteSelection(question, selectedAnswer)) return [];
    return [{ questionId: id, selectedAnswer, subject, ...(attemptId && { attemptId }) }];
  });
}

type GradingInputs = Pick<Session, 's' | 'dispatch'> & { dialog: AppDialogApi };

/** From handing the paper in to its grade. */
export function useMockExamGrading({ s, dispatch, dialog: { showNotice } }: GradingInputs) {
  const { token, accountId } = useAuth();
  const isGrading = s.screen === 'grading';

  const submitExam = useStableCallback(async () => {
    if (!token || s.loading) return;
    const unfinished = halfChosenAt(s);
    if (unfinished >= 0) {
      dispatch({ type: 'GOTO', idx: unfinished });
      showNotice({
        title: '有一道 X 型题尚未选完',
        tone: 'warning',
        message: `第 ${unfinished + 1} 题至少需要选择 ${MIN_MULTIPLE_SELECTIONS} 项。请补选，或取消当前选项后将它留空再交卷。`,
      });
      return;
    }
    const answers = answersOf(s);
    const answered = new Map(answers.map((answer) => [answer.questionId, answer]));
    // Only answered questions of a group need an `attemptId`; one left blank does not hold up the
    // paper.
    if (s.questions.some(({ id, group }) => group && answered.has(id) && !answered.get(id)?.attemptId)) {
      showNotice({
        title: '这场考试无法安全交卷',
        tone: 'danger',
        message:
          '有一道题组题缺少本次展示顺序的判分凭证。你的答案仍保留着，请保存退出后重新开始，避免答案被按错误顺序判分。',
      });
      return;
    }
    if (answers.length === 0) {
      showNotice({ title: '还没有作答', tone: 'warning', message: '你还没有作答任何题目哦，先答几道再交卷吧～' });
      return;
    }
    dispatch({ type: 'SET_LOADING', loading: true });
    try {
      // The number of all questions goes along because blanks are left out: 100 questions with 92
      // whole answers send 92 entries and the count 100.
      const { attemptId } = await api.submitMockExam(token, s.examType, answers, s.questions.length);
      // Only once the server has taken the paper; after a failed hand-in the saved copy is left
      // alone.
      void savedSessions.finish({ s, dispatch, showNotice, saveKey: examSaveKey(accountId) });
      // With a null id there is nothing to poll for, and `isHeld` is false from the start.
      dispatch({ type: 'START_MOCK_GRADING', attemptId: attemptId ?? null });
    } catch (error) {
      showNotice({
        title: '交卷失败',
        tone: 'danger',
        message: userFacingErrorMessage(error, '网络不太顺畅，请检查网络后重试，你的答案还保留着。'),
      });
    } finally {
      dispatch({ type: 'SET_LOADING', loading: false });
    }
  });

  async function lookAtGrade(token: string, attemptId: string, isCurrent: () => boolean) {
    const attempt = await api.getMockExamAttemptStatus(token, attemptId);
    if (!isCurrent()) return;
    if (attempt.status === 'failed') {
      dispatch({ type: 'MOCK_FAILED', errorMessage: attempt.errorMessage || '阅卷失败，请稍后重试。' });
    }
    if (attempt.status !== 'graded') return;
    // Dispatched before the stats are fetched, so the grade is there even if that request fails.
    dispatch({ type: 'MOCK_GRADED', result: attempt });
    const stats = await api.getExamStats(token);
    dispatch({ type: 'SET_STATS', stats });
  }

  async function loadDetail(token: string, attemptId: string) {
    // A missing list is passed on as an empty one, since a null `mockDetail` is what keeps the
    // poll asking.
    const { answers = [] } = await api.getMockExamAttemptDetail(token, attemptId);
    dispatch({ type: 'SET_MOCK_DETAIL', detail: answers });
  }

  const { mockAttemptId, mockResult, mockDetail } = s;
  useForegroundPolling({
    enabled: isGrading || (mockResult !== null && mockDetail === null),
    intervalMs: POLL_MS,
    async poll({ isCurrent }) {
      if (!token || !mockAttemptId) return;
      await (isGrading ? lookAtGrade(token, mockAttemptId, isCurrent) : loadDetail(token, mockAttemptId));
    },
  });

  const isOverdue = useOverdue(isGrading);
  // Held only while a grade can still be looked up and `HOLD_MS` has not run out. The polling
  // itself goes on after that.
  return { submitExam, isHeld: isGrading && !isOverdue && mockAttemptId !== null };
}

function useOverdue(runs: boolean): boolean {
  const [isOverdue, setOverdue] = useState(false);
  useEffect(() => {
    if (!runs) return;
    const timer = setTimeout(() => setOverdue(true), HOLD_MS);
    // Resetting the flag gives the next grading its full time again.
    return () => {
      clearTimeout(timer);
      setOverdue(false);
    };
  }, [runs]);
  return isOverdue;
}
