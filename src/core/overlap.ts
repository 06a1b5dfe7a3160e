/** The three ways to treat a call that comes while an earlier one is running. */

/** The second caller joins the running call and gets its answer. */
export function singleFlight<A extends unknown[], T>(fn: (...args: A) => Promise<T>): (...args: A) => Promise<T> {
  let running: Promise<T> | null = null;
  return (...args) => {
    if (!running) {
      const run: Promise<T> = start(fn, args).finally(() => {
        if (running === run) running = null;
      });
      running = run;
    }
    return running;
  };
}

/** The second call is dropped and answers undefined at once. */
export function dropWhileRunning<A extends unknown[], T>(
  fn: (...args: A) => Promise<T>,
): (...args: A) => Promise<T | undefined> {
  let running = false;
  return async (...args) => {
    if (running) return undefined;
    running = true;
    try {
      return await fn(...args);
    } finally {
      running = false;
    }
  };
}

/** The first success is remembered for good; after a failure the next call tries again. */
export function onceUntilFailure<T>(fn: () => Promise<T>): () => Promise<T> {
  let kept: Promise<T> | null = null;
  return () => {
    if (!kept) {
      const run = start(fn, []);
      kept = run;
      run.catch(() => {
        if (kept === run) kept = null;
      });
    }
    return kept;
  };
}

/** A function that throws before its first wait fails like any other. */
async function start<A extends unknown[], T>(fn: (...args: A) => Promise<T>, args: A): Promise<T> {
  return fn(...args);
}
