import type { PetProfile } from '@/contracts/pet';
import { reportEffectiveMipoSkinId } from './effectiveSkin';

export async function syncEffectiveMipoAppearance(pet: PetProfile) {
  reportEffectiveMipoSkinId(pet.equippedSkinId);
}
