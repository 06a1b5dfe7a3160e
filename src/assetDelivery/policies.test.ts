/*
 * Checks the decisions about fetching and evicting art with plain values, without a network, a
 * disk or a clock. Small local helpers flatten each plan into joined keys, reasons and counts, so
 * that one comparison covers both the choice and its order. The first half deals with what to
 * download, when, how often to retry and whether the result is intact. The second half runs
 * eviction, manual clearing and the summary over one shared list of files, so their numbers have
 * to agree.
 */
import { describe, expect, it } from 'vitest';
import { planManualRemoteAssetClear, planRemoteAssetEviction, summarizeRemoteAssetCache } from './cachePolicies';
import {
  formatRemoteAssetBytes,
  planEquippedAssetWarmup,
  planRemoteAssetDispatch,
  planRemoteAssetNetworkGate,
  planRemoteAssetRetry,
  planRemoteAssetRoutePrefetch,
  type RemoteAssetIntent,
  type RemoteAssetNetworkKind,
  verifyRemoteAssetIntegrity,
} from './fetchPolicies';

const MIB = 1024 * 1024;

describe('fetching ahead when a route opens', () => {
  const art = (assetKey: string, mib: number) => ({ assetKey, groupId: 'footprint-stickers', bytes: mib * MIB });
  // Listed out of order on purpose, since plans come back as a, b, c. On an unknown network a
  // (0.8) is taken, b would bring the sum to 1.4 and is skipped, and c still fits at 1.0. The
  // receipt scene belongs to another group, so it shows up neither in the fetches nor in the
  // skipped count.
  const candidates = [art('c', 0.2), art('a', 0.8), art('b', 0.6), { ...art('x', 0.1), groupId: 'receipt-scenes' }];
  const plan = (
    network: RemoteAssetNetworkKind,
    more: { enabled?: boolean; budgetBytes?: number; cached?: string[] } = {},
  ) => {
    // Without a `cached` list this is an empty set, so the whole group counts as missing.
    const cachedKeys = new Set(more.cached);
    const made = planRemoteAssetRoutePrefetch({ route: '足迹', network, candidates, cachedKeys, ...more });
    return [made.reason, made.fetch.map((one) => one.assetKey).join(''), made.skipped.length];
  };

  // The plans in this table are computed while the tests are being collected, so an exception in
  // the planner surfaces there and not in a single row.
  it.each([
    ['passes over what is too large and takes a smaller one', plan('unknown'), ['budget_exhausted', 'ac', 1]],
    ['spends more on Wi-Fi', plan('wifi'), ['prefetch', 'abc', 0]],
    ['leaves out what is there', plan('unknown', { cached: ['a'] }), ['prefetch', 'bc', 0]],
    ['waits offline', plan('none'), ['offline', '', 3]],
    ['has nothing to wait for', plan('none', { cached: ['a', 'b', 'c'] }), ['nothing_to_do', '', 0]],
    ['can be turned off', plan('wifi', { enabled: false }), ['disabled', '', 0]],
    ['spends nothing without a budget', plan('wifi', { budgetBytes: 0 }), ['budget_exhausted', '', 3]],
  ])('%s', (_, made, expected) => expect(made).toEqual(expected));
});

it('keeps the whole look of the pet, but never asks for the outfit that comes with the app', () => {
  const keys = [
    'character-skins-alternate/nurse/idle',
    'character-skins-alternate/nurse-2/idle',
    'companion-backgrounds/lake',
    'achievement-medals/first',
  ];
  const plan = (equippedSkinId: string) => {
    const { fetch, pinKeys } = planEquippedAssetWarmup({
      equippedSkinId,
      selectedBackgroundId: 'Lake',
      equippedAchievementAssetKey: null,
      cachedKeys: new Set(['companion-backgrounds/lake']),
      candidates: keys.map((assetKey) => ({ assetKey, groupId: '', bytes: 1 })),
    });
    return { fetch: fetch.map(({ assetKey }) => assetKey), pinKeys };
  };
  // Spaces and capitals in the ids do not matter, yet "nurse" must not match the folder "nurse-2".
  // The lake is cached already, so it is pinned but not fetched again.
  expect(plan(' Nurse ')).toEqual({ fetch: [keys[0]], pinKeys: [keys[0], keys[2]] });
  expect(plan(' SPROUT ')).toEqual({ fetch: [], pinKeys: [keys[2]] });
});

