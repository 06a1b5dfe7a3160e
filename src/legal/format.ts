import { type ContractIssue, contractIssue } from '@/contracts/issues';
import { contract, isIntegerIn, listOf, mapped, objectOnly, type Reader, recordIn, rule } from '@/contracts/reading';
import { isRecord } from '@/core/text';

export const LEGAL_DOCUMENTS_ROUTE = '/legal/documents';

/** User agreement, privacy policy, usage notes, complaints notice; always in this order. */
export const LEGAL_DOCUMENT_TYPES = ['terms', 'privacy', 'disclaimer', 'complaints'] as const;
export type LegalDocumentType = (typeof LEGAL_DOCUMENT_TYPES)[number];

/**
 * An editorial change corrects or rewords and may come from the server at any time. A substantive one needs everybody's
 * consent again, so it comes only with a new build that carries a new consent version.
 */
export const LEGAL_CHANGE_CLASSES = ['editorial', 'substantive'] as const;

export const LEGAL_MAX_SECTIONS = 40;
export const LEGAL_MAX_PARAGRAPHS_PER_SECTION = 80;
export const LEGAL_MAX_PARAGRAPH_LENGTH = 4000;
export const LEGAL_MAX_TITLE_LENGTH = 120;
export const LEGAL_MAX_SUMMARY_LENGTH = 2000;
export const LEGAL_MAX_NOTE_LENGTH = 500;

export type LegalDocumentSection = {
  /** Begins with its number, as in "1. "; every display leaves that out and counts by itself. */
  title: string;
  paragraphs: string[];
};

export type AppLegalDocument = {
  title: string;
  /** The day on which the text last changed, YYYY-MM-DD. */
  updatedAt: string;
  summary: string;
  sections: LegalDocumentSection[];
};

export type RemoteLegalDocument = AppLegalDocument & {
  type: LegalDocumentType;
  revision: number;
  changeClass: 'editorial';
  contentHash: string;
  publishedAt: string;
  note: string;
};

export type LegalDocumentsResponse = {
  consentVersion: number;
  documents: RemoteLegalDocument[];
  generatedAt: string;
};

// biome-ignore lint/suspicious/noControlCharactersInRegex: control characters are what is looked for
const hasControlCharacter = (text: string) => /[\u0000-\u001f\u007f-\u009f]/.test(text);

/** A text of limited length without line breaks; only the first broken rule is reported. */
function boundedText(limit: number, expectedKind = 'string'): Reader<string> {
  const expectedLength = `string of 1-${limit} characters`;
  return (value, path, issues) => {
    let expected = '';
    if (typeof value !== 'string') expected = expectedKind;
    else if (value.length === 0 || value.length > limit) expected = expectedLength;
    else if (hasControlCharacter(value)) expected = 'text without control characters';
    else return value;
    issues.push(contractIssue(path, expected, value));
    return '';
  };
}

const matching = (expected: string, pattern: RegExp) =>
  rule(expected, (value) => typeof value === 'string' && pattern.test(value), '');

const positiveInteger = rule('integer >= 1', (value) => isIntegerIn(value, 1, Number.MAX_SAFE_INTEGER), 0);

const exactUtcIso = rule(
  'UTC ISO timestamp (yyyy-mm-ddThh:mm:ss.sssZ)',
  // Years beyond 9999 have another form, and a day that does not exist comes back as another or not at all.
  (value) => typeof value === 'string' && /^\d{4}-/.test(value) && new Date(value).toJSON() === value,
  '',
);

const record = recordIn();
const present = <T>(list: (T | undefined)[]) => list.filter((entry) => entry !== undefined);

const paragraph = boundedText(LEGAL_MAX_PARAGRAPH_LENGTH, `string of 1-${LEGAL_MAX_PARAGRAPH_LENGTH} characters`);
const section = record({
  title: boundedText(LEGAL_MAX_TITLE_LENGTH),
  paragraphs: listOf(paragraph, {
    min: 1,
    max: LEGAL_MAX_PARAGRAPHS_PER_SECTION,
    expected: `array of 1-${LEGAL_MAX_PARAGRAPHS_PER_SECTION} paragraphs`,
    excess: 'drop',
  }),
});
const sections = listOf(objectOnly(section), {
  min: 1,
  max: LEGAL_MAX_SECTIONS,
  expected: `array of 1-${LEGAL_MAX_SECTIONS} sections`,
  excess: 'drop',
});

const content = record(
  {
    title: boundedText(LEGAL_MAX_TITLE_LENGTH),
    updatedAt: matching('date string (yyyy-mm-dd)', /^\d{4}-\d{2}-\d{2}$/),
    summary: boundedText(LEGAL_MAX_SUMMARY_LENGTH),
    sections: mapped(sections, present),
    revision: positiveInteger,
    contentHash: matching('sha256 hex digest', /^[0-9a-f]{64}$/),
    publishedAt: exactUtcIso,
    note: boundedText(LEGAL_MAX_NOTE_LENGTH),
  },
  { readFirst: ['updatedAt', 'contentHash', 'title', 'summary', 'note', 'revision', 'publishedAt', 'sections'] },
);

const isLegalDocumentType = (value: unknown): value is LegalDocumentType =>
  (LEGAL_DOCUMENT_TYPES as readonly unknown[]).includes(value);

/** A document of unknown type, or with a change that must not come this way, is one issue; its text is not read. */
function publishedDocument(value: unknown, path: string, issues: ContractIssue[]): RemoteLegalDocument | undefined {
  const refuse = (at: string, expected: string, found: unknown) => {
    issues.push(contractIssue(`${path}${at}`, expected, found));
    return undefined;
  };
  if (!isRecord(value)) return refuse('', 'object', value);
  const { type, changeClass } = value;
  if (!isLegalDocumentType(type)) return refuse('.type', LEGAL_DOCUMENT_TYPES.join(' | '), type);
  if (changeClass !== 'editorial') {
    const expected = '"editorial" (substantive changes must ship a new CONSENT_VERSION in an APK, never hot-push)';
    return refuse('.changeClass', expected, changeClass);
  }
  return { type, changeClass, ...content(value, path, issues) };
}

const documents: Reader<RemoteLegalDocument[]> = (value, path, issues) => {
  const seen = new Set<LegalDocumentType>();
  const oncePerType: Reader<RemoteLegalDocument | undefined> = (entry, at, found) => {
    const document = publishedDocument(entry, at, found);
    if (!document) return undefined;
    if (seen.has(document.type)) found.push(contractIssue(`${at}.type`, 'unique document type', document.type));
    seen.add(document.type);
    return document;
  };
  const max = LEGAL_DOCUMENT_TYPES.length;
  return present(
    listOf(oncePerType, { max, expected: `array of at most ${max} documents`, excess: 'drop' })(value, path, issues),
  );
};

/** Reads the server's answer, and the copy of it kept on this phone. One bad paragraph rejects the whole. */
export const parseLegalDocumentsResponse: (json: unknown) => LegalDocumentsResponse = contract(
  `GET ${LEGAL_DOCUMENTS_ROUTE} response`,
  objectOnly(
    record(
      { consentVersion: positiveInteger, documents, generatedAt: exactUtcIso },
      { readFirst: ['consentVersion', 'generatedAt'] },
    ),
  ),
);
