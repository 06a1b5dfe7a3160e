import type { KeyValueStore } from '@/core/storage';

/**
 * Ids that this device has already dealt with, oldest first. `isFirstRun` holds while nothing was ever stored: what
 * the server calls done then counts as seen, so that a fresh install does not begin with old news.
 */
export function createShownIds(store: Pick<KeyValueStore, 'get' | 'set'>, key: string, limit: number) {
  let ids = new Set<string>();
  let firstRun = false;

  async function save() {
    ids = new Set([...ids].slice(-limit));
    await store.set(key, JSON.stringify([...ids])).catch(() => undefined);
  }

  return {
    has: (id: string) => ids.has(id),
    all: (): ReadonlySet<string> => ids,
    isFirstRun: () => firstRun,
    async load() {
      try {
        const stored = await store.get(key);
        if (stored === null) firstRun = true;
        else ids = new Set([...(JSON.parse(stored) as unknown[]).filter((id) => typeof id === 'string'), ...ids]);
      } catch {
        // Damaged or out of reach: what was noted since the start still counts.
      }
    },
    /** Ends the first run by writing down what it found. */
    async seed(found: readonly string[]) {
      firstRun = false;
      for (const id of found) ids.add(id);
      await save();
    },
    note: (id: string) => void ids.add(id),
    forget: (id: string) => void ids.delete(id),
    save,
  };
}
