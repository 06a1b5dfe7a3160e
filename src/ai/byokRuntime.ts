import type { AiEngineChoice } from '@/contracts/aiEntryAvailability';
import { AI_PROVIDER_IDS } from '@/contracts/aiProviderCatalog';
import { createGeneration } from '@/core/generation';
import { createStore, useStore } from '@/core/signals';
import { type ByokKeyStore, type ByokProfile, byokKeyStore } from './byokKeyStore';

type OwnKey = {
  profile: ByokProfile | null;
  /** It is known whether the signed-in account has a key. */
  loaded: boolean;
  engineChoice: AiEngineChoice;
};

const NONE: OwnKey = { profile: null, loaded: false, engineChoice: 'platform' };

/** The own key of the signed-in account, as the whole app sees it. */
export function createByokRuntime(keys: ByokKeyStore) {
  const state = createStore(NONE);
  const loads = createGeneration();
  /** Undefined until the session has spoken for the first time. */
  let account: string | null | undefined;

  const publish = (change: Partial<OwnKey>) => state.set((held) => ({ ...held, ...change }));

  return {
    get: state.get,
    subscribe: state.subscribe,
    isSignedIn: (userId: string) => userId === account,

    /** Acts on a change of account only. Never fails: what cannot be read counts as absent. */
    async load(userId: string | null) {
      if (userId === account) return;
      account = userId;
      const isCurrent = loads.next();
      state.set({ ...NONE, loaded: !userId });
      if (!userId) return;
      try {
        const profile = await keys.readByokProfile(userId);
        const engineChoice = await keys.readAiEngineChoice(userId);
        if (isCurrent()) state.set({ profile, engineChoice, loaded: true });
      } catch {
        if (isCurrent()) publish({ loaded: true });
      }
    },

    /** With an account given, the profile shows only while that account is signed in. */
    setProfile(profile: ByokProfile | null, userId = account) {
      if (userId !== account) return;
      publish({ profile, loaded: true });
    },

    /** False when something could not be deleted; the profile then stays too. Never fails. */
    async clear(userId: string): Promise<boolean> {
      try {
        await keys.clearByokCredentials(userId, AI_PROVIDER_IDS);
      } catch {
        return false;
      }
      if (userId === account) publish({ profile: null });
      return true;
    },

    async setEngineChoice(userId: string | null, engineChoice: AiEngineChoice) {
      if (userId) await keys.saveAiEngineChoice(userId, engineChoice);
      if (!userId || userId === account) publish({ engineChoice });
    },
  };
}

const ownKey = createByokRuntime(byokKeyStore);

export const getByokProfile = () => ownKey.get().profile;
export const getAiEngineChoice = () => ownKey.get().engineChoice;
/** For work that outlasts its page: what is kept for an account that has gone would stay on the phone for good. */
export const isByokAccountSignedIn = ownKey.isSignedIn;
export const loadByokProfile = ownKey.load;
export const setByokProfile = ownKey.setProfile;
export const clearByokForAccount = ownKey.clear;
export const setAiEngineChoice = ownKey.setEngineChoice;
export const useByokProfile = () => useStore(ownKey);
