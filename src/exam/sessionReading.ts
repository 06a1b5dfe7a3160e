import type { ExamUnit } from '@/contracts/examCatalog';
import {
  correctAnswerIndexes,
  isAnswerPending,
  isCompleteSelection,
  isCorrectSelection,
  isMultipleAnswerQuestion,
  selectionIndexes,
} from './answerSelection';
import { minReviewableIdx, sectionStarts } from './sections';
import type { ExamSessionState } from './session';

const SHORTEST_EXAM_MINUTES = 15;

/** Fewer questions than the full paper: it does not count as a mock exam, and its time is cut to size. */
function readPaper({ mode, questions }: ExamSessionState, unit: ExamUnit | undefined) {
  const fullMockTotal = unit?.totalQuestions ?? 0;
  const isMiniTest = mode === 'exam' && fullMockTotal > 0 && questions.length < fullMockTotal;
  const fullMinutes = mode === 'exam' ? (unit?.durationMinutes ?? 0) : 0;
  const share = Math.round((fullMinutes * questions.length) / fullMockTotal);
  return {
    fullMockTotal,
    isMiniTest,
    examDurationMin: isMiniTest ? Math.max(SHORTEST_EXAM_MINUTES, share) : fullMinutes,
  };
}

function readQuestion({ mode, questions, currentIdx, answers, submittedAnswers, submitted }: ExamSessionState) {
  const q = questions.at(currentIdx);
  const sel = q && answers[q.id];
  return {
    /** The current question. */
    q,
    sel,
    isMultiple: q !== undefined && isMultipleAnswerQuestion(q),
    selectedIndexes: q ? selectionIndexes(q, sel) : [],
    correctIndexes: q ? correctAnswerIndexes(q) : [],
    /** The right answer may be seen. */
    fb: { daily: q !== undefined && submittedAnswers[q.id] === true, exam: submitted, memorize: true }[mode],
    isCorrectSelection: mode !== 'memorize' && q !== undefined && isCorrectSelection(q, sel),
    isSA: q?.questionType === 'SA',
    isPending: q !== undefined && isAnswerPending(q),
  };
}

/** What a session comes to: all that can be told from its state alone. */
export function readSession(s: ExamSessionState, unit: ExamUnit | undefined) {
  const { mode, questions, answers, flagged, maxSection } = s;
  const examSecStarts = sectionStarts(questions);
  return {
    ...readQuestion(s),
    ...readPaper(s, unit),
    answeredCount: questions.filter((question) => isCompleteSelection(question, answers[question.id])).length,
    flaggedCount: questions.filter(({ id }) => flagged[id]).length,
    examSecStarts,
    isSegmented: mode === 'exam' && examSecStarts.length > 1,
    /** The first question that can still be gone back to. */
    examFloor: minReviewableIdx(questions, maxSection, mode === 'exam'),
  };
}
