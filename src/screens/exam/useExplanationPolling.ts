/*
 * Holds the explanation of one question at a time and polls while its status is `generating`.
 * `openDetail` marks the question as loading, then `show` puts the answer or the failure in its
 * place. The poll ends in the same `show`, so both drop what arrives for a question no longer
 * held. A new status switches the polling off by itself.
 */
import { useState } from 'react';
import { api } from '@/api';
import { useStableCallback } from '@/core/react';
import {
  failedQuestionDetail,
  prepareQuestionDetail,
  type QuestionDetailState,
  questionDetailState,
} from '@/exam/questionDetail';
import { useForegroundPolling } from '@/navigation/useForegroundPolling';
import type { Session } from './useSession';

const POLL_MS = 3000;

/** Opens the detailed explanation of a question, and looks again while the server is still writing it. */
export function useExplanationPolling({ token, current }: Pick<Session, 'current'> & { token: string | null }) {
  const [detail, setDetail] = useState<QuestionDetailState | null>(null);
  /** An answer for a question that has given way to another is too late. */
  const show = (next: QuestionDetailState) => setDetail((held) => (held?.qId === next.qId ? next : held));
  // Undefined if the question has left the session or carries no attempt.
  const attemptOf = (qId: string) => current().questions.find(({ id }) => id === qId)?.attemptId;

  const openDetail = useStableCallback(async (qId: string) => {
    if (!token) return;
    setDetail({ qId, status: 'loading' });
    try {
      show(questionDetailState(qId, await prepareQuestionDetail(token, qId, attemptOf(qId))));
    } catch (error) {
      show(failedQuestionDetail(qId, error));
    }
  });

  useForegroundPolling({
    enabled: token !== null && detail?.status === 'generating',
    intervalMs: POLL_MS,
    async poll({ isCurrent }) {
      if (!token || !detail) return;
      const { qId } = detail;
      const answer = await api.getQuestionDetail(token, qId, attemptOf(qId));
      // While the text is still being written, the held state stays untouched and the next look
      // follows.
      if (isCurrent() && answer.status !== 'generating') show(questionDetailState(qId, answer));
    },
  });

  return { detail, openDetail };
}
