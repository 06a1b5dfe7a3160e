/*
 * Pure planning for asset downloads: the functions take state as plain values and answer with a
 * plan, without touching files, network or clock. The caller carries a plan out and passes fresh
 * state next time. Prefetch and warm-up choose candidates, the cache check compares one stored
 * record with its manifest entry, and the network gate decides whether bytes may flow now.
 * Dispatch then picks from the ordered queue, and the retry plan handles what fails.
 */
import { characterSkinRemoteKeyPrefix } from '@/pet/characterManifestArt';
import { assetGroupsPrefetchedOnRoute } from './assetGroups';
import {
  classifyDownloadFailure,
  type DownloadFailure,
  type DownloadNetwork,
  nextDownloadRetryDelayMs,
  planMeteredGate,
} from './downloadRules';
import type { RemoteAssetManifestEntry } from './manifest';

export {
  classifyDownloadFailure as classifyRemoteAssetFailure,
  formatDownloadBytes as formatRemoteAssetBytes,
  nextDownloadRetryDelayMs as nextRemoteAssetRetryDelayMs,
  verifyDownloadIntegrity as verifyRemoteAssetIntegrity,
} from './downloadRules';

/**
 * Default cap for one route plan, 3,145,728 bytes. Off wifi the courtesy limit below lowers it
 * further.
 */
export const REMOTE_ASSET_PREFETCH_BUDGET_BYTES = 3 * 1024 * 1024;
/** Most that art ahead of need may cost while the network could be a metered one. */
export const REMOTE_ASSET_PREFETCH_COURTESY_BYTES = 1024 * 1024;
/**
 * The first try counts too, so 3 means one download and at most two retries.
 */
export const REMOTE_ASSET_MAX_ATTEMPTS = 3;
export const REMOTE_ASSET_MAX_CONCURRENCY = 3;

/** Why a file is wanted: a screen shows it now, the user asked for many, or it may be needed soon. */
export type RemoteAssetIntent = 'interactive' | 'explicit_batch' | 'prefetch';
export type RemoteAssetNetworkKind = DownloadNetwork;

/**
 * Only the fields that planning reads, so a whole manifest entry can be passed as it is.
 */
export type RemoteAssetCandidate = Readonly<Pick<RemoteAssetManifestEntry, 'assetKey' | 'groupId' | 'bytes'>>;

export type RemoteAssetQueueItem = {
  readonly assetKey: string;
  readonly intent: RemoteAssetIntent;
  readonly queuedAtMs: number;
  readonly bytes: number;
};

export type RemoteAssetCachedRecord = Readonly<Pick<RemoteAssetManifestEntry, 'assetKey' | 'sha256' | 'bytes'>>;

/** By character codes, the same on every device. */
export const byAssetKey = (a: { assetKey: string }, b: { assetKey: string }) =>
  a.assetKey < b.assetKey ? -1 : a.assetKey > b.assetKey ? 1 : 0;

/**
 * `skipped` names the files left out when offline or over budget; it stays empty for 'disabled'
 * and 'nothing_to_do'. With 'budget_exhausted', `fetch` may still hold files to download.
 */
export type RoutePrefetchPlan = {
  fetch: readonly RemoteAssetCandidate[];
  totalBytes: number;
  skipped: readonly RemoteAssetCandidate[];
  reason: 'disabled' | 'nothing_to_do' | 'offline' | 'budget_exhausted' | 'prefetch';
};

