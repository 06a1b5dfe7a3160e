import { useIsFocused } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import { api } from '@/api';
import { userFacingErrorMessage } from '@/api/userFacingError';
import { useAcceptPet } from '@/components/pet/useAcceptPet';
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
   * Sends one change and takes in the pet that comes back. Resolves without one when nothing was sent or the user has
   * left; rejects on failure, after telling the user, so that the page that asked can stay as it is.
   */
  const change = (
    send: (token: string) => Promise<PetProfile>,
    failed: { title: string; fallback: string },
    themeId?: string,
  ) =>
    run(async () => {
      if (!token || !wardrobe || wardrobe.readOnly) return undefined;
      const isCurrent = changes.next();
      try {
        const pet = await send(token);
        if (!isCurrent()) return undefined;
        await adopt(pet, themeId);
        return pet;
      } catch (failure) {
        if (isCurrent()) {
          const message = userFacingErrorMessage(failure, failed.fallback);
          dialog.showNotice({ title: failed.title, tone: 'danger', message });
          // The answer may have been lost on its way back: what the server has is what counts.
          void load(false);
        }
        throw failure;
      }
    });

  async function equipSkin(skinId: string) {
    const failed = { title: '换装没有完成', fallback: '装扮没有更换，请检查网络后重试。' };
    const pet = await change((token) => api.equipSkin(token, skinId), failed).catch(() => undefined);
    if (pet) dialog.showNotice(createWardrobeEquipNotice(pet, skinId));
  }

  async function unlockTheme({ id, name }: AppThemeItem) {
    const failed = { title: '色系没有解锁', fallback: '金币没有扣除，请确认余额和网络后重试。' };
    const pet = await change(async (token) => (await api.unlockAppTheme(token, id)).state, failed, id);
    if (!pet) return;
    // With fewer coins the other themes are further away.
    void load(false);
    dialog.showNotice({ title: '色系已解锁', tone: 'success', message: `已应用「${name}」，以后可在这里随时切换。` });
  }

  async function equipTheme({ id }: AppThemeItem) {
    const failed = { title: '色系没有切换', fallback: '当前色系没有改动，请检查网络后重试。' };
    await change(async (token) => (await api.equipAppTheme(token, id)).state, failed, id);
  }

  return { wardrobe, loading, error, busy, reload: () => load(true), equipSkin, unlockTheme, equipTheme };
}
