import { type RefObject, useRef, useState } from 'react';
import { api } from '@/api';
import type { AppDialogApi } from '@/components/ui';
import type { AnswerSelection, ExamQuestion } from '@/contracts/examQuestion';
import type { PracticeAnswerSyncResult } from '@/contracts/practiceAnswer';
import { useStableCallback } from '@/core/react';
import type { ActiveLearningTask } from '@/exam/activeLearningTask';
import { isCorrectSelection } from '@/exam/answerSelection';
import { queuePracticeAnswer } from '@/exam/practiceAnswerSync';
import { prepareQuestionDetail } from '@/exam/questionDetail';
import type { AnswerConfidence } from './sessionBundle';
import type { Session } from './useSession';

type DurableSubmissionInputs = Pick<Session, 'current' | 'dispatch'> & {
  token: string | null;
  activeLearningTaskRef: RefObject<ActiveLearningTask | null>;
  showNotice: AppDialogApi['showNotice'];
};

function petMessageOf({ petMessage, luckyDrop }: PracticeAnswerSyncResult) {
  return luckyDrop ? `${petMessage} 🍀 幸运掉落 +${luckyDrop.coins} 金币！` : petMessage;
}

function promotionOf({ career }: PracticeAnswerSyncResult) {
  if (!career?.rankedUp) return null;
  const { newTitle, newBorder, badge } = career;
  return { newTitle, newBorder, badge };
}

/**
 * Gives an answer of daily practice or memorising. It counts, and shows as answered, once it is kept on the phone; what
 * the server says to it may come much later. Each question of a session is answered once, however often it is tapped.
 */
export function useDurablePracticeSubmission(inputs: DurableSubmissionInputs) {
  const { current, dispatch, token, activeLearningTaskRef, showNotice } = inputs;
  // By record, not by id: the same question in a later session is another record.
  const [sent] = useState(() => new WeakSet<ExamQuestion>());
  const isHere = (question: ExamQuestion) => current().questions.includes(question);

  function showReply(question: ExamQuestion, reply: PracticeAnswerSyncResult) {
    if (!token || !isHere(question)) return;
    const careerUp = promotionOf(reply);
    dispatch({ type: 'SELECT_FEEDBACK', questionId: question.id, petMsg: petMessageOf(reply), careerUp });
    if (careerUp) {
      api.getCareer(token).then(
        (career) => dispatch({ type: 'SET_CAREER', career }),
        () => undefined,
      );
    }
  }

  const give = useStableCallback(
    async (question: ExamQuestion, selection: AnswerSelection, answerConfidence?: AnswerConfidence) => {
      const { mode, examType, submittedAnswers } = current();
      if (!token || mode === 'exam' || sent.has(question) || submittedAnswers[question.id]) return;
      sent.add(question);
      const task = activeLearningTaskRef.current;
      const input = {
        questionId: question.id,
        selectedAnswer: selection,
        examType: question.examType || examType,
        subject: question.subject,
        mode,
        ...(question.attemptId && { attemptId: question.attemptId }),
        ...(answerConfidence && { answerConfidence }),
        ...(task?.recommendationId && {
          learningRecommendationId: task.recommendationId,
          learningPhase: task.phase,
        }),
      };
      const questionId = question.id;
      try {
        await queuePracticeAnswer(token, input, (reply) => showReply(question, reply));
      } catch {
        sent.delete(question);
        if (!isHere(question)) return;
        const kept = mode === 'memorize' ? undefined : selection;
        dispatch({ type: 'SET_LOCAL_SELECTION', questionId, selection: kept, submitted: false });
        showNotice({
          title: '答案暂未保存',
          tone: 'warning',
          message: '本机记录写入失败，或待同步答案过多。请先重试同步，再重新确认这道题的答案。',
        });
        return;
      }
      if (!isHere(question)) return;
      dispatch({ type: 'SET_LOCAL_SELECTION', questionId, selection, submitted: true });
      if (mode === 'daily' && !isCorrectSelection(question, selection)) {
        // Ready when the user asks for it; asked anew if this fails.
        prepareQuestionDetail(token, questionId, question.attemptId).catch(() => undefined);
      }
    },
  );

  const last = useRef(Promise.resolve());
  return {
    sendAnswer(...answer: Parameters<typeof give>) {
      last.current = give(...answer);
    },
    /** Answers are kept one after the other, so the last one stands for all. */
    whenKept: () => last.current,
  };
}
