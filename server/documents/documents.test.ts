import { deflateRawSync } from 'node:zlib';
import { expect, it } from 'vitest';
import { readDocument } from './readDocument';

const file = (name: string, bytes: Buffer | string) => ({ name, mimeType: '', bytes: Buffer.from(bytes) });

/** A zip archive of one file, which may say anything of its size. */
function zip(name: string, content: Buffer | string): Buffer {
  const packed = deflateRawSync(content);
  const local = Buffer.alloc(30);
  local.writeUInt32LE(0x04034b50, 0);
  local.writeUInt16LE(name.length, 26);
  const entry = Buffer.alloc(46);
  entry.writeUInt32LE(0x02014b50, 0);
  entry.writeUInt16LE(8, 10);
  entry.writeUInt32LE(packed.length, 20);
  entry.writeUInt32LE(10, 24);
  entry.writeUInt16LE(name.length, 28);
  const end = Buffer.alloc(22);
  end.writeUInt32LE(0x06054b50, 0);
  end.writeUInt16LE(1, 10);
  end.writeUInt32LE(local.length + name.length + packed.length, 16);
  return Buffer.concat([local, Buffer.from(name), packed, entry, Buffer.from(name), end]);
}
const word = (body: string) => zip('word/document.xml', `<w:document><w:body>${body}</w:body></w:document>`);

/** A PDF of so many pages with a line on each. */
function pdf(pages: number, line = 'Heart failure is a syndrome') {
  const objects = [
    `<</Type/Catalog/Pages 2 0 R>>`,
    `<</Type/Pages/Count ${pages}/Kids[${Array.from({ length: pages }, (_, at) => `${4 + 2 * at} 0 R`).join(' ')}]>>`,
    `<</Type/Font/Subtype/Type1/BaseFont/Helvetica>>`,
    ...Array.from({ length: pages }).flatMap((_, at) => {
      const text = `BT /F1 12 Tf 40 700 Td (${line}) Tj ET`;
      return [
        `<</Type/Page/Parent 2 0 R/MediaBox[0 0 600 800]/Resources<</Font<</F1 3 0 R>>>>/Contents ${5 + 2 * at} 0 R>>`,
        `<</Length ${text.length}>>\nstream\n${text}\nendstream`,
      ];
    }),
  ];
  const body = objects.map((object, at) => `${at + 1} 0 obj\n${object}\nendobj\n`).join('');
  return `%PDF-1.4\n${body}trailer<</Root 1 0 R/Size ${objects.length + 1}>>\n%%EOF`;
}

it('reads texts in either encoding, Word files and PDFs', async () => {
  const { text } = await readDocument(file('a.txt', Buffer.from([0xd0, 0xc4, 0xcb, 0xa5])));
  expect(text).toBe('心衰');
  expect(await readDocument(file('b.TXT', '心衰'))).toEqual({ sourceType: 'txt', text: '心衰' });
  const paragraphs =
    '<w:p><w:r><w:t xml:space="preserve">血压 </w:t><w:t>&lt; 90 &#x6BEB;</w:t></w:r></w:p><w:tr><w:tc><w:p><w:t>甲</w:t></w:p></w:tc></w:tr>';
  expect((await readDocument(file('c.docx', word(paragraphs)))).text).toBe('血压 < 90 毫\n甲');
  const read = await readDocument(file('d.pdf', pdf(2)));
  expect(read.pages).toEqual(
    [0, 1].map((pageIndex) => ({ pageIndex, text: 'Heart failure is a syndrome', requiresVision: false })),
  );
});

it.each([
  ['an archive that unpacks to more than it says', 'a.docx', word(`<w:t>${'心'.repeat(20 * 1024 * 1024)}</w:t>`)],
  ['an archive of something else', 'a.docx', zip('xl/workbook.xml', 'x')],
  ['no archive at all', 'a.docx', 'text'],
  ['a broken PDF', 'a.pdf', 'text'],
  ['a PDF of too many pages', 'a.pdf', pdf(21)],
  ['a program', 'a.exe', 'MZ'],
  ['a picture called a text', 'a.txt', Buffer.from([0xff, 0xd8, 0, 1])],
  ['a text of a megabyte', 'a.txt', 'x'.repeat(1024 * 1024)],
])('refuses %s in words', async (_, name, bytes) => {
  await expect(readDocument(file(name, bytes))).rejects.toMatchObject({ message: expect.stringMatching(/[。]$/u) });
});
