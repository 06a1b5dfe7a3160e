/*
 * Stores each account's provider keys in the secure store, and their profiles and the engine
 * choice in an ordinary key-value store. Saving writes the key first and then two profile entries,
 * one for the provider and one for the account's current profile; if a write fails, the earlier
 * state is put back. Deleting goes the other way round: keys first, profiles only once the keys
 * are proven gone. Both stores and the clock are passed in, and one shared instance over the
 * device's stores is exported at the end.
 */
import type { AiEngineChoice } from '@/contracts/aiEntryAvailability';
import {
  AI_PROVIDER_IDS,
  type AiModelCapability,
  type AiProviderId,
  API_KEY_PREFIX,
  isAiProviderId,
  isPlausibleApiKey,
  maskApiKey,
} from '@/contracts/aiProviderCatalog';
import type { AccountData } from '@/core/account';
import { createStoredValue, type KeyValueStore } from '@/core/storage';
import { isRecord } from '@/core/text';
import { keyValue } from '@/native/keyValue';
import { secureStore } from '@/native/secureStore';
import type { SecureStore } from '@/native/secureStore.types';

/** What is known of an own key without holding it. */
export type ByokProfile = {
  providerId: AiProviderId;
  modelId: string;
  capabilities: AiModelCapability[];
  /**
   * Fit for display; made from the trimmed key when it is saved.
   */
  maskedKey: string;
  /**
   * Taken from `now()` at saving. It decides which of two profiles is newer, and is 0 when a
   * stored entry has no number here.
   */
  updatedAt: number;
};

/**
 * The first comes from saving and lending, `invalid_key` from saving, `not_configured` from
 * lending.
 */
type ByokKeyStoreCode = 'secure_store_unavailable' | 'invalid_key' | 'not_configured';

export class ByokKeyStoreError extends Error {
  override name = 'ByokKeyStoreError';
  constructor(readonly code: ByokKeyStoreCode) {
    super(code);
  }
}

/**
 * One secret for each pair of account and provider, such as `norvane.byok.lin.qwen.v1`. Changing
 * any of these names would orphan what is already stored.
 */
const secretKey = (userId: string, providerId: AiProviderId) => `norvane.byok.${userId}.${providerId}.v1`;
/**
 * The profile saved last, whichever provider it is for.
 */
const currentKey = (userId: string) => `norvane.byok.profile.${userId}.v1`;
const providerKey = (userId: string, providerId: AiProviderId) => `norvane.byok.profile.${userId}.${providerId}.v1`;
const choiceKey = (userId: string) => `norvane.ai.engine-choice.${userId}.v1`;
const profileKeys = (userId: string, providerIds: readonly AiProviderId[]) => [
  currentKey(userId),
  ...providerIds.map((providerId) => providerKey(userId, providerId)),
];

/**
 * Provider and model id are required, and without them the entry is treated as absent. The other
 * fields get defaults, so a sparse entry such as `{ providerId, modelId }` still yields a whole
 * profile.
 */
function parseByokProfile(json: unknown): ByokProfile | null {
  if (!isRecord(json) || !isAiProviderId(json.providerId) || typeof json.modelId !== 'string') return null;
  return {
    providerId: json.providerId,
    modelId: json.modelId,
    capabilities: Array.isArray(json.capabilities) ? json.capabilities : ['chat'],
    maskedKey: typeof json.maskedKey === 'string' ? json.maskedKey : `${API_KEY_PREFIX}****`,
    updatedAt: typeof json.updatedAt === 'number' ? json.updatedAt : 0,
  };
}

/**
 * Own keys and what belongs to them, for each account. A key leaves the secure store only through `withByokApiKey`, for
 * the time of one call.
 */
