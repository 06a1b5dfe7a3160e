/*
 * Runs the legal document store against a local HTTP server and a key-value store in memory. The
 * server answers from two variables that the tests change, published and failing, and the clock is
 * a number that they move by hand. The store keeps its state in the module, so it is reset before
 * each test; a restart is imitated by the same reset followed by reading the cache.
 */
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { sendJson, startTestServer } from '@/api/testServer';
import { createMemoryStore } from '@/core/storage';
import { APP_LEGAL_DOCUMENTS } from './bundled';
import type { LegalDocumentsResponse } from './format';
import { legalAnswer, publishedDocument } from './sampleAnswer';
import {
  getLegalDocumentResolution,
  getResolvedLegalDocument,
  hydrateLegalDocumentsFromCache,
  refreshLegalDocuments,
  resetLegalDocumentStore,
} from './store';

/**
 * Repeated here because the store does not export it; the two must stay equal.
 */
const CACHE_KEY = 'zounpet.legal_documents_cache_v1';
const MINUTE = 60_000;

let server: Awaited<ReturnType<typeof startTestServer>>;
let published: LegalDocumentsResponse;
let failing: boolean;
let clock: number;
let storage: ReturnType<typeof createMemoryStore>;

/**
 * Changes with the first document's revision or the consent version, and then the server sends a
 * full answer instead of a 304. For the sample it is "revision-3-of-8", quotes included.
 */
const etagOf = () => `"revision-${published.documents[0]?.revision}-of-${published.consentVersion}"`;
/**
 * The slashes at the end of the base URL must be gone before the route is added; the first test
 * checks the resulting path.
 */
const refresh = (force = false) =>
  refreshLegalDocuments({ force, storage, now: () => clock, baseUrl: `${server.url}//` });
const restart = async () => {
  resetLegalDocumentStore();
  return hydrateLegalDocumentsFromCache(storage);
};

beforeEach(async () => {
  published = legalAnswer();
  failing = false;
  clock = Date.parse('2026-10-01T08:00:00Z');
  storage = createMemoryStore();
  resetLegalDocumentStore();
  server = await startTestServer((response, { headers }) => {
    if (failing) response.writeHead(503).end();
    else if (headers['if-none-match'] === etagOf()) response.writeHead(304).end();
    else sendJson(response, 200, published, { ETag: etagOf() });
  });
});
afterEach(() => server.close());

describe('legal documents', () => {
  it('take corrected texts from the server, document by document, and keep them for the next start', async () => {
    const resolution = await refresh();
    expect(server.seen[0].url).toBe('/legal/documents');
    expect(server.seen[0].headers).not.toHaveProperty('authorization');
    expect(resolution).toMatchObject({ remoteAdopted: true, rejection: null, remoteConsentVersion: 8 });
    expect(getResolvedLegalDocument('privacy')).toMatchObject({ origin: 'remote', revision: 3, note: '订正' });
    expect(getResolvedLegalDocument('terms')).toMatchObject({ ...APP_LEGAL_DOCUMENTS.terms, origin: 'bundled' });

    expect(await restart()).toEqual(resolution);
    const cached = await storage.get(CACHE_KEY);
    // The reset cleared the time of the last request, so this one goes out without force. It
    // carries the ETag from the cache, gets a 304, and leaves both resolution and cache as they
    // were.
    expect(await refresh()).toEqual(resolution);
    expect(server.seen[1].headers['if-none-match']).toBe(etagOf());
    expect(await storage.get(CACHE_KEY)).toBe(cached);
  });

  it('stay those that the user agreed to when the server holds texts of another consent version', async () => {
    for (const [consentVersion, rejection] of [
      [9, 'consent_version_ahead'],
      [7, 'consent_version_behind'],
    ] as const) {
      // In the second round the store still holds the ETag of version 9, which does not match
      // version 7, so a full answer comes again.
      published = legalAnswer({ consentVersion });
      expect(await refresh(true)).toMatchObject({ rejection, remoteConsentVersion: consentVersion });
      // The refused answer was cached too, so the restart reaches the same rejection without the
      // server.
      expect(await restart()).toMatchObject({ rejection, remoteAdopted: false });
      expect(getResolvedLegalDocument('privacy').origin).toBe('bundled');
    }
  });

  it('are asked for again after ten minutes, or at once when someone opens one', async () => {
    failing = true;
    await refresh();
    // One second short of the ten minutes: a failed request starts the wait as well.
    clock += 10 * MINUTE - 1000;
    await refresh();
    expect(server.seen).toHaveLength(1);
    failing = false;
    // The second call joins the first, which is why both results are one object and only one
    // request is added.
    const [first, second] = await Promise.all([refresh(true), refresh(true)]);
    expect(second).toBe(first);
    expect(server.seen).toHaveLength(2);
    clock += 10 * MINUTE;
    await refresh();
    expect(server.seen).toHaveLength(3);
  });

  it('survive a server that is away or talks nonsense', async () => {
    const before = getLegalDocumentResolution();
    failing = true;
    // toBe compares identity: after a failure the resolution is not even rebuilt.
    expect(await refresh(true)).toBe(before);
    failing = false;
    // This answer arrives with status 200, but the parser refuses a document without sections, so
    // it counts as unavailable.
    published = { ...legalAnswer(), documents: [publishedDocument('privacy', { sections: [] })] };
    expect(await refresh(true)).toBe(before);
    await server.close();
    expect(await refresh(true)).toBe(before);
    expect(await storage.get(CACHE_KEY)).toBeNull();
  });

  it('ignore a cache that cannot be trusted', async () => {
    const record = (changes: object) => JSON.stringify({ version: 1, etag: null, response: legalAnswer(), ...changes });
    const broken = legalAnswer({ documents: [publishedDocument('privacy', { title: '' })] });
    // In turn: empty text, broken JSON, JSON that is no object, another cache version, and a
    // response that the parser refuses.
    for (const text of ['', '{', 'null', record({ version: 2 }), record({ response: broken })]) {
      await storage.set(CACHE_KEY, text);
      expect(await restart()).toMatchObject({ remoteAdopted: false, rejection: 'no_remote' });
    }
    // The unchanged record is taken up, which proves that the cases above fail through their
    // changes and not through the record's form.
    await storage.set(CACHE_KEY, record({}));
    expect(await restart()).toMatchObject({ remoteAdopted: true });
  });
});
