export type PrintRequest = {
  /** A whole document that loads nothing: styles inside, pictures as data addresses. */
  html: string;
  /** Size of the page in points. The document's own `@page` rule gives the margins. */
  width: number;
  height: number;
};

/** Lays a document out on pages and writes them as a PDF file, which belongs to the caller. */
export interface HtmlPages {
  print(request: PrintRequest): Promise<{ uri: string; pageCount: number }>;
}
