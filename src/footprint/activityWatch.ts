/*
 * Asks for the counts of what is new since a stored read mark and reports them. The mark lives in
 * memory once loaded and is written behind through a queue; refresh reads it, markRead moves it
 * forward, and a first answer sets it where none exists. Answers and writes check whether the
 * watch has been disposed before they take effect.
 */
import type { ActivityAnswer, ActivityCounts } from '@/contracts/activity';
import { isIntegerIn } from '@/contracts/reading';
import type { AccountData } from '@/core/account';
import { createKeyedQueue } from '@/core/queue';
import { createStoredValue, type KeyValueStore } from '@/core/storage';

export const activityReadKey = (userId: string) =>
  `@norvane/footprint-activity-read/v1:${encodeURIComponent(userId.trim())}`;

export const activityReadData: AccountData = {
  name: 'journal read mark',
  keys: (userId) => [activityReadKey(userId)],
};

const isServerTime = (value: unknown): value is number => isIntegerIn(value, 0, Number.MAX_SAFE_INTEGER);

/** The server time up to which the account has seen its messages. */
export function createActivityReadStore(store: KeyValueStore, userId: string) {
  if (!userId.trim()) throw new Error('Missing activity account');
  const key = activityReadKey(userId);
  const mark = createStoredValue(store)({ key, decode: (json) => (isServerTime(json) ? json : null) });
  return { key, load: mark.read, save: mark.write };
}

export type ActivityWatchPorts = {
  userId: string;
  store: KeyValueStore;
  isForeground(): boolean;
  fetchActivity(after: number | null): Promise<ActivityAnswer>;
  onCounts(counts: ActivityCounts): void;
  onRead(): void;
};

/** Keeps the counts of one account fresh. One request at a time; a wish for another is kept, not queued up. */
export function createActivityWatch({
  userId,
  store,
  isForeground,
  fetchActivity,
  onCounts,
  onRead,
}: ActivityWatchPorts) {
  const readStore = createActivityReadStore(store, userId);
  const inOrder = createKeyedQueue();
  let mark: number | null = null;
  let loaded = false;
  let running = false;
  let again = false;
  let disposed = false;

  // One queue key makes the saves run in the order of their calls. The check sits inside the task,
  // so a save still waiting when the watch is disposed is not written.
  const persist = (serverTime: number) =>
    inOrder('mark', async () => {
      if (!disposed) await readStore.save(serverTime);
    });

  async function fetchOnce() {
    if (!loaded) {
      const stored = await readStore.load();
      // Asked again after the wait: markRead may have set a newer mark meanwhile, which the stored
      // one must not replace.
      if (!loaded) {
        mark = stored;
        loaded = true;
      }
    }
    const asked = mark;
    const { serverTime, ...counts } = await fetchActivity(asked);
    if (disposed) return;
    if (mark === null) {
      mark = serverTime;
      persist(serverTime).catch(() => undefined);
    }
    // A mark that moved meanwhile makes this answer one about the past.
    if (asked === null || asked === mark) onCounts(counts);
    else again = true;
  }

  async function refresh() {
    if (disposed || !isForeground()) return;
    if (running) {
      again = true;
      return;
    }
    running = true;
    // A failed request is swallowed so that running is reset and a later refresh can try again.
    await fetchOnce().catch(() => undefined);
    running = false;
    if (again && !disposed) {
      // Cleared before the next round, so wishes made during that round count anew. Three calls
      // during one request lead to one more request, not three.
      again = false;
      await refresh();
    }
  }

  return {
    refresh,
    async markRead(serverTime: number) {
      if (disposed || !isServerTime(serverTime)) return;
      // The mark never moves back: at 80, a call with 50 leaves it at 80.
      mark = Math.max(mark ?? 0, serverTime);
      loaded = true;
      // Reading is announced only after the save; if that fails, markRead rejects and onRead is
      // not called.
      await persist(mark);
      if (disposed) return;
      onRead();
      void refresh();
    },
    dispose() {
      disposed = true;
    },
  };
}
