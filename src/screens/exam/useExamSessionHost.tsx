/*
 * Runs one question session and gives its host the view's bundle along with the controls around
 * it. The state lives in the store of `useSession`: `s` is the snapshot of this render, while
 * `current()` reads the newest state and is what work after a wait has to use. Supply, answer
 * flow, saving, explanation polling and short-answer grading all hang on that one store, and
 * several of them share `activeLearningTaskRef`, whose changes draw nothing. The hooks are called
 * in the order they feed each other: `showResult` goes into the supply, and the supply's
 * `fetchMoreAndAdvance` into the answer flow.
 */
import { useNavigation } from '@react-navigation/native';
import { useEffect, useRef } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { BYOK_FEATURE_PATHS } from '@/ai/byokFeature';
import { api } from '@/api';
import { spacing } from '@/components/ui';
import { useAiFeature } from '@/components/useAiFeature';
import { useFields, useStableCallback } from '@/core/react';
import type { ActiveLearningTask } from '@/exam/activeLearningTask';
import { unitOf } from '@/exam/batchChoices';
import { useExamLock } from '@/exam/ExamLockProvider';
import { parseSaGrade } from '@/exam/saGrade';
import { EXAM_CONSENTED_KEY, examSaveKey } from '@/exam/sessionKeys';
import { readSession } from '@/exam/sessionReading';
import { savedSessions, useExamSavedSession } from '@/exam/useExamSavedSession';
import { useSessionTimer } from '@/exam/useSessionTimer';
import { appState } from '@/native/appState';
import { keyValue } from '@/native/keyValue';
import { useAuth } from '@/session/authContext';
import { PracticeNotice } from './PracticeNotice';
import type { ExamSessionHost, ExamSessionHostInputs, ExamSessionViewBundle, SessionFields } from './sessionBundle';
import { useExamAnswerFlow } from './useExamAnswerFlow';
import { useExamQuestionActions } from './useExamQuestionActions';
import { useExplanationPolling } from './useExplanationPolling';
import { useQuestionSupply } from './useQuestionSupply';
import { type Session, useSession } from './useSession';

/**
 * Starting values of what is kept beside the store, outside the reducer. `saResults` is keyed by
 * question id.
 */
const NO_FIELDS: SessionFields = {
  saInputs: {},
  saResults: {},
  saRevealed: {},
  answerConfidence: {},
  confidenceHelpOpen: false,
  cardOpen: false,
  questionNoteCapture: null,
};

const nothing = () => undefined;

/**
 * One question session with all that belongs to it. The learning tab, mock exams and memorising host it; they differ only
 * in what they give here.
 */
