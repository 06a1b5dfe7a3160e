/*
 * Builds the answer once, when the routes are set up, and gives that same object and ETag to each
 * request; a client whose If-None-Match equals the ETag gets an empty 304 instead of the texts.
 */
import { sha256Hex } from '@/core/sha256';
import { APP_LEGAL_DOCUMENTS, BUNDLED_LEGAL_CONSENT_VERSION } from '@/legal/bundled';
import { LEGAL_DOCUMENT_TYPES, LEGAL_DOCUMENTS_ROUTE, type LegalDocumentsResponse } from '@/legal/format';
import type { Family } from '../family';

const publishedAt = (day: string) => `${day}T00:00:00.000Z`;

/** The texts as they are published: the same that the app brings along, until a server has newer wording. */
function published(): LegalDocumentsResponse {
  const documents = LEGAL_DOCUMENT_TYPES.map((type) => {
    const document = APP_LEGAL_DOCUMENTS[type];
    return {
      type,
      ...document,
      revision: 1,
      changeClass: 'editorial' as const,
      contentHash: sha256Hex(JSON.stringify(document)),
      publishedAt: publishedAt(document.updatedAt),
      note: '与应用内置文本一致',
    };
  });
  // These strings share one fixed form, so sorting them as text sorts them by time and the last is
  // the newest. With generatedAt taken from the documents and not from the clock, a restart with
  // unchanged texts keeps the ETag.
  const newest = documents
    .map((document) => document.publishedAt)
    .sort()
    .at(-1) as string;
  return { consentVersion: BUNDLED_LEGAL_CONSENT_VERSION, documents, generatedAt: newest };
}

export default {
  name: 'legal',
  routes(route) {
    const answer = published();
    const etag = `"${sha256Hex(JSON.stringify(answer)).slice(0, 32)}"`;
    route.open('GET', LEGAL_DOCUMENTS_ROUTE, ({ request, reply }) => {
      reply.headers({ ETag: etag, 'Cache-Control': 'no-cache' });
      return request.headers['if-none-match'] === etag ? reply.code(304).send() : answer;
    });
  },
} satisfies Family;
