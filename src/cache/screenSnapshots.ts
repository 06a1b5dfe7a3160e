import type { AccountData } from '@/core/account';
import { createKeyedQueue } from '@/core/queue';
import type { KeyValueStore } from '@/core/storage';
import { isRecord } from '@/core/text';
import { keyValue } from '@/native/keyValue';

const PREFIX = 'norvane.screenSnapshot';

/** What a screen showed last, per account, so that it can show it again before the network answers. It never fails. */
export function createScreenSnapshots(store: KeyValueStore, now: () => number) {
  // One queue per account: a write that is under way when its account is cleared must not outlive the clearing.
  const queue = createKeyedQueue();
  /** Accounts that have signed out since: a screen that still waits for an answer leaves nothing behind for them. */
  const signedOut = new Set<string>();
  const keyOf = (userId: string, name: string) => `${PREFIX}:${userId}:${name}`;

  const eraseForUser = (userId: string) =>
    queue(userId, async () => {
      const own = (await store.keys()).filter((key) => key.startsWith(keyOf(userId, '')));
      if (own.length > 0) await store.removeMany(own);
    });

  return {
    activateScreenSnapshotAccount(userId: string | null): void {
      if (userId) signedOut.delete(userId);
    },
    /** `version` is the schema of the screen's data; a snapshot of another version is none. */
    async readScreenSnapshot(userId: string | null, name: string, version: number): Promise<unknown> {
      if (!userId) return null;
      try {
        const envelope: unknown = JSON.parse((await store.get(keyOf(userId, name))) ?? 'null');
        if (signedOut.has(userId)) return null;
        return isRecord(envelope) && envelope.v === version ? (envelope.value ?? null) : null;
      } catch {
        return null;
      }
    },
    async writeScreenSnapshot(userId: string | null, name: string, version: number, value: unknown): Promise<void> {
      if (!userId) return;
      const write = async () => {
        if (signedOut.has(userId)) return;
        await store.set(keyOf(userId, name), JSON.stringify({ v: version, savedAt: now(), value }));
      };
      await queue(userId, write).catch(() => {});
    },
    async clearScreenSnapshotsForUser(userId: string | null): Promise<void> {
      if (!userId) return;
      signedOut.add(userId);
      await eraseForUser(userId).catch(() => {});
    },
    eraseForUser,
  };
}

const snapshots = createScreenSnapshots(keyValue, Date.now);
export const { activateScreenSnapshotAccount, readScreenSnapshot, writeScreenSnapshot, clearScreenSnapshotsForUser } =
  snapshots;

export const screenSnapshotData: AccountData = { name: 'screen snapshots', erase: snapshots.eraseForUser };
