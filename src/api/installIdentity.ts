import { DEVICE_ID } from '@/contracts/deviceId';
import { onceUntilFailure } from '@/core/overlap';
import { random } from '@/native/random';
import { secureStore } from '@/native/secureStore';
import type { SecureStore } from '@/native/secureStore.types';

/** Names this installation of the app towards the server's sync. */
export type InstallDeviceIdentity = { deviceId: string; platform: 'android' };

const KEY = 'norvane.sync.installDeviceId.v1';

/** Made once and kept only in secure storage: without it there is no identity, never one in clear text. */
export function createInstallIdentity(store: SecureStore, newUuid: () => string) {
  return onceUntilFailure(async (): Promise<InstallDeviceIdentity> => {
    if (!(await store.available())) throw new Error('Secure storage is unavailable for the sync install identity');
    const stored = await store.get(KEY);
    if (stored !== null && DEVICE_ID.test(stored)) return { deviceId: stored, platform: 'android' };
    const deviceId = `install-${newUuid()}`;
    if (!DEVICE_ID.test(deviceId)) throw new Error('Failed to create a valid sync install identity');
    await store.set(KEY, deviceId);
    return { deviceId, platform: 'android' };
  });
}

export const getInstallDeviceIdentity = createInstallIdentity(secureStore, random.uuid);
