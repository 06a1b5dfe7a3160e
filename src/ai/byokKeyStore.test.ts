/*
 * Drives the key store and the runtime together over in-memory stores, with switches that make the
 * device refuse chosen operations. `setUp` builds a fresh set for each test: a vault for secrets,
 * an ordinary store for profiles and choices, and a runtime over both. The tests flip a switch,
 * act, and then look into the raw stores as well as at the returned values, so a key left behind
 * or written to the wrong place shows up. The last group overlaps two loads to check that the
 * account signed in last decides what is seen.
 */
import { describe, expect, it } from 'vitest';
import { AI_PROVIDER_IDS, API_KEY_PREFIX } from '@/contracts/aiProviderCatalog';
import { createMemoryStore } from '@/core/storage';
import type { SecureStore } from '@/native/secureStore.types';
import { createByokKeyStore } from './byokKeyStore';
import { createByokRuntime } from './byokRuntime';

const KEY = `${API_KEY_PREFIX}abcdefghijklmnop1234`;
/**
 * Differs from `KEY` in its last four characters, the part that stays visible in a masked key.
 */
const OTHER_KEY = `${API_KEY_PREFIX}abcdefghijklmnop9999`;

function setUp(entries: Record<string, string> = {}) {
  const vault = createMemoryStore();
  const store = createMemoryStore(entries);
  /** What the device refuses to do. */
  const refuses = { available: false, remove: false, write: '' };
  const refuse = (refused: boolean) => {
    if (refused) throw new Error('the device refuses');
  };
  const secure: SecureStore = {
    // The switch is inverted: `refuses.available = true` means that the secure store reports
    // itself as absent.
    available: async () => !refuses.available,
    get: vault.get,
    set: vault.set,
    async remove(key) {
      // Throws before the vault is touched, so a refused removal leaves the key where it was.
      refuse(refuses.remove);
      await vault.remove(key);
    },
  };
  const failing = {
    ...store,
    async set(key: string, value: string) {
      // Only the entry named in `refuses.write` fails, which lets a save break between its two
      // profile writes.
      refuse(key === refuses.write);
      await store.set(key, value);
    },
  };
  // Each reading is one higher than the last, so a later save counts as newer without real time
  // passing.
  let now = 100;
  const keys = createByokKeyStore({ secure, store: failing, now: () => now++ });
  return { keys, vault, store, refuses, runtime: createByokRuntime(keys) };
}

/**
 * All values of the ordinary store as one string, to search for a key that must not be there.
 */
const inPlain = async (store: ReturnType<typeof createMemoryStore>) =>
  JSON.stringify(await store.getMany(await store.keys()));

describe('a key', () => {
  it('is kept trimmed in the secure store alone, and lent for one call', async () => {
    const { keys, store } = setUp();
    const profile = await keys.saveByokCredential('lin', 'qwen', ` ${KEY}\n`, 'qwen-plus', ['chat']);
    expect(profile).toMatchObject({ providerId: 'qwen', modelId: 'qwen-plus', maskedKey: `${API_KEY_PREFIX}****1234` });
    expect(await keys.readByokProfile('lin')).toEqual(profile);
    expect(await keys.withByokApiKey('lin', 'qwen', (key) => key)).toBe(KEY);
    expect(await inPlain(store)).not.toContain(KEY);
    // Keys are looked up by account, so a second account finds nothing for the same provider.
    await expect(keys.withByokApiKey('zhou', 'qwen', (key) => key)).rejects.toThrow('not_configured');
  });

  it('is kept nowhere without a secure store or with a wrong form', async () => {
    const { keys, vault, store, refuses } = setUp();
    const save = (key: string) => keys.saveByokCredential('lin', 'qwen', key, 'qwen-plus', ['chat']);
    await expect(save('password')).rejects.toThrow('invalid_key');
    refuses.available = true;
    await expect(save(KEY)).rejects.toThrow('secure_store_unavailable');
    expect([await vault.keys(), await store.keys()]).toEqual([[], []]);
  });

  it('gives way to the earlier one when its profile cannot be written', async () => {
    const { keys, vault, refuses } = setUp();
    // This is the entry written last in a save. By then the key and the provider's own profile are
    // already stored, so both have to be undone.
    refuses.write = 'norvane.byok.profile.lin.v1';
    const save = (key: string) => keys.saveByokCredential('lin', 'qwen', key, 'qwen-plus', ['chat']);
    await expect(save(KEY)).rejects.toThrow();
    // There was no earlier key, so undoing the save means removing the new one.
    expect(await vault.keys()).toEqual([]);

    refuses.write = '';
    const kept = await save(KEY);
    refuses.write = 'norvane.byok.profile.lin.v1';
    await expect(save(OTHER_KEY)).rejects.toThrow();
    // Here an earlier key existed and has to be put back, not merely the new one removed.
    expect(await keys.withByokApiKey('lin', 'qwen', (key) => key)).toBe(KEY);
    expect(await keys.readByokCredentialProfiles('lin', AI_PROVIDER_IDS)).toEqual([kept]);
  });

  it('that cannot be deleted does not look deleted', async () => {
    const { keys, runtime, store, refuses } = setUp();
    await runtime.load('lin');
    runtime.setProfile(await keys.saveByokCredential('lin', 'qwen', KEY, 'qwen-plus', ['chat']));
    refuses.remove = true;
    expect(await runtime.clear('lin')).toBe(false);
    // The profile has to stay visible, or the user would take the key for deleted and not try
    // again.
    expect(runtime.get().profile?.modelId).toBe('qwen-plus');
    refuses.remove = false;
    expect(await runtime.clear('lin')).toBe(true);
    expect(runtime.get().profile).toBeNull();
    expect(await store.keys()).toEqual([]);
  });
});

