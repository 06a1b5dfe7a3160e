import type { Dispatch } from 'react';
import { isIntegerIn } from '@/contracts/reading';
import { queueOf } from '@/core/queue';
import type { KeyValueStore } from '@/core/storage';
import { normalizeSavedAnswerMaps } from './answerSelection';
import { isRestorableGroupedQuestionSequence } from './groupedQuestions';
import type { ExamSessionAction, ExamSessionSnapshot, ExamSessionState } from './session';
import { currentSessionElapsed } from './sessionClock';
import { putExamSessionHandoff } from './sessionHandoff';

type Notice = { title: string; message: string; tone: 'danger' | 'warning' };

/** The screen that runs or offers the session. */
export type SessionHost = {
  s: ExamSessionState;
  saveKey: string;
  dispatch: Dispatch<ExamSessionAction>;
  showNotice(notice: Notice): void;
};

function snapshotOf(s: ExamSessionState, savedAt: number): ExamSessionSnapshot {
  return {
    mode: s.mode,
    examType: s.examType,
    unitId: s.unitId,
    subject: s.subject,
    chapter: s.chapter,
    questionType: s.questionType,
    difficulty: s.difficulty,
    questions: s.questions,
    currentIdx: s.currentIdx,
    answers: s.answers,
    flagged: s.flagged,
    submittedAnswers: s.submittedAnswers,
    disclaimer: s.disclaimer,
    savedAt,
    elapsed: currentSessionElapsed(s.elapsed),
  };
}

/** The session as it can be taken up again, or null when a part of it is missing. */
function readSnapshot(text: string): ExamSessionSnapshot | null {
  try {
    const saved = JSON.parse(text);
    const { questions, currentIdx, answers, submittedAnswers, mode } = saved;
    if (!Array.isArray(questions) || !isIntegerIn(currentIdx, 0, questions.length - 1)) return null;
    if (!isRestorableGroupedQuestionSequence(questions)) return null;
    const maps = normalizeSavedAnswerMaps(questions, answers, submittedAnswers, mode);
    return maps && { ...saved, ...maps };
  } catch {
    return null;
  }
}

/** Whether the copy was made earlier in this session, which may have got more questions since. */
function isCopyOf(s: ExamSessionState, text: string): boolean {
  const saved = readSnapshot(text);
  if (saved?.mode !== s.mode || s.isRedo) return false;
  return saved.questions.every(({ id, attemptId }, at) => {
    const question = s.questions.at(at);
    return question?.id === id && question.attemptId === attemptId;
  });
}

/** One unfinished session for each account, kept until it ends with a result or is given up. */
export function createSavedSessions(store: Pick<KeyValueStore, 'get' | 'set' | 'remove'>, now = Date.now) {
  const inLane = queueOf(store);
  const write = ({ s, saveKey }: SessionHost) => store.set(saveKey, JSON.stringify(snapshotOf(s, now())));

  async function forget({ saveKey, dispatch }: SessionHost) {
    // One that could not be removed is only offered once more.
    await inLane(saveKey, () => store.remove(saveKey)).catch(() => undefined);
    dispatch({ type: 'SET_HAS_SAVED', value: false });
  }

  return {
    /**
     * For a session that goes on, but may end with the app at any moment. It takes no other session's place. Practice has
     * a copy only once the user has saved it; without this, answers given since would be asked for again.
     */
    async keep(host: SessionHost) {
      await inLane(host.saveKey, async () => {
        const text = await store.get(host.saveKey);
        if (text === null ? host.s.mode === 'exam' : isCopyOf(host.s, text)) await write(host);
      }).catch(() => undefined);
    },

    /** The session has ended. Another one that waits under the same key stays there. */
    async finish(host: SessionHost) {
      const { s, saveKey, dispatch } = host;
      const othersWait = await inLane(saveKey, async () => {
        const text = await store.get(saveKey);
        if (text === null || !isCopyOf(s, text)) return text !== null;
        await store.remove(saveKey);
        return false;
      }).catch(() => false);
      dispatch({ type: 'SET_HAS_SAVED', value: othersWait });
    },

    /** Saves and leaves the session; false when it could not be saved and stays. */
    async save(host: SessionHost): Promise<boolean> {
      const { saveKey, dispatch, showNotice } = host;
      try {
        await inLane(saveKey, () => write(host));
      } catch {
        showNotice({ title: '进度没能保存', tone: 'danger', message: '请留在当前页面稍后再试，答题内容还在。' });
        return false;
      }
      dispatch({ type: 'SAVE_EXIT' });
      return true;
    },

    /** Daily practice goes on in its host, an exam on a screen of its own. */
    async resume(host: SessionHost, openExam: (requestId: number) => void, isCurrent = () => true) {
      const text = await store.get(host.saveKey).catch(() => null);
      if (text === null || !isCurrent()) return;
      const saved = readSnapshot(text);
      if (!saved) {
        await forget(host);
        host.showNotice({
          title: '上次进度无法恢复',
          tone: 'warning',
          message: '本地保存的答题进度不完整，已安全清除。请重新开始一场考试。',
        });
      } else if (saved.mode === 'exam') {
        const { examType, unitId, subject, chapter = '', questionType, difficulty, questions, disclaimer } = saved;
        const requestId = now();
        putExamSessionHandoff({
          requestId,
          mode: 'exam',
          config: { examType, unitId, subject, chapter, questionType, difficulty },
          catalog: host.s.catalog,
          questions,
          disclaimer,
          resume: saved,
        });
        openExam(requestId);
      } else {
        host.dispatch({ type: 'RESTORE_SAVED', saved });
      }
    },

    forget,
  };
}
