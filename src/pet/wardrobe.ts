import type { PetCatalog, PetCatalogSkin, PetProfile } from '@/contracts/pet';
import { defaultCharacterManifest } from './characterManifest';

/** One entry per outfit: the last one with its id, where the first one stood. */
export function mergeWardrobeCatalog(skins: readonly PetCatalogSkin[]): PetCatalogSkin[] {
  return [...new Map(skins.map((skin) => [skin.id, skin])).values()];
}

/** The catalog's word counts in both directions; the pet's own list only where the catalog is silent. */
export const isWardrobeSkinOwned = (
  { id, unlocked }: Pick<PetCatalogSkin, 'id' | 'unlocked'>,
  ownedSkinIds: readonly string[],
): boolean => (typeof unlocked === 'boolean' ? unlocked : ownedSkinIds.includes(id));

export type WardrobeSkinState = {
  owned: boolean;
  equipped: boolean;
  /** It may be worn although it is not owned yet. */
  trialAvailable: boolean;
  trialWearing: boolean;
};

export type WardrobePet = { ownedSkinIds: readonly string[]; trialSkinIds: readonly string[]; equippedSkinId: string };

export function wardrobeSkinState(skin: PetCatalogSkin, pet: WardrobePet): WardrobeSkinState {
  const owned = isWardrobeSkinOwned(skin, pet.ownedSkinIds);
  const worn = skin.id === pet.equippedSkinId;
  return {
    owned,
    equipped: owned && worn,
    trialAvailable: !owned && skin.trialEquippable === true,
    trialWearing: !owned && (worn || pet.trialSkinIds.includes(skin.id)),
  };
}

/** The states in which an outfit can be seen. */
export const skinAnimations = (skinId: string) =>
  defaultCharacterManifest.skins.find(({ id }) => id === skinId)?.animations ?? [];

/** What is still missing, or null for an outfit without a number to reach. */
export function remainingUnlockDays({
  unlockProgressTarget,
  unlockProgressCurrent = 0,
}: PetCatalogSkin): number | null {
  return unlockProgressTarget ? Math.max(0, unlockProgressTarget - unlockProgressCurrent) : null;
}

export function createWardrobeEquipNotice(pet: Pick<PetProfile, 'ownedSkins'>, skinId: string) {
  return pet.ownedSkins.includes(skinId)
    ? ({
        title: '换装完成',
        tone: 'success',
        message: 'App、桌面图标和悬浮珀珀会同步使用这套装扮。',
      } as const)
    : ({
        title: '已经先穿上了',
        tone: 'default',
        message: '这套还没归你——达成解锁条件后才会永久保留。试穿期间桌面图标暂时保持原样。',
      } as const);
}

/** The catalog after the pet has bought or put on a colour theme, so that the page need not be fetched again. */
export function applyThemeMutation(catalog: PetCatalog, pet: PetProfile, themeId: string): PetCatalog {
  if (!catalog.appThemes) return catalog;
  const { coins, items } = catalog.appThemes;
  const equippedId = pet.equippedAppThemeId || 'sprout';
  return {
    ...catalog,
    appThemes: {
      coins: Number.isFinite(pet.coins) ? Math.floor(pet.coins) : coins,
      items: items.map((item) => ({
        ...item,
        equipped: item.id === equippedId,
        ...(item.id === themeId && { owned: true, purchasable: false, lockedReason: '' }),
      })),
    },
  };
}
