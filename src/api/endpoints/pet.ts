/*
 * Reads and changes the pet's state on the server; no copy is kept here. Reads go straight through
 * `call`, while writes go through `change`, which fixes both the POST verb and `noFallback`. A new
 * write belongs in `change` too, or it loses that protection. Where a change declares its answer,
 * the shape differs from method to method, so callers cannot treat the answers alike.
 */
import type { CompanionActionGroup } from '@/contracts/companionActions';
import type { PetCatalog, PetProfile } from '@/contracts/pet';
import { call } from '../call';

/**
 * Coins are spent once: a change whose answer got lost is not sent to a second address. `petAfterLostAnswer` tells what
 * became of it.
 */
const change = <T = unknown>(path: string, token: string, body: object) =>
  call<T>('POST', path, token, body, { noFallback: true });

/**
 * `charged` and `renameCostNext` may be absent, so a reader needs a case for undefined and must
 * not take it for a price of zero.
 */
export type PetRenaming = { petName: string; charged?: number; renameCostNext?: number };

export const pet = {
  getPet: (token: string) => call<PetProfile>('GET', '/pet', token),
  setPetName: (token: string, name: string) => change<PetRenaming>('/pet/name', token, { name }),
  /** Null goes back to the picture of the outfit. */
  setMipoAvatar: (token: string, avatarUrl: string | null) => change('/pet/avatar', token, { avatarUrl }),
  getCatalog: (token: string) => call<PetCatalog>('GET', '/pet/catalog', token),
  patPet: (token: string) => change('/pet/pat', token, {}),
  feedPet: (token: string, foodId: string) => change('/pet/feed', token, { foodId }),
  buyFood: (token: string, foodId: string) => change('/pet/buy/food', token, { foodId }),
  buyToy: (token: string, toyId: string) => change('/pet/buy/toy', token, { toyId }),
  // Answers with the bare profile, while the two theme calls wrap theirs in `state`.
  equipSkin: (token: string, skinId: string) => change<PetProfile>('/pet/equip-skin', token, { skinId }),
  /** Null shows none. */
  equipLimitedTitle: (token: string, entitlementKey: string | null) =>
    change<Pick<PetProfile, 'limitedTitleKeys' | 'equippedLimitedTitleKey'>>('/pet/equip-limited-title', token, {
      entitlementKey,
    }),
  // `equip` is true unless given: `unlockAppTheme(token, 'x')` sends `{ themeId: 'x', equip: true
  // }`. Pass false to unlock a theme without asking for it to be put on.
  unlockAppTheme: (token: string, themeId: string, equip = true) =>
    change<{ state: PetProfile }>('/pet/themes/unlock', token, { themeId, equip }),
  equipAppTheme: (token: string, themeId: string) =>
    change<{ state: PetProfile }>('/pet/themes/equip', token, { themeId }),
  restStart: (token: string) => change('/pet/rest/start', token, {}),
  restStop: (token: string) => change('/pet/rest/stop', token, {}),
  // Without a subject the body still has the property, with the value undefined, which JSON
  // serialization leaves out.
  studyStart: (token: string, subject?: string) => change('/pet/study/start', token, { subject }),
  studyStop: (token: string) => change('/pet/study/stop', token, {}),
  workStart: (token: string, jobId: string) => change('/pet/work/start', token, { jobId }),
  workStop: (token: string) => change('/pet/work/stop', token, {}),
  playFree: (token: string) => change('/pet/play/free', token, {}),
  playToy: (token: string, toyId: string) => change('/pet/play/toy', token, { toyId }),
  getCompanionActions: (token: string) => call<{ groups: CompanionActionGroup[] }>('GET', '/companion/actions', token),
  // Goes through `change` although the caller wants only a reply, so a lost answer is not asked
  // for again at a second address. An omitted `variant` is sent as 0.
  respondToCompanion: (token: string, action: string, variant = 0) =>
    change<{ reply: string }>('/companion/respond', token, { action, variant }),
};
