import { DEFAULT_API_URL, RETIRED_API_URL, withoutEndSlashes } from '@/core/hosts';
import type { KeyValueStore } from '@/core/storage';
import { keyValue } from '@/native/keyValue';

const STORED_KEY = 'zounpet.api_base_url';

export type BaseUrls = {
  /** The address in use. Read it at the moment of each request. */
  current(): string;
  fallbacks(): readonly string[];
  /** The current address, then each fallback that differs from it. */
  toTry(): string[];
  /** Takes up the address that an earlier run found to answer. Never fails. */
  load(): Promise<string>;
  /** Makes this the current address at once and remembers it for the next run. */
  adopt(url: string): Promise<void>;
};

export function createBaseUrls(
  store: KeyValueStore,
  { defaultUrl, retiredUrl }: { defaultUrl: string; retiredUrl: string },
): BaseUrls {
  let current = defaultUrl;
  const fallbacks = [defaultUrl];

  async function adopt(url: string) {
    const clean = withoutEndSlashes(url);
    if (!clean) return;
    current = clean;
    await store.set(STORED_KEY, clean);
  }

  return {
    current: () => current,
    fallbacks: () => fallbacks,
    toTry: () => [current, ...fallbacks.filter((url) => url !== current)],
    adopt,
    async load() {
      try {
        const stored = withoutEndSlashes((await store.get(STORED_KEY)) ?? '');
        if (stored && stored === retiredUrl) await adopt(defaultUrl);
        else if (stored) current = stored;
      } catch {
        // The address in use stays; it is tried again at the next start.
      }
      return current;
    },
  };
}

export const baseUrls = createBaseUrls(keyValue, { defaultUrl: DEFAULT_API_URL, retiredUrl: RETIRED_API_URL });

export const getApiBaseUrl = baseUrls.current;
export const getFallbackApiUrls = baseUrls.fallbacks;
export const loadApiBaseUrl = baseUrls.load;
export const setApiBaseUrl = baseUrls.adopt;
