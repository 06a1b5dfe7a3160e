/*
 * Feeds readDocument small files built in memory and checks the text it gives, or that it refuses
 * them with a sentence for the user.
 */
import { expect, it } from 'vitest';
import { readDocument } from './readDocument';
import { pdf, word, zip } from './testFiles';

const file = (name: string, bytes: Buffer | string) => ({ name, mimeType: '', bytes: Buffer.from(bytes) });

/**
 * Put into a PDF before /Root, this declares the document encrypted.
 */
const LOCK = `/ID[<00><00>]/Encrypt<</Filter/Standard/V 1/R 2/P -4/O<${'00'.repeat(32)}>/U<${'00'.repeat(32)}>>>`;

it('reads texts in any encoding, Word files and PDFs', async () => {
  // These bytes are not valid UTF-8; in GBK they are the two expected characters.
  const { text } = await readDocument(file('a.txt', Buffer.from([0xd0, 0xc4, 0xcb, 0xa5])));
  expect(text).toBe('心衰');
  expect(await readDocument(file('b.TXT', '心衰'))).toEqual({ sourceType: 'txt', text: '心衰' });
  expect((await readDocument(file('b.txt', Buffer.from('\ufeff心衰 HF', 'utf16le')))).text).toBe('心衰 HF');
  const cells = ['甲', '乙'].map((cell) => `<w:tc><w:p><w:t>${cell}</w:t></w:p></w:tc>`).join('');
  // Unknown entities vanish. "toString" is a name that plain objects inherit, so it would show up
  // a careless lookup.
  const paragraphs = `<w:p><w:r><w:t xml:space="preserve">血压 </w:t><w:t>&lt; 90 &#x6BEB;&own;&toString;</w:t></w:r></w:p>
    <w:tr>${cells}</w:tr><w:tr>${cells}</w:tr>`;
  expect((await readDocument(file('c.docx', word(paragraphs)))).text).toBe('血压 < 90 毫\n甲\t乙\n甲\t乙');
  const read = await readDocument(file('d.pdf', pdf(2)));
  expect(read.pages).toEqual(
    [0, 1].map((pageIndex) => ({ pageIndex, text: 'Heart failure is a syndrome', requiresVision: false })),
  );
  // The four letters map to radical forms that only look like the usual characters; the text has
  // to come out with the usual ones.
  const common = await readDocument(
    file('e.pdf', pdf(1, 'WXYZ heart failure', { W: '⼼', X: '⾎', Y: '⻓', Z: '⽤' })),
  );
  expect(common.text).toBe('心血长用 heart failure');
});

// Searching for an end from each of the 500,000 openings would take quadratic time.
it('is done soon with a Word file of openings that never close', async () => {
  expect((await readDocument(file('a.docx', word('<w:t '.repeat(500_000))))).text).toBe('');
});

it.each([
  ['an archive that unpacks to more than it says', 'a.docx', word(`<w:t>${'心'.repeat(20 * 1024 * 1024)}</w:t>`)],
  ['an archive of something else', 'a.docx', zip('xl/workbook.xml', 'x')],
  ['no archive at all', 'a.docx', 'text'],
  ['a broken PDF', 'a.pdf', 'text'],
  ['a locked PDF', 'a.pdf', pdf(1).replace('/Root', `${LOCK}/Root`)],
  ['a PDF of too many pages', 'a.pdf', pdf(21)],
  ['a program', 'a.exe', 'MZ'],
  ['a picture called a text', 'a.txt', Buffer.from([0xff, 0xd8, 0, 1])],
  ['a text of a megabyte', 'a.txt', 'x'.repeat(1024 * 1024)],
])('refuses %s in words', async (_, name, bytes) => {
  // A closing Chinese full stop tells a written sentence from a library's raw error.
  await expect(readDocument(file(name, bytes))).rejects.toMatchObject({ message: expect.stringMatching(/[。]$/u) });
});
