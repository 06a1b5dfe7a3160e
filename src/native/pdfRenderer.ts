/*
 * Chooses the renderer once, on load: the phone's module if the build has it, otherwise the one
 * for laid-out pages with a message to give. The module sees device addresses, while callers see
 * app addresses.
 */
import { appAddress, deviceAddress } from './deviceFolders';
import { laidOutPagesRenderer } from './laidOutPages';
import { optionalModule } from './optionalModule';
import type { PdfRenderer } from './pdfRenderer.types';

function withAppAddresses(phone: PdfRenderer): PdfRenderer {
  const adapt =
    (render: PdfRenderer['renderPage']): PdfRenderer['renderPage'] =>
    async (uri, ...rest) => {
      // `adapt` gets the method detached from its module, so `call` restores `this`.
      const page = await render.call(phone, deviceAddress(uri), ...rest);
      return { uri: appAddress(page.uri), width: page.width, height: page.height };
    };
  // `renderPageForExport` stays undefined where the module lacks it, so callers can still test for
  // it.
  return {
    inspectPdf: (uri) => phone.inspectPdf(deviceAddress(uri)),
    renderPage: adapt(phone.renderPage),
    renderPageForExport: phone.renderPageForExport && adapt(phone.renderPageForExport),
    clearCache: (namespace, documentId) => phone.clearCache(namespace, documentId),
  };
}

const phoneModule = optionalModule<PdfRenderer>('MipoPdfRenderer');

/** Whether this build can draw the pages of any PDF. */
export const readsPdf = phoneModule !== null;

export const pdfRenderer: PdfRenderer = phoneModule
  ? withAppAddresses(phoneModule)
  : laidOutPagesRenderer('当前安装包暂不包含 PDF 页面渲染能力，请在下一版安装包中使用。');
