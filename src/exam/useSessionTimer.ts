/*
 * Starts and stops the session clock as the state enters and leaves timed answering, and feeds its
 * seconds back into the state.
 */
import { type Dispatch, useEffect } from 'react';
import { useStableCallback } from '@/core/react';
import type { ExamSessionAction, ExamSessionState } from './session';
import { startSessionClock } from './sessionClock';

/** Runs the clock while questions are answered; memorising takes its time. */
export function useSessionTimer({ s, dispatch }: { s: ExamSessionState; dispatch: Dispatch<ExamSessionAction> }) {
  const runs = s.screen === 'answering' && s.mode !== 'memorize' && !s.submitted;
  const start = useStableCallback(() =>
    startSessionClock(s.elapsed, (elapsed) => dispatch({ type: 'SYNC_ELAPSED', elapsed })),
  );
  // `start` returns the clock's stop function, which serves as the effect's cleanup and syncs the
  // last seconds.
  useEffect(() => (runs ? start() : undefined), [runs, start]);
}
