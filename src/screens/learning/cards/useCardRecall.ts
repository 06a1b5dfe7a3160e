/*
 * Runs a recall round for one card: choose plans the masks and opens the selection, start turns
 * the selection into a round, reveal fills it in, and assess sends the self-rating and stores when
 * the card returns. All of it sits in one held value tagged with a key of card and wording.
 * Updates go through change, which ignores them when that key no longer fits, so late answers
 * cannot touch another card.
 */
import { useEffect, useRef, useState } from 'react';
import { api } from '@/api';
import type { AppDialogApi } from '@/components/ui';
import type { KnowledgeCard } from '@/contracts/knowledgeCard';
import type { RecallAssessment } from '@/contracts/recall';
import { useBusyAction } from '@/core/react';
import { buildKnowledgeCardRecallPlan, type KnowledgeCardRecallPlan } from '@/knowledge/recallMasks';
import { readKnowledgeCardRecallSelection, writeKnowledgeCardRecallSelection } from '@/knowledge/recallSelection';
import { nextReviewCopy } from '@/memoryCards/memoryCardsUi';
import { keyValue } from '@/native/keyValue';
import { useAuth } from '@/session/authContext';

/**
 * revealed grows towards chosen; a round is complete when it has reached its size.
 */
type Round = {
  chosen: ReadonlySet<string>;
  revealed: ReadonlySet<string>;
  /** When the card comes back, once it was said how it went. */
  schedule?: string;
};

type Recall = {
  /** The card in the wording that it was planned for. */
  key: string;
  plan: KnowledgeCardRecallPlan;
  initialIds: readonly string[];
  choosing: boolean;
  round: Round | null;
};

/**
 * A card c1 at version 3 gives c1:3, and one without a version gives c1:legacy, so a new wording
 * counts as a new card.
 */
const keyOf = (card: KnowledgeCard | undefined) => (card ? `${card.id}:${card.contentVersion ?? 'legacy'}` : '');

/** Hides what was chosen of a card, to be answered from memory. Another card, or another wording, ends it. */
export function useCardRecall(card: KnowledgeCard | undefined, { showNotice }: AppDialogApi) {
  const { token, accountId } = useAuth();
  const [held, setHeld] = useState<Recall | null>(null);
  const { busy, run } = useBusyAction();
  const key = keyOf(card);
  // The async choose below sees only the key of its own render; the ref lets it compare that with
  // the key of now.
  const latestKey = useRef(key);
  useEffect(() => {
    latestKey.current = key;
  }, [key]);

  // A recall held for another key is treated as absent without being cleared.
  const recall = held?.key === key ? held : null;
  const round = recall?.round ?? null;
  // key is that of the render which made this function, so an update that arrives after a switch
  // of card leaves the held value alone.
  const change = (next: (recall: Recall) => Recall) => setHeld((now) => (now?.key === key ? next(now) : now));
  const changeRound = (next: (round: Round) => Round) =>
    change((now) => (now.round ? { ...now, round: next(now.round) } : now));

  async function choose() {
    if (!card || !accountId) return;
    const plan = buildKnowledgeCardRecallPlan(card);
    const known = new Set(plan.masks.map(({ id }) => id));
    // The stored selection is read with the ids of the fresh plan at hand.
    const initialIds = await readKnowledgeCardRecallSelection(keyValue, accountId, card.id, known);
    // Skipped if the card changed during the read. An existing round is carried along, so closing
    // the selection again returns to it.
    if (latestKey.current === key) setHeld({ key, plan, initialIds, choosing: true, round });
  }

  function start(ids: readonly string[]) {
    if (!card || !accountId) return;
    // Takes effect only after choose has set a recall for this card. The new round starts with
    // nothing revealed and no schedule.
    change((now) => ({ ...now, choosing: false, round: { chosen: new Set(ids), revealed: new Set() } }));
    // Not awaited, so the round does not wait for storage.
    void writeKnowledgeCardRecallSelection(keyValue, accountId, card.id, ids);
  }

  const assess = (assessment: RecallAssessment) =>
    run(async () => {
      if (!token || !card) return;
      try {
        const answer = await api.recallKnowledgeCard(token, card.id, assessment);
        const schedule = nextReviewCopy(answer.card.nextReviewAt, Date.now());
        changeRound((now) => ({ ...now, schedule }));
      } catch {
        const message = '这次自评没有进入复习节奏，请检查网络后重试。';
        showNotice({ title: '没有保存成功', tone: 'danger', message });
      }
    });

  return {
    recall,
    round,
    /** All that was hidden has been looked at. */
    isComplete: round !== null && round.revealed.size >= round.chosen.size,
    assessing: busy,
    choose,
    stopChoosing: () => change((now) => ({ ...now, choosing: false })),
    start,
    reveal: (id: string) => changeRound((now) => ({ ...now, revealed: new Set([...now.revealed, id]) })),
    // Sharing the chosen set makes both sizes equal, which completes the round.
    revealAll: () => changeRound((now) => ({ ...now, revealed: now.chosen })),
    // Keeps the selection but leaves out schedule, so the repeated round can be assessed afresh.
    again: () => changeRound(({ chosen }) => ({ chosen, revealed: new Set() })),
    leave: () => setHeld(null),
    assess,
  };
}

export type CardRecall = ReturnType<typeof useCardRecall>;
