import Storage from 'expo-sqlite/kv-store';
import type { KeyValueStore } from '@/core/storage';

/** The app's key-value store. Texts of several megabytes are fine. */
export const keyValue: KeyValueStore = {
  get: (key) => Storage.getItemAsync(key),
  set: (key, value) => Storage.setItemAsync(key, value),
  remove: async (key) => void (await Storage.removeItemAsync(key)),
  keys: () => Storage.getAllKeysAsync(),
  async getMany(keys) {
    const found = new Map(await Storage.multiGet([...keys]));
    return keys.map((key) => found.get(key) ?? null);
  },
  removeMany: (keys) => Storage.multiRemove([...keys]),
};
