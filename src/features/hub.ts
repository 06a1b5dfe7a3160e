/*
 * Keeps an account's pinned features and its latest uses as one stored record. The changes
 * themselves are pure functions from state to state; the stored variants run them inside an update
 * of the record. Whatever is read passes through the normalizer first, so the rest can rely on
 * known ids, no duplicates and bounded lists.
 */
import type { AccountData } from '@/core/account';
import { isRecord } from '@/core/text';
import { storedValue } from '@/native/storage';
import { DEFAULT_PINNED_FEATURE_IDS, FEATURE_IDS } from './registry';

/* Which features an account keeps at hand, and which it opened last. Both stay on the device. */

export const HOME_FEATURE_HUB_VERSION = 1;
export const MAX_PINNED_HOME_FEATURES = 12;
export const MAX_RECENT_HOME_FEATURES = 8;

export type HomeFeatureRecentUse = { id: string; lastUsedAt: number; useCount: number };
export type HomeFeatureHubState = {
  version: typeof HOME_FEATURE_HUB_VERSION;
  /** In the order in which they were pinned. */
  pinnedIds: readonly string[];
  /** Newest first. */
  recent: readonly HomeFeatureRecentUse[];
};

export const defaultHomeFeatureHubState = (): HomeFeatureHubState => ({
  version: HOME_FEATURE_HUB_VERSION,
  pinnedIds: [...DEFAULT_PINNED_FEATURE_IDS],
  recent: [],
});

/**
 * Tests against the registry, so an id that leaves the registry also disappears from stored pins
 * and uses at the next read.
 */
const isFeatureId = (id: unknown): id is string => typeof id === 'string' && FEATURE_IDS.has(id);

/** The ids of features, each once; the fallback where there is no list at all. */
export const featureIdsOf = (value: unknown, fallback: readonly string[], most: number): string[] =>
  Array.isArray(value) ? [...new Set(value.filter(isFeatureId))].slice(0, most) : [...fallback];

const numberOr = (value: unknown, fallback: number) =>
  typeof value === 'number' && Number.isFinite(value) ? value : fallback;

/**
 * Rebuilds the list from unknown data, leaving out items without a known id and repairing bad
 * numbers. A use count of 2.7 becomes 2, and a missing one becomes 1.
 */
function recentUses(value: unknown): HomeFeatureRecentUse[] {
  const uses = new Map<string, HomeFeatureRecentUse>();
  for (const item of Array.isArray(value) ? value : []) {
    if (!isRecord(item) || !isFeatureId(item.id)) continue;
    const use = {
      id: item.id,
      lastUsedAt: Math.max(0, numberOr(item.lastUsedAt, 0)),
      useCount: Math.max(1, Math.floor(numberOr(item.useCount, 1))),
    };
    // Of two entries with one id the newer stays, and on equal times the first; their counts are
    // not added up. The -1 lets in a first entry whose time is 0.
    if (use.lastUsedAt > (uses.get(use.id)?.lastUsedAt ?? -1)) uses.set(use.id, use);
  }
  // Sorted before it is cut, so the oldest uses are the ones to go.
  return [...uses.values()].sort((a, b) => b.lastUsedAt - a.lastUsedAt).slice(0, MAX_RECENT_HOME_FEATURES);
}

/**
 * Anything but a record gives the defaults. A record is rebuilt field by field and gets the
 * current version, whatever version it carried.
 */
export function normalizeHomeFeatureHubState(value: unknown): HomeFeatureHubState {
  if (!isRecord(value)) return defaultHomeFeatureHubState();
  return {
    version: HOME_FEATURE_HUB_VERSION,
    pinnedIds: featureIdsOf(value.pinnedIds, DEFAULT_PINNED_FEATURE_IDS, MAX_PINNED_HOME_FEATURES),
    recent: recentUses(value.recent),
  };
}

/** Takes the id out, or puts it at the end where there is room. */
export function toggledId(ids: readonly string[], id: string, most: number): readonly string[] {
  // Returns the very same array when nothing changes, for an unknown id here and for a full list
  // below. `togglePinnedHomeFeature` relies on that identity.
  if (!isFeatureId(id)) return ids;
  if (ids.includes(id)) return ids.filter((kept) => kept !== id);
  return ids.length < most ? [...ids, id] : ids;
}

export function togglePinnedHomeFeature(state: HomeFeatureHubState, id: string): HomeFeatureHubState {
  const pinnedIds = toggledId(state.pinnedIds, id, MAX_PINNED_HOME_FEATURES);
  // Comparing references is enough, and an unchanged state keeps its identity as well.
  return pinnedIds === state.pinnedIds ? state : { ...state, pinnedIds };
}

export function recordHomeFeatureUse(state: HomeFeatureHubState, id: string, now = Date.now()): HomeFeatureHubState {
  if (!isFeatureId(id)) return state;
  const before = state.recent.find((use) => use.id === id);
  const use = { id, lastUsedAt: Math.max(0, now), useCount: (before?.useCount ?? 0) + 1 };
  // Puts the new use in front without sorting, so the order holds as long as `now` is not older
  // than the entries there. Filtering by `before` removes the feature's former entry, whose count
  // plus one the new use carries.
  const recent = [use, ...state.recent.filter((other) => other !== before)].slice(0, MAX_RECENT_HOME_FEATURES);
  return { ...state, recent };
}

/**
 * Encoding keeps a slash in the id from adding a level to the key. `featureHubData` names the same
 * key, so both must change together.
 */
const keyOf = (userId: string) => `@norvane/home-feature-hub/v1/${encodeURIComponent(userId)}`;
const stored = (userId: string) => storedValue({ key: keyOf(userId), decode: normalizeHomeFeatureHubState });

export const featureHubData: AccountData = { name: 'feature hub', keys: (accountId) => [keyOf(accountId)] };

/**
 * A failed read and a missing record both end in the defaults, so callers need no error path.
 */
export const loadHomeFeatureHubState = async (userId: string): Promise<HomeFeatureHubState> =>
  (await stored(userId)
    .read()
    .catch(() => null)) ?? defaultHomeFeatureHubState();

async function changeStored(userId: string, change: (state: HomeFeatureHubState) => HomeFeatureHubState) {
  // The change gets the record as held at the time of the update, or the defaults on first use, so
  // a toggle works on current pins and not on a copy that a screen loaded earlier.
  const state = await stored(userId).update((held) => change(held ?? defaultHomeFeatureHubState()));
  return state ?? defaultHomeFeatureHubState();
}

export const toggleStoredPinnedHomeFeature = (userId: string, id: string) =>
  changeStored(userId, (state) => togglePinnedHomeFeature(state, id));

/**
 * The default time is taken at the call, before the update runs, so waiting for storage does not
 * shift it.
 */
export const recordStoredHomeFeatureUse = (userId: string, id: string, now = Date.now()) =>
  changeStored(userId, (state) => recordHomeFeatureUse(state, id, now));
