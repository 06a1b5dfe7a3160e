import { useIsFocused } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import { api } from '@/api';
import { NetworkError } from '@/api/errors';
import { userFacingErrorMessage } from '@/api/userFacingError';
import { useAcceptPet } from '@/components/pet/useAcceptPet';
import { useServerAvailabilityExperience } from '@/components/serverAvailability';
import type { AppDialogApi } from '@/components/ui/AppDialog';
import type { AppThemeItem, PetCatalog, PetProfile } from '@/contracts/pet';
import { useGeneration } from '@/core/generation';
import { runWhenIdle } from '@/core/idle';
import { useBusyAction, useStableCallback } from '@/core/react';
import { loadPetCatalog } from '@/pet/catalogRepository';
import { applyThemeMutation, createWardrobeEquipNotice } from '@/pet/wardrobe';
import type { WardrobeDiagnostics } from '@/pet/wardrobeDiagnostics';
import { useAuth } from '@/session/authContext';

type Wardrobe = { pet: PetProfile; catalog: PetCatalog; readOnly: boolean };

type Change = {
  send(token: string): Promise<PetProfile>;
  /** Whether a pet record shows the change. */
  isMade(pet: PetProfile): boolean;
  /** The colour theme that it is about. */
  themeId?: string;
  failed: { title: string; fallback: string };
};

/** When the line breaks, the change may have been made and only its answer got lost: the pet itself tells. */
async function petAfterLostAnswer(token: string, failure: unknown, isMade: Change['isMade']): Promise<PetProfile> {
  if (failure instanceof NetworkError && failure.kind !== 'timeout') {
    const pet = await api.getPet(token).catch(() => null);
    if (pet && isMade(pet)) return pet;
  }
  throw failure;
}

/** The pet's wardrobe as the server has it, and the three things that change it: one at a time, whoever presses. */
export function useWardrobe(dialog: AppDialogApi, diagnostics: WardrobeDiagnostics | null) {
  const { token, user } = useAuth();
  const userId = user?.id;
  const acceptPet = useAcceptPet();
  const [wardrobe, setWardrobe] = useState<Wardrobe | null>(null);
  const [loading, setLoading] = useState(true);
  const [error, setError] = useState<string | null>(null);
  const { busy, run } = useBusyAction();
  // What comes back after the user has left may belong to another account; the next page asks for the pet again.
  const loads = useGeneration(token);
  const changes = useGeneration(token);

  const load = useStableCallback(async (withSpinner: boolean) => {
    if (!token) return;
    if (withSpinner) {
      setLoading(true);
      setError(null);
    }
    const isCurrent = loads.next();
    const started = diagnostics?.now() ?? 0;
    try {
      const [pet, { catalog, readOnly }] = await Promise.all([
        api.getPet(token),
        loadPetCatalog(token, userId, { forceRefresh: true }),
      ]);
      if (!isCurrent()) return;
      void acceptPet(pet);
      setWardrobe({ pet, catalog, readOnly });
      setError(null);
      diagnostics?.catalogReady(catalog.skins.length, diagnostics.now() - started);
      diagnostics?.snapshot('load-ready');
    } catch (failure) {
      if (withSpinner && isCurrent()) {
        setError(userFacingErrorMessage(failure, '衣柜没加载出来，请检查网络后下拉重试。'));
      }
    } finally {
      if (isCurrent()) setLoading(false);
    }
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: another account has another wardrobe
  useEffect(() => {
    const request = runWhenIdle(() => void load(true));
    return request.cancel;
  }, [load, token, userId]);

  const focused = useIsFocused();
  const wasAway = useRef(false);
  useEffect(() => {
    // Outfits are earned elsewhere.
    if (focused && wasAway.current && !loading) void load(false);
    wasAway.current = !focused;
  }, [focused, loading, load]);

  const { recoverySequence } = useServerAvailabilityExperience();
  const seenRecovery = useRef(recoverySequence);
  useEffect(() => {
    // Until now there was only the last copy to look at, or nothing.
    if (recoverySequence !== seenRecovery.current) void load(false);
    seenRecovery.current = recoverySequence;
  }, [recoverySequence, load]);

  function adopt(pet: PetProfile, themeId?: string) {
    // An older answer would undress the pet again.
    loads.bump();
    setWardrobe((before) => {
      if (!before) return before;
      const catalog = themeId === undefined ? before.catalog : applyThemeMutation(before.catalog, pet, themeId);
      return { ...before, pet, catalog };
    });
    return acceptPet(pet);
  }

  /**
   * Makes one change and takes in the pet that comes back. Resolves without one when nothing was sent or the user has
   * left; rejects on failure, after telling the user, so that the page that asked can stay as it is.
   */
  const change = ({ send, isMade, themeId, failed }: Change) =>
    run(async () => {
      if (!token || !wardrobe || wardrobe.readOnly) return undefined;
      const isCurrent = changes.next();
      try {
        const pet = await send(token).catch((failure) => petAfterLostAnswer(token, failure, isMade));
        if (!isCurrent()) return undefined;
        await adopt(pet, themeId);
        return pet;
      } catch (failure) {
        if (isCurrent()) {
          const message = userFacingErrorMessage(failure, failed.fallback);
          dialog.showNotice({ title: failed.title, tone: 'danger', message });
          // A server that was too slow to answer may still have made the change.
          void load(false);
        }
        throw failure;
      }
    });

  async function equipSkin(skinId: string) {
    const pet = await change({
      send: (token) => api.equipSkin(token, skinId),
      isMade: ({ equippedSkinId }) => equippedSkinId === skinId,
      failed: { title: '换装没有完成', fallback: '装扮没有更换，请检查网络后重试。' },
    }).catch(() => undefined);
    if (pet) dialog.showNotice(createWardrobeEquipNotice(pet, skinId));
  }

  const changeTheme = ({ id }: AppThemeItem, send: typeof api.equipAppTheme, failed: Change['failed']) =>
    change({
      send: async (token) => (await send(token, id)).state,
      isMade: ({ equippedAppThemeId }) => equippedAppThemeId === id,
      themeId: id,
      failed,
    });

  async function unlockTheme(theme: AppThemeItem) {
    const pet = await changeTheme(theme, api.unlockAppTheme, {
      title: '色系没有解锁',
      fallback: '金币没有扣除，请确认余额和网络后重试。',
    });
    if (!pet) return;
    // With fewer coins the other themes are further away.
    void load(false);
    dialog.showNotice({
      title: '色系已解锁',
      tone: 'success',
      message: `已应用「${theme.name}」，以后可在这里随时切换。`,
    });
  }

  async function equipTheme(theme: AppThemeItem) {
    await changeTheme(theme, api.equipAppTheme, {
      title: '色系没有切换',
      fallback: '当前色系没有改动，请检查网络后重试。',
    });
  }

  return { wardrobe, loading, error, busy, reload: () => load(true), equipSkin, unlockTheme, equipTheme };
}
