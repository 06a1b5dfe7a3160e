import { fileAddress } from './addresses';
import { canvasBlob } from './canvas.web';
import { files } from './files';
import type { HtmlPages } from './htmlPages.types';
import { layOut, PIXELS_PER_POINT } from './laidOutPages';
import type { PageLayout } from './pageLayout.types';
import { drawPage, layOutPages } from './pageLayout.web';
import { type PdfPicture, picturePdf } from './picturePdf';
import { random } from './random';

export const htmlPages: HtmlPages = {
  /** A browser cannot print into a file: the PDF is one of pictures. */
  async print({ html, width, height }) {
    const layout = await layOutPages(html, width * PIXELS_PER_POINT, height * PIXELS_PER_POINT);
    const pictures: PdfPicture[] = [];
    while (pictures.length < layout.pageCount) pictures.push(await pagePicture(layout, pictures.length));
    const uri = fileAddress('cache', 'Print', `${random.uuid()}.pdf`);
    await files.write(uri, picturePdf(pictures, { width, height }));
    return { uri, pageCount: layout.pageCount };
  },
  layOut,
};

async function pagePicture(layout: PageLayout, index: number): Promise<PdfPicture> {
  const canvas = await drawPage(layout, index, layout.width * 1.5);
  const jpeg = await canvasBlob(canvas, 'image/jpeg', 0.9);
  return { jpeg: new Uint8Array(await jpeg.arrayBuffer()), width: canvas.width, height: canvas.height };
}
