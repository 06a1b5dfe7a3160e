/*
 * Builds a PDF in memory by collecting byte parts and counting their length as it goes. Each
 * object's start is noted on the way, and these offsets become the cross-reference table at the
 * end. Objects refer to each other by numbers worked out beforehand, so they must be written in
 * exactly the order that `pageObject` assumes.
 */
import { joinBytes, latin1Bytes } from '@/core/bytes';

export type PdfPicture = { jpeg: Uint8Array; width: number; height: number };

/** A PDF file of full-page pictures. The page size is in points. */
export function picturePdf(pictures: readonly PdfPicture[], page: { width: number; height: number }): Uint8Array {
  const parts: Uint8Array[] = [];
  const offsets: number[] = [];
  let length = 0;
  const put = (part: string | Uint8Array) => {
    const bytes = typeof part === 'string' ? latin1Bytes(part) : part;
    parts.push(bytes);
    length += bytes.length;
  };
  const putObject = (head: string, stream?: Uint8Array | string) => {
    // Noted before the object's first byte is put, so the table points at its number line. The
    // count after this push is the object's number.
    offsets.push(length);
    put(`${offsets.length} 0 obj\n${head}\n`);
    if (stream !== undefined) {
      put('stream\n');
      put(stream);
      put('\nendstream\n');
    }
    put('endobj\n');
  };

  const size = `${page.width.toFixed(2)} ${page.height.toFixed(2)}`;
  // Each page has three objects: itself, its drawing and its picture. The first two objects are the catalogue and the list.
  const pageObject = (index: number) => 3 + index * 3;
  put('%PDF-1.4\n%\xe2\xe3\xcf\xd3\n');
  putObject('<< /Type /Catalog /Pages 2 0 R >>');
  // Two pictures give "3 0 R 6 0 R": the drawings are 4 and 7, the pictures 5 and 8.
  const list = pictures.map((_, index) => `${pageObject(index)} 0 R`).join(' ');
  putObject(`<< /Type /Pages /Count ${pictures.length} /Kids [${list}] >>`);
  for (const [index, { jpeg, width, height }] of pictures.entries()) {
    const at = pageObject(index);
    // An image fills a unit square, which is scaled here to the whole page; a picture of other
    // proportions is stretched.
    const drawing = `q ${page.width.toFixed(2)} 0 0 ${page.height.toFixed(2)} 0 0 cm /P Do Q`;
    putObject(
      `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 ${size}] /Contents ${at + 1} 0 R` +
        ` /Resources << /XObject << /P ${at + 2} 0 R >> >> >>`,
    );
    putObject(`<< /Length ${drawing.length} >>`, drawing);
    putObject(
      `<< /Type /XObject /Subtype /Image /Width ${width} /Height ${height} /ColorSpace /DeviceRGB` +
        ` /BitsPerComponent 8 /Filter /DCTDecode /Length ${jpeg.length} >>`,
      jpeg,
    );
  }
  const table = length;
  // Every row must be 20 bytes, as readers find an object by its row. The header takes 15 bytes,
  // so the first row begins with 0000000015.
  const rows = offsets.map((offset) => `${String(offset).padStart(10, '0')} 00000 n \n`).join('');
  put(`xref\n0 ${offsets.length + 1}\n0000000000 65535 f \n${rows}`);
  put(`trailer\n<< /Size ${offsets.length + 1} /Root 1 0 R >>\nstartxref\n${table}\n%%EOF\n`);
  return joinBytes(parts);
}
