/*
 * Reads the account's background from the device and keeps it in state together with the account
 * it belongs to. If nothing was stored, the pet's equipped theme is taken over when it is a
 * background id, otherwise null, and that result is saved.
 */
import { useEffect, useState } from 'react';
import type { PetProfile } from '@/contracts/pet';
import { isCompanionBackgroundId, readCompanionBackground, saveCompanionBackground } from '@/home/companionBackgrounds';
import { useAuth } from '@/session/authContext';

/** The picture behind the pet, as this account has chosen it on this device. */
export function useCompanionBackground(pet: PetProfile | null) {
  const { accountId } = useAuth();
  const [chosen, setChosen] = useState<{ accountId: string; id: string | null } | null>(null);
  // After a change of account this turns false: the old choice is no longer returned and the
  // effect reads again.
  const known = chosen?.accountId === accountId;
  const equipped = pet?.equippedAppThemeId;
  useEffect(() => {
    // An undefined theme means that the pet isn't there yet; going on would save null as the
    // choice too early.
    if (!accountId || known || equipped === undefined) return;
    let current = true;
    void readCompanionBackground(accountId).then(({ found, backgroundId }) => {
      // A choice made during the read turns `known` true, which runs the cleanup, so the late
      // answer can't overwrite it.
      if (!current) return;
      const id = found ? backgroundId : isCompanionBackgroundId(equipped) ? equipped : null;
      setChosen({ accountId, id });
      if (!found) void saveCompanionBackground(accountId, id);
    });
    return () => {
      current = false;
    };
  }, [accountId, known, equipped]);

  function choose(id: string | null) {
    if (!accountId) return;
    setChosen({ accountId, id });
    void saveCompanionBackground(accountId, id);
  }
  return { backgroundId: known ? chosen.id : null, choose };
}
