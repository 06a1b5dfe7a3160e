/*
 * Loads the pet catalog for an account and keeps the last valid one in memory and on the device. A
 * load first looks up the known copy, serves it if this session fetched it recently, and otherwise
 * asks the server. A valid answer replaces both copies; a failed request or a malformed answer
 * falls back to the known copy as read-only. Records are kept per account, and a device record
 * never passes as fresh, however recent its time is.
 */
import { api } from '@/api';
import type { PetCatalog } from '@/contracts/pet';
import type { AccountData } from '@/core/account';
import { createStoredValue, type KeyValueStore } from '@/core/storage';
import { isRecord } from '@/core/text';
import { keyValue } from '@/native/keyValue';

/**
 * `decode` refuses a record with any other number, so raising this drops what is stored.
 */
const SCHEMA = 1;
const FRESH_MS = 5 * 60 * 1000;
const KEY_PREFIX = 'norvane.pet.catalog.v2.';

type StoredPetCatalog = { schema: typeof SCHEMA; savedAt: number; catalog: PetCatalog };

export type PetCatalogLoadResult = {
  catalog: PetCatalog;
  /** The server could not be reached: the pet can be looked at, but nothing bought, worn or begun. */
  readOnly: boolean;
  source: 'memory' | 'network' | 'last_known';
};

export type PetCatalogLoadOptions = { forceRefresh?: boolean };

const catalogKey = (userId: string) => KEY_PREFIX + encodeURIComponent(userId);

/**
 * Trimmed as in the loader, so that both arrive at the same key.
 */
export const petCatalogData: AccountData = { name: 'pet catalog', keys: (accountId) => [catalogKey(accountId.trim())] };

/**
 * Checks that the four lists exist, not what is in them; `policy` and `studyByEducation` may be
 * missing.
 */
const isCatalog = (value: unknown): value is PetCatalog =>
  isRecord(value) && ['jobs', 'foods', 'toys', 'skins'].every((list) => Array.isArray(value[list]));

function decode(value: unknown): StoredPetCatalog | null {
  if (!isRecord(value) || value.schema !== SCHEMA || !Number.isFinite(value.savedAt)) return null;
  return isCatalog(value.catalog) ? (value as StoredPetCatalog) : null;
}

export function createPetCatalogRepository({
  store = keyValue,
  fetchCatalog = api.getCatalog,
  now = Date.now,
}: {
  store?: KeyValueStore;
  fetchCatalog?: (token: string) => Promise<unknown>;
  now?: () => number;
} = {}) {
  const storedValue = createStoredValue(store);
  const stored = (key: string) => storedValue({ key, decode });
  const records = new Map<string, StoredPetCatalog>();
  /** Only these may be served without a request: the others were read from the device. */
  const fetched = new Set<string>();

  async function lastKnown(key: string): Promise<StoredPetCatalog | null> {
    // A failed read counts as no record, so the load can still go on to the server.
    const record =
      records.get(key) ??
      (await stored(key)
        .read()
        .catch(() => null));
    // Looks again after the wait, as a fetch may have stored a newer record meanwhile that must
    // not be overwritten.
    if (record && !records.has(key)) records.set(key, record);
    return record;
  }

  async function keep(key: string, catalog: PetCatalog) {
    const record: StoredPetCatalog = { schema: SCHEMA, savedAt: now(), catalog };
    records.set(key, record);
    fetched.add(key);
    // A failed write is ignored: the catalog is already in memory, and the load should still
    // report the server's answer.
    await stored(key)
      .write(record)
      .catch(() => {});
  }

  /** The catalog of an account: at most five minutes old, or the last one known while the server is out of reach. */
  return async function loadPetCatalog(
    token: string,
    userId: string | number | null | undefined,
    { forceRefresh = false }: PetCatalogLoadOptions = {},
  ): Promise<PetCatalogLoadResult> {
    const account = String(userId ?? '').trim();
    // Without an account the key is empty: nothing is read or kept, and each call goes to the
    // server.
    const key = account && catalogKey(account);
    // Read even for a forced refresh, because the fallback below needs it.
    const known = key ? await lastKnown(key) : null;
    if (!forceRefresh && known && fetched.has(key) && now() - known.savedAt <= FRESH_MS) {
      return { catalog: known.catalog, readOnly: false, source: 'memory' };
    }
    try {
      const catalog = await fetchCatalog(token);
      // Thrown inside the `try`, so a malformed answer is handled like a failed request.
      if (!isCatalog(catalog)) throw new Error('pet_catalog_invalid');
      if (key) await keep(key, catalog);
      return { catalog, readOnly: false, source: 'network' };
    } catch (error) {
      if (!known) throw error;
      return { catalog: known.catalog, readOnly: true, source: 'last_known' };
    }
  };
}

/**
 * One shared instance, so its importers use the same memory and freshness.
 */
export const loadPetCatalog = createPetCatalogRepository();
