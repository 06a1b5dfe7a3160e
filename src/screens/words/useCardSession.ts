/*
 * Runs one round of word cards from opening to exit. Opening finds the target, shows the phone's
 * copy if there is one, then sends waiting grades and asks the server for fresh cards. The open
 * session lives in a store outside React's render state, so that code resuming after an await
 * reads the present round and not the one it started with. A generation counter tells such code
 * whether its session is still wanted. Grades are written to an outbox before they are sent, and a
 * graded or dropped card also leaves the phone's copy of the session.
 */
import { useState } from 'react';
import { api } from '@/api';
import type { AssessFlashcard } from '@/components/flashcards/useFlashcardRound';
import { type AppDialogApi, userFacingErrorMessage } from '@/components/ui';
import type { LearningCardSession, LearningRecall, LearningWordbook } from '@/contracts/words';
import { pause, systemClock } from '@/core/clock';
import { useGeneration } from '@/core/generation';
import { useBusyAction, useStableCallback } from '@/core/react';
import { createStore, useStore } from '@/core/signals';
import { nextReviewCopy } from '@/memoryCards/memoryCardsUi';
import { keyValue } from '@/native/keyValue';
import { useAuth } from '@/session/authContext';
import { deliverAssessment, replayAssessmentOutbox } from '@/words/assessmentOutbox';
import { type CardRound, remainingSession, renewRound } from '@/words/cardRound';
import { keepCopy } from '@/words/learningAccount';
import {
  cacheLearningCardSession,
  dropCachedSessionCard,
  mergeLearningWordCardBank,
  putLearningAssessmentOutboxItem,
  readCachedLearningCardSession,
} from '@/words/learningStore';
import { reviewOnlySession, wordbookTitle } from '@/words/progress';
import type { Wordbooks } from './useWordbooks';

type Target = {
  /** Names the session on the phone. */
  key: string;
  title: string;
  wordbookId?: string;
  reviewOnly?: boolean;
};

type OpenSession = {
  target: Target;
  /** Rises with each new selection of cards. */
  count: number;
  /** Null until there is anything to show. */
  round: CardRound | null;
  loading: boolean;
  /** Shows what the phone had, for want of a network. */
  offline: boolean;
};

/**
 * Has no wordbookId, so the request is narrowed by reviewOnly alone. The fixed key gives this
 * session a stored copy apart from those of the wordbooks, which are kept under their ids.
 */
const DUE_WORDS: Target = { key: 'due-words-only', title: '到期单词复习', reviewOnly: true };
const SESSION_CARDS = 20;
/** The next word waits no longer for a slow network: by then the grade lies in the outbox, and goes on arriving. */
const PATIENCE_MS = 2_000;
export const SESSION_CHANGED = '登录状态已变化，请返回后重试。';

/**
 * Binds the token first, so that replaying the outbox and delivering a single grade can share the
 * same sender.
 */
const recallAs = (token: string) => (cardId: string, grade: LearningRecall) =>
  api.recallLearningCard(token, cardId, grade);

