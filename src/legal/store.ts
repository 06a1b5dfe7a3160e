/*
 * Holds the legal documents in use and keeps them current. It starts with the built-in texts,
 * takes up the cached answer on hydration and newer answers on refresh; both paths go through
 * publish, which resolves the answer and tells the listeners. The cache holds the server's answer
 * and not the resolution, so each start weighs it against the consent version of the running
 * build. Hydration should finish before the first refresh: otherwise the request lacks the cached
 * ETag, and a slow cache read could replace a newer answer.
 */
import { createEmitter } from '@/core/signals';
import { createStoredValue, type KeyValueStore } from '@/core/storage';
import { isRecord } from '@/core/text';
import { keyValue } from '@/native/keyValue';
import { type FetchLegalDocumentsOptions, fetchLegalDocuments } from './fetchLegalDocuments';
import { type LegalDocumentsResponse, type LegalDocumentType, parseLegalDocumentsResponse } from './format';
import { bundledLegalDocuments, type LegalDocumentResolution, resolveLegalDocuments } from './resolution';

const CACHE_KEY = 'zounpet.legal_documents_cache_v1';
const CACHE_VERSION = 1;
const ASK_AGAIN_AFTER_MS = 10 * 60_000;

type CacheRecord = { version: typeof CACHE_VERSION; etag: string | null; response: LegalDocumentsResponse };

const start = () => ({
  resolution: bundledLegalDocuments(),
  etag: null as string | null,
  /** When the last request ended, whatever came of it. */
  fetchedAt: 0,
  refreshing: null as Promise<LegalDocumentResolution> | null,
});

let state = start();
const resolutions = createEmitter<LegalDocumentResolution>();

export const getLegalDocumentResolution = (): LegalDocumentResolution => state.resolution;
export const getResolvedLegalDocument = (type: LegalDocumentType) => state.resolution.documents[type];
export const subscribeLegalDocumentResolution = resolutions.subscribe;

/** Back to the built-in documents, as in a new process. Listeners stay. */
export function resetLegalDocumentStore() {
  state = start();
}

/**
 * ETag and resolution change together, because a later 304 confirms whatever answer the ETag
 * belongs to. Listeners are told last and so find the new state in place.
 */
function publish(response: LegalDocumentsResponse, etag: string | null) {
  state.etag = etag;
  state.resolution = resolveLegalDocuments(response);
  resolutions.emit(state.resolution);
}

/**
 * A record of another version gives null, and a response that breaks the rules throws; hydration
 * treats both as no cache. Without an ETag the next request is unconditional.
 */
function decodeCache(record: unknown): CacheRecord | null {
  if (!isRecord(record) || record.version !== CACHE_VERSION) return null;
  const etag = typeof record.etag === 'string' ? record.etag : null;
  return { version: CACHE_VERSION, etag, response: parseLegalDocumentsResponse(record.response) };
}

const cacheIn = (storage: KeyValueStore) => createStoredValue(storage)({ key: CACHE_KEY, decode: decodeCache });

/** Takes up what an earlier run got from the server. */
export async function hydrateLegalDocumentsFromCache(storage = keyValue): Promise<LegalDocumentResolution> {
  const cached = await cacheIn(storage)
    .read()
    .catch(() => null);
  if (cached) publish(cached.response, cached.etag);
  return state.resolution;
}

export type RefreshLegalDocumentsOptions = Omit<FetchLegalDocumentsOptions, 'etag'> & {
  /** Asks also when the server was asked a moment ago. */
  force?: boolean;
  storage?: KeyValueStore;
  now?: () => number;
};

/** Looks for newer copies. A call while one is running joins it. */
export function refreshLegalDocuments({
  force = false,
  storage = keyValue,
  now = Date.now,
  ...transport
}: RefreshLegalDocumentsOptions = {}): Promise<LegalDocumentResolution> {
  // Comes before the look at age and force, so even a forced call joins, and its own options are
  // then not used.
  if (state.refreshing) return state.refreshing;
  // Zero means that no request has ended yet. An age of 9:59 minutes is still fresh, one of
  // exactly 10:00 is not.
  const fresh = state.fetchedAt > 0 && now() - state.fetchedAt < ASK_AGAIN_AFTER_MS;
  if (fresh && !force) return Promise.resolve(state.resolution);

  async function refresh() {
    const result = await fetchLegalDocuments({ ...transport, etag: state.etag });
    // Set before the result is examined, so that an unreachable server is not asked again on each
    // call.
    state.fetchedAt = now();
    // 'unchanged' and 'unavailable' skip this, and the caller gets the resolution already held.
    if (result.kind === 'documents') {
      const { etag, response } = result;
      publish(response, etag);
      // A failed write is swallowed: the new texts are already in use, and only the next start
      // lacks them.
      await cacheIn(storage)
        .write({ version: CACHE_VERSION, etag, response })
        .catch(() => {});
    }
    return state.resolution;
  }
  // Runs after the assignment below, since finally callbacks are asynchronous. Without it, later
  // calls would keep joining a finished request.
  const running = refresh().finally(() => {
    state.refreshing = null;
  });
  state.refreshing = running;
  return running;
}
