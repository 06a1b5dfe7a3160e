import { useIsFocused } from '@react-navigation/native';
import { useEffect, useRef } from 'react';
import { api } from '@/api';
import { userFacingErrorMessage } from '@/api/userFacingError';
import { useAcceptPet } from '@/components/pet/useAcceptPet';
import type { AppDialogApi } from '@/components/ui';
import { useServerData } from '@/components/useServerData';
import type { PetCatalog, PetProfile } from '@/contracts/pet';
import { useBusyAction } from '@/core/react';
import { mipoActiveActivity } from '@/pet/careRecovery';
import { loadPetCatalog } from '@/pet/catalogRepository';
import { useAuth } from '@/session/authContext';

export type House = { pet: PetProfile; catalog: PetCatalog; readOnly: boolean };

/** Between two questions about an activity that should be over by now. */
const ASK_AGAIN_MS = 5_000;

/** The pet at home, as the server has it: asked for on each visit, and when what the pet does comes to its end. */
export function useHouse(dialog: AppDialogApi) {
  const { token, accountId } = useAuth();
  const acceptPet = useAcceptPet();
  const freshCatalog = useRef(true);
  const page = useServerData<House>({
    async ask(asker) {
      const forceRefresh = freshCatalog.current;
      const [pet, { catalog, readOnly }] = await Promise.all([
        api.getPet(asker),
        loadPetCatalog(asker, accountId, { forceRefresh }),
      ]);
      return { pet, catalog, readOnly };
    },
    accepted: ({ pet }) => void acceptPet(pet),
    failed: '珀珀小屋没加载出来，请检查网络后下拉重试。',
  });
  const { data, reload, adopt } = page;

  const focused = useIsFocused();
  const endsAt = data && mipoActiveActivity(data.pet)?.endsAt;
  useEffect(() => {
    if (!focused || !endsAt) return;
    let timer: ReturnType<typeof setTimeout>;
    let over = false;
    const wait = (ms: number) => {
      timer = setTimeout(check, ms);
    };
    async function check() {
      const left = (endsAt ?? 0) - Date.now();
      if (left > 0) return wait(left);
      // The end of a lesson changes nothing that there is to buy.
      freshCatalog.current = false;
      await reload();
      freshCatalog.current = true;
      if (!over) wait(ASK_AGAIN_MS);
    }
    wait(Math.max(0, endsAt - Date.now()));
    return () => {
      over = true;
      clearTimeout(timer);
    };
  }, [focused, endsAt, reload]);

  const { busy: savingTitle, run } = useBusyAction();
  /** Shows one of the titles that were earned, or none. Tells whether it worked. */
  const selectLimitedTitle = (entitlementKey: string | null) =>
    run(async () => {
      if (!token) return false;
      try {
        const { limitedTitleKeys, equippedLimitedTitleKey } = await api.equipLimitedTitle(token, entitlementKey);
        adopt((held) => ({ ...held, pet: { ...held.pet, limitedTitleKeys, equippedLimitedTitleKey } }));
        return true;
      } catch (error) {
        const message = userFacingErrorMessage(error, '当前称号没有改动，请检查网络后重试。');
        dialog.showNotice({ title: '称号没有保存', tone: 'danger', message });
        return false;
      }
    });
  return { page, savingTitle, selectLimitedTitle };
}