// An unknown network is treated like a metered one: a prefetch of exactly 1 MiB still passes, one
// byte more is deferred. Art a screen waits for passes on mobile data at 4 MiB, and permission to
// use mobile data does not help a batch that is offline.
it.each<[RemoteAssetIntent, RemoteAssetNetworkKind, number, boolean, string]>([
  ['interactive', 'cellular', 4 * MIB, false, 'proceed'],
  ['interactive', 'none', 1, false, 'defer offline'],
  ['prefetch', 'unknown', MIB, false, 'proceed'],
  ['prefetch', 'unknown', MIB + 1, false, 'defer metered'],
  ['prefetch', 'wifi', 4 * MIB, false, 'proceed'],
  ['explicit_batch', 'none', 1, true, 'blocked 现在连不上网络，等联网之后再下载。'],
  ['explicit_batch', 'unknown', MIB, true, 'proceed'],
  [
    'explicit_batch',
    'cellular',
    1.5 * MIB,
    false,
    'confirm_metered 现在是移动网络，还要下载约 1.5MB。建议连上 Wi-Fi 再下；也可以现在就用流量下载。',
  ],
])('lets %s art through on %s (%d bytes, mobile data allowed: %s): %s', (intent, network, bytes, allowed, expected) => {
  const gate = planRemoteAssetNetworkGate({ intent, network, remainingBytes: bytes, meteredAllowed: allowed });
  // Joins the fields in the order the gate creates them, so an added or reordered field fails here
  // too.
  expect(Object.values(gate).join(' ')).toBe(expected);
});

it('makes room for what a screen waits for, and for nothing else', () => {
  const item = (assetKey: string, intent: RemoteAssetIntent, queuedAtMs: number) => ({
    assetKey,
    intent,
    queuedAtMs,
    bytes: 1,
  });
  // Three downloads fill the default number of slots, so anything new has to displace one.
  const running = [item('a', 'prefetch', 10), item('b', 'prefetch', 20), item('c', 'interactive', 5)];
  const plan = (queued: typeof running, now = running, maxConcurrency?: number) => {
    const { start, pause } = planRemoteAssetDispatch({ queued, running: now, maxConcurrency });
    return [start.map(({ assetKey }) => assetKey).join(''), pause.map(({ assetKey }) => assetKey).join('')];
  };
  // The interactive d interrupts b, the prefetch queued last (20 against 10 for a). An explicit
  // batch, tried next, interrupts nothing.
  expect(plan([item('e', 'prefetch', 1), item('d', 'interactive', 30)])).toEqual(['d', 'b']);
  expect(plan([item('e', 'explicit_batch', 1)])).toEqual(['', '']);
  // With all slots free, the batch goes ahead of prefetches queued earlier, and the tie between e
  // and f at time 1 is broken by key.
  expect(plan([item('f', 'prefetch', 1), item('e', 'prefetch', 1), item('d', 'explicit_batch', 9)], [])).toEqual([
    'def',
    '',
  ]);
  // A limit of 0 still leaves one slot, otherwise the queue would stand still.
  expect(plan([item('d', 'prefetch', 1), item('e', 'prefetch', 2)], [], 0)).toEqual(['d', '']);
});

