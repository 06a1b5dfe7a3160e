import { useServerAvailabilityExperience } from '@/components/serverAvailability';
import { useAppTheme } from '@/components/ui';
import type { PetProfile } from '@/contracts/pet';
import { useStableCallback } from '@/core/react';
import { syncEffectiveMipoAppearance } from '@/pet/appearance';

/** Takes a pet record that the server has just sent into the whole app: its colours and its outfit. */
export function useAcceptPet() {
  const { adoptAuthoritativePetState } = useAppTheme();
  const { reportMipoSkinId } = useServerAvailabilityExperience();
  return useStableCallback(async (pet: PetProfile) => {
    adoptAuthoritativePetState(pet);
    reportMipoSkinId(pet.equippedSkinId);
    await syncEffectiveMipoAppearance(pet);
  });
}
