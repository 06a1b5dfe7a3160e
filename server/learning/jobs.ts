import { newId } from '../sessions';

type Job<T> = { id: string; done: Promise<T> };

/**
 * Work that a model takes its time for, beyond the request that asked for it. The same wish, sent again, gets the job
 * that is under way. Nothing of it is kept: what it makes is.
 */
export function createJobs<T>() {
  const underWay = new Map<string, Job<T>>();
  return {
    start(wish: string, work: (id: string) => Promise<T>): Job<T> {
      const known = underWay.get(wish);
      if (known) return known;
      const id = newId('job-');
      // It begins once the request that asked for it is through with its own records.
      const done = Promise.resolve()
        .then(() => work(id))
        .finally(() => underWay.delete(wish));
      // Whoever waits for it hears of a failure; nobody has to.
      done.catch(() => undefined);
      const job = { id, done };
      underWay.set(wish, job);
      return job;
    },
    isRunning: (id: string) => [...underWay.values()].some((job) => job.id === id),
  };
}
