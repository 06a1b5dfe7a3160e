import { fileAddress } from './addresses';
import { files } from './files';
import { layoutAddress } from './htmlPages.web';
import { type PageLayout, pagePng } from './pageLayout.web';
import type { PdfRenderer } from './pdfRenderer.types';

function failure(code: string, message: string): Error {
  return Object.assign(new Error(message), { code });
}

/** Only what this browser has printed itself can be read again. */
async function layoutOf(uri: string): Promise<PageLayout> {
  if (!files.exists(layoutAddress(uri))) {
    throw failure('ERR_PDF_FOREIGN', '浏览器里暂时不能读取这份 PDF，请在手机上打开。');
  }
  return JSON.parse(await files.readText(layoutAddress(uri)));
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

/** Null in a build without the module. */
export const pdfRenderer: PdfRenderer | null = {
  inspectPdf: async (uri) => ({ pageCount: (await layoutOf(uri)).pageCount }),
  renderPage,
  renderPageForExport: renderPage,
  clearCache: (namespace, documentId) => files.delete(folderOf(namespace, documentId)),
};