export function createByokKeyStore({
  secure,
  store,
  now = Date.now,
}: {
  secure: SecureStore;
  store: KeyValueStore;
  now?: () => number;
}) {
  const storedValue = createStoredValue(store);
  const profileAt = (key: string) => storedValue({ key, decode: parseByokProfile });
  const currentProfile = (userId: string) => profileAt(currentKey(userId));
  const profileOf = (userId: string, providerId: AiProviderId) => profileAt(providerKey(userId, providerId));

  // Called before a key is stored or lent, so a device without secure storage fails with a clear
  // code.
  async function demandSecureStore() {
    if (!(await secure.available())) throw new ByokKeyStoreError('secure_store_unavailable');
  }

  /** Fails while any key is left: what cannot be deleted must not look deleted. */
  async function eraseKeys(userId: string, providerIds: readonly AiProviderId[]) {
    const names = providerIds.map((providerId) => secretKey(userId, providerId));
    // One refused removal does not stop the others, and its error is dropped here: reading the
    // names back below decides whether the deletion worked.
    await Promise.allSettled(names.map((name) => secure.remove(name)));
    const left = await Promise.all(names.map((name) => secure.get(name)));
    if (left.some((key) => key !== null)) throw new Error('byok_key_still_stored');
  }

  return {
    async saveByokCredential(
      userId: string,
      providerId: AiProviderId,
      apiKey: string,
      modelId: string,
      capabilities: AiModelCapability[],
    ): Promise<ByokProfile> {
      await demandSecureStore();
      // Pasted keys often carry spaces or a line break; the check, the mask and the stored value
      // all use the trimmed form.
      const key = apiKey.trim();
      if (!isPlausibleApiKey(providerId, key)) throw new ByokKeyStoreError('invalid_key');
      const name = secretKey(userId, providerId);
      const kept = profileOf(userId, providerId);
      // Has to be read before the writes below, because it is what a failed save restores.
      const [earlierKey, earlierProfile] = [await secure.get(name), await kept.read()];
      const profile = { providerId, modelId, capabilities, maskedKey: maskApiKey(key), updatedAt: now() };
      // The key goes in before its profile, so no profile is written for a key that the secure
      // store refused.
      await secure.set(name, key);
      try {
        await kept.write(profile);
        // Written last, so when this write fails the undoing need only cover the key and the
        // provider's own entry.
        await currentProfile(userId).write(profile);
      } catch (error) {
        // Nothing was saved, so the key in use stays the one that the profile describes.
        await Promise.allSettled([
          earlierKey === null ? secure.remove(name) : secure.set(name, earlierKey),
          earlierProfile === null ? kept.remove() : kept.write(earlierProfile),
        ]);
        // The caller gets the error of the write; failures while restoring are swallowed by
        // `allSettled`.
        throw error;
      }
      return profile;
    },

    readByokProfile: (userId: string) => currentProfile(userId).read(),

    /** The last profile of each provider, the one in use first, then the newest. */
    async readByokCredentialProfiles(userId: string, providerIds: readonly AiProviderId[]): Promise<ByokProfile[]> {
      const current = await currentProfile(userId).read();
      // Reading also writes: the current profile is copied to its provider's own entry, so it
      // survives when another provider becomes current. If this write fails, the listing fails.
      if (current) await profileOf(userId, current.providerId).write(current);
      const others = await Promise.all(providerIds.map((providerId) => profileOf(userId, providerId).read()));
      const newest = new Map<AiProviderId, ByokProfile>();
      for (const profile of [current, ...others]) {
        const held = profile && newest.get(profile.providerId);
        // Only a strictly newer profile replaces the one held. The current one comes first in the
        // loop, so it wins a tie.
        if (profile && (!held || profile.updatedAt > held.updatedAt)) newest.set(profile.providerId, profile);
      }
      const inUse = (profile: ByokProfile) => Number(profile.providerId === current?.providerId);
      // `inUse` gives 1 or 0, so the provider in use sorts first whatever its age; the rest run
      // from newest to oldest.
      return [...newest.values()].sort((a, b) => inUse(b) - inUse(a) || b.updatedAt - a.updatedAt);
    },

    async withByokApiKey<T>(userId: string, providerId: AiProviderId, action: (key: string) => T): Promise<Awaited<T>> {
      await demandSecureStore();
      const key = await secure.get(secretKey(userId, providerId));
      if (!key) throw new ByokKeyStoreError('not_configured');
      // Awaited here, so the promise settles only after the action has finished with the key.
      return await action(key);
    },

    eraseKeys,

    /** The profiles stay until every key is gone, so that a deletion that failed can be seen and repeated. */
    async clearByokCredentials(userId: string, providerIds: readonly AiProviderId[]) {
      // Throws while a key is left, and the profiles below are then not touched.
      await eraseKeys(userId, providerIds);
      await store.removeMany(profileKeys(userId, providerIds));
    },

    // A failed read, a missing entry or any value but `byok` means `platform`.
    readAiEngineChoice: async (userId: string): Promise<AiEngineChoice> =>
      (await store.get(choiceKey(userId)).catch(() => null)) === 'byok' ? 'byok' : 'platform',

    saveAiEngineChoice: (userId: string, choice: AiEngineChoice) => store.set(choiceKey(userId), choice),
  };
}

export type ByokKeyStore = ReturnType<typeof createByokKeyStore>;

export const byokKeyStore = createByokKeyStore({ secure: secureStore, store: keyValue });

/**
 * These can be taken off the object because they work through the closure and not through `this`.
 */
export const {
  saveByokCredential,
  readByokProfile,
  readByokCredentialProfiles,
  withByokApiKey,
  clearByokCredentials,
  readAiEngineChoice,
  saveAiEngineChoice,
} = byokKeyStore;

/**
 * Splits an account's data by where it lies: `keys` names the entries in the ordinary store,
 * `erase` removes the secrets from the secure store and fails if one remains.
 */
export const ownKeyData: AccountData = {
  name: 'own AI keys',
  keys: (userId) => [...profileKeys(userId, AI_PROVIDER_IDS), choiceKey(userId)],
  erase: (userId) => byokKeyStore.eraseKeys(userId, AI_PROVIDER_IDS),
};