/** What to fetch when a route opens. */
export function planRemoteAssetRoutePrefetch({
  route,
  network,
  candidates,
  cachedKeys,
  enabled = true,
  budgetBytes = REMOTE_ASSET_PREFETCH_BUDGET_BYTES,
}: {
  route: string;
  network: RemoteAssetNetworkKind;
  candidates: readonly RemoteAssetCandidate[];
  cachedKeys: ReadonlySet<string>;
  enabled?: boolean;
  budgetBytes?: number;
}): RoutePrefetchPlan {
  const nothing = (reason: RoutePrefetchPlan['reason'], skipped: readonly RemoteAssetCandidate[] = []) =>
    Object.freeze({ fetch: [], totalBytes: 0, skipped, reason });
  if (!enabled) return nothing('disabled');

  // A route without prefetch groups gives an empty set, which ends below as 'nothing_to_do'.
  const groups = new Set(assetGroupsPrefetchedOnRoute(route).map(({ groupId }) => groupId));
  // `filter` makes a new array, so sorting leaves the caller's list alone. The fixed order matters
  // because the budget is spent from the front: the same input always picks the same files.
  const wanted = candidates
    .filter(({ groupId, assetKey }) => groups.has(groupId) && !cachedKeys.has(assetKey))
    .sort(byAssetKey);
  // Tested before the network, so a fully cached route reports 'nothing_to_do' even when offline.
  if (wanted.length === 0) return nothing('nothing_to_do');
  if (network === 'none') return nothing('offline', wanted);

  // Everything but wifi is treated as possibly metered. With the default budget that means 1 MiB
  // instead of 3 MiB; a smaller budget from the caller still holds.
  const courtesy = network === 'wifi' ? budgetBytes : Math.min(budgetBytes, REMOTE_ASSET_PREFETCH_COURTESY_BYTES);
  const limit = Math.max(1, courtesy);
  const fetch: RemoteAssetCandidate[] = [];
  const skipped: RemoteAssetCandidate[] = [];
  let totalBytes = 0;
  // With a limit of 1,048,576 and files of 600,000, 500,000 and 400,000 bytes, the first is taken,
  // the second would make 1,100,000 and is skipped, and the third brings the total to 1,000,000
  // and is taken. A total equal to the limit still fits.
  for (const candidate of wanted) {
    // A smaller one further on may still fit.
    if (totalBytes + candidate.bytes > limit) {
      skipped.push(candidate);
      continue;
    }
    fetch.push(candidate);
    totalBytes += candidate.bytes;
  }
  return Object.freeze({ fetch, totalBytes, skipped, reason: skipped.length > 0 ? 'budget_exhausted' : 'prefetch' });
}

/** What the pet wears: ids of its outfit and background, the asset key of its medal. */
export type EquippedAssetWarmup = {
  equippedSkinId?: string | null;
  selectedBackgroundId?: string | null;
  equippedAchievementAssetKey?: string | null;
};

/** What the pet's look needs: `pinKeys` are kept from then on, `fetch` is what is still missing. */
export function planEquippedAssetWarmup({
  equippedSkinId,
  selectedBackgroundId,
  equippedAchievementAssetKey,
  cachedKeys,
  candidates,
}: EquippedAssetWarmup & { cachedKeys: ReadonlySet<string>; candidates: readonly RemoteAssetCandidate[] }) {
  // Manifest keys are lower case, so the id must be too before it can serve as a prefix.
  const background = selectedBackgroundId?.trim().toLowerCase();
  // Missing parts have to be dropped: every key starts with the empty string, so one empty prefix
  // would match and pin all candidates.
  const prefixes = [
    characterSkinRemoteKeyPrefix(equippedSkinId),
    background && `companion-backgrounds/${background}`,
    equippedAchievementAssetKey?.trim(),
  ].filter((prefix): prefix is string => !!prefix);
  // Matching by prefix lets one part of the look bring several files. Those already cached stay in
  // `pinKeys` and are left out of `fetch` only.
  const matched = candidates.filter(({ assetKey }) => prefixes.some((prefix) => assetKey.startsWith(prefix)));
  return Object.freeze({
    fetch: matched.filter(({ assetKey }) => !cachedKeys.has(assetKey)),
    pinKeys: matched.map(({ assetKey }) => assetKey),
  });
}

export type RemoteAssetFetchPlan =
  | { action: 'download' }
  | { action: 'replace'; reason: 'content_changed' | 'size_mismatch' }
  | { action: 'use_cache'; record: RemoteAssetCachedRecord };

/**
 * Compares the stored record with the manifest entry and does not look at the file itself.
 */
export function planRemoteAssetFetch({
  entry,
  cached,
}: {
  entry: RemoteAssetManifestEntry;
  cached?: RemoteAssetCachedRecord | null;
}): RemoteAssetFetchPlan {
  if (!cached) return { action: 'download' };
  // Digests are hexadecimal text, so a difference in case or outer spaces must not cause a new
  // download.
  const digest = (text: string) => text.trim().toLowerCase();
  if (digest(cached.sha256) !== digest(entry.sha256)) return { action: 'replace', reason: 'content_changed' };
  // Reached only when the digests agree, so 'size_mismatch' means the same digest recorded with
  // another length.
  if (cached.bytes !== entry.bytes) return { action: 'replace', reason: 'size_mismatch' };
  return { action: 'use_cache', record: cached };
}

export type RemoteAssetNetworkGate =
  | { action: 'proceed' }
  | { action: 'defer'; reason: 'offline' | 'metered' }
  | { action: 'confirm_metered'; message: string }
  | { action: 'blocked'; message: string };