export function useExamSessionHost({
  first,
  dialog,
  loadWrong,
  startQuiz,
  submitExam = nothing,
  refreshStats,
  onPracticeNotice,
}: ExamSessionHostInputs): ExamSessionHost {
  const { token, accountId } = useAuth();
  const navigation = useNavigation();
  const { bottom } = useSafeAreaInsets();
  const session = useSession(first);
  const { s, dispatch, current } = session;
  const fields = useFields(NO_FIELDS);
  const selectedUnit = unitOf(s);
  const question = s.questions.at(s.currentIdx);

  // An empty list gives no question and so no lock; memorising and redoing leave the tabs open as
  // well. The same flag decides whether copies of the session are kept.
  const isLockedSession = s.screen === 'answering' && question !== undefined && s.mode !== 'memorize' && !s.isRedo;
  useSessionLock(isLockedSession);
  useSessionTimer({ s, dispatch });
  const activeLearningTaskRef = useLearningTask(s.screen);

  // A function, so that each call takes the state of its own moment; a fixed object would write an
  // old render's state after a wait.
  const saving = () => ({ s: current(), dispatch, saveKey: examSaveKey(accountId), showNotice: dialog.showNotice });
  useKeptSession(s, isLockedSession, () => savedSessions.keep(saving()));

  const showResult = useStableCallback(async () => {
    // Taken before the dispatch, so `finish` gets the session as it stood before `SHOW_RESULT`.
    const ended = saving();
    dispatch({ type: 'SHOW_RESULT' });
    void savedSessions.finish(ended);
    // A host with a refresh of its own replaces the reload here. Without one, nothing is fetched
    // unless there is a token.
    if (refreshStats) refreshStats();
    else if (token) void reloadProgress(token, dispatch);
  });

  const { loadingMore, requestBatch, fetchMoreAndAdvance } = useQuestionSupply({
    ...session,
    token,
    activeLearningTaskRef,
    showDialog: dialog.showDialog,
    showResult,
    loadWrong,
  });
  // The four named first are used here or passed to the host; taking them out keeps them from
  // reaching the view with `answers`.
  const { pendingQuestionId, forgetPending, whenKept, startRedo, ...answers } = useExamAnswerFlow({
    ...session,
    token,
    dialog,
    fields,
    activeLearningTaskRef,
    loadingMore,
    showResult,
    fetchMoreAndAdvance,
    startQuiz,
  });

  const saved = useExamSavedSession({ ...saving(), navigation, startQuiz: () => void startQuiz?.() });
  const saveAndExit = useStableCallback(async () => {
    // An answer that is only just being kept would come up again as not given.
    await whenKept();
    // `saving()` is called only after the wait, so the copy holds the answer that was being kept.
    return savedSessions.save(saving());
  });
  const actions = useExamQuestionActions({
    s,
    token,
    dialog,
    isLockedSession,
    saveAndExit,
    setQuestionNoteCapture: fields.setQuestionNoteCapture,
  });
  const { detail, openDetail } = useExplanationPolling({ current, token });
  const grading = useShortAnswers(session, dialog, fields.setSaResults);

  // Where names meet, a later entry wins over an earlier spread. `activeLearningTask` is the ref's
  // value at this render; setting the ref alone does not bring the view a new one.
  const bundle: ExamSessionViewBundle = {
    ...readSession(s, selectedUnit),
    ...fields,
    ...answers,
    ...actions,
    ...grading,
    s,
    dispatch,
    activeLearningTask: activeLearningTaskRef.current,
    confidencePendingForCurrent: question !== undefined && question.id === pendingQuestionId,
    loadingMore,
    detail,
    openDetail,
    dockAvoidance: bottom + spacing.sm,
    submitExam,
    stopUnbounded: showResult,
    saveAndExit,
    loadWrong,
  };
  // Only `answering` needs a question; grading and result show even with an empty list. On other
  // screens the host gets a null `session` but keeps the state and the controls.
  const isOn = (s.screen === 'answering' && question !== undefined) || s.screen === 'grading' || s.screen === 'result';

  return {
    s,
    current,
    dispatch,
    selectedUnit,
    session: isOn ? bundle : null,
    isLockedSession,
    activeLearningTaskRef,
    requestBatch,
    clearSessionFields: useStableCallback(() => {
      // Only what belongs to single questions goes. The open card, the confidence help and the
      // note capture stay as they are, and so does the store.
      fields.setSaInputs({});
      fields.setSaResults({});
      fields.setSaRevealed({});
      fields.setAnswerConfidence({});
      forgetPending();
    }),
    startRedo,
    saveAndExit,
    resumeSaved: useStableCallback(() => {
      // Needed because `useLearningTask` clears the ref only on leaving `answering` or `result`; a
      // task set on another screen would still be there when the saved session comes up.
      activeLearningTaskRef.current = null;
      return saved.resumeSaved();
    }),
    discardSavedAndStartFresh: saved.discardSavedAndStartFresh,
    practiceNotice: (
      <PracticeNotice
        visible={s.showConsent}
        onAccept={(remember) => {
          // One that could not be remembered is only shown once more.
          if (remember) keyValue.set(EXAM_CONSENTED_KEY, '1').catch(nothing);
          // The write above is not awaited, so the session goes on even if the storage fails.
          dispatch({ type: 'SET_CONSENT' });
          onPracticeNotice?.(true);
        }}
        onDismiss={() => {
          // Before a session is on, declining drops the task set for it. While one is on, the task
          // belongs to that session and stays.
          if (!isOn) activeLearningTaskRef.current = null;
          dispatch({ type: 'HIDE_CONSENT' });
          onPracticeNotice?.(false);
        }}
      />
    ),
  };
}

