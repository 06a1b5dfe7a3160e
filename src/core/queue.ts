export type KeyedQueue = <T>(key: string, task: () => Promise<T>) => Promise<T>;

/** Runs the tasks of one key one after another; a failed task does not stop the next. */
export function createKeyedQueue(): KeyedQueue {
  const tails = new Map<string, Promise<unknown>>();
  return (key, task) => {
    const run = (tails.get(key) ?? Promise.resolve()).then(task, task);
    const tail = run
      .catch(() => undefined)
      .then(() => {
        if (tails.get(key) === tail) tails.delete(key);
      });
    tails.set(key, tail);
    return run;
  };
}

const storeQueues = new WeakMap<object, KeyedQueue>();

/** The queue of a store: whoever reads and writes one of its keys waits for the others, wherever they are made. */
export function queueOf(store: object): KeyedQueue {
  const queue = storeQueues.get(store) ?? createKeyedQueue();
  storeQueues.set(store, queue);
  return queue;
}
