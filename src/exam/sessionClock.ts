import { type Clock, systemClock } from '@/core/clock';

const SYNC_AFTER_SECONDS = 15;

type Run = { elapsed(): number };
let running: Run | null = null;

/** The seconds of the session on screen, to the second; `fallback` while no clock runs. */
export const currentSessionElapsed = (fallback: number) => running?.elapsed() ?? fallback;

/**
 * Counts on from `elapsed` by the wall clock, also while the app rests. The session's state is told only now and then,
 * so that a second does not draw the whole page. Gives the function that stops it; a later clock takes over.
 */
export function startSessionClock(elapsed: number, sync: (elapsed: number) => void, clock: Clock = systemClock) {
  const startedAt = clock.now();
  const run: Run = { elapsed: () => elapsed + Math.max(0, Math.floor((clock.now() - startedAt) / 1000)) };
  let synced = elapsed;
  let stopTicking = clock.after(1000, tick);
  running = run;

  function tick() {
    if (run.elapsed() - synced >= SYNC_AFTER_SECONDS) {
      synced = run.elapsed();
      sync(synced);
    }
    stopTicking = clock.after(1000, tick);
  }

  return () => {
    stopTicking();
    if (running === run) running = null;
    sync(run.elapsed());
  };
}