/** The round of word cards: opened, graded also without a network, and gone on with from where it was left. */
export function useCardSession(words: Wordbooks, { showNotice }: Pick<AppDialogApi, 'showNotice'>) {
  const { token, accountId: userId } = useAuth();
  const opening = useBusyAction();
  const rounds = useGeneration(token);
  // The initialiser makes the store once per mounted hook. `session` is the snapshot for
  // rendering; asynchronous code goes through `held.get()` or `change`.
  const [held] = useState(() => createStore<OpenSession | null>(null));
  const session = useStore(held);

  // Does nothing when no session is open, so a late answer cannot bring a closed one back.
  const change = (next: (session: OpenSession) => Partial<OpenSession>) =>
    held.set((open) => open && { ...open, ...next(open) });

  /** For a visit of the page, too. Nobody needs to hear of it, but what has arrived changes what the page counts. */
  const replayOutbox = useStableCallback(async () => {
    if (!token || !userId) return;
    try {
      if (await replayAssessmentOutbox(keyValue, userId, recallAs(token))) void words.reload();
    } catch (error) {
      console.warn('unsent grades could not be read', error);
    }
  });

  function exit() {
    // Has to happen along with the closing: an opening still under way then finds itself outdated
    // and neither fills the store nor shows an error.
    rounds.bump();
    held.set(null);
    void words.reload();
    void replayOutbox();
  }

  function fail(title: string, error: unknown, fallback: string) {
    held.set(null);
    showNotice({ title, tone: 'danger', message: userFacingErrorMessage(error, fallback) });
  }

  /** Fails only when there is nothing to show. */
  async function fill(target: Target, useCache: boolean, isCurrent: () => boolean) {
    if (!token || !userId) return;
    const select = target.reviewOnly ? reviewOnlySession : (response: LearningCardSession) => response;
    // Replaces whatever was open with an empty, loading session. The count goes from 1 to 2 on a
    // restart, which tells two selections for the same target apart; after an exit it begins at 1
    // again.
    held.set((open) => ({ target, count: (open?.count ?? 0) + 1, round: null, loading: true, offline: false }));
    // An unreadable copy counts as no copy, and the server is asked all the same.
    const kept = useCache ? await readCachedLearningCardSession(keyValue, userId, target.key).catch(() => null) : null;
    if (!isCurrent()) return;
    if (kept) change(() => ({ round: { session: select(kept), graded: [] } }));
    try {
      const { wordbookId, reviewOnly } = target;
      // Or the server would select words again that were graded without a network.
      await replayOutbox();
      const answer = await api.getLearningCardSession(token, { wordbookId, reviewOnly, limit: SESSION_CARDS });
      if (!isCurrent()) return;
      const fresh = select(answer);
      change(({ round }) => ({ round: renewRound(round, fresh), loading: false }));
      // Read from the store after the change, because cards may have been graded from the phone's
      // copy while the request was running. With fresh cards a, b, c and a already graded, the
      // copy to be stored is computed without a, so that a later opening does not ask for it
      // again.
      const graded = held.get()?.round?.graded ?? [];
      const left = remainingSession({ session: fresh, graded });
      void keepCopy(userId, () => cacheLearningCardSession(keyValue, userId, target.key, left));
      void keepCopy(userId, () => mergeLearningWordCardBank(keyValue, userId, fresh.cards));
      words.addToBank(fresh.cards);
    } catch (error) {
      if (!isCurrent()) return;
      // With cards from the phone on the screen a failure merely marks the session as offline.
      // Without them the error goes to the caller, which closes the session and shows the notice.
      if (!kept) throw error;
      change(() => ({ loading: false, offline: true }));
    }
  }

  async function open(title: string, fallback: string, targetOf: () => Promise<Target>) {
    // Declared out here because the catch needs it too; the real check is set inside the action,
    // once a learner is known to be signed in.
    let isCurrent = () => true;
    try {
      const target = await opening.run(async () => {
        if (!token || !userId) return undefined;
        isCurrent = rounds.next();
        return targetOf();
      });
      // Runs after the busy action has ended: `opening` covers finding the target, and from here
      // on the session's own `loading` tells the progress.
      if (target && isCurrent()) await fill(target, true, isCurrent);
    } catch (error) {
      if (isCurrent()) fail(title, error, fallback);
    }
  }

  // Takes the card out of the round and out of the phone's copy without recording a grade. The
  // list of graded cards stays as it is.
  function dropCard(cardId: string) {
    const current = held.get();
    if (!current?.round || !userId) return;
    const { session: shown, graded } = current.round;
    const cards = shown.cards.filter(({ id }) => id !== cardId);
    change(() => ({ round: { session: { ...shown, cards }, graded } }));
    void keepCopy(userId, () => dropCachedSessionCard(keyValue, userId, current.target.key, cardId));
  }

  const assess: AssessFlashcard = async ({ id: cardId }, assessment, clientRequestId) => {
    const current = held.get();
    if (!token || !userId || !current?.round) throw new Error(SESSION_CHANGED);
    const { sessionToken } = current.round.session;
    const item = { clientRequestId, cardId, assessment, sessionToken, createdAt: Date.now() };
    // Awaited before anything is sent. If writing fails, the grade is not sent either and the
    // caller gets the error; once it is written, a lost connection can no longer lose it.
    await putLearningAssessmentOutboxItem(keyValue, userId, item);
    // The loser of the race is not cancelled. If the server answers after three seconds, `waiting`
    // has won at two, the learner goes on, and the delivery still finishes in the background.
    const delivery = await Promise.race([
      deliverAssessment(keyValue, userId, item, recallAs(token)),
      pause(PATIENCE_MS, systemClock).then(() => ({ outcome: 'waiting' }) as const),
    ]);
    // Thrown before the card is marked as graded, so a refused grade leaves it in the round and in
    // the phone's copy.
    if (delivery.outcome === 'refused') throw delivery.error;
    change(({ round }) => ({ round: round && { ...round, graded: [...round.graded, cardId] } }));
    // Done for a grade that is still waiting as well, or reopening without a network would present
    // the card again.
    void keepCopy(userId, () => dropCachedSessionCard(keyValue, userId, current.target.key, cardId));
    switch (delivery.outcome) {
      case 'waiting':
        return { queuedOffline: true };
      case 'done_elsewhere':
        return { scheduleText: '这张卡已在另一处完成复习' };
      case 'delivered': {
        const { card, expGain } = delivery.reply;
        return { scheduleText: nextReviewCopy(card.nextReviewAt, Date.now()), expGain };
      }
    }
  };

  return {
    session,
    opening: opening.busy,
    replayOutbox,
    openWordbook: (wordbook: LearningWordbook) =>
      open('暂时打不开卡组', '请检查网络后重试。', async () => {
        // Enrolment comes first because the session is stored and requested under the enrolled
        // wordbook's id. A wordbook that is already enrolled needs no request here, so its stored
        // cards can be opened without a network.
        const enrolled = await words.ensureEnrolled(wordbook);
        return { key: enrolled.id, title: wordbookTitle(enrolled), wordbookId: enrolled.id };
      }),
    openDueWords: () => open('暂时读不到复习', '请联网后重试。', async () => DUE_WORDS),
    async restart() {
      if (!session) return;
      // Makes an opening or restart that is still running outdated, so its late answer cannot
      // overwrite the new selection.
      const isCurrent = rounds.next();
      try {
        // The phone's copy is passed over, since it holds the old selection. There is then nothing
        // to fall back on, so a failed restart closes the session.
        await fill(session.target, false, isCurrent);
      } catch (error) {
        if (isCurrent()) fail('暂时不能再开一组', error, '请检查网络后重试。');
      }
    },
    exit,
    assess,
    dropCard,
  };
}

export type CardSession = ReturnType<typeof useCardSession>;
