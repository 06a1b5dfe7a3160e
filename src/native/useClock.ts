import { useEffect, useReducer } from 'react';
import { appState } from './appState';

/**
 * The time, drawn anew each second until the given moment: the end of a countdown, or `Infinity` while something runs.
 * Timers rest while the app is in the background, so it is also drawn anew when the app comes back.
 */
export function useClock(until: number): number {
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    if (!(until > Date.now())) return;
    const tick = () => {
      redraw();
      if (Date.now() >= until) clearInterval(timer);
    };
    const timer = setInterval(tick, 1000);
    const stopListening = appState.subscribe((state) => {
      if (state === 'active') tick();
    });
    return () => {
      clearInterval(timer);
      stopListening();
    };
  }, [until]);
  return Date.now();
}
