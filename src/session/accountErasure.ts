import type { AccountData } from '@/core/account';
import type { KeyValueStore } from '@/core/storage';
import { isRecord } from '@/core/text';
import type { SecureStore } from '@/native/secureStore.types';

const MARKER_KEY = 'norvane.bookkeeping.local-account-erasure.v1';
/** Holds the account's id when the key-value store takes no marker. */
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
  if (typeof userId !== 'string' || !USER_ID.test(userId)) throw new Error('account_erasure_marker_corrupt');
  return userId;
}

/**
 * Deletes what this device holds of a deleted account, even when the app dies half way: a marker stays until everything
 * is gone, and each start goes on with the marker it finds before anyone can sign in.
 */
export function createAccountErasure({ secure, store, data, now = Date.now }: AccountErasurePorts) {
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
      if (!USER_ID.test(userId)) throw new Error('account_erasure_user_invalid');
      try {
        const marker = { schemaVersion: 1, userId, startedAt: now() };
        await store.set(MARKER_KEY, JSON.stringify(marker));
      } catch (first) {
        await secure.set(FALLBACK_KEY, userId).catch((second: unknown) => {
          throw new AggregateError([first, second], 'bookkeeping_local_erasure_durable_barrier_unavailable');
        });
      }
    },
    /** The account whose erasure was begun and not finished. An unreadable marker throws: it may hide one. */
    async pending(): Promise<string | null> {
      const fallback = await secure.get(FALLBACK_KEY);
      if (fallback) return fallback;
      const marker = await store.get(MARKER_KEY);
      return marker === null ? null : markedAccount(marker);
    },
    async finish(userId: string) {
      await erase(userId);
      await Promise.all([store.remove(MARKER_KEY), secure.remove(FALLBACK_KEY)]);
    },
  };
}

export type AccountErasure = ReturnType<typeof createAccountErasure>;
