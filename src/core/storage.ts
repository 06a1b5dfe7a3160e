import { queueOf } from './queue';

/** The phone's key-value store, as every subject sees it. */
export interface KeyValueStore {
  get(key: string): Promise<string | null>;
  set(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
  keys(): Promise<string[]>;
  getMany(keys: readonly string[]): Promise<(string | null)[]>;
  removeMany(keys: readonly string[]): Promise<void>;
}

export type StoredValue<T> = {
  read(): Promise<T | null>;
  write(value: T): Promise<void>;
  /**
   * Reads, changes and writes with nothing in between, and gives back what is kept. Lists and records need it: two
   * changes at once would lose one otherwise. Null removes the value.
   */
  update(change: (held: T | null) => T | null): Promise<T | null>;
  remove(): Promise<void>;
};

export type StoredValueOptions<T> = {
  key: string;
  /** Turns parsed JSON into the value, or into null when it is not one. */
  decode(json: unknown): T | null;
};

/** Tolerant values of one store: bad data is absent, writes happen in order. A store that fails still throws. */
export function createStoredValue(store: KeyValueStore) {
  const queue = queueOf(store);
  return function storedValue<T>({ key, decode }: StoredValueOptions<T>): StoredValue<T> {
    async function read() {
      const text = await store.get(key);
      if (text === null) return null;
      try {
        return decode(JSON.parse(text));
      } catch {
        return null;
      }
    }
    const write = (value: T) => store.set(key, JSON.stringify(value));
    return {
      read: () => queue(key, read),
      write: (value) => queue(key, () => write(value)),
      update: (change) =>
        queue(key, async () => {
          const value = change(await read());
          await (value === null ? store.remove(key) : write(value));
          return value;
        }),
      remove: () => queue(key, () => store.remove(key)),
    };
  };
}

/** A store that forgets everything with the process: for tests and for places without a real one. */
export function createMemoryStore(entries: Record<string, string> = {}): KeyValueStore {
  const held = new Map(Object.entries(entries));
  return {
    get: async (key) => held.get(key) ?? null,
    set: async (key, value) => void held.set(key, value),
    remove: async (key) => void held.delete(key),
    keys: async () => [...held.keys()],
    getMany: async (keys) => keys.map((key) => held.get(key) ?? null),
    removeMany: async (keys) => {
      for (const key of keys) held.delete(key);
    },
  };
}
