import { useStore } from '@/core/signals';
import type { PracticeAnswerSyncSnapshot } from '@/exam/practiceAnswerOutbox';
import { practiceAnswerSync } from '@/exam/practiceAnswerSync';
import { useAuth } from '@/session/authContext';

const source = { get: practiceAnswerSync.getSnapshot, subscribe: practiceAnswerSync.subscribe };

/** What still waits on this phone, as far as it belongs to the signed-in account. */
export function usePracticeAnswerSync(): PracticeAnswerSyncSnapshot {
  const snapshot = useStore(source);
  const { accountId } = useAuth();
  const mine = accountId !== null && accountId === snapshot.userId;
  return { ...snapshot, ready: mine && snapshot.ready, pending: mine ? snapshot.pending : 0 };
}
