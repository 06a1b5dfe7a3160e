/*
 * Keeps a small choice of feature ids for each account and turns it into the entries and subtitles
 * that a card shows. The selection functions are pure: they take a state or a list of ids and hand
 * back a result, while the two storing functions wrap them around one stored value per account.
 * Both of those first work out a fallback from the hub's pinned ids, so an account with nothing
 * stored still has a selection to show or to toggle.
 */
import type { AccountData } from '@/core/account';
import { isRecord } from '@/core/text';
import { storedValue } from '@/native/storage';
import { featureIdsOf, loadHomeFeatureHubState, toggledId } from './hub';
import { FEATURE_REGISTRY, type FeatureRegistryEntry } from './registry';

/* The three tools of the home page's card. */

export const QUICK_TOOLS_SELECTION_VERSION = 1;
export const QUICK_TOOLS_CARD_SIZE = 3;
export const QUICK_TOOLS_DEFAULT_IDS: readonly string[] = ['wrong-review', 'clinical-tools', 'bookkeeping'];

export type QuickToolsSelectionState = {
  version: typeof QUICK_TOOLS_SELECTION_VERSION;
  /** In the order in which they were chosen. */
  selectedIds: readonly string[];
};

const selectionOf = (selectedIds: readonly string[]): QuickToolsSelectionState => ({
  version: QUICK_TOOLS_SELECTION_VERSION,
  selectedIds,
});
export const defaultQuickToolsSelectionState = () => selectionOf([...QUICK_TOOLS_DEFAULT_IDS]);

/**
 * A value that is not a record reaches featureIdsOf as null, together with the defaults and the
 * limit of 3. The version found in the input is not looked at; the result carries the current one.
 */
export const normalizeQuickToolsSelectionState = (value: unknown): QuickToolsSelectionState =>
  selectionOf(featureIdsOf(isRecord(value) ? value.selectedIds : null, QUICK_TOOLS_DEFAULT_IDS, QUICK_TOOLS_CARD_SIZE));

/** A tool that is not offered gives way: nobody could see it to take it out. */
export function toggleQuickToolSelection(
  state: QuickToolsSelectionState,
  id: string,
  features: readonly FeatureRegistryEntry[] = FEATURE_REGISTRY,
): QuickToolsSelectionState {
  const offered = state.selectedIds.filter((chosen) => features.some((feature) => feature.id === chosen));
  const selectedIds = toggledId(offered, id, QUICK_TOOLS_CARD_SIZE);
  // Compared by identity: when toggledId hands back the very array it was given, the caller's own
  // state object is returned and nothing counts as changed.
  return selectedIds === offered ? state : selectionOf(selectedIds);
}

/** The tools that the card shows: the chosen ones that are offered, then the given others until it is full. */
export function resolveQuickToolFeatures(
  ids: readonly string[],
  features: readonly FeatureRegistryEntry[] = FEATURE_REGISTRY,
  fillers: readonly string[] = QUICK_TOOLS_DEFAULT_IDS,
): FeatureRegistryEntry[] {
  // The Set keeps the first place of a repeated id, and the cut comes after the lookup, so an
  // unknown id uses up no place. With ['bookkeeping'] and the default fillers, all offered, the
  // card shows bookkeeping, wrong-review, clinical-tools.
  return [...new Set([...ids, ...fillers])]
    .flatMap((id) => features.find((feature) => feature.id === id) ?? [])
    .slice(0, QUICK_TOOLS_CARD_SIZE);
}

type Counts = { reviewDueCount: number; bookkeepingTodayCount: number };

export function quickToolSubtitle({ id, description }: FeatureRegistryEntry, counts: Counts): string {
  const { reviewDueCount, bookkeepingTodayCount } = counts;
  if (id === 'wrong-review') return reviewDueCount > 0 ? `待复习 ${reviewDueCount} 道` : '按期巩固';
  if (id === 'bookkeeping') return bookkeepingTodayCount > 0 ? `今日 ${bookkeepingTodayCount} 笔` : '10 秒记一笔';
  return description;
}

const keyOf = (userId: string) => `@norvane/quick-tools-selection/v1/${encodeURIComponent(userId)}`;
const stored = (userId: string) => storedValue({ key: keyOf(userId), decode: normalizeQuickToolsSelectionState });

export const quickToolsData: AccountData = { name: 'quick tools', keys: (accountId) => [keyOf(accountId)] };

/** An account without a choice of its own begins with its first pins. */
async function firstSelection(userId: string): Promise<QuickToolsSelectionState> {
  const { pinnedIds } = await loadHomeFeatureHubState(userId);
  return selectionOf(resolveQuickToolFeatures(pinnedIds).map(({ id }) => id));
}

export async function loadQuickToolsSelectionState(userId: string): Promise<QuickToolsSelectionState> {
  const first = await firstSelection(userId);
  const kept = await stored(userId)
    .update((held) => held ?? first)
    .catch(() => null);
  return kept ?? first;
}

export async function toggleStoredQuickToolSelection(
  userId: string,
  id: string,
  features?: readonly FeatureRegistryEntry[],
): Promise<QuickToolsSelectionState> {
  const first = await firstSelection(userId);
  // A failed update rejects here, unlike in loadQuickToolsSelectionState, so the caller learns
  // that the toggle did not go through.
  return (await stored(userId).update((held) => toggleQuickToolSelection(held ?? first, id, features))) ?? first;
}
