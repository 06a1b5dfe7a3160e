import { createStore, del, get, set, update } from 'idb-keyval';
import { utf8Bytes, utf8Text } from '@/core/bytes';
import { onceUntilFailure } from '@/core/overlap';
import type { SecureStore } from './secureStore.types';

type Sealed = { iv: Uint8Array<ArrayBuffer>; data: ArrayBuffer };

const keys = createStore('norvane-secret-key', 'keys');
const secrets = createStore('norvane-secrets', 'values');

/** Browsers offer these only to pages that came over a safe connection. */
const canSeal = () => typeof globalThis.crypto?.subtle?.encrypt === 'function' && typeof indexedDB !== 'undefined';

/** The key never leaves the browser's own keeping: scripts may use it, not read it. */
const sealingKey = onceUntilFailure(async (): Promise<CryptoKey> => {
  if (!canSeal()) throw new Error('Secure storage is unavailable');
  const fresh = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt']);
  // Another tab may have been first.
  await update<CryptoKey>('v1', (kept) => kept ?? fresh, keys);
  const kept = await get<CryptoKey>('v1', keys);
  if (!kept) throw new Error('Secure storage is unavailable');
  return kept;
});

/** Bound to its name, so that one secret cannot be passed off as another. */
const sealing = (key: string, iv: Uint8Array<ArrayBuffer>) => ({ name: 'AES-GCM', iv, additionalData: utf8Bytes(key) });

export const secureStore: SecureStore = {
  available: () =>
    sealingKey().then(
      () => true,
      () => false,
    ),
  async get(key) {
    const sealer = await sealingKey();
    const sealed = await get<Sealed>(key, secrets);
    if (!sealed) return null;
    try {
      return utf8Text(new Uint8Array(await crypto.subtle.decrypt(sealing(key, sealed.iv), sealer, sealed.data)));
    } catch {
      return null;
    }
  },
  async set(key, value) {
    const sealer = await sealingKey();
    const iv = crypto.getRandomValues(new Uint8Array(12));
    const data = await crypto.subtle.encrypt(sealing(key, iv), sealer, utf8Bytes(value));
    await set(key, { iv, data } satisfies Sealed, secrets);
  },
  async remove(key) {
    await sealingKey();
    await del(key, secrets);
  },
};
