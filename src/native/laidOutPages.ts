import { fileAddress } from './addresses';
import { files } from './files';
import type { PrintRequest } from './htmlPages.types';
import { layOutPages, pagePng } from './pageLayout';
import type { PageLayout } from './pageLayout.types';
import type { PdfRenderer } from './pdfRenderer.types';
import { random } from './random';

/**
 * Pages without a PDF: a document that is laid out lies in a file, and its pages are drawn one by one when they are
 * asked for. For browsers, and for phones whose build cannot draw the pages of a PDF.
 */
const ENDING = '.pages';
export const PIXELS_PER_POINT = 4 / 3;

export async function layOut({ html, width, height }: PrintRequest) {
  const layout = await layOutPages(html, width * PIXELS_PER_POINT, height * PIXELS_PER_POINT);
  const uri = `${fileAddress('cache', 'Print', random.uuid())}${ENDING}`;
  await files.write(uri, JSON.stringify(layout));
  return { uri, pageCount: layout.pageCount };
}

const failure = (code: string, message: string) => Object.assign(new Error(message), { code });

/** Draws what `layOut` has written. For a real PDF it fails with the given words. */
export function laidOutPagesRenderer(refusal: string): PdfRenderer {
  async function layoutOf(uri: string): Promise<PageLayout> {
    if (!uri.endsWith(ENDING)) throw failure('ERR_PDF_FOREIGN', refusal);
    return JSON.parse(await files.readText(uri));
  }
  const folderOf = (namespace: string, documentId: string) =>
    fileAddress('cache', 'MipoNotesPdfPages', namespace, documentId);

  const renderPage: PdfRenderer['renderPage'] = async (uri, namespace, documentId, pageIndex, width) => {
    const layout = await layoutOf(uri);
    if (pageIndex < 0 || pageIndex >= layout.pageCount) throw failure('ERR_PDF_PAGE_RANGE', 'No such page');
    const page = await pagePng(layout, pageIndex, width);
    const target = `${folderOf(namespace, documentId)}/page-${pageIndex}-${page.width}.png`;
    await files.write(target, page.bytes);
    return { uri: target, width: page.width, height: page.height };
  };
  return {
    inspectPdf: async (uri) => ({ pageCount: (await layoutOf(uri)).pageCount }),
    renderPage,
    renderPageForExport: renderPage,
    clearCache: (namespace, documentId) => files.delete(folderOf(namespace, documentId)),
  };
}
