/*
 * Wraps a PDF renderer so that failed inspecting and rendering surface as one error type with a
 * message for the user. Those calls go through `run`, which hands whatever is thrown to
 * `translated`, and that picks a text from the message table. Clearing the cache bypasses this
 * path and drops a rejection. The functions exported at the end are bound to the default renderer
 * once, when the module loads.
 */
import { pdfRenderer } from '@/native/pdfRenderer';
import type { PdfRenderer, RenderedPage } from '@/native/pdfRenderer.types';

export type { RenderedPage } from '@/native/pdfRenderer.types';

const UNKNOWN_CODE = 'ERR_PDF_RENDER_FAILED';

/** What a part of the phone's error code means for the user; the first that fits counts. */
const MESSAGES: [parts: string[], message: string][] = [
  [['PASSWORD', 'ENCRYPTED'], '暂不支持加密或需要密码的 PDF，请先在可信工具中解除密码后再导入。'],
  [['OUT_OF_MEMORY', 'PAGE_TOO_LARGE'], '这一页尺寸过大，设备无法安全渲染。'],
  [['STORAGE_LOW'], '设备可用空间不足，暂时无法缓存这一页，请清理空间后重试。'],
  [['CACHE_WRITE'], 'PDF 页面缓存写入失败，请清理应用缓存或存储空间后重试。'],
  [['PERMISSION'], 'PDF 文件访问权限已失效，请重新选择文件。'],
  [['PAGE_RANGE'], 'PDF 页码已超出范围。'],
  [['UNREADABLE', 'INVALID'], 'PDF 无法读取，文件可能已经损坏或格式不完整。'],
];

export class MipoPdfRendererError extends Error {
  override name = 'MipoPdfRendererError';
  readonly recoverable = true;
  constructor(
    readonly code: string,
    message: string,
  ) {
    super(message);
  }
}

function translated(error: unknown): MipoPdfRendererError {
  // `instanceof Object` comes first because `in` throws on undefined and on primitives, and
  // anything at all can be thrown.
  const code = error instanceof Object && 'code' in error ? String(error.code) : UNKNOWN_CODE;
  // Parts match anywhere in the code, in table order: `ERR_STORAGE_LOW_PERMISSION` gets the
  // storage message because that entry stands before `PERMISSION`. A new entry with a broad part
  // belongs below the narrower ones.
  const known = MESSAGES.find(([parts]) => parts.some((part) => code.includes(part)));
  if (known) return new MipoPdfRendererError(code, known[1]);
  const own = error instanceof Error ? error.message : '';
  // A code without a match survives only with the `ERR_` prefix: `E_ODD` turns into
  // `ERR_PDF_RENDER_FAILED`, yet the error's own message is kept unless it is empty.
  return new MipoPdfRendererError(code.startsWith('ERR_') ? code : UNKNOWN_CODE, own || 'PDF 暂时无法读取。');
}

/** The PDF pages of one renderer; the app's own by default. */
export function createMipoPdf(renderer: PdfRenderer = pdfRenderer) {
  async function run<T>(work: (present: PdfRenderer) => Promise<T>): Promise<T> {
    try {
      // The `await` is needed: returning the bare promise would leave the `try` before a rejection
      // arrives, and callers would get the untranslated error.
      return await work(renderer);
    } catch (error) {
      throw translated(error);
    }
  }
  return {
    inspectMipoPdf: (uri: string): Promise<{ pageCount: number }> => run((present) => present.inspectPdf(uri)),

    renderMipoPdfPage: (
      uri: string,
      namespace: string,
      documentId: string,
      pageIndex: number,
      width: number,
    ): Promise<RenderedPage> => run((present) => present.renderPage(uri, namespace, documentId, pageIndex, width)),

    /** For widths that the ordinary way may refuse; `exportPathAvailable` tells whether this build has the wider one. */
    renderMipoPdfPageForExport: (
      uri: string,
      namespace: string,
      documentId: string,
      pageIndex: number,
      width: number,
    ): Promise<RenderedPage & { exportPathAvailable: boolean }> =>
      run(async (present) => {
        // The chosen method is called detached from its object, so a renderer's methods must work
        // without `this`.
        const render = present.renderPageForExport ?? present.renderPage;
        const page = await render(uri, namespace, documentId, pageIndex, width);
        return { ...page, exportPathAvailable: present.renderPageForExport !== undefined };
      }),

    /** Never fails. */
    clearMipoPdfCache: async (namespace: string, documentId: string): Promise<void> => {
      await renderer.clearCache(namespace, documentId).catch(() => {});
    },
  };
}

export const { inspectMipoPdf, renderMipoPdfPage, renderMipoPdfPageForExport, clearMipoPdfCache } = createMipoPdf();
