/*
 * Joins what the phone remembers with what the server says about wordbooks, goal and known words.
 * The stored copy is loaded before each request and fills in until there is an answer; accepted
 * answers are stored for the next visit. The active wordbook, its progress and the plan are
 * computed from these two sources on each render and not held separately. Joining a wordbook or
 * saving a goal therefore has to update both sources, or the screen would show an old value from
 * one of them.
 */
import { useState } from 'react';
import { api } from '@/api';
import type { AppDialogApi } from '@/components/ui';
import { userFacingErrorMessage } from '@/components/ui';
import { useServerData } from '@/components/useServerData';
import type {
  LearningCard,
  LearningWordbook,
  LearningWordbooks,
  WordbookGoal,
  WordbookGoalDraft,
  WordbookProgress,
} from '@/contracts/words';
import { cnDayKey } from '@/core/days';
import { useBusyAction } from '@/core/react';
import { keyValue } from '@/native/keyValue';
import { useAuth } from '@/session/authContext';
import { planWordbookGoal, resolveDailyNewWords } from '@/words/goalPlan';
import { keepCopy } from '@/words/learningAccount';
import {
  cacheLearningWordbookGoal,
  cacheLearningWordbooks,
  mergeWordCards,
  readCachedLearningWordbookGoal,
  readCachedLearningWordbooks,
  readLearningWordCardBank,
} from '@/words/learningStore';
import { activeWordbook, plannedWords, progressForWordbook } from '@/words/progress';

type Kept = { wordbooks: LearningWordbook[]; goal: WordbookGoal | null; bank: readonly LearningCard[] };
const NOTHING: Kept = { wordbooks: [], goal: null, bank: [] };

async function readKept(userId: string): Promise<Kept> {
  // Makes a handler that ignores the error and returns the given value. Each of the three reads
  // gets its own, so an unreadable goal does not cost the wordbooks or the word bank.
  const orElse =
    <T>(fallback: T) =>
    () =>
      fallback;
  const [wordbooks, goal, bank] = await Promise.all([
    readCachedLearningWordbooks(keyValue, userId).catch(orElse([])),
    readCachedLearningWordbookGoal(keyValue, userId).catch(orElse(null)),
    readLearningWordCardBank(keyValue, userId).catch(orElse([])),
  ]);
  return { wordbooks, goal, bank };
}

/** What the server is going to say of a wordbook that was just joined. */
const notBegun = ({ entryCount }: LearningWordbook): WordbookProgress => ({
  newCount: entryCount,
  dueReviewCount: 0,
  learningCount: entryCount,
  masteredCount: 0,
  strugglingCount: 0,
  reviewedCount: 0,
  retentionPercent: null,
});

