import { appAddress, deviceAddress } from './deviceFolders';
import { optionalModule } from './optionalModule';
import type { PdfRenderer } from './pdfRenderer.types';

function withAppAddresses(phone: PdfRenderer): PdfRenderer {
  const adapt =
    (name: 'renderPage' | 'renderPageForExport'): PdfRenderer['renderPage'] =>
    async (uri, ...rest) => {
      const page = await (phone[name] ?? phone.renderPage)(deviceAddress(uri), ...rest);
      return { uri: appAddress(page.uri), width: page.width, height: page.height };
    };
  return {
    inspectPdf: (uri) => phone.inspectPdf(deviceAddress(uri)),
    renderPage: adapt('renderPage'),
    renderPageForExport: phone.renderPageForExport && adapt('renderPageForExport'),
    clearCache: (namespace, documentId) => phone.clearCache(namespace, documentId),
  };
}

const phoneModule = optionalModule<PdfRenderer>('MipoPdfRenderer');

/** Null in a build without the module. */
export const pdfRenderer: PdfRenderer | null = phoneModule && withAppAddresses(phoneModule);
