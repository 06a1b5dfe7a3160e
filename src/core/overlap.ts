import { createStore, type Store } from './signals';

/** Ways to treat a call that comes while an earlier one is running. */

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

/** The keys with a running action. A page reads it with `useStore(locks, (busy) => busy.has(id))`. */
export type KeyedLocks = Pick<Store<ReadonlySet<string>>, 'get' | 'subscribe'> & {
  isBusy(key: string): boolean;
  /** Drops an action whose key has one running, and answers undefined at once. */
  run<T>(key: string, action: () => Promise<T>): Promise<T | undefined>;
};

/** One running action for each row of a list, while the other rows stay free. */
export function createKeyedLocks(): KeyedLocks {
  const { get, set, subscribe } = createStore<ReadonlySet<string>>(new Set());
  const isBusy = (key: string) => get().has(key);
  return {
    get,
    subscribe,
    isBusy,
    async run(key, action) {
      if (isBusy(key)) return undefined;
      set((busy) => new Set([...busy, key]));
      try {
        return await action();
      } finally {
        set((busy) => new Set([...busy].filter((other) => other !== key)));
      }
    },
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
