import { getApiBaseUrl } from '@/api/baseUrls';
import { withTimeout } from '@/core/clock';
import { withoutEndSlashes } from '@/core/hosts';
import { LEGAL_DOCUMENTS_ROUTE, type LegalDocumentsResponse, parseLegalDocumentsResponse } from './format';

const TIMEOUT_MS = 8000;

export type LegalDocumentFetchResult =
  | { kind: 'documents'; response: LegalDocumentsResponse; etag: string | null }
  | { kind: 'unchanged' }
  | { kind: 'unavailable'; reason: 'network' | 'http' | 'malformed' };

export type FetchLegalDocumentsOptions = {
  /** How long the server may take to begin its answer; reading it takes as long as it takes. */
  timeoutMs?: number;
  etag?: string | null;
  baseUrl?: string;
  fetch?: typeof globalThis.fetch;
};

/**
 * Asks the server for its copies. Never fails. It does not go through the API client on purpose: it runs before the
 * privacy notice is accepted and so says nothing about the account or the phone.
 */
export async function fetchLegalDocuments({
  timeoutMs = TIMEOUT_MS,
  etag = null,
  baseUrl = getApiBaseUrl(),
  fetch = globalThis.fetch,
}: FetchLegalDocumentsOptions = {}): Promise<LegalDocumentFetchResult> {
  const url = `${withoutEndSlashes(baseUrl)}${LEGAL_DOCUMENTS_ROUTE}`;
  const headers = { Accept: 'application/json', ...(etag && { 'If-None-Match': etag }) };
  const answer = await withTimeout(timeoutMs, (signal) => fetch(url, { headers, signal })).catch(() => null);
  if (!answer) return { kind: 'unavailable', reason: 'network' };
  if (answer.status === 304) return { kind: 'unchanged' };
  if (!answer.ok) return { kind: 'unavailable', reason: 'http' };
  try {
    const response = parseLegalDocumentsResponse(await answer.json());
    return { kind: 'documents', response, etag: answer.headers.get('ETag') };
  } catch {
    return { kind: 'unavailable', reason: 'malformed' };
  }
}
