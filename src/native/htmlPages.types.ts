export type PrintRequest = {
  /** A whole document that loads nothing: styles inside, pictures as data addresses. */
  html: string;
  /** Size of the page in points. The document's own `@page` rule gives the margins. */
  width: number;
  height: number;
};

type Pages = { uri: string; pageCount: number };

/** Lays a document out on pages. The file that comes of it belongs to the caller. */
export interface HtmlPages {
  /** Writes a PDF, to be handed to the user. */
  print(request: PrintRequest): Promise<Pages>;
  /** For pictures of the pages: what it writes is for `renderMipoPdfPage` alone, and no page is drawn before that. */
  layOut(request: PrintRequest): Promise<Pages>;
}
