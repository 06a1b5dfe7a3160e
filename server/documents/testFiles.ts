import { deflateRawSync } from 'node:zlib';

/** A zip archive of one file, which may say anything of its size. */
export function zip(name: string, content: Buffer | string): Buffer {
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
/** A Word file with these paragraphs. */
export const word = (body: string) => zip('word/document.xml', `<w:document><w:body>${body}</w:body></w:document>`);

/** A PDF of so many pages with a line on each. `signs` says what the letters of its font mean, each by its code. */
export function pdf(pages: number, line = 'Heart failure is a syndrome', signs: Readonly<Record<string, string>> = {}) {
  const meanings = Object.entries(signs).map(([letter, sign]) => {
    return `<${letter.charCodeAt(0).toString(16)}><${sign.charCodeAt(0).toString(16)}>`;
  });
  const map = `1 begincodespacerange <00><ff> endcodespacerange ${meanings.length} beginbfchar ${meanings.join('')} endbfchar`;
  const objects = [
    `<</Type/Catalog/Pages 2 0 R>>`,
    `<</Type/Pages/Count ${pages}/Kids[${Array.from({ length: pages }, (_, at) => `${4 + 2 * at} 0 R`).join(' ')}]>>`,
    `<</Type/Font/Subtype/Type1/BaseFont/Helvetica${meanings.length > 0 ? `/ToUnicode ${4 + 2 * pages} 0 R` : ''}>>`,
    ...Array.from({ length: pages }).flatMap((_, at) => {
      const text = `BT /F1 12 Tf 40 700 Td (${line}) Tj ET`;
      return [
        `<</Type/Page/Parent 2 0 R/MediaBox[0 0 600 800]/Resources<</Font<</F1 3 0 R>>>>/Contents ${5 + 2 * at} 0 R>>`,
        `<</Length ${text.length}>>\nstream\n${text}\nendstream`,
      ];
    }),
    `<</Length ${map.length}>>\nstream\n${map}\nendstream`,
  ];
  const body = objects.map((object, at) => `${at + 1} 0 obj\n${object}\nendobj\n`).join('');
  return `%PDF-1.4\n${body}trailer<</Root 1 0 R/Size ${objects.length + 1}>>\n%%EOF`;
}
