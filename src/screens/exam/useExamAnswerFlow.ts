/*
 * Turns taps on choices and buttons into session actions and, outside mock exams, into answers
 * that are kept and sent. In daily practice a choice first becomes `pending`;
 * `finishPendingConfidence` then gives it away together with how sure the user is. Memorising
 * skips that step and sends a choice derived from the user's own judgement, while a mock exam
 * merely stores choices in the state. Handlers read `current()` at the moment of the tap, so they
 * also see dispatches that have not been drawn yet. The learning task lives in a shared ref, which
 * the retest and the redo replace before new answers can be given.
 */
import { type RefObject, useState } from 'react';
import type { AppDialogApi } from '@/components/ui';
import type { AnswerSelection, ExamQuestion, WrongQuestion } from '@/contracts/examQuestion';
import type { Fields } from '@/core/react';
import { useStableCallback } from '@/core/react';
import { ownEntry } from '@/core/text';
import type { ActiveLearningTask } from '@/exam/activeLearningTask';
import {
  correctAnswerIndexes,
  isCompleteSelection,
  isMultipleAnswerQuestion,
  MIN_MULTIPLE_SELECTIONS,
  toggleMultipleSelection,
} from '@/exam/answerSelection';
import { crossesIntoLaterSection, sectionIndexOf } from '@/exam/sections';
import type { ExamSessionState } from '@/exam/session';
import type { AnswerConfidence, SessionFields } from './sessionBundle';
import { useDurablePracticeSubmission } from './useDurablePracticeSubmission';
import type { Session } from './useSession';

type AnswerFlowInputs = Session & {
  token: string | null;
  dialog: AppDialogApi;
  fields: Fields<SessionFields>;
  activeLearningTaskRef: RefObject<ActiveLearningTask | null>;
  loadingMore: boolean;
  showResult(): void;
  fetchMoreAndAdvance(): void;
  startQuiz?(): Promise<boolean | undefined>;
};

const RETEST_MINUTES = 5;

/** The choice that stands for what the user says of their own memory; the server judges it like any other. */
function selfAssessment(question: ExamQuestion, remembered: boolean): AnswerSelection {
  const { answer, options } = question;
  // Forgotten becomes the choice after the right one, wrapping at the end: with five options,
  // answer 1 gives 2 and answer 4 gives 0. With two or more options it is therefore a wrong one.
  if (!isMultipleAnswerQuestion(question)) return remembered ? answer : (answer + 1) % options.length;
  const correct = correctAnswerIndexes(question);
  // Forgotten leaves out the last right choice, so [0, 1] becomes [0] and no longer matches the
  // full set.
  return remembered ? correct : correct.slice(0, -1);
}

/** What is asked before a section closes for good. */
function sectionWarning({ questions, currentIdx, answers, flagged, catalog }: ExamSessionState) {
  // The catalog's label comes first, then the bare type, and the fallback when the type is empty.
  const labelOf = (type: string, fallback: string) => ownEntry(catalog?.qtLabels ?? {}, type) ?? (type || fallback);
  const sections = sectionIndexOf(questions);
  const section = questions.filter((_, at) => sections[at] === sections[currentIdx]);
  // A multiple-choice question with too few choices counts as open, just like a blank one.
  const open = section.filter((question) => !isCompleteSelection(question, answers[question.id])).length;
  const doubtful = section.filter(({ id }) => flagged[id]).length;
  const notes = [open > 0 && `本题型还有 ${open} 题未作答`, doubtful > 0 && `${doubtful} 题被你标疑`].filter(Boolean);
  const rule = `按正式机考规则，进入下一题型后，${labelOf(questions[currentIdx].questionType, '当前题型')}的题目不能再回看，也不能修改答案。`;
  // Reads the question after the current one, so it may not be called on the last question; `next`
  // rules that out beforehand.
  return {
    title: `进入下一题型（${labelOf(questions[currentIdx + 1].questionType, '下一题型')}）？`,
    message: notes.length > 0 ? `${rule}\n\n注意：${notes.join('、')}。` : rule,
    tone: 'warning' as const,
  };
}

