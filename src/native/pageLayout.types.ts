/**
 * A printed document as an engine of a browser lays it out: the same content in columns, each as large as a page's
 * inside. One page is the SVG picture that shows one column. Sizes are CSS pixels.
 */
export type PageLayout = {
  width: number;
  height: number;
  margin: { top: number; right: number; bottom: number; left: number };
  pageCount: number;
  /** Colour of the paper where the content leaves it free. */
  background: string;
  /** The document as XHTML. */
  content: string;
};

export type PagePng = { bytes: Uint8Array; width: number; height: number };
