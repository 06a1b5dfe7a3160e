/*
 * Ties the sync service to the signed-in account, and flushes it on app state changes and on a
 * timer.
 */
import { type ReactNode, useEffect } from 'react';
import { practiceAnswerSync } from '@/exam/practiceAnswerSync';
import { appState } from '@/native/appState';
import { useAuth } from '@/session/authContext';

const FLUSH_INTERVAL_MS = 30_000;

/** Delivers the signed-in account's practice answers while the app is in front. */
export function PracticeAnswerSyncBridge({ children }: { children: ReactNode }) {
  const { token, accountId: userId } = useAuth();

  useEffect(() => {
    if (!userId || !token) return;
    practiceAnswerSync.activate(userId, token);
    const flushInFront = () => {
      if (appState.current() === 'active') void practiceAnswerSync.flush();
    };
    const unsubscribe = appState.subscribe(flushInFront);
    const timer = setInterval(flushInFront, FLUSH_INTERVAL_MS);
    // React runs this before the next effect, so a changed account or token stops the old sync
    // before the new one is activated.
    return () => {
      unsubscribe();
      clearInterval(timer);
      practiceAnswerSync.stop();
    };
  }, [userId, token]);

  return children;
}
