import { appAddress, deviceAddress } from './deviceFolders';
import { optionalModule } from './optionalModule';
import type { PdfRenderer } from './pdfRenderer.types';

function withAppAddresses(phone: PdfRenderer): PdfRenderer {
  const adapt =
    (render: PdfRenderer['renderPage']): PdfRenderer['renderPage'] =>
    async (uri, ...rest) => {
      const page = await render.call(phone, deviceAddress(uri), ...rest);
      return { uri: appAddress(page.uri), width: page.width, height: page.height };
    };
  return {
    inspectPdf: (uri) => phone.inspectPdf(deviceAddress(uri)),
    renderPage: adapt(phone.renderPage),
    renderPageForExport: phone.renderPageForExport && adapt(phone.renderPageForExport),
    clearCache: (namespace, documentId) => phone.clearCache(namespace, documentId),
  };
}

const phoneModule = optionalModule<PdfRenderer>('MipoPdfRenderer');

/** Null in a build without the module. */
export const pdfRenderer: PdfRenderer | null = phoneModule && withAppAddresses(phoneModule);