/** The wordbooks, the learner's goal and the one that is learned now, first as this phone knew them. */
export function useWordbooks({ showNotice }: Pick<AppDialogApi, 'showNotice'>) {
  const { token, accountId: userId } = useAuth();
  const saving = useBusyAction();
  const [kept, setKept] = useState(NOTHING);
  const page = useServerData<LearningWordbooks>({
    async ask(asker) {
      // Awaited before the request, so the phone's copy is on the screen while the server is still
      // answering. It replaces `kept` as a whole, on a reload too.
      if (userId) setKept(await readKept(userId));
      return api.getLearningWordbooks(asker);
    },
    accepted({ wordbooks, goal }) {
      if (!userId) return;
      void keepCopy(userId, () => cacheLearningWordbooks(keyValue, userId, wordbooks));
      // An undefined goal means the answer said nothing about it, so the stored one stays. Null is
      // an answer, namely that there is no goal, and is stored as such.
      if (goal !== undefined) void keepCopy(userId, () => cacheLearningWordbookGoal(keyValue, userId, goal));
    },
    failed: '请检查网络后重试。',
  });

  const { data, error, adopt } = page;
  const { bank } = kept;
  // The server's list wins as soon as there is one, even if it is empty; the phone's list serves
  // while `data` is null.
  const wordbooks = data?.wordbooks ?? kept.wordbooks;
  // Compared with undefined and not joined by `??`: a null from the server must hide an older goal
  // kept on the phone.
  const goal = data?.goal === undefined ? kept.goal : data.goal;
  const active = activeWordbook(wordbooks, goal, bank);
  const dailyNewWords = resolveDailyNewWords(goal);
  const todayKey = cnDayKey();
  const progress = active && progressForWordbook(active, bank);

  // The goal is read from the server's data first and from `kept` otherwise, so both receive the
  // new one.
  function changeGoal(next: WordbookGoal) {
    setKept((held) => ({ ...held, goal: next }));
    adopt((held) => ({ ...held, goal: next }));
  }

  // The plan counts at least as many planned words as there are entries: with 3000 planned and
  // 3200 entries it uses 3200, so the ready words never exceed the planned ones. Without progress
  // it assumes that no word has been started.
  return {
    wordbooks,
    /** Neither the phone nor the server has told any yet. */
    loading: wordbooks.length === 0 && data === null && error === null,
    reload: page.reload,
    goal,
    dailyNewWords,
    todayKey,
    active,
    progress,
    /** What is shown may be older than what the server knows. */
    local: active?.enrolled === true && (data === null || progress?.authoritative !== true),
    plan:
      active &&
      planWordbookGoal({
        plannedWordCount: Math.max(plannedWords(active), active.entryCount),
        startedWordCount: progress?.reviewedCount ?? 0,
        readyWordCount: active.entryCount,
        dailyNewWords,
        targetDate: goal?.targetDate ?? null,
        todayKey,
      }),
    // Changes the bank in state alone. Storing the cards on the phone is left to the caller, as
    // the card session does beside its call.
    addToBank: (cards: readonly LearningCard[]) =>
      setKept((held) => ({ ...held, bank: mergeWordCards(held.bank, cards) })),

    /** Gives the account its own deck of the wordbook, unless it has one. */
    async ensureEnrolled(wordbook: LearningWordbook): Promise<LearningWordbook> {
      // Returns the same object without a request, so callers may pass any wordbook and go on with
      // the result.
      if (!token || wordbook.enrolled) return wordbook;
      const { deck } = await api.enrollLearningWordbook(token, wordbook.id);
      // The default applies when progress is undefined. A wordbook of 500 entries then starts with
      // 500 new words and none reviewed, until the server's own count arrives.
      const { progress: counted = notBegun(wordbook) } = wordbook;
      const enrolled = { ...wordbook, enrolled: true, deckId: deck.id, progress: counted };
      const renewed = (list: LearningWordbook[]) => list.map((one) => (one.id === wordbook.id ? enrolled : one));
      setKept((held) => ({ ...held, wordbooks: renewed(held.wordbooks) }));
      adopt((held) => ({ ...held, wordbooks: renewed(held.wordbooks) }));
      // Handed back directly, because the caller needs the deck id now and the state set above
      // reaches it only with the next render.
      return enrolled;
    },

    savingGoal: saving.busy,
    /** False when it was not saved, which the learner has been told. */
    saveGoal: (draft: WordbookGoalDraft) =>
      saving.run(async () => {
        if (!token || !userId) return false;
        try {
          const { goal: saved } = await api.saveLearningWordbookGoal(token, draft);
          // Comes after the server has accepted the goal, so a failed saving leaves the former
          // choice on the screen, as the notice says. What is adopted is the server's version and
          // not the draft.
          changeGoal(saved);
          void keepCopy(userId, () => cacheLearningWordbookGoal(keyValue, userId, saved));
          return true;
        } catch (failure) {
          const message = userFacingErrorMessage(failure, '请联网后重试，当前界面仍保留原来的选择。');
          showNotice({ title: '目标没保存成功', tone: 'danger', message });
          return false;
        }
      }),
  };
}

export type Wordbooks = ReturnType<typeof useWordbooks>;