/** Keeps the tabs shut while questions are answered against the clock. */
function useSessionLock(isLocked: boolean) {
  const { setLocked } = useExamLock();
  // The cleanup opens the tabs both when the flag turns false and when the page unmounts. An
  // unlocked session returns early and sends nothing, so it does not undo a lock it never set.
  useEffect(() => {
    if (!isLocked) return;
    setLocked('exam', true);
    return () => setLocked('exam', false);
  }, [isLocked, setLocked]);
}

/** The task goes with its session, however that is left: the next one would be credited to it. */
function useLearningTask(screen: Session['s']['screen']) {
  const task = useRef<ActiveLearningTask | null>(null);
  // Both screens count as one stretch: going from `answering` to `result` keeps the task, going on
  // from `result` to `catalog` clears it. A task set before the first question survives the start,
  // as no cleanup is waiting then.
  const runs = screen === 'answering' || screen === 'result';
  useEffect(() => {
    if (!runs) return;
    return () => {
      task.current = null;
    };
  }, [runs]);
  return task;
}

/** Soon, but not with the touch that is still being answered. */
const KEEP_AFTER_MS = 1000;

/**
 * A session outlives its app. A copy is kept with each step, and once more when the app leaves the front: a phone may end it
 * there at any time, while a browser that closes gives no time to write.
 */
function useKeptSession(s: Session['s'], runs: boolean, keep: () => Promise<void>) {
  const keepNow = useStableCallback(keep);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each change is kept, the clock's too
  useEffect(() => {
    if (!runs) return;
    // Each new state cancels the waiting copy and starts the delay again, so quick changes end in
    // one write.
    const timer = setTimeout(keepNow, KEEP_AFTER_MS);
    return () => clearTimeout(timer);
  }, [s, runs, keepNow]);
  useEffect(() => {
    if (!runs) return;
    return appState.subscribe((state) => {
      // Written at once, since a timer might not get to run after the app has left the front.
      if (state !== 'active') void keepNow();
    });
  }, [runs, keepNow]);
}

async function reloadProgress(token: string, dispatch: Session['dispatch']) {
  // `allSettled` lets one arrive without the other: if the streak fails, the stats are still set.
  // It also keeps a failed request from rejecting in the caller, which does not wait for this.
  const [stats, streak] = await Promise.allSettled([api.getExamStats(token), api.getExamStreak(token)]);
  if (stats.status === 'fulfilled') dispatch({ type: 'SET_STATS', stats: stats.value });
  if (streak.status === 'fulfilled') dispatch({ type: 'SET_STREAK', streak: streak.value });
}

function useShortAnswers(
  { current }: Session,
  dialog: ExamSessionHostInputs['dialog'],
  setSaResults: ExamSessionViewBundle['setSaResults'],
) {
  const grading = useAiFeature('sa_grading', dialog);
  const submitSa = useStableCallback(async (answerText: string) => {
    const { questions, currentIdx } = current();
    // Fixed before the wait, so the grade lands under the question it was written for even if the
    // user has moved on.
    const questionId = questions.at(currentIdx)?.id;
    if (questionId === undefined) return;
    const answer = answerText.trim();
    if (!answer) {
      dialog.showNotice({ title: '先写点什么吧', tone: 'warning', message: '把你的回答写在输入框里再提交判分～' });
      return;
    }
    const grade = await grading.start({
      // Both ways to a grade pass through `parseSaGrade`: the platform's here, the other as
      // `parseResult`.
      platform: async (token) => parseSaGrade(await api.submitSaAnswer(token, questionId, answer)),
      paths: BYOK_FEATURE_PATHS.saGrading,
      request: { questionId, answerText: answer },
      parseResult: parseSaGrade,
      failed: {
        title: '判分没成功',
        fallback: 'AI阅卷暂时不可用，你的作答还在，稍后再点一次提交即可。',
      },
    });
    // Without a grade, an earlier one stays. The updater adds to the newest map, so two gradings
    // that overlap do not wipe each other out.
    if (grade) setSaResults((held) => ({ ...held, [questionId]: grade }));
  });
  return { submitSa, saGrading: grading.busy };
}
