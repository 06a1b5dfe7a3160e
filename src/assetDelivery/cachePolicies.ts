/*
 * Decides which cached files have to go and adds up what the cache holds. It works only on the
 * list of entries it is given and removes nothing itself: the caller scans the folder, passes the
 * entries with the pinned keys, and carries out the plan. Eviction and summary share one rule for
 * what may be cleared, so their figures agree.
 */
import { findAssetGroup } from './assetGroups';
import { byAssetKey } from './fetchPolicies';

export const REMOTE_ASSET_CACHE_BUDGET_BYTES = 48 * 1024 * 1024;
export const REMOTE_ASSET_LOW_DISK_BYTES = 200 * 1024 * 1024;

/** One installed file. */
export type RemoteAssetCacheEntry = {
  readonly assetKey: string;
  /** Empty for a file whose name cannot be read. */
  readonly groupId: string;
  readonly relativePath: string;
  readonly bytes: number;
  /** 0 when nobody used it in this run. */
  readonly lastUsedAtMs: number;
  /** It holds what the manifest names now. */
  readonly current: boolean;
};

const NO_KEYS: ReadonlySet<string> = new Set();

/**
 * A negative size counts as 0, so that it cannot hide the bytes of other files in a sum.
 */
const sizeOf = ({ bytes }: RemoteAssetCacheEntry) => Math.max(0, bytes);
const total = (entries: readonly RemoteAssetCacheEntry[]) => entries.reduce((sum, entry) => sum + sizeOf(entry), 0);

/**
 * Only an explicit false protects a group: files of a group that is not found may go. The filter
 * also makes a new array, so sorting it later leaves the caller's list alone.
 */
const clearable = (entries: readonly RemoteAssetCacheEntry[], pinnedKeys: ReadonlySet<string>) =>
  entries.filter(({ assetKey, groupId }) => !pinnedKeys.has(assetKey) && findAssetGroup(groupId)?.evictable !== false);

export type RemoteAssetEvictionPlan = {
  evict: readonly RemoteAssetCacheEntry[];
  freedBytes: number;
  remainingBytes: number;
  reason: 'within_budget' | 'over_budget' | 'low_disk';
};

/** What has to go: superseded files first, then those that nobody used for longest. */
export function planRemoteAssetEviction({
  entries,
  pinnedKeys = NO_KEYS,
  budgetBytes = REMOTE_ASSET_CACHE_BUDGET_BYTES,
  freeDiskBytes,
}: {
  entries: readonly RemoteAssetCacheEntry[];
  pinnedKeys?: ReadonlySet<string>;
  budgetBytes?: number;
  freeDiskBytes?: number;
}): RemoteAssetEvictionPlan {
  // At least 1 byte, whatever the caller passes. A manual clear passes exactly 1, which keeps the
  // loop below going until hardly a byte or nothing clearable is left.
  const budget = Math.max(1, budgetBytes);
  // An unknown amount of free space is not finite and therefore never counts as low.
  const lowDisk = Number.isFinite(freeDiskBytes) && Number(freeDiskBytes) < REMOTE_ASSET_LOW_DISK_BYTES;
  // With the default budget, a full disk lowers the target from 48 MiB to 24 MiB.
  const target = lowDisk ? Math.floor(budget / 2) : budget;
  const before = total(entries);
  if (before <= target) {
    return Object.freeze({ evict: [], freedBytes: 0, remainingBytes: before, reason: 'within_budget' });
  }
  // False sorts before true, so superseded files lead. The key breaks ties, which gives the same
  // plan for the same entries.
  const order = clearable(entries, pinnedKeys).sort(
    (a, b) => Number(a.current) - Number(b.current) || a.lastUsedAtMs - b.lastUsedAtMs || byAssetKey(a, b),
  );
  const evict: RemoteAssetCacheEntry[] = [];
  let remainingBytes = before;
  for (const entry of order) {
    // Looked at before each removal, so it stops once enough is gone: with a target of 48, files
    // of 10 bring 60 to 50 and then 40. If pinned files alone exceed the target, the remainder
    // stays above it.
    if (remainingBytes <= target) break;
    evict.push(entry);
    remainingBytes -= sizeOf(entry);
  }
  return Object.freeze({
    evict,
    freedBytes: before - remainingBytes,
    remainingBytes,
    reason: lowDisk ? 'low_disk' : 'over_budget',
  });
}

/** Everything that may go, when the user clears the cache. */
export const planManualRemoteAssetClear = (plan: {
  entries: readonly RemoteAssetCacheEntry[];
  pinnedKeys?: ReadonlySet<string>;
}) => planRemoteAssetEviction({ ...plan, budgetBytes: 1 });

export type RemoteAssetCacheSummary = Readonly<
  Record<'totalBytes' | 'clearableBytes' | 'fileCount' | 'staleBytes', number>
>;

export function summarizeRemoteAssetCache({
  entries,
  pinnedKeys = NO_KEYS,
}: {
  entries: readonly RemoteAssetCacheEntry[];
  pinnedKeys?: ReadonlySet<string>;
}): RemoteAssetCacheSummary {
  // Stale bytes include pinned and protected files, so they can exceed the clearable bytes.
  return Object.freeze({
    totalBytes: total(entries),
    clearableBytes: total(clearable(entries, pinnedKeys)),
    fileCount: entries.length,
    staleBytes: total(entries.filter(({ current }) => !current)),
  });
}
