import { createStore, del, delMany, get, getMany, keys, set } from 'idb-keyval';
import type { KeyValueStore } from '@/core/storage';

const database = createStore('norvane', 'values');

/** The app's key-value store. Texts of several megabytes are fine. */
export const keyValue: KeyValueStore = {
  get: async (key) => (await get<string>(key, database)) ?? null,
  set: async (key, value) => set(key, value, database),
  remove: async (key) => del(key, database),
  keys: async () => keys<string>(database),
  getMany: async (wanted) => (await getMany<string>([...wanted], database)).map((value) => value ?? null),
  removeMany: async (unwanted) => delMany([...unwanted], database),
};
