import { api } from '@/api';
import { NetworkError } from '@/api/errors';
import type { PetProfile } from '@/contracts/pet';

/**
 * For the `catch` of a change to the pet. When the line breaks, the change may have been made and only its answer got
 * lost: the pet itself tells. Gives it back when it shows the change, and fails as the change did otherwise.
 */
export async function petAfterLostAnswer(
  token: string,
  failure: unknown,
  isMade: (pet: PetProfile) => boolean,
): Promise<PetProfile> {
  if (failure instanceof NetworkError && failure.kind !== 'timeout') {
    const pet = await api.getPet(token).catch(() => null);
    if (pet && isMade(pet)) return pet;
  }
  throw failure;
}
