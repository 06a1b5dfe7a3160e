import type { AppLegalDocument, LegalDocumentType } from './format';
import { complaints } from './texts/complaints';
import { disclaimer } from './texts/disclaimer';
import { privacy } from './texts/privacy';
import { terms } from './texts/terms';

/** Raise it with every change that people must consent to again. Texts of another version are never taken from the server. */
export const BUNDLED_LEGAL_CONSENT_VERSION = 8;

/** The documents that come with the app: complete, offline, and there before anyone has accepted anything. */
export const APP_LEGAL_DOCUMENTS: Readonly<Record<LegalDocumentType, AppLegalDocument>> = {
  terms,
  privacy,
  disclaimer,
  complaints,
};
