/*
 * Ranks outfits by rarity, sorts them for display and divides them into categories by where they
 * come from. The order of the rarity list is the ranking itself, and both sorts go through it.
 * Categories are worked out from each outfit's own fields, then counted and filtered by the same
 * function, so a count matches the list behind it. Nothing is stored here, and the lists passed in
 * are left as they were.
 */
import type { PetCatalogSkin } from '@/contracts/pet';
import { ownEntry } from '@/core/text';

/** The rarest first. */
export const SKIN_RARITY_ORDER = ['legendary', 'epic', 'rare', 'uncommon', 'common', 'base'] as const;
export type SkinRarity = (typeof SKIN_RARITY_ORDER)[number];

export type SkinRarityMeta = { label: string; color: string; border: string; background: string };

/**
 * The Record type demands an entry for each rarity, so adding one to the order without its colours
 * here does not compile.
 */
export const SKIN_RARITY_META: Readonly<Record<SkinRarity, SkinRarityMeta>> = {
  legendary: { label: '传说', color: '#A86B0D', border: '#E0B34D', background: '#FFF4D6' },
  epic: { label: '史诗', color: '#7856A8', border: '#A788CD', background: '#F1EBF8' },
  rare: { label: '稀有', color: '#3478A5', border: '#6AA6CF', background: '#E9F3FA' },
  uncommon: { label: '进阶', color: '#2F7D61', border: '#69A98D', background: '#E7F3ED' },
  common: { label: '普通', color: '#60716C', border: '#AAB8B3', background: '#EEF2F0' },
  base: { label: '基础', color: '#60716C', border: '#C4CECA', background: '#F3F6F5' },
};

/**
 * The rarity comes from the catalog and may be missing or unknown, so callers have to cope with
 * undefined.
 */
export const skinRarityMeta = ({ rarity }: PetCatalogSkin): SkinRarityMeta | undefined =>
  ownEntry(SKIN_RARITY_META, rarity ?? '');

export const isSkinRarity = (value: unknown): value is SkinRarity =>
  (SKIN_RARITY_ORDER as readonly unknown[]).includes(value);

/**
 * An empty list counts as incomplete, although every() alone would call it complete.
 */
export const hasCompleteSkinRarity = (skins: readonly PetCatalogSkin[]): boolean =>
  skins.length > 0 && skins.every(({ rarity }) => isSkinRarity(rarity));

/** An outfit without a rarity stands behind all others. */
const rarityRank = ({ rarity }: PetCatalogSkin) =>
  isSkinRarity(rarity) ? SKIN_RARITY_ORDER.indexOf(rarity) : SKIN_RARITY_ORDER.length;

/** Sorts only where every outfit has a rarity; a partial order would look like a mistake. */
export const sortSkinsByRarity = (skins: readonly PetCatalogSkin[]): PetCatalogSkin[] =>
  hasCompleteSkinRarity(skins) ? [...skins].sort((one, other) => rarityRank(one) - rarityRank(other)) : [...skins];

export function sortSkinsByOwnershipAndRarity(
  skins: readonly PetCatalogSkin[],
  isOwned: (skin: PetCatalogSkin) => boolean,
  equippedSkinId: string,
): PetCatalogSkin[] {
  // Each comparison that comes out as 0 hands over to the next: owned first, then rarer, then the
  // one being worn. Being worn therefore only breaks ties, and an owned legendary outfit stands
  // before a worn epic one. The copy is needed because sort works in place.
  return [...skins].sort(
    (one, other) =>
      Number(isOwned(other)) - Number(isOwned(one)) ||
      rarityRank(one) - rarityRank(other) ||
      Number(other.id === equippedSkinId) - Number(one.id === equippedSkinId),
  );
}

export type WardrobeCategoryKey = 'all' | 'education' | 'daily' | 'event';
export type WardrobeCategory = { key: WardrobeCategoryKey; label: string; count: number };

/**
 * The order here is the order in which the categories are listed.
 */
const CATEGORY_LABELS: [WardrobeCategoryKey, string][] = [
  ['all', '全部'],
  ['education', '学历奖励'],
  ['daily', '日常与成就'],
  ['event', '活动与限定'],
];

/** Where an outfit comes from. */
export function wardrobeCategory(skin: PetCatalogSkin): Exclude<WardrobeCategoryKey, 'all'> {
  // This comes first so that a limited outfit with an education level still belongs to one
  // category only.
  if (skin.educationLevel) return 'education';
  return skin.limited === true || skin.unlockActivityStreakStartsOn ? 'event' : 'daily';
}

export const inWardrobeCategory = (skins: readonly PetCatalogSkin[], key: WardrobeCategoryKey) =>
  key === 'all' ? [...skins] : skins.filter((skin) => wardrobeCategory(skin) === key);

/** The categories that have any outfit. */
export const wardrobeCategories = (skins: readonly PetCatalogSkin[]): WardrobeCategory[] =>
  CATEGORY_LABELS.map(([key, label]) => ({ key, label, count: inWardrobeCategory(skins, key).length })).filter(
    ({ key, count }) => key === 'all' || count > 0,
  );

export type WardrobeSortMode = 'owned' | 'rarity' | 'default';
