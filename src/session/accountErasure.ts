import type { AccountData } from '@/core/account';
import type { KeyValueStore } from '@/core/storage';
import { isRecord } from '@/core/text';
import type { SecureStore } from '@/native/secureStore.types';

const MARKER_KEY = 'norvane.bookkeeping.local-account-erasure.v1';
/** Holds the account's id when the marker cannot be written. */
const FALLBACK_KEY = 'zounpet.bookkeeping.accountErasureFallback.v1';
const USER_ID = /^[A-Za-z0-9][A-Za-z0-9._:-]{0,127}$/u;

export type AccountErasurePorts = {
  secure: SecureStore;
  store: KeyValueStore;
  /** Everything that an account leaves on the device. */
  data: readonly AccountData[];
  now?: () => number;
};

function markedAccount(text: string): string {
  const marker: unknown = JSON.parse(text);
  const userId = isRecord(marker) && marker.schemaVersion === 1 ? marker.userId : null;
  if (typeof userId !== 'string' || !USER_ID.test(userId)) throw new Error('bookkeeping_local_erasure_marker_corrupt');
  return userId;
}

/**
 * Deletes what this device holds of a deleted account, even when the app dies half way: a marker stays until everything
 * is gone, and each start goes on with the marker it finds before anyone can sign in.
 */
export function createAccountErasure({ secure, store, data, now = Date.now }: AccountErasurePorts) {
  async function marked(): Promise<string | null> {
    const marker = await store.get(MARKER_KEY);
    return marker === null ? null : markedAccount(marker);
  }

  async function mark(userId: string) {
    const earlier = await marked();
    // There is room for one. An account whose erasure still waits keeps it.
    if (earlier && earlier !== userId) throw new Error('bookkeeping_local_erasure_marker_conflict');
    await store.set(MARKER_KEY, JSON.stringify({ schemaVersion: 1, userId, startedAt: now() }));
  }

  async function erase(userId: string) {
    const failures: unknown[] = [];
    for (const entry of data) {
      try {
        const keys = entry.keys?.(userId) ?? [];
        if (keys.length > 0) await store.removeMany(keys);
        await entry.erase?.(userId);
      } catch (error) {
        console.warn(`${entry.name}: local data of a deleted account remains`, error);
        failures.push(error);
      }
    }
    if (failures.length > 0) throw new AggregateError(failures, 'account_erasure_incomplete');
  }

  return {
    /** Leaves the marker. Without a place for it nothing may be called deleted. */
    async begin(userId: string) {
      if (!USER_ID.test(userId)) throw new Error('bookkeeping_local_erasure_user_invalid');
      await mark(userId).catch((first: unknown) =>
        secure.set(FALLBACK_KEY, userId).catch((second: unknown) => {
          throw new AggregateError([first, second], 'bookkeeping_local_erasure_durable_barrier_unavailable');
        }),
      );
    },
    /** The accounts whose erasure was begun and not finished. A marker that cannot be read may stand for anybody. */
    async pending(): Promise<{ accounts: string[]; unreadable: boolean }> {
      const fallback = await secure.get(FALLBACK_KEY);
      const accounts = fallback ? [fallback] : [];
      try {
        const userId = await marked();
        return { accounts: userId ? [...accounts, userId] : accounts, unreadable: false };
      } catch (error) {
        console.warn('bookkeeping local account erasure marker is unreadable', error);
        return { accounts, unreadable: true };
      }
    },
    async finish(userId: string) {
      await erase(userId);
      if ((await secure.get(FALLBACK_KEY)) === userId) await secure.remove(FALLBACK_KEY);
      if ((await marked().catch(() => null)) === userId) await store.remove(MARKER_KEY);
    },
  };
}

export type AccountErasure = ReturnType<typeof createAccountErasure>;
