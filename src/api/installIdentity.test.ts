/*
 * Checks the install identity against a store that holds one value in memory. The cases cover
 * parallel callers, a restart, an invalid stored id and a failed first attempt. A restart is
 * played by calling `createInstallIdentity` again on the same store.
 */
import { expect, it, vi } from 'vitest';
import { createInstallIdentity } from './installIdentity';

const UUID = '0d9b5f0e-2f0c-4d3c-9a53-0f7a8f2d1c11';

/**
 * The key is ignored, as one value is enough here. `available` and `set` are mocks so that a test
 * can make a check fail or count the writes.
 */
function secureStoreWith(value: string | null) {
  let held = value;
  return {
    available: vi.fn(async () => true),
    get: async () => held,
    set: vi.fn(async (_: string, next: string) => {
      held = next;
    }),
    remove: async () => {},
  };
}

it('makes one id for all callers of a fresh install, and finds it again after a restart', async () => {
  const store = secureStoreWith(null);
  const identity = createInstallIdentity(store, () => UUID);
  // The second call starts before the first has finished; without sharing, both would find the
  // store empty and write an id each.
  const [first, second] = await Promise.all([identity(), identity()]);
  expect(first).toEqual({ deviceId: `install-${UUID}`, platform: 'android' });
  expect(second).toEqual(first);
  expect(store.set).toHaveBeenCalledTimes(1);
  // The other generator would give a different id, so equality shows that this one came from the
  // store.
  expect(await createInstallIdentity(store, () => 'another-uuid-of-length')()).toEqual(first);
});

it('replaces an unusable id', async () => {
  expect((await createInstallIdentity(secureStoreWith('abc'), () => UUID)()).deviceId).toBe(`install-${UUID}`);
});

it('fails without secure storage, and tries again on the next call', async () => {
  const store = secureStoreWith(null);
  // Only the next check says false; after it the store is available again, so the second call
  // succeeds unless the first failure was kept.
  store.available.mockResolvedValueOnce(false);
  const identity = createInstallIdentity(store, () => UUID);
  await expect(identity()).rejects.toThrow('Secure storage is unavailable');
  await expect(identity()).resolves.toMatchObject({ platform: 'android' });
});
