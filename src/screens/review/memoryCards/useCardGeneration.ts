/*
 * Turns a typed wish into a deck. The server answers a submit either with a finished deck or with
 * a job, which is then polled; both ways end in `finish`. That stores the deck id in `ready`, and
 * an effect passes it on once `mayOpen` is true, so a deck finished in the meantime simply waits.
 */
import { useEffect, useRef, useState } from 'react';
import { api } from '@/api';
import { createLearningRequestId } from '@/api/learning';
import type { AppDialogApi } from '@/components/ui';
import { useMemoryCardGeneration } from '@/components/useMemoryCardGeneration';
import { useStableCallback } from '@/core/react';
import { isMemoryCardJobPending, memoryCardJobErrorCopy } from '@/memoryCards/memoryCardsUi';
import { useForegroundPolling } from '@/navigation/useForegroundPolling';
import { useAuth } from '@/session/authContext';

type CardGeneration = {
  dialog: AppDialogApi;
  /** Until then a finished deck waits. */
  mayOpen: boolean;
  onReady(deckId: string): void;
};

const POLL_MS = 2500;

/** A deck made of a wish: on its way even while other decks are looked at. */
export function useCardGeneration({ dialog, mayOpen, onReady }: CardGeneration) {
  const { token } = useAuth();
  const cards = useMemoryCardGeneration(dialog);
  const [text, setText] = useState('');
  const [job, setJob] = useState<{ id: string; status: string } | null>(null);
  const [error, setError] = useState<string | null>(null);
  const [ready, setReady] = useState<string | null>(null);
  /** The same wish sent again makes the same deck. */
  const last = useRef({ text: '', requestId: '' });
  const pending = job !== null && isMemoryCardJobPending(job.status);

  // Only the last wish is remembered. Sending A twice gives one id; A, then B, then A again gives
  // three.
  function requestIdFor(wish: string) {
    if (last.current.text !== wish) last.current = { text: wish, requestId: createLearningRequestId('memory-card') };
    return last.current.requestId;
  }

  async function submit() {
    const requestText = text.trim();
    if (!requestText) {
      const message = '比如「抗生素的分类和各类代表药」，越具体拆出来的卡片越好用。';
      return dialog.showNotice({ title: '先说说想背什么', tone: 'warning', message });
    }
    setError(null);
    const made = await cards.generate({ clientRequestId: requestIdFor(requestText), requestText });
    // A deck at hand wins over a job. With neither, the text stays in the field for another try.
    if (made?.deckId) finish(made.deckId);
    else if (made?.jobId) setJob({ id: made.jobId, status: 'queued' });
  }

  // The only place that clears the text, so a failed job leaves the wish ready to be sent again.
  function finish(deckId: string) {
    setJob(null);
    setText('');
    setReady(deckId);
  }

  useForegroundPolling({
    enabled: token !== null && pending,
    intervalMs: POLL_MS,
    async poll({ isCurrent }) {
      if (!token || !job) return;
      const { status = '', deckId, errorCode } = await api.getMemoryCardJob(token, job.id);
      // An outdated reply must not touch the state, so this comes before any setter.
      if (!isCurrent()) return;
      if (status === 'succeeded' && deckId) return finish(deckId);
      // Storing a status that is no longer pending is what stops the polling.
      setJob({ ...job, status });
      if (status === 'failed') setError(memoryCardJobErrorCopy(errorCode));
    },
  });

  const open = useStableCallback(onReady);
  useEffect(() => {
    if (!ready || !mayOpen) return;
    // Cleared before opening, so that one deck is opened once.
    setReady(null);
    open(ready);
  }, [ready, mayOpen, open]);

  return {
    text,
    setText,
    busy: cards.busy,
    /** Being made by the server, whether or not anybody waits here. */
    pending: pending ? job.status : null,
    error,
    forgetError: () => setError(null),
    submit: () => void submit(),
  };
}

export type CardGenerationState = ReturnType<typeof useCardGeneration>;
