import { useIsFocused } from '@react-navigation/native';
import { useEffect } from 'react';
import { runWhenIdle } from '@/core/idle';
import { dropWhileRunning } from '@/core/overlap';
import { shouldRunForegroundPolling } from '@/core/polling';
import { useStableCallback } from '@/core/react';
import { useAppState } from '@/native/useAppState';

type ForegroundPolling = {
  enabled: boolean;
  intervalMs: number;
  /** `isCurrent` tells whether the result is still wanted. */
  poll(activation: { isCurrent(): boolean }): unknown;
};

/** Polls while the screen has the focus and the app is in front; a tick that comes during a poll is dropped. */
export function useForegroundPolling({ enabled, intervalMs, poll }: ForegroundPolling) {
  const isFocused = useIsFocused();
  const appState = useAppState();
  const latest = useStableCallback(poll);
  const running = shouldRunForegroundPolling({ enabled, isFocused, appState });

  useEffect(() => {
    if (!running) return;
    let current = true;
    const isCurrent = () => current;
    const run = dropWhileRunning(async () => {
      if (!current) return;
      try {
        await latest({ isCurrent });
      } catch {
        // The next tick tries again.
      }
    });
    const first = runWhenIdle(() => void run());
    const timer = setInterval(run, intervalMs);
    return () => {
      current = false;
      first.cancel();
      clearInterval(timer);
    };
  }, [intervalMs, latest, running]);
}
