import type { AccountData } from '@/core/account';
import type { KeyValueStore } from '@/core/storage';
import { isRecord } from '@/core/text';

const LONGEST_ID = 128;
const GONE_FOR_GOOD: readonly unknown[] = [400, 404, 410];

export const pendingAlarmCompletionKey = (userId: string) => `norvane.pending-alarm-completions.${userId}`;
export const alarmCompletionData: AccountData = {
  name: 'alarm completions',
  keys: (accountId) => [pendingAlarmCompletionKey(accountId)],
};

export function normalizeAlarmCompletionIds(value: unknown): string[] {
  if (!Array.isArray(value)) return [];
  const ids = value.filter((id) => typeof id === 'string').map((id) => id.trim());
  return [...new Set(ids.filter((id) => id !== '' && id.length <= LONGEST_ID))];
}

/** The end of a focus session and the lessons of the schedule come the same way, but aren't plans. */
export const isTaskCompletionAlarmId = (id: string) => id !== 'focus-session-complete' && !id.startsWith('schedule:');

/** The server will never take it: the plan is gone. */
export const isPermanentAlarmCompletionFailure = (error: unknown) =>
  isRecord(error) && GONE_FOR_GOOD.includes(error.status);

export type AlarmCompletionSyncResult = {
  /** Taken by the server. */
  synced: string[];
  /** Still to be sent. */
  pending: string[];
  /** No plans, or refused for good. */
  discarded: string[];
  /** Whether the phone may forget them. */
  durablyQueued: boolean;
};

type SyncOptions = {
  storage: Pick<KeyValueStore, 'get' | 'set'>;
  storageKey: string;
  drainedIds: readonly unknown[];
  markDone(id: string): Promise<unknown>;
  isPermanentFailure?(error: unknown): boolean;
};

/** Keeps the completions before it sends them, so that none is lost. Never fails; what could not be sent waits. */
export async function syncPendingAlarmCompletions({
  storage,
  storageKey,
  drainedIds,
  markDone,
  isPermanentFailure = () => false,
}: SyncOptions): Promise<AlarmCompletionSyncResult> {
  const store = (ids: string[]) => storage.set(storageKey, JSON.stringify(ids));

  const ids = normalizeAlarmCompletionIds([...(await readIds(storage, storageKey)), ...drainedIds]);
  const plans = ids.filter(isTaskCompletionAlarmId);
  const discarded = ids.filter((id) => !isTaskCompletionAlarmId(id));
  if (plans.length === 0) {
    if (discarded.length > 0) await store([]).catch(() => undefined);
    return { synced: [], pending: [], discarded, durablyQueued: true };
  }
  try {
    await store(plans);
  } catch {
    return { synced: [], pending: plans, discarded, durablyQueued: false };
  }

  const synced: string[] = [];
  const pending: string[] = [];
  for (const id of plans) {
    try {
      await markDone(id);
      synced.push(id);
    } catch (error) {
      (isPermanentFailure(error) ? discarded : pending).push(id);
    }
  }
  await store(pending).catch(() => undefined);
  return { synced, pending, discarded, durablyQueued: true };
}

async function readIds(storage: Pick<KeyValueStore, 'get'>, key: string): Promise<string[]> {
  try {
    return normalizeAlarmCompletionIds(JSON.parse((await storage.get(key)) ?? '[]'));
  } catch {
    return [];
  }
}