export function planRemoteAssetNetworkGate({
  intent,
  network,
  remainingBytes,
  meteredAllowed,
}: {
  intent: RemoteAssetIntent;
  network: RemoteAssetNetworkKind;
  remainingBytes: number;
  meteredAllowed: boolean;
}): RemoteAssetNetworkGate {
  // Offline comes before every other rule. A batch the user asked for gets a message to show,
  // while the other intents are put off without one.
  if (network === 'none') {
    return intent === 'explicit_batch'
      ? { action: 'blocked', message: '现在连不上网络，等联网之后再下载。' }
      : { action: 'defer', reason: 'offline' };
  }
  // `meteredAllowed` counts only for an explicit batch; the rules below do not read it.
  if (intent === 'explicit_batch') return planMeteredGate({ network, remainingBytes, meteredAllowed });
  // Off wifi a prefetch with 1,048,576 bytes left proceeds, and one byte more defers it as
  // 'metered'. Interactive art proceeds at any size.
  const affordable = network === 'wifi' || remainingBytes <= REMOTE_ASSET_PREFETCH_COURTESY_BYTES;
  return intent === 'interactive' || affordable ? { action: 'proceed' } : { action: 'defer', reason: 'metered' };
}

/**
 * The position is the priority, first to last. An intent missing here would get rank -1 from
 * `indexOf` and jump ahead of all others.
 */
const INTENTS: readonly RemoteAssetIntent[] = ['interactive', 'explicit_batch', 'prefetch'];

export function orderRemoteAssetQueue(items: readonly RemoteAssetQueueItem[]): RemoteAssetQueueItem[] {
  const rank = ({ intent }: RemoteAssetQueueItem) => INTENTS.indexOf(intent);
  // Sorts a copy. Equal intents go by waiting time, and the asset key settles equal times so that
  // the order does not depend on the input.
  return [...items].sort((a, b) => rank(a) - rank(b) || a.queuedAtMs - b.queuedAtMs || byAssetKey(a, b));
}

/** Which downloads start, and which running ones make way for art that a screen waits for. */
export function planRemoteAssetDispatch({
  queued,
  running,
  maxConcurrency = REMOTE_ASSET_MAX_CONCURRENCY,
}: {
  queued: readonly RemoteAssetQueueItem[];
  running: readonly RemoteAssetQueueItem[];
  maxConcurrency?: number;
}): { start: readonly RemoteAssetQueueItem[]; pause: readonly RemoteAssetQueueItem[] } {
  // Each waiting interactive file may push out one running prefetch.
  const waiting = queued.filter(({ intent }) => intent === 'interactive').length;
  const ahead = orderRemoteAssetQueue(running.filter(({ intent }) => intent === 'prefetch'));
  // Takes from the end, so the prefetches queued last give way first. If more files wait than
  // prefetches run, all of the prefetches pause; if none wait, the slice is empty.
  const pause = ahead.slice(Math.max(0, ahead.length - waiting));
  // Paused downloads count as freed slots. With three prefetches running, a maximum of 3 and one
  // interactive file queued, one pauses and 3 - (3 - 1) = 1 may start. The result is negative when
  // more run than the maximum allows, hence the floor at 0 below: a negative end would make
  // `slice` count from the back.
  const free = Math.max(1, maxConcurrency) - (running.length - pause.length);
  return Object.freeze({ start: orderRemoteAssetQueue(queued).slice(0, Math.max(0, free)), pause });
}

export type RemoteAssetRetryPlan =
  | { action: 'retry'; delayMs: number; attempt: number }
  | { action: 'give_up_for_now'; reason: 'fatal' | 'attempts_exhausted' };

export function planRemoteAssetRetry({
  attempt,
  maxAttempts = REMOTE_ASSET_MAX_ATTEMPTS,
  ...failure
}: DownloadFailure & {
  /** The one that just failed, counted from 1. */
  attempt: number;
  maxAttempts?: number;
}): RemoteAssetRetryPlan {
  // Checked first, so a fatal failure on the last attempt is reported as 'fatal' and not as
  // 'attempts_exhausted'.
  if (classifyDownloadFailure(failure) === 'fatal') return { action: 'give_up_for_now', reason: 'fatal' };
  // The number of the attempt to come. With a maximum of 3, a failed attempt 2 leads to 3, while a
  // failed 3 gives 4 and ends the tries. Values below 1 count as 1.
  const next = Math.max(1, Math.floor(attempt)) + 1;
  if (next > Math.max(1, maxAttempts)) return { action: 'give_up_for_now', reason: 'attempts_exhausted' };
  // The delay follows from the attempt that failed, while the returned `attempt` is the one to
  // make next.
  return { action: 'retry', delayMs: nextDownloadRetryDelayMs(attempt), attempt: next };
}
