/*
 * Decides for each legal document whether the built-in text or the server's copy is shown. The
 * consent version is compared first and for the answer as a whole: any difference leaves all
 * documents built-in and records why. With equal versions, each renderable server copy replaces
 * the built-in text of its type and the others stay. The result is a plain value; nothing is
 * stored here.
 */
import { APP_LEGAL_DOCUMENTS, BUNDLED_LEGAL_CONSENT_VERSION } from './bundled';
import {
  type AppLegalDocument,
  LEGAL_DOCUMENT_TYPES,
  type LegalDocumentsResponse,
  type LegalDocumentType,
} from './format';

export type ResolvedLegalDocument = AppLegalDocument & {
  origin: 'bundled' | 'remote';
  /**
   * Null for a built-in text, as is the note.
   */
  revision: number | null;
  note: string | null;
};

/** Why no copy of the server is in use. */
export type LegalRejection = 'no_remote' | 'consent_version_ahead' | 'consent_version_behind';

export type LegalDocumentResolution = {
  /** Always complete: a document without a usable copy from the server is the built-in one. */
  documents: Readonly<Record<LegalDocumentType, ResolvedLegalDocument>>;
  /**
   * True as soon as one document comes from the server; the others may still be built-in.
   */
  remoteAdopted: boolean;
  rejection: LegalRejection | null;
  /**
   * Kept even when the server's texts were refused, and null when there was no answer.
   */
  remoteConsentVersion: number | null;
};

const bundled = (type: LegalDocumentType): ResolvedLegalDocument => ({
  ...APP_LEGAL_DOCUMENTS[type],
  origin: 'bundled',
  revision: null,
  note: null,
});

/**
 * Built once and shared by each resolution that uses no server copy, so it must not be changed in
 * place.
 */
const BUNDLED = Object.fromEntries(LEGAL_DOCUMENT_TYPES.map((type) => [type, bundled(type)])) as Record<
  LegalDocumentType,
  ResolvedLegalDocument
>;

export function bundledLegalDocuments(
  rejection: LegalRejection = 'no_remote',
  remoteConsentVersion: number | null = null,
): LegalDocumentResolution {
  return { documents: BUNDLED, remoteAdopted: false, rejection, remoteConsentVersion };
}

/** Whether something would be left to read. */
function isRenderable({ title, summary, sections }: AppLegalDocument): boolean {
  // every() is true for an empty list, so the lengths are checked as well; otherwise a section
  // without paragraphs would pass.
  const hasText = (section: AppLegalDocument['sections'][number]) =>
    section.title !== '' && section.paragraphs.length > 0 && section.paragraphs.every((paragraph) => paragraph !== '');
  return title !== '' && summary !== '' && sections.length > 0 && sections.every(hasText);
}

/** Chooses the copy of each document. People only ever see texts of the consent version that their app carries. */
export function resolveLegalDocuments(
  response: LegalDocumentsResponse | null | undefined,
  consentVersion: number = BUNDLED_LEGAL_CONSENT_VERSION,
): LegalDocumentResolution {
  if (!response) return bundledLegalDocuments();
  const remoteConsentVersion = response.consentVersion;
  if (remoteConsentVersion > consentVersion) {
    return bundledLegalDocuments('consent_version_ahead', remoteConsentVersion);
  }
  if (remoteConsentVersion < consentVersion) {
    return bundledLegalDocuments('consent_version_behind', remoteConsentVersion);
  }
  const usable = response.documents.filter(isRenderable);
  // The versions agree here, yet no text can be used, so the reason is the same as without an
  // answer.
  if (usable.length === 0) return bundledLegalDocuments('no_remote', remoteConsentVersion);
  // A shallow copy, because writing to BUNDLED itself would put server texts into later built-in
  // resolutions.
  const documents = { ...BUNDLED };
  for (const { type, title, updatedAt, summary, sections, revision, note } of usable) {
    documents[type] = { title, updatedAt, summary, sections, origin: 'remote', revision, note };
  }
  return { documents, remoteAdopted: true, rejection: null, remoteConsentVersion };
}
