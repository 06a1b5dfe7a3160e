import type { PetProfile } from '@/contracts/pet';
import { reportEffectiveMipoSkinId } from './effectiveSkin';
import { DEFAULT_LAUNCHER_SKIN_ID, isLauncherIconFollowingOutfit, syncLauncherIcon } from './launcherIcon';

export type MipoAppearanceSyncResult = Readonly<{ launcherAccepted: boolean }>;

/**
 * Carries the outfit that the pet wears to every place outside its own screens. Called with each fresh pet record; the
 * floating pet and the home-screen widget join here when they are built.
 */
export async function syncEffectiveMipoAppearance(
  pet: Pick<PetProfile, 'equippedSkinId'>,
): Promise<MipoAppearanceSyncResult> {
  const skinId = reportEffectiveMipoSkinId(pet.equippedSkinId);
  const follows = await isLauncherIconFollowingOutfit();
  return { launcherAccepted: syncLauncherIcon(follows ? skinId : DEFAULT_LAUNCHER_SKIN_ID) };
}
