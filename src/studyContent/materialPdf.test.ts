/*
 * Checks that PDF pages are sorted, validated and joined into one text, with a short function in
 * place of the model that reads pictures.
 */
import { expect, it } from 'vitest';
import { type MaterialPdfPage, materialPdfPages, readMaterialPdfPages } from './materialPdf';

const page = (pageIndex: number, text = `第${pageIndex}页`): MaterialPdfPage => ({
  pageIndex,
  text,
  requiresVision: text === '',
});

it('reads the pages in their order, pictures through a model, and says which is which', async () => {
  const pages = materialPdfPages(3, [page(2), page(0), page(1, '')]);
  const read = await readMaterialPdfPages({
    pages,
    selectedPageIndexes: [2, 1],
    transcribePage: async (index) => ` 看到的${index} `,
  });
  // The selection [2, 1] comes out in page order, under numbers that start at 1. Page 0 was not
  // selected, hence `partial`.
  expect(read).toEqual({ text: '【第 2 页】\n看到的1\n\n【第 3 页】\n第2页', usedVision: true, partial: true });
});

it.each([
  ['too many pages', () => materialPdfPages(21), '20 页'],
  ['a missing page', () => materialPdfPages(2, [page(0), page(2)]), '页信息不完整'],
  ['a page without a mark', () => materialPdfPages(1, [{ pageIndex: 0, text: '' }]), '页信息不完整'],
])('refuses %s', (_, read, message) => {
  expect(read).toThrow(message);
});

// A repeated page is refused before anything is read. The long page fails because 50 characters
// and a heading of 8 make 58, above the limit of 40.
it.each([
  ['the same page twice', [0, 0], '有效的 PDF 页码'],
  ['a blank answer', [1], '第 2 页没有返回内容'],
  ['too much text', [0], '文字过多'],
])('stops at %s', async (_, selectedPageIndexes, message) => {
  const reading = readMaterialPdfPages({
    pages: [page(0, 'x'.repeat(50)), page(1, '')],
    selectedPageIndexes,
    maxExtractedChars: 40,
    transcribePage: async () => ' ',
  });
  await expect(reading).rejects.toThrow(message);
});
