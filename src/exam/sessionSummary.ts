import type { PracticeAnswerSyncInput } from '@/contracts/practiceAnswer';
import { isCompleteSelection, isCorrectSelection } from './answerSelection';
import type { ExamSessionState } from './session';

type Confidences = Record<string, PracticeAnswerSyncInput['answerConfidence']>;

/** What a session of practice came to. Questions that were fetched ahead and never seen don't count. */
export function summarizeSession(
  { mode, isRedo, questions, currentIdx, answers, submittedAnswers }: ExamSessionState,
  confidences: Confidences = {},
) {
  const counted = mode === 'exam' || isRedo ? questions : questions.slice(0, currentIdx + 1);
  // A question whose answer is still being prepared can be neither right nor wrong.
  const settled = counted.filter(({ id, answer }) => answer >= 0 && answers[id] !== undefined);
  const answered = settled.filter(
    (question) => submittedAnswers[question.id] && isCompleteSelection(question, answers[question.id]),
  );
  const right = answered.filter((question) => isCorrectSelection(question, answers[question.id]));
  const feltLike = (confidence: string) => right.filter(({ id }) => confidences[id] === confidence).length;
  return {
    counted: counted.length,
    answered: answered.length,
    right: right.length,
    sure: feltLike('sure'),
    unsure: feltLike('unsure'),
    /** Rated "没记住" while memorising. */
    forgotten: settled.filter((question) => !isCorrectSelection(question, answers[question.id])).length,
  };
}

export const percentOf = (part: number, total: number) => (total > 0 ? Math.round((part / total) * 100) : 0);
