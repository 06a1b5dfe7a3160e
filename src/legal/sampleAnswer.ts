/*
 * Builds valid server documents and answers for tests. Changes are spread over the top level only,
 * so a given list replaces the sample's list whole.
 */
import type { LegalDocumentsResponse, LegalDocumentType, RemoteLegalDocument } from './format';

/** For tests: a document as the server publishes it. */
export const publishedDocument = (
  type: LegalDocumentType,
  changes: Partial<RemoteLegalDocument> = {},
): RemoteLegalDocument => ({
  type,
  title: '澄屿隐私政策',
  updatedAt: '2026-09-20',
  summary: '订正了两处错字。',
  sections: [{ title: '1. 范围', paragraphs: ['第一段。', ' 第二段，前后的空格保留。 '] }],
  revision: 3,
  changeClass: 'editorial',
  contentHash: 'a1'.repeat(32),
  publishedAt: '2026-09-20T08:00:00.000Z',
  note: '订正',
  ...changes,
});

/**
 * The consent version must equal the bundled one, or tests that expect the server's text to be
 * adopted fail.
 */
export const legalAnswer = (changes: Partial<LegalDocumentsResponse> = {}): LegalDocumentsResponse => ({
  consentVersion: 8,
  documents: [publishedDocument('privacy')],
  generatedAt: '2026-09-20T08:00:00.000Z',
  ...changes,
});