it('reads profiles of every age, and none that is not one', async () => {
  const profile = (fields: object) => JSON.stringify({ modelId: 'm', ...fields });
  // Builds both kinds of name: an empty part gives the current profile, while `deepseek.` gives
  // `norvane.byok.profile.lin.deepseek.v1`.
  const at = (provider: string) => `norvane.byok.profile.lin.${provider}v1`;
  const { keys } = setUp({
    [at('')]: profile({ providerId: 'qwen', updatedAt: 200 }),
    [at('deepseek.')]: profile({ providerId: 'deepseek', updatedAt: 300 }),
    [at('kimi.')]: profile({ providerId: 'kimi', updatedAt: 100 }),
    'norvane.byok.profile.zhou.v1': profile({ providerId: 'other' }),
    'norvane.byok.profile.wu.v1': profile({ providerId: 'qwen', modelId: 7 }),
  });
  const listed = await keys.readByokCredentialProfiles('lin', AI_PROVIDER_IDS);
  // The provider in use leads although its 200 is older than 300; the others follow by age, 300
  // before 100.
  expect(listed.map(({ providerId }) => providerId)).toEqual(['qwen', 'deepseek', 'kimi']);
  expect(listed[0]).toMatchObject({ capabilities: ['chat'], maskedKey: `${API_KEY_PREFIX}****` });
  // An unknown provider and a model id that is a number both make the entry count as absent.
  expect([await keys.readByokProfile('zhou'), await keys.readByokProfile('wu')]).toEqual([null, null]);
});

describe('the account that is signed in', () => {
  it('sees its own key and choice, whatever ends late', async () => {
    const { keys, runtime } = setUp();
    const ofLin = await keys.saveByokCredential('lin', 'qwen', KEY, 'qwen-plus', ['chat']);
    await keys.saveAiEngineChoice('lin', 'byok');

    // Left unawaited on purpose: the load for the second account starts while this one is still
    // reading, and its late result must be dropped.
    const late = runtime.load('lin');
    await runtime.load('zhou');
    await late;
    expect(runtime.get()).toEqual({ profile: null, loaded: true, engineChoice: 'platform' });

    // A page of the account before finishes its work.
    runtime.setProfile(ofLin, 'lin');
    // The choice is still stored for the account it belongs to, but not shown to the one signed
    // in.
    await runtime.setEngineChoice('lin', 'byok');
    expect(runtime.get()).toEqual({ profile: null, loaded: true, engineChoice: 'platform' });

    await runtime.load('lin');
    expect(runtime.get()).toEqual({ profile: ofLin, loaded: true, engineChoice: 'byok' });
    // With nobody signed in there is nothing to read, so `loaded` is true at once.
    await runtime.load(null);
    expect(runtime.get()).toEqual({ profile: null, loaded: true, engineChoice: 'platform' });
  });

  it('keeps its choice when a new one cannot be written', async () => {
    const { runtime, refuses } = setUp();
    await runtime.load('lin');
    refuses.write = 'norvane.ai.engine-choice.lin.v1';
    // The runtime writes before it publishes, so a failed write leaves the visible choice alone.
    await expect(runtime.setEngineChoice('lin', 'byok')).rejects.toThrow();
    expect(runtime.get().engineChoice).toBe('platform');
  });
});
