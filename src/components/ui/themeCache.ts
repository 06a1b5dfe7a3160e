/*
 * Keeps one small record per account in key-value storage: a theme id with a schema number and the
 * time of saving. Reading passes through `decode`, so a caller gets a known theme id or null,
 * while failed reads, writes and removals are swallowed. `lastKnownThemeData` gives the same key
 * to code that works with an account's stored data.
 */
import type { AccountData } from '@/core/account';
import { createStoredValue } from '@/core/storage';
import { isRecord } from '@/core/text';
import { keyValue } from '@/native/keyValue';
import { isKnownAppThemeId } from './skins';

const schema = 1;

/**
 * The id is trimmed first, so " lin " and "lin" share one record.
 */
export function appThemeCacheKey(accountId: string): string {
  return `norvane.app-theme.last-known.v1.${encodeURIComponent(accountId.trim())}`;
}

export const lastKnownThemeData: AccountData = {
  name: 'last-known theme',
  keys: (accountId) => [appThemeCacheKey(accountId)],
};

type LastKnownTheme = { schema: typeof schema; themeId: string; savedAt: number };

/**
 * Raising `schema` makes every record stored under the old number read as null, as does a theme id
 * that is no longer known.
 */
function decode(json: unknown): LastKnownTheme | null {
  if (!isRecord(json) || json.schema !== schema || !Number.isFinite(json.savedAt)) return null;
  return typeof json.themeId === 'string' && isKnownAppThemeId(json.themeId) ? (json as LastKnownTheme) : null;
}

/** The theme that each account was last seen with. It only saves a moment of wrong colours, so no failure matters. */
export function createThemeCache(store = keyValue, now = Date.now) {
  const storedValue = createStoredValue(store);
  const record = (accountId: string) => storedValue({ key: appThemeCacheKey(accountId), decode });
  return {
    async readLastKnownAppTheme(accountId: string): Promise<string | null> {
      const found = await record(accountId)
        .read()
        .catch(() => null);
      return found?.themeId ?? null;
    },
    async saveLastKnownAppTheme(accountId: string, themeId: string): Promise<void> {
      // An unknown id leaves the earlier record as it was.
      if (!isKnownAppThemeId(themeId)) return;
      await record(accountId)
        .write({ schema, themeId, savedAt: now() })
        .catch(() => {});
    },
    async clearLastKnownAppTheme(accountId: string): Promise<void> {
      await record(accountId)
        .remove()
        .catch(() => {});
    },
  };
}

export const { readLastKnownAppTheme, saveLastKnownAppTheme, clearLastKnownAppTheme } = createThemeCache();
