export type RenderedPage = { uri: string; width: number; height: number };

type RenderPage = (
  uri: string,
  namespace: string,
  documentId: string,
  pageIndex: number,
  width: number,
) => Promise<RenderedPage>;

/**
 * Turns pages of a PDF file into PNG files of the asked width, kept in the cache under
 * `MipoNotesPdfPages/<namespace>` until cleared. Failures carry a `code`.
 */
export interface PdfRenderer {
  inspectPdf(uri: string): Promise<{ pageCount: number }>;
  renderPage: RenderPage;
  /** For pages wider than 2160 pixels; older builds are without it. */
  renderPageForExport?: RenderPage;
  clearCache(namespace: string, documentId: string): Promise<void>;
}
