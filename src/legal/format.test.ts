/*
 * Pins down what the parser for the server's legal documents accepts and how it words each
 * refusal. Most cases take a valid sample answer, change one thing and compare the full list of
 * issues, so a missing complaint fails a test just as an extra one does. The built-in texts go
 * through the same parser, which holds them to the limits set for the server's copies.
 */
import { describe, expect, it } from 'vitest';
import type { ApiContractValidationError } from '@/contracts/issues';
import { APP_LEGAL_DOCUMENTS } from './bundled';
import { LEGAL_DOCUMENT_TYPES, type LegalDocumentType, parseLegalDocumentsResponse } from './format';
import { legalAnswer, publishedDocument } from './sampleAnswer';

/**
 * An empty list means that the input was accepted. The cast is unchecked: an error without a list
 * of issues makes this helper throw, which fails the test as well.
 */
function issuesOf(json: unknown): string[] {
  try {
    parseLegalDocumentsResponse(json);
    return [];
  } catch (error) {
    return (error as ApiContractValidationError).issues.map(({ path, expected }) => `${path}: ${expected}`);
  }
}
/**
 * The changes are spread over a valid document, so a field set to undefined counts as missing.
 */
const issuesOfDocument = (changes: object) =>
  issuesOf(legalAnswer({ documents: [{ ...publishedDocument('privacy'), ...changes }] }));

describe('the legal documents of the server', () => {
  it('are read as sent, without what nobody asked for, and can be read again from the cache', () => {
    const read = parseLegalDocumentsResponse({ ...legalAnswer(), tracking: 1 });
    expect(read).toEqual(legalAnswer());
    // The cache keeps the answer as JSON, so what was read must survive that trip and pass the
    // same parser again.
    expect(parseLegalDocumentsResponse(JSON.parse(JSON.stringify(read)))).toEqual(read);
    expect(issuesOf(legalAnswer({ documents: [] }))).toEqual([]);
  });

  it('reach the reader with the built-in texts too: those keep the same limits', () => {
    // Only title, day, summary and sections come from the built-in text; revision, hash and the
    // rest stay those of the sample.
    const answer = (type: LegalDocumentType) =>
      legalAnswer({ documents: [publishedDocument(type, APP_LEGAL_DOCUMENTS[type])] });
    for (const type of LEGAL_DOCUMENT_TYPES) expect(issuesOf(answer(type))).toEqual([]);
  });

  // Each row holds a name, the changed fields and the expected issues without their common path.
  // The day 2026-13-45 passes because updatedAt is matched by its digits only, while publishedAt
  // must come back unchanged from Date. '𠮷' takes two UTF-16 units, so 2001 of them have length
  // 4002 and exceed the limit of 4000.
  it.each<[string, object, string[]]>([
    ['a day of the wrong form', { updatedAt: '2026-9-1' }, ['updatedAt: date string (yyyy-mm-dd)']],
    ['a day that only looks like one', { updatedAt: '2026-13-45' }, []],
    ['a digest in capitals', { contentHash: 'AB'.repeat(32) }, ['contentHash: sha256 hex digest']],
    ['a missing note', { note: undefined }, ['note: string']],
    ['a title with a tab', { title: '政策\t' }, ['title: text without control characters']],
    ['the longest summary', { summary: 'x'.repeat(2000) }, []],
    ['a longer one', { summary: 'x'.repeat(2001) }, ['summary: string of 1-2000 characters']],
    ['a revision as text', { revision: '3' }, ['revision: integer >= 1']],
    [
      'a day that does not exist',
      { publishedAt: '2026-02-30T00:00:00.000Z' },
      ['publishedAt: UTC ISO timestamp (yyyy-mm-ddThh:mm:ss.sssZ)'],
    ],
    [
      'line breaks and characters that count twice',
      { sections: [{ title: '1. 范围', paragraphs: ['一\n二', '𠮷'.repeat(2001)] }, null] },
      [
        'sections[0].paragraphs[0]: text without control characters',
        'sections[0].paragraphs[1]: string of 1-4000 characters',
        'sections[1]: object',
      ],
    ],
    ['no section', { sections: [] }, ['sections: array of 1-40 sections']],
  ])('%s', (_, changes, issues) => {
    expect(issuesOfDocument(changes)).toEqual(issues.map((issue) => `$.documents[0].${issue}`));
  });

  it('never bring a change that needs consent', () => {
    // The empty title would be an issue of its own; its absence from the result shows that a
    // refused document is not read further. Nor is its type remembered, so the second privacy
    // document is no duplicate.
    const substantive = { ...publishedDocument('privacy'), changeClass: 'substantive', title: '' };
    const answer = { ...legalAnswer(), documents: [substantive, publishedDocument('privacy')] };
    expect(issuesOf(answer)).toEqual([expect.stringMatching(/^\$\.documents\[0\]\.changeClass: "editorial" \(/)]);
  });

  it('come once per type, and never more than there are types', () => {
    const twice = [publishedDocument('privacy'), publishedDocument('privacy')];
    expect(issuesOf(legalAnswer({ documents: twice }))).toEqual(['$.documents[1].type: unique document type']);
    // Five entries with empty titles and one repeated type would raise many issues if they were
    // read. The single issue shows that an overlong list is dropped unread.
    const tooMany = Array.from({ length: 5 }, () => publishedDocument('terms', { title: '' }));
    expect(issuesOf(legalAnswer({ documents: tooMany }))).toEqual(['$.documents: array of at most 4 documents']);
  });
});
