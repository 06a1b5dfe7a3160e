import { useCallback, useState } from 'react';
import { createStore, useStore } from '@/core/signals';
import { type ExamSessionAction, type ExamSessionState, reducer } from '@/exam/session';

/** A session whose state can be read at any moment: two taps, or an answer from far away, may come before a redraw. */
export function useSession(first: () => ExamSessionState) {
  const [store] = useState(() => createStore(first()));
  const s = useStore(store);
  const dispatch = useCallback((action: ExamSessionAction) => store.set((held) => reducer(held, action)), [store]);
  return { s, dispatch, current: store.get };
}

export type Session = ReturnType<typeof useSession>;
