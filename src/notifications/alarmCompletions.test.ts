/*
 * Runs the completion sync against a memory store and a pretended server, and the alarm wrapper
 * against phones that lack its calls or fail them. `sync` gives back the result, the ids that
 * reached the server and the stored text afterwards, so that a test can compare what was told with
 * what was kept.
 */
import { expect, it } from 'vitest';
import { ApiError, NetworkError } from '@/api/errors';
import { createMemoryStore } from '@/core/storage';
import { isPermanentAlarmCompletionFailure, syncPendingAlarmCompletions } from './alarmCompletions';
import { createPlanAlarms } from './planAlarms';

const KEY = 'queue';

/** Syncs with a server that takes everything but what `failures` names. */
async function sync(stored: string | null, drainedIds: unknown[], failures: Record<string, Error> = {}) {
  const storage = createMemoryStore(stored === null ? {} : { [KEY]: stored });
  const sent: string[] = [];
  const result = await syncPendingAlarmCompletions({
    storage,
    storageKey: KEY,
    drainedIds,
    async markDone(id) {
      // Noted before the refusal, so `sent` holds the failed ids too.
      sent.push(id);
      if (failures[id]) throw failures[id];
    },
    isPermanentFailure: isPermanentAlarmCompletionFailure,
  });
  return { result, sent, kept: await storage.get(KEY) };
}

it('sends what was kept and what is new once, in order, and only what are plans', async () => {
  // 'b' is stored already and ' c ' gets trimmed. The empty id, the one of 129 characters (128 is
  // the longest) and the number vanish without being told as discarded.
  const drained = ['b', ' c ', 'schedule:1', 'focus-session-complete', '', 'x'.repeat(129), 7];
  const { result, sent, kept } = await sync('["a","b"]', drained);
  expect(sent).toEqual(['a', 'b', 'c']);
  expect(result).toEqual({
    synced: ['a', 'b', 'c'],
    pending: [],
    discarded: ['schedule:1', 'focus-session-complete'],
    durablyQueued: true,
  });
  expect(kept).toBe('[]');
});

it('keeps what the network lost and drops what the server will never take', async () => {
  const failures = { a: new ApiError(404, 'task not found'), b: new NetworkError('offline') };
  // Stored text that is not JSON counts as an empty list, so only the drained ids are left.
  const { result, kept } = await sync('no list', ['a', 'b'], failures);
  expect(result).toMatchObject({ synced: [], pending: ['b'], discarded: ['a'], durablyQueued: true });
  expect(kept).toBe('["b"]');
});

it('sends nothing that it could not keep before', async () => {
  const full = { get: async () => null, set: () => Promise.reject(new Error('disk full')) };
  const markDone = () => Promise.reject(new Error('must not be called'));
  // A rejected `markDone` would leave 'a' pending as well; it is `durablyQueued: false` that shows
  // the sync ended at the failed `set`.
  expect(await syncPendingAlarmCompletions({ storage: full, storageKey: KEY, drainedIds: ['a'], markDone })).toEqual({
    synced: [],
    pending: ['a'],
    discarded: [],
    durablyQueued: false,
  });
});

it('makes do with a phone whose alarm screens are missing, old or broken', async () => {
  const broken = () => Promise.reject(new Error('broken'));
  const phones = [
    null,
    { drainPendingDone: async () => 'none' },
    { drainPendingDone: broken, retireLegacyAlarms: broken },
  ];
  for (const phone of phones) {
    const alarms = createPlanAlarms(phone);
    expect(await alarms.drainPendingDoneAlarms()).toEqual([]);
    await alarms.ackPendingDoneAlarms(['a']);
    // A missing method yields undefined, which turns into NaN and then 0; a rejected call is
    // caught and yields 0 too.
    expect(await alarms.retireLegacyPlanAlarms()).toBe(0);
  }
});