/** What every touch of an answer does, in daily practice, memorising and mock exams. */
export function useExamAnswerFlow(inputs: AnswerFlowInputs) {
  const { current, dispatch, token, dialog, fields, activeLearningTaskRef, loadingMore } = inputs;
  const { showResult, fetchMoreAndAdvance, startQuiz } = inputs;
  const { showNotice, showDialog } = dialog;
  const { sendAnswer, whenKept } = useDurablePracticeSubmission({
    current,
    dispatch,
    token,
    activeLearningTaskRef,
    showNotice,
  });
  // The record and its choice are held together, so the confidence given later belongs to what was
  // chosen, whatever question is current by then.
  const [pending, setPending] = useState<{ question: ExamQuestion; selection: AnswerSelection } | null>(null);

  const question = () => current().questions.at(current().currentIdx);

  /** Chosen, but not given yet: daily practice first asks how sure the user is. */
  function choose(chosen: ExamQuestion, selection: AnswerSelection) {
    // Marked as not submitted, so the verdict stays hidden until the answer has been kept.
    // Choosing again before the confidence is given replaces the pending choice.
    dispatch({ type: 'SET_LOCAL_SELECTION', questionId: chosen.id, selection, submitted: false });
    if (current().mode === 'daily') setPending({ question: chosen, selection });
  }

  function isHalfChosen(chosen: ExamQuestion) {
    const selection = current().answers[chosen.id];
    // A blank question is not half-chosen: it may be passed over, while a started one has to be
    // completed or cleared.
    return isMultipleAnswerQuestion(chosen) && selection !== undefined && !isCompleteSelection(chosen, selection);
  }

  function next() {
    const s = current();
    const { questions, currentIdx, mode, isRedo } = s;
    const exam = mode === 'exam';
    // Checked before the position, so a half-chosen last question of an exam brings up the notice
    // too.
    if (exam && isHalfChosen(questions[currentIdx])) {
      showNotice({
        title: 'X 型题至少选择两项',
        tone: 'warning',
        message: '请再选择一项，或取消当前已选项后把本题留空，再进入下一题。',
      });
    } else if (currentIdx >= questions.length - 1) {
      // A paper ends by being handed in, not by moving on from its last question.
      if (exam) return;
      // A redo and a learning task have a fixed set of questions and end in the result; open daily
      // practice and memorising go on with another batch.
      if (isRedo || activeLearningTaskRef.current) showResult();
      else fetchMoreAndAdvance();
    } else if (crossesIntoLaterSection(questions, currentIdx, currentIdx + 1, exam)) {
      // Nothing moves until the user confirms, since the section being left cannot be entered
      // again.
      showDialog({
        ...sectionWarning(s),
        actions: [
          { label: '再检查一下', cancel: true },
          { label: '确认进入', onPress: () => dispatch({ type: 'NEXT' }) },
        ],
      });
    } else {
      dispatch({ type: 'NEXT' });
    }
  }

  return {
    pendingQuestionId: pending?.question.id,
    forgetPending: () => setPending(null),
    whenKept,

    prev: useStableCallback(() => dispatch({ type: 'PREV' })),
    next: useStableCallback(next),

    selectSingle: useStableCallback((index: number) => {
      const chosen = question();
      if (chosen) choose(chosen, index);
    }),

    toggleMultiple: useStableCallback((index: number) => {
      const chosen = question();
      if (!chosen || !isMultipleAnswerQuestion(chosen)) return;
      const selection = toggleMultipleSelection(current().answers[chosen.id], index, chosen.options.length);
      // Ticking does not ask for the confidence yet; that waits for `submitMultipleAnswer`, when
      // the set is complete.
      dispatch({ type: 'SET_LOCAL_SELECTION', questionId: chosen.id, selection, submitted: false });
    }),

    submitMultipleAnswer: useStableCallback(() => {
      const chosen = question();
      if (!chosen || !isMultipleAnswerQuestion(chosen)) return;
      const selection = current().answers[chosen.id];
      if (selection !== undefined && isCompleteSelection(chosen, selection)) {
        choose(chosen, selection);
        return;
      }
      showNotice({
        title: '还需要再选',
        tone: 'warning',
        message: `X 型多选题至少选择 ${MIN_MULTIPLE_SELECTIONS} 项，本题最多可选择 ${chosen.options.length} 项。`,
      });
    }),

    finishPendingConfidence: useStableCallback((confidence?: AnswerConfidence) => {
      if (!pending) return;
      const { id } = pending.question;
      // The earlier entry for this question goes in either case, so skipping also clears a
      // confidence from a former attempt.
      fields.setAnswerConfidence(({ [id]: _, ...others }) => (confidence ? { ...others, [id]: confidence } : others));
      fields.setConfidenceHelpOpen(false);
      setPending(null);
      sendAnswer(pending.question, pending.selection, confidence);
    }),

    recordMemorizeResult: useStableCallback((remembered: boolean) => {
      const judged = question();
      // An answer enters the state here once it is kept; taps before that are caught by
      // `sendAnswer`, which takes each record once.
      if (!judged || loadingMore || current().answers[judged.id] !== undefined) return;
      sendAnswer(judged, selfAssessment(judged, remembered));
    }),

    startLearningRetest: useStableCallback(async () => {
      const task = activeLearningTaskRef.current;
      if (task?.phase !== 'learning' || !startQuiz) return;
      const retest: ActiveLearningTask = {
        ...task,
        target: task.retestQuestionTarget,
        durationMinutes: RETEST_MINUTES,
        phase: 'retest',
      };
      // Set before the start, so that answers in the new session carry the retest phase.
      activeLearningTaskRef.current = retest;
      fields.setAnswerConfidence({});
      setPending(null);
      const started = await startQuiz();
      // The comparison is by identity: if something else, such as a redo, changed the task during
      // the wait, its session must not be overwritten by going back.
      if (started || activeLearningTaskRef.current !== retest) return;
      activeLearningTaskRef.current = task;
      // The learning task is back in place, so its result can offer the retest again; the loading
      // state of the failed start is ended as well.
      dispatch({ type: 'SET_SCREEN', screen: 'result' });
      dispatch({ type: 'SET_LOADING', loading: false });
    }),

    startRedo: useStableCallback((questions: readonly WrongQuestion[]) => {
      if (questions.length === 0) return;
      setPending(null);
      // Answers in the redo would otherwise be reported under the learning task's recommendation.
      activeLearningTaskRef.current = null;
      // Records of its own: an answer belongs to the record, and the book may be worked through again.
      dispatch({ type: 'START_REDO', questions: questions.map((wrong) => ({ ...wrong })) });
    }),
  };
}
