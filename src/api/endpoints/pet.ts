import type { PetCatalog, PetProfile } from '@/contracts/pet';
import { call } from '../call';

export const pet = {
  getPet: (token: string) => call<PetProfile>('GET', '/pet', token),
  setPetName: (token: string, name: string) => call('POST', '/pet/name', token, { name }),
  /** Null goes back to the picture of the outfit. */
  setMipoAvatar: (token: string, avatarUrl: string | null) => call('POST', '/pet/avatar', token, { avatarUrl }),
  getCatalog: (token: string) => call<PetCatalog>('GET', '/pet/catalog', token),
  patPet: (token: string) => call('POST', '/pet/pat', token, {}),
  feedPet: (token: string, foodId: string) => call('POST', '/pet/feed', token, { foodId }),
  buyFood: (token: string, foodId: string) => call('POST', '/pet/buy/food', token, { foodId }),
  buyToy: (token: string, toyId: string) => call('POST', '/pet/buy/toy', token, { toyId }),
  equipSkin: (token: string, skinId: string) => call<PetProfile>('POST', '/pet/equip-skin', token, { skinId }),
  /** Null shows none. */
  equipLimitedTitle: (token: string, entitlementKey: string | null) =>
    call('POST', '/pet/equip-limited-title', token, { entitlementKey }),
  unlockAppTheme: (token: string, themeId: string, equip = true) =>
    call<{ state: PetProfile }>('POST', '/pet/themes/unlock', token, { themeId, equip }),
  equipAppTheme: (token: string, themeId: string) =>
    call<{ state: PetProfile }>('POST', '/pet/themes/equip', token, { themeId }),
  restStart: (token: string) => call('POST', '/pet/rest/start', token, {}),
  restStop: (token: string) => call('POST', '/pet/rest/stop', token, {}),
  studyStart: (token: string, subject?: string) => call('POST', '/pet/study/start', token, { subject }),
  studyStop: (token: string) => call('POST', '/pet/study/stop', token, {}),
  workStart: (token: string, jobId: string) => call('POST', '/pet/work/start', token, { jobId }),
  workStop: (token: string) => call('POST', '/pet/work/stop', token, {}),
  playFree: (token: string) => call('POST', '/pet/play/free', token, {}),
  playToy: (token: string, toyId: string) => call('POST', '/pet/play/toy', token, { toyId }),
  getCompanionActions: (token: string) => call('GET', '/companion/actions', token),
  respondToCompanion: (token: string, action: string, variant = 0) =>
    call('POST', '/companion/respond', token, { action, variant }),
};
