import { useEffect, useRef, useState } from 'react';
import { api } from '@/api';
import { userFacingErrorMessage } from '@/api/userFacingError';
import { petAfterLostAnswer } from '@/components/pet/petAfterLostAnswer';
import { useAcceptPet } from '@/components/pet/useAcceptPet';
import type { AppDialogApi } from '@/components/ui';
import { useServerData } from '@/components/useServerData';
import type { PetCatalog, PetProfile } from '@/contracts/pet';
import { useBusyAction, useStableCallback } from '@/core/react';
import { isRecord } from '@/core/text';
import { pickActionLine } from '@/home/chatter';
import type { PetAction } from '@/home/petActions';
import { completionOf, statChanges } from '@/home/petChanges';
import { mipoActiveActivity } from '@/pet/careRecovery';
import { loadPetCatalog } from '@/pet/catalogRepository';
import { useAuth } from '@/session/authContext';

export type Home = {
  pet: PetProfile;
  catalog: PetCatalog;
  /** The catalog is the last one known on this device: nothing can be begun or bought. */
  readOnly: boolean;
};

const BUSY_PET_REFRESH_MS = 5_000;
const IDLE_PET_REFRESH_MS = 30_000;
const HAPPY_MS = 4_200;

/** What was there last time, to look at until the server has answered. */
const snapshot = {
  name: 'home-pet',
  version: 1,
  decode: (json: unknown): Home | null =>
    isRecord(json) && isRecord(json.pet) && isRecord(json.catalog) ? { ...(json as Home), readOnly: true } : null,
};

type Voice = {
  /** What the pet says about it. */
  say(text: string): void;
  /** What rises over its head. */
  float(text: string): void;
};

/** The pet on the home page, kept as new as the server has it, and the one way in which care changes it. */
export function useHomePet(dialog: AppDialogApi, { say, float }: Voice) {
  const { token, accountId } = useAuth();
  const acceptPet = useAcceptPet();
  const [active, setActive] = useState(false);
  const page = useServerData<Home>({
    async ask(asker) {
      const [pet, { catalog, readOnly }] = await Promise.all([api.getPet(asker), loadPetCatalog(asker, accountId)]);
      return { pet, catalog, readOnly };
    },
    accepted: ({ pet }) => void acceptPet(pet),
    failed: '珀珀没有回应，请检查网络后重试。',
    everyMs: active ? BUSY_PET_REFRESH_MS : IDLE_PET_REFRESH_MS,
    snapshot,
  });
  const { data, adopt } = page;
  const pet = data?.pet ?? null;
  const petIsActive = pet !== null && mipoActiveActivity(pet) !== null;
  if (active !== petIsActive) setActive(petIsActive);

  const tellNews = useStableCallback((before: PetProfile, after: PetProfile) => {
    if (!data) return;
    const { text, floats } = completionOf(before, after, data.catalog);
    if (text) say(text);
    floats.forEach(float);
  });
  const seen = useRef(pet);
  useEffect(() => {
    const before = seen.current;
    seen.current = pet;
    if (before && pet && before !== pet) tellNews(before, pet);
  }, [pet, tellNews]);

  const [happy, setHappy] = useState(0);
  useEffect(() => {
    if (happy === 0) return;
    const timer = setTimeout(setHappy, HAPPY_MS, 0);
    return () => clearTimeout(timer);
  }, [happy]);

  const { busy, run } = useBusyAction();
  /** One at a time; the title names it where the user hears of a failure. */
  const act = (title: string, { send, isMade }: PetAction) =>
    run(async () => {
      if (!token || !pet) return;
      try {
        const after = (await send(token).catch((failure: unknown) =>
          petAfterLostAnswer(token, failure, (now) => isMade(now, pet)),
        )) as PetProfile;
        adopt((held) => ({ ...held, pet: after }));
        void acceptPet(after);
        const changes = statChanges(pet, after);
        if (changes) float(changes);
        const line = pickActionLine(title);
        if (line) say(line);
        if (title === '摸头') setHappy((count) => count + 1);
      } catch (error) {
        const message = userFacingErrorMessage(error, '这次操作没有生效，请检查网络后重试。');
        dialog.showNotice({ title, tone: 'danger', message });
        // What is refused here may have been changed in another window.
        void page.reload();
      }
    });

  return { page, busy, act, isHappy: happy > 0 };
}
