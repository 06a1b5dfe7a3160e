export const MATERIAL_PDF_MAX_PAGES = 20;

/** A page of a PDF, with its text where the file has one. Others are pictures that have to be read. */
export type MaterialPdfPage = { pageIndex: number; text: string; requiresVision: boolean };

const isPage = (value: unknown, pageIndex: number): value is MaterialPdfPage => {
  const page = value as Partial<MaterialPdfPage> | null;
  return page?.pageIndex === pageIndex && typeof page.text === 'string' && typeof page.requiresVision === 'boolean';
};

/** The pages of a PDF: those that the server has found, or blank ones that all have to be read. */
export function materialPdfPages(
  pageCount: number,
  serverPages?: readonly unknown[] | null,
  maxPages = MATERIAL_PDF_MAX_PAGES,
): MaterialPdfPage[] {
  if (!Number.isSafeInteger(pageCount) || pageCount < 1 || pageCount > maxPages) {
    throw new Error(`PDF 最多支持 ${maxPages} 页，请拆分后再导入。`);
  }
  if (!serverPages) {
    return Array.from({ length: pageCount }, (_, pageIndex) => ({ pageIndex, text: '', requiresVision: true }));
  }
  const pages = [...(serverPages as MaterialPdfPage[])].sort((a, b) => a?.pageIndex - b?.pageIndex);
  if (pages.length !== pageCount || !pages.every(isPage)) {
    throw new Error('PDF 页信息不完整，原有资料已保留，请重新导入。');
  }
  return pages;
}

type Reading = {
  pages: readonly MaterialPdfPage[];
  selectedPageIndexes: readonly number[];
  maxExtractedChars?: number;
  /** For pages that are pictures. */
  transcribePage(pageIndex: number): Promise<string>;
};

/** One page after the other, each under its number. */
export async function readMaterialPdfPages({
  pages,
  selectedPageIndexes: selected,
  maxExtractedChars = 100_000,
  transcribePage,
}: Reading): Promise<{ text: string; usedVision: boolean; partial: boolean }> {
  const known = selected.every((index) => pages.some(({ pageIndex }) => pageIndex === index));
  if (selected.length === 0 || new Set(selected).size !== selected.length || !known) {
    throw new Error('请选择有效的 PDF 页码。');
  }
  const pieces: string[] = [];
  let usedVision = false;
  let length = 0;
  for (const { pageIndex, text, requiresVision } of pages) {
    if (!selected.includes(pageIndex)) continue;
    const read = (requiresVision ? await transcribePage(pageIndex) : text).trim();
    if (!read) throw new Error(`第 ${pageIndex + 1} 页没有返回内容，原有资料已保留，请重试。`);
    usedVision ||= requiresVision;
    const piece = `【第 ${pageIndex + 1} 页】\n${read}`;
    length += piece.length;
    if (length > maxExtractedChars) throw new Error('这段资料的文字过多，请按页分段导入。');
    pieces.push(piece);
  }
  return { text: pieces.join('\n\n'), usedVision, partial: selected.length < pages.length };
}
