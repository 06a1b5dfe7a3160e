import { useRef, useState } from 'react';
import { userFacingErrorMessage } from '@/api/userFacingError';
import type { MemoryCard } from '@/contracts/flashcards';
import type { RecallAssessment } from '@/contracts/recall';
import { useStableCallback } from '@/core/react';

export type FlashcardAssessResult = {
  /** When the card comes back. */
  scheduleText?: string;
  /** Kept on the phone until there is a network. */
  queuedOffline?: boolean;
  expGain?: number;
};

export type AssessFlashcard = (
  card: MemoryCard,
  assessment: RecallAssessment,
  clientRequestId: string,
) => Promise<FlashcardAssessResult>;

/** How long a graded card stays, to say when it comes back. */
const FAREWELL_MS = 520;

export function createFlashcardClientRequestId(cardId: string): string {
  const card = cardId.replace(/[^\w-]/g, '').slice(-24) || 'card';
  return `fc_${card}_${Date.now().toString(36)}_${Math.random().toString(36).slice(2, 10)}`;
}

type FlashcardRound = {
  cards: readonly MemoryCard[];
  onAssess: AssessFlashcard;
  showNotice(notice: { title: string; message: string; tone: 'danger' }): void;
};

/** One card after the other: it is turned, graded and makes way for the next. The owner may take cards out meanwhile. */
export function useFlashcardRound({ cards, onAssess, showNotice }: FlashcardRound) {
  const [position, setPosition] = useState(0);
  const [revealedId, setRevealedId] = useState<string | null>(null);
  const [assessing, setAssessing] = useState(false);
  const [graded, setGraded] = useState<{ cardId: string; text: string } | null>(null);
  const [results, setResults] = useState<{ assessment: RecallAssessment; queuedOffline: boolean; expGain: number }[]>(
    [],
  );
  const saving = useRef(false);
  const done = useRef<string | null>(null);
  /** An answer that could not be saved is sent under the same id again. */
  const requestIds = useRef(new Map<string, string>());
  const card = cards[position];

  const moveOn = useStableCallback((gradedId: string) => {
    if (cards[position]?.id === gradedId) setPosition(position + 1);
    if (done.current === gradedId) done.current = null;
    setGraded((held) => (held?.cardId === gradedId ? null : held));
  });

  const assess = useStableCallback(async (assessment: RecallAssessment) => {
    if (!card || saving.current || done.current === card.id) return;
    saving.current = true;
    setAssessing(true);
    const attempt = `${card.id}:${assessment}`;
    const requestId = requestIds.current.get(attempt) ?? createFlashcardClientRequestId(card.id);
    requestIds.current.set(attempt, requestId);
    try {
      const { scheduleText, queuedOffline = false, expGain = 0 } = await onAssess(card, assessment, requestId);
      requestIds.current.delete(attempt);
      done.current = card.id;
      setResults((held) => [...held, { assessment, queuedOffline, expGain }]);
      const text = queuedOffline ? '已保存在本机，联网后自动同步' : scheduleText || '已安排下次复习';
      setGraded({ cardId: card.id, text });
      setTimeout(() => moveOn(card.id), FAREWELL_MS);
    } catch (error) {
      const message = userFacingErrorMessage(error, '请检查网络后重试。');
      showNotice({ title: '这次自评还没保存', tone: 'danger', message });
    } finally {
      saving.current = false;
      setAssessing(false);
    }
  });

  return {
    card,
    position,
    revealed: card !== undefined && revealedId === card.id,
    reveal: () => setRevealedId(card?.id ?? null),
    assessing,
    /** Takes the place of the buttons once the card is graded. */
    scheduled: graded !== null && graded.cardId === card?.id ? graded.text : null,
    assess,
    results,
  };
}

export type FlashcardResults = ReturnType<typeof useFlashcardRound>['results'];
