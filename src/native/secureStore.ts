/*
 * Keeps secrets through expo-secure-store.
 */
import * as Keychain from 'expo-secure-store';
import type { SecureStore } from './secureStore.types';

/**
 * Passed to every read, write and removal, so that they all work under the same access rule.
 */
const options = { keychainAccessible: Keychain.WHEN_UNLOCKED_THIS_DEVICE_ONLY };

export const secureStore: SecureStore = {
  available: () => Keychain.isAvailableAsync(),
  get: (key) => Keychain.getItemAsync(key, options),
  set: (key, value) => Keychain.setItemAsync(key, value, options),
  remove: (key) => Keychain.deleteItemAsync(key, options),
};