it('tries again only where that can help', () => {
  const plan = (httpStatus: number, attempt: number) =>
    Object.values(planRemoteAssetRetry({ kind: 'http', httpStatus, attempt }));
  expect([404, 408, 429, 503, 0].map((status) => plan(status, 1)[0])).toEqual([
    'give_up_for_now',
    'retry',
    'retry',
    'retry',
    'retry',
  ]);
  // The values are the action, the delay in milliseconds and the number of the next attempt. The
  // third attempt is the last one.
  expect(plan(503, 2)).toEqual(['retry', 2000, 3]);
  expect(plan(503, 3)).toEqual(['give_up_for_now', 'attempts_exhausted']);
  expect(planRemoteAssetRetry({ kind: 'storage', attempt: 1 })).toMatchObject({ reason: 'fatal' });
});

it('takes a file for intact only with the size and the whole digest that were promised', () => {
  // The digests differ only in case, which must not count as a mismatch.
  const file = { expectedBytes: 1, actualBytes: 1, expectedSha256: 'A'.repeat(64), actualSha256: 'a'.repeat(64) };
  expect(verifyRemoteAssetIntegrity(file)).toEqual({ ok: true });
  expect(verifyRemoteAssetIntegrity({ ...file, actualBytes: 2 })).toMatchObject({ reason: 'size_mismatch' });
  // Both digests are equal here but one digit short of 64, so equality alone is not enough.
  const short = { ...file, expectedSha256: 'a'.repeat(63), actualSha256: 'a'.repeat(63) };
  expect(verifyRemoteAssetIntegrity(short)).toMatchObject({ reason: 'hash_mismatch' });
  expect([0, Number.NaN, 1.5 * MIB, 12.4 * MIB].map(formatRemoteAssetBytes)).toEqual(['0MB', '0MB', '1.5MB', '12MB']);
});

describe('keeping the cache small', () => {
  const file = (assetKey: string, mib: number, lastUsedAtMs: number, current = true, groupId = 'receipt-scenes') => ({
    assetKey,
    groupId,
    relativePath: assetKey,
    bytes: mib * MIB,
    lastUsedAtMs,
    current,
  });
  // The sizes add up to 50 MiB. The worn file is pinned and the packaged one is in a group that is
  // not cleared, so both stay although they were used longest ago.
  const entries = [
    file('new', 10, 90),
    file('old', 20, 10),
    file('stale', 5, 99, false),
    file('worn', 10, 1),
    file('unknown', 4, 50, false, ''),
    file('packaged', 1, 0, true, 'app-icons'),
  ];
  const pinnedKeys = new Set(['worn']);
  const keys = (plan: ReturnType<typeof planRemoteAssetEviction>) => plan.evict.map(({ assetKey }) => assetKey);

  it('removes superseded files first, then what nobody used, never what the pet wears', () => {
    const evicted = (freeDiskBytes?: number, budgetMib = 48) =>
      planRemoteAssetEviction({ entries, pinnedKeys, freeDiskBytes, budgetBytes: budgetMib * MIB });
    // A total equal to the budget removes nothing. At 48 MiB, dropping the 4 MiB file leaves 46
    // and eviction stops there.
    expect(keys(evicted(undefined, 50))).toEqual([]);
    expect(keys(evicted())).toEqual(['unknown']);
    // Little free disk space forces a smaller cache than the budget asks for: 50 - 4 - 5 - 20
    // leaves 21 MiB.
    const lowDisk = evicted(100 * MIB);
    expect(keys(lowDisk)).toEqual(['unknown', 'stale', 'old']);
    expect(lowDisk).toMatchObject({ reason: 'low_disk', remainingBytes: 21 * MIB });
  });

  it('clears all that may go, and counts the same', () => {
    const clear = planManualRemoteAssetClear({ entries, pinnedKeys });
    expect(keys(clear)).toEqual(['unknown', 'stale', 'old', 'new']);
    const { clearableBytes, staleBytes, totalBytes, fileCount } = summarizeRemoteAssetCache({ entries, pinnedKeys });
    // Clearable is 4 + 5 + 20 + 10 = 39 MiB, the same as the clear frees. The stale 9 MiB are the
    // two superseded files, while the total and the count include files that may not go.
    expect([clearableBytes, staleBytes, totalBytes, fileCount]).toEqual([clear.freedBytes, 9 * MIB, 50 * MIB, 6]);
  });
});
