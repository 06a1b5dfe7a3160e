/*
 * Fetches further questions for a running session, ahead of need and on demand at its end.
 * `request` builds the query, `load` runs it and adds what is new, and `loadMoreBatch` puts the
 * usual batch through one `singleFlight` shared by the prefetching effect and
 * `fetchMoreAndAdvance`. After each wait the state is read again through `current()`, as the user
 * may have moved on or ended the session.
 */
import { type RefObject, useEffect, useRef, useState } from 'react';
import { api } from '@/api';
import { ApiError, NetworkError } from '@/api/errors';
import type { AppDialogApi } from '@/components/ui';
import type { ExamQuestion } from '@/contracts/examQuestion';
import type { ExamQuestionsResponse, QuestionSupply } from '@/contracts/practice';
import { singleFlight } from '@/core/overlap';
import { useStableCallback } from '@/core/react';
import type { ActiveLearningTask } from '@/exam/activeLearningTask';
import {
  difficultyForBatch,
  oneOf,
  questionTypeForBatch,
  subjectForBatch,
  subjectsOf,
  unitOf,
} from '@/exam/batchChoices';
import { DAILY_BATCH_SIZE, PREFETCH_AHEAD, questionSupplyAlert } from '@/exam/questionSupply';
import type { Session } from './useSession';

type QuestionSupplyInputs = Session & {
  token: string | null;
  activeLearningTaskRef: RefObject<ActiveLearningTask | null>;
  showDialog: AppDialogApi['showDialog'];
  showResult(): void;
  loadWrong(): void;
};

/**
 * How one fetch ended. The error is carried along, not thrown, so that "nothing new" and "failed"
 * can be told apart: both have `added` false.
 */
type Load = { added: boolean; supply?: QuestionSupply; error?: unknown };

/** Groups come whole, so what is there of a group stands for all of it. */
const unitKey = ({ id, group }: ExamQuestion) => group?.groupId ?? id;

/**
 * The server's own reason comes first, then the message of a known error. Anything else, an
 * unknown error included, gets the general text.
 */
function whyNoMore({ supply, error }: Load): { title: string; message: string } {
  if (supply) return questionSupplyAlert(supply);
  if (error instanceof NetworkError || error instanceof ApiError) {
    return { title: '暂时没能加载下一批', message: error.message };
  }
  return {
    title: '暂时没有更多新题了',
    message: '这个范围暂时没有更多新题～可以先看看本轮结果，或者去复习错题本巩固一下。',
  };
}

/** Keeps an open-ended session in questions. */
export function useQuestionSupply({
  s,
  current,
  dispatch,
  token,
  activeLearningTaskRef,
  showDialog,
  showResult,
  loadWrong,
}: QuestionSupplyInputs) {
  const [loadingMore, setLoadingMore] = useState(false);
  const lastFailed = useRef(false);

  async function request(count: number, scope: { subject: string; chapter?: string }): Promise<ExamQuestionsResponse> {
    // An empty batch counts as nothing new, not as a failure.
    if (!token) return { questions: [] };
    // Read when the request is sent, so `excludeIds` covers questions added since the last render.
    const held = current();
    const unit = unitOf(held);
    return api.getExamQuestions(token, {
      examType: held.examType,
      ...scope,
      unit: unit?.name,
      questionType: questionTypeForBatch(held, unit),
      difficulty: difficultyForBatch(held),
      count,
      excludeIds: held.questions.map(({ id }) => id),
      mode: held.mode,
      supportsOptionShuffle: false,
      supportsMultipleAnswer: true,
      supportsShortAnswer: true,
      supportsPendingAnswer: true,
      supportsQuestionSupply: true,
    });
  }

  const requestBatch = useStableCallback((count: number) =>
    request(count, {
      subject: subjectForBatch(current(), unitOf(current())),
      chapter: current().chapter || undefined,
    }),
  );

  /** Adds what is new, unless the session has ended meanwhile. */
  async function load(batch: () => Promise<ExamQuestionsResponse>): Promise<Load> {
    // Stands for the session: it is compared by reference after the wait, and a different object
    // in first place means another session, whose list must not receive this batch.
    const [first] = current().questions;
    try {
      const { questions, supply } = await batch();
      const held = current();
      if (held.questions[0] !== first || held.screen !== 'answering') return { added: false };
      // The list may have grown during the wait, so `excludeIds` alone is not enough. One held
      // question of a group makes the whole group known.
      const known = new Set(held.questions.map(unitKey));
      const fresh = questions.filter((question) => !known.has(unitKey(question)));
      if (fresh.length > 0) dispatch({ type: 'ADD_QUESTIONS', questions: fresh });
      return { added: fresh.length > 0, supply };
    } catch (error) {
      return { added: false, error };
    }
  }

  const loadNext = useStableCallback(async () => {
    const result = await load(() => requestBatch(DAILY_BATCH_SIZE));
    // Lets the prefetching effect try again below its mark; the next load without an error clears
    // it.
    lastFailed.current = result.error !== undefined;
    return result;
  });
  // Made once and kept, because a new wrapper for each render would let two fetches overlap.
  const [loadMoreBatch] = useState(() => singleFlight(loadNext));

  /** The chosen subject is used up: another one of the unit goes on with it. */
  async function loadOtherSubject(): Promise<Load> {
    const held = current();
    // With no other subject in the unit there is nothing to request, and the load counts as empty.
    const subject = oneOf(subjectsOf(held, unitOf(held)).filter((other) => other !== held.subject));
    return subject ? load(() => request(DAILY_BATCH_SIZE, { subject })) : { added: false };
  }

  // Questions left behind the current one: 10 held at index 6 leave 10 - 1 - 6 = 3. The effect
  // below asks when this equals `PREFETCH_AHEAD`, so passing the mark asks once; below it, only
  // after a failure.
  const ahead = s.questions.length - 1 - s.currentIdx;
  const endless = s.screen === 'answering' && s.mode !== 'exam' && !s.isRedo;
  useEffect(() => {
    if (!endless || activeLearningTaskRef.current) return;
    // What failed in a tunnel is tried again with each question.
    if (ahead === PREFETCH_AHEAD || (ahead < PREFETCH_AHEAD && lastFailed.current)) void loadMoreBatch();
  }, [endless, ahead, activeLearningTaskRef, loadMoreBatch]);

  const fetchMoreAndAdvance = useStableCallback(async () => {
    const { questions, currentIdx } = current();
    // True while the user still stands on the question from which more was asked for, in the same
    // session.
    const isWaiting = () => {
      const held = current();
      return held.screen === 'answering' && held.questions[0] === questions[0] && held.currentIdx === currentIdx;
    };
    setLoadingMore(true);
    const result = await loadMoreBatch();
    const { subject, chapter } = current();
    // A failed fetch does not show that the subject is used up. With a chapter chosen, or no
    // subject, there is no switch to another subject either.
    const usedUp = !result.added && !result.error && subject !== '' && !chapter;
    const added = result.added || (usedUp && isWaiting() && (await loadOtherSubject()).added);
    setLoadingMore(false);
    // Someone who has moved on gets neither a jump to the next question nor a dialog; the loading
    // flag is already cleared for them too.
    if (!isWaiting()) return;
    if (added) dispatch({ type: 'NEXT' });
    else {
      showDialog({
        ...whyNoMore(result),
        actions: [
          { label: '查看本轮结果', onPress: showResult },
          { label: '去错题本', tone: 'neutral', onPress: loadWrong },
          { label: '留在当前题', cancel: true },
        ],
      });
    }
  });

  return { loadingMore, requestBatch, fetchMoreAndAdvance };
}
