/*
 * Picks a feature of the day for an account and keeps count of how often it was offered. The
 * choice is computed afresh from account, day and hub state, while the count lives in one stored
 * record per account. Loading asks whether an offer is allowed, recording asks again and counts
 * it, and dismissing closes the day; all of them go by the day key that the caller passes in.
 */
import type { AccountData } from '@/core/account';
import { localDayKey } from '@/core/days';
import { stableHash } from '@/core/random';
import { isRecord } from '@/core/text';
import { storedValue } from '@/native/storage';
import type { HomeFeatureHubState } from './hub';
import type { FeatureRegistryEntry } from './registry';

/* One feature a day that the user may not have found yet, offered now and then and never again once it was opened. */

const HOUR_MS = 3_600_000;
export const HOME_FEATURE_DISCOVERY_RECENT_USE_MS = 30 * 24 * HOUR_MS;
export const HOME_FEATURE_DISCOVERY_MAX_DAILY_IMPRESSIONS = 3;
export const HOME_FEATURE_DISCOVERY_MIN_GAP_MS = 4 * HOUR_MS;

/**
 * An empty key stands for "no valid day", and the functions below answer it with no feature, no
 * offer and no write.
 */
export const homeFeatureDiscoveryDayKey = (now: number) => (Number.isFinite(now) ? localDayKey(now) : '');

type Choice = {
  accountId: string;
  now: number;
  features: readonly FeatureRegistryEntry[];
  hubState: HomeFeatureHubState;
};

/** The same all day for one account, another one tomorrow. */
export function selectHomeFeatureDiscovery({
  accountId,
  now,
  features,
  hubState,
}: Choice): FeatureRegistryEntry | null {
  const dayKey = homeFeatureDiscoveryDayKey(now);
  if (!dayKey || !accountId.trim()) return null;
  // Pins count as known whatever their age, recent uses for 30 days. A feature that is not pinned
  // and was last opened 31 days ago can be offered again.
  const known = new Set([
    ...hubState.pinnedIds,
    ...hubState.recent
      .filter(({ lastUsedAt }) => now - lastUsedAt < HOME_FEATURE_DISCOVERY_RECENT_USE_MS)
      .map(({ id }) => id),
  ]);
  const unknown = features.filter(
    ({ id, category }) => category !== 'settings' && id !== 'learning-home' && !known.has(id),
  );
  // With nothing left, the remainder by zero is NaN, the lookup gives undefined and the result is
  // null. The choice depends on the length and order of the list too, so a change to pins or
  // recent uses can move it within the day.
  return unknown[stableHash(`${accountId}:${dayKey}:feature-discovery`) % unknown.length] ?? null;
}

export type HomeFeatureDiscoveryExposure = {
  dayKey: string;
  count: number;
  lastShownAt: number;
  /** The user has opened it that day. */
  dismissed: boolean;
};

const emptyExposure = (dayKey = ''): HomeFeatureDiscoveryExposure => ({
  dayKey,
  count: 0,
  lastShownAt: 0,
  dismissed: false,
});

const atLeastZero = (value: unknown) => (typeof value === 'number' && Number.isFinite(value) ? Math.max(0, value) : 0);

/**
 * Broken fields fall back one by one. An empty `dayKey` matches no real day, so such a record is
 * replaced by a fresh one in `ofDay`.
 */
function normalizeExposure(value: unknown): HomeFeatureDiscoveryExposure {
  if (!isRecord(value)) return emptyExposure();
  return {
    dayKey: typeof value.dayKey === 'string' ? value.dayKey : '',
    count: Math.floor(atLeastZero(value.count)),
    lastShownAt: atLeastZero(value.lastShownAt),
    dismissed: value.dismissed === true,
  };
}

/**
 * This is the daily reset: a record of another day gives way to an empty one, which drops its
 * count, its last time and its dismissal together.
 */
const ofDay = (state: HomeFeatureDiscoveryExposure, dayKey: string) =>
  state.dayKey === dayKey ? state : emptyExposure(dayKey);

type Moment = { state: HomeFeatureDiscoveryExposure; dayKey: string; now: number };

/** Whether it may be shown now, and the record once it was. */
export function nextHomeFeatureDiscoveryExposure({ state, dayKey, now }: Moment) {
  if (!dayKey || !Number.isFinite(now)) return { show: false, state };
  const today = ofDay(state, dayKey);
  const { count, lastShownAt, dismissed } = today;
  // Exactly four hours is enough. The gap holds within one day key: after a showing at 23:00, one
  // at 00:05 is allowed, because the new day starts with a count of zero.
  const tooSoon = count > 0 && now - lastShownAt < HOME_FEATURE_DISCOVERY_MIN_GAP_MS;
  if (dismissed || tooSoon || count >= HOME_FEATURE_DISCOVERY_MAX_DAILY_IMPRESSIONS)
    return { show: false, state: today };
  // Builds a new object and leaves the given state as it was, so asking for eligibility alone
  // changes nothing.
  return { show: true, state: { ...today, count: count + 1, lastShownAt: now } };
}

export const homeFeatureDiscoveryExposureEligible = (moment: Moment) => nextHomeFeatureDiscoveryExposure(moment).show;

const keyOf = (accountId: string) =>
  `@norvane/home-feature-discovery-exposure/v1/${encodeURIComponent(accountId.trim())}`;
const stored = (accountId: string) => storedValue({ key: keyOf(accountId), decode: normalizeExposure });

export const featureDiscoveryData: AccountData = { name: 'feature discovery', keys: (accountId) => [keyOf(accountId)] };

type OfAccount = { accountId: string; dayKey: string };
const isKnown = ({ accountId, dayKey }: OfAccount) => accountId.trim() !== '' && dayKey !== '';

export async function loadHomeFeatureDiscoveryExposureEligibility({
  accountId,
  dayKey,
  now,
}: OfAccount & { now: number }) {
  if (!isKnown({ accountId, dayKey })) return false;
  // A failed read counts as no record, so the answer is that of a day without showings.
  const state = await stored(accountId)
    .read()
    .catch(() => null);
  return homeFeatureDiscoveryExposureEligible({ state: state ?? emptyExposure(), dayKey, now });
}

/** Counts one impression, and tells whether it did. */
export async function recordHomeFeatureDiscoveryExposure({ accountId, dayKey, now }: OfAccount & { now: number }) {
  if (!isKnown({ accountId, dayKey })) return false;
  let shown = false;
  await stored(accountId).update((held) => {
    // Decided inside the update, on the record held at that moment, rather than on an earlier
    // answer about eligibility. A refusal hands back what was held, so the count stays.
    const next = nextHomeFeatureDiscoveryExposure({ state: held ?? emptyExposure(), dayKey, now });
    shown = next.show;
    return next.show ? next.state : held;
  });
  return shown;
}

export async function dismissHomeFeatureDiscoveryExposure({ accountId, dayKey }: OfAccount) {
  if (!isKnown({ accountId, dayKey })) return;
  // Keeps the day's count and sets the flag for this day key alone; the next day begins with a new
  // record.
  await stored(accountId).update((held) => ({ ...ofDay(held ?? emptyExposure(), dayKey), dismissed: true }));
}
