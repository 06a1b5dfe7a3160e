/** Time, so that tests can move it. */
export type Clock = {
  now(): number;
  /** Runs something later, unless the function given back is called before. */
  after(ms: number, run: () => void): () => void;
};

export const systemClock: Clock = {
  now: () => Date.now(),
  after(ms, run) {
    const timer = setTimeout(run, ms);
    return () => clearTimeout(timer);
  },
};

/** Ends early, without failing, when the signal is aborted. */
export function pause(ms: number, clock: Clock, signal?: AbortSignal): Promise<void> {
  return new Promise((resolve) => {
    const stopTimer = clock.after(ms, end);
    signal?.addEventListener('abort', end);
    function end() {
      stopTimer();
      signal?.removeEventListener('abort', end);
      resolve();
    }
  });
}

/** Tells the work through its signal that its time is up, or that whoever wanted it has given it up. */
export async function withTimeout<T>(
  ms: number,
  work: (signal: AbortSignal) => Promise<T>,
  clock: Pick<Clock, 'after'> = systemClock,
  givenUp?: AbortSignal,
): Promise<T> {
  const controller = new AbortController();
  const abort = () => controller.abort();
  const stopTimer = clock.after(ms, abort);
  givenUp?.addEventListener('abort', abort);
  if (givenUp?.aborted) abort();
  try {
    return await work(controller.signal);
  } finally {
    stopTimer();
    givenUp?.removeEventListener('abort', abort);
  }
}
