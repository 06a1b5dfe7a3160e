/*
 * Prepares an English mock exam and holds its draft through answering, grading and leaving.
 * Starting gathers one set per question kind, checks the bundle and only then replaces the draft,
 * in state and on the phone. An unfinished draft is read back when the account is known and can be
 * resumed. Grading removes the stored copy but keeps the draft in state, so the result can stay on
 * the screen until exit. Preparing and resuming share a generation counter, which lets a resumed
 * paper win over one that is still being made.
 */
import { useEffect, useState } from 'react';
import type { AppDialogApi } from '@/components/ui';
import { LEARNING_QUESTION_KINDS, WORDBOOK_SCOPE_LABELS } from '@/contracts/words';
import { useGeneration } from '@/core/generation';
import { useBusyAction } from '@/core/react';
import { keyValue } from '@/native/keyValue';
import { useAuth } from '@/session/authContext';
import { DEFAULT_ENGLISH_TOPIC, resolveEnglishTopic } from '@/words/englishTopics';
import { keepCopy } from '@/words/learningAccount';
import {
  createLearningMockExamDraft,
  LEARNING_MOCK_EXAM_DURATION_MINUTES,
  type LearningMockExamAnswer,
  type LearningMockExamBundle,
  type LearningMockExamDraft,
  type LearningMockExamReplies,
  type LearningMockExamSection,
  validateLearningMockExamBundle,
} from '@/words/learningMockExam';
import {
  cacheLearningMockExamDraft,
  clearLearningMockExamDraft,
  readLearningMockExamDraft,
} from '@/words/learningStore';
import { QUESTION_KIND_LABELS } from '@/words/questionKinds';
import type { QuizSets } from './useQuizzes';
import type { Wordbooks } from './useWordbooks';

/** The English paper: put together from three sets, kept while it is answered, and handed in as a whole. */
export function useEnglishMockExam({ active }: Wordbooks, sets: QuizSets, { confirmDialog }: AppDialogApi) {
  const { token, accountId: userId } = useAuth();
  const { busy, run } = useBusyAction();
  const rounds = useGeneration(token);
  const [topic, setTopic] = useState(DEFAULT_ENGLISH_TOPIC);
  const [draft, setDraft] = useState<LearningMockExamDraft | null>(null);
  const [isOpen, setOpen] = useState(false);
  const [graded, setGraded] = useState(false);
  const [step, setStep] = useState<string | null>(null);

  // Brings back the paper left from an earlier visit. The `current` flag drops an answer that
  // arrives after the account has changed or the screen is gone, and a failed read is treated like
  // having no draft.
  useEffect(() => {
    if (!userId) return undefined;
    let current = true;
    readLearningMockExamDraft(keyValue, userId).then(
      (kept) => {
        // A paper already in state wins, because the stored one may be older than what was started
        // or answered while the read was running.
        if (current && kept) setDraft((held) => held ?? kept);
      },
      () => undefined,
    );
    return () => {
      current = false;
    };
  }, [userId]);

  // State changes at once and the write to the phone follows unawaited, so answering a question
  // does not wait for storage.
  function persist(next: LearningMockExamDraft) {
    setDraft(next);
    if (userId) void keepCopy(userId, () => cacheLearningMockExamDraft(keyValue, userId, next));
  }
  async function clear() {
    if (userId) await keepCopy(userId, () => clearLearningMockExamDraft(keyValue, userId));
  }

  /** Null when a section cannot be had, which the learner has been told. */
  async function putTogether(): Promise<LearningMockExamBundle | null> {
    if (!active) return null;
    const { scope } = active;
    const about = resolveEnglishTopic(scope, topic);
    const sections: LearningMockExamSection[] = [];
    // One kind after the other, so `step` can name the one in hand and the sections keep the order
    // of the list. The first kind that cannot be had ends the work: no shortened paper is made,
    // and no further sets are requested.
    for (const kind of LEARNING_QUESTION_KINDS) {
      setStep(`正在准备${QUESTION_KIND_LABELS[kind]}`);
      const prepared = await sets.prepare(kind, scope, about);
      if (!prepared) {
        sets.explain();
        return null;
      }
      sections.push({ kind, ...prepared });
    }
    return {
      id: `english_${scope}_${Date.now().toString(36)}`,
      title: `${WORDBOOK_SCOPE_LABELS[scope]}模拟考`,
      scope,
      topic: about,
      durationMinutes: LEARNING_MOCK_EXAM_DURATION_MINUTES,
      sections,
    };
  }

  const start = () =>
    run(async () => {
      const isCurrent = rounds.next();
      try {
        const bundle = await putTogether();
        // Checked before anything is stored. If the learner resumed the old paper in the meantime,
        // the new bundle is dropped here.
        if (!bundle || !isCurrent()) return;
        // A truthy result means the bundle is incomplete. Throwing leads to the same notice as a
        // failed request, and the draft in hand has not been touched yet.
        if (validateLearningMockExamBundle(bundle)) throw new Error('题目还没有准备完整，请稍后重试。');
        persist(createLearningMockExamDraft(bundle));
        // Left over from an earlier paper, a true value would make `exit` throw away the new one.
        setGraded(false);
        setOpen(true);
      } catch (error) {
        sets.fail('暂时不能开始模拟考', error);
      } finally {
        setStep(null);
      }
    });

  return {
    topic,
    setTopic,
    draft,
    isOpen: isOpen && draft !== null,
    preparing: busy,
    /** What is being prepared just now. */
    step,
    async confirmStart() {
      // Without a draft there is nothing to lose, so the question is skipped. After a yes, the old
      // paper still stays until the new one is complete; a failed preparation leaves it in place.
      const sure =
        draft === null ||
        (await confirmDialog({
          title: '重新准备一套试卷？',
          message: '当前未完成的答题进度会被新试卷替换。',
          cancelLabel: '保留当前试卷',
          confirmLabel: '准备新试卷',
          destructive: true,
        }));
      if (sure) await start();
    },
    resume() {
      // One that is still being prepared must not replace the paper in hand.
      rounds.bump();
      setGraded(false);
      setOpen(true);
    },
    persist,
    async finish() {
      // The draft itself stays in state, since the result is shown from it; just the copy on the
      // phone goes, so that a graded paper is not offered again on the next visit.
      setGraded(true);
      await clear();
    },
    exit() {
      setOpen(false);
      // Leaving an ungraded paper closes the view and keeps the draft for `resume`.
      if (!graded) return;
      setDraft(null);
      // Once more, for the case that it failed when the paper was graded.
      void clear();
    },
    async submit(answers: LearningMockExamAnswer[]): Promise<LearningMockExamReplies> {
      // The answers go out side by side, and one failure rejects the whole submission even if
      // others have reached the server. The request ids come from the caller, so a second attempt
      // with the same answers repeats them.
      const replies = await Promise.all(
        answers.map(async ({ item, answer, clientRequestId }) => {
          const reply = await sets.answer(item.setId, { clientRequestId, questionItemId: item.itemId, answer });
          // Keyed by the item's key within the paper, such as set-cloze:q1, and not by its id
          // within the set, because a paper is made of several sets.
          return [item.key, reply] as const;
        }),
      );
      return Object.fromEntries(replies);
    },
  };
}

export type EnglishMockExam = ReturnType<typeof useEnglishMockExam>;
