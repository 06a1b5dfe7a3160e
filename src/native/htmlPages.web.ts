import { fileAddress } from './addresses';
import { files } from './files';
import type { HtmlPages } from './htmlPages.types';
import { drawPage, layOutPages, type PageLayout } from './pageLayout.web';
import { canvasBlob } from './picture.web';
import { type PdfPicture, picturePdf } from './picturePdf';
import { random } from './random';

const FOLDER = fileAddress('cache', 'Print');
const PIXELS_PER_POINT = 4 / 3;

/** A browser cannot print into a file. The pages are drawn instead; their layout lies beside the PDF, to be drawn sharper. */
export const layoutAddress = (pdf: string) => `${pdf}.layout`;

export const htmlPages: HtmlPages = {
  async print({ html, width, height }) {
    await dropOrphans();
    const layout = await layOutPages(html, width * PIXELS_PER_POINT, height * PIXELS_PER_POINT);
    const pictures: PdfPicture[] = [];
    for (let index = 0; index < layout.pageCount; index += 1) pictures.push(await pagePicture(layout, index));
    const uri = `${FOLDER}/${random.uuid()}.pdf`;
    await files.write(uri, picturePdf(pictures, { width, height }));
    await files.write(layoutAddress(uri), JSON.stringify(layout));
    return { uri, pageCount: layout.pageCount };
  },
};

async function pagePicture(layout: PageLayout, index: number): Promise<PdfPicture> {
  const canvas = await drawPage(layout, index, layout.width * 1.5);
  const jpeg = await canvasBlob(canvas, 'image/jpeg', 0.9);
  return { jpeg: new Uint8Array(await jpeg.arrayBuffer()), width: canvas.width, height: canvas.height };
}

/** Whoever had a PDF printed deletes only that; its layout goes at the next printing. */
async function dropOrphans() {
  const uris = new Set(files.list(FOLDER).map((entry) => entry.uri));
  for (const uri of uris) {
    if (uri.endsWith('.layout') && !uris.has(uri.slice(0, -'.layout'.length))) await files.delete(uri);
  }
}
