/*
 * Builds the printable page of a table as one HTML string, with its measures in millimetres and a
 * base name for its file. The layout is worked out from the number of columns and rows, and the
 * caller needs the same figures for the page size it passes on. Text from the table and the user's
 * mark is escaped before it enters the markup.
 */
import { takeUnits } from '@/core/text';
import { EXPORT_FONTS, escapeExportHtml } from './html';
import { norvaneUserWatermark, tiledWatermarkHtml } from './watermark';

export type StructuredTable = { title: string; header: string[]; rows: string[][]; userId: string };

/** The base name of the exported file. */
export function safeStructuredTableFileName(title: string | null | undefined): string {
  // Null becomes an empty string, and an empty result ends in the fallback below. A title of 'a/b'
  // gives 'a_b'.
  const safe = (title ?? '').replace(/[\\/:*?"<>|]/gu, '_').trim();
  return takeUnits(safe, 64) || '澄屿对比表格';
}

/** Room for every column and row on one page. */
export const structuredTableExportLayout = ({ header, rows }: Pick<StructuredTable, 'header' | 'rows'>) => ({
  widthMm: Math.max(285, 92 + 60 * header.length),
  heightMm: Math.max(210, 74 + 19 * (rows.length + 1)),
});

export function structuredTableExportHtml(table: StructuredTable): string {
  const { title, header, rows, userId } = table;
  // Fewer than two or more than four columns are refused before any markup is built.
  if (header.length < 2 || header.length > 4) throw new Error('表格只支持 2 至 4 列');
  // The header sets the number of cells for the rows; a shorter or longer row stops the export
  // rather than shifting cells.
  if (rows.some((row) => row.length !== header.length)) throw new Error('表格列数不一致，暂时无法导出');
  const { widthMm, heightMm } = structuredTableExportLayout(table);
  // Four marks for each row, as the grid has four columns, held between 36 and 160: up to 9 rows
  // give 36, 10 rows give 40, and 40 rows or more give 160.
  const marks = tiledWatermarkHtml(userId, Math.min(160, Math.max(36, 4 * rows.length)));
  const line = (cells: string[], tag: 'th' | 'td') =>
    `<tr>${cells.map((cell) => `<${tag}>${escapeExportHtml(cell)}</${tag}>`).join('')}</tr>`;
  // The content policy shuts out scripts and outside pictures, so styles have to stay inline and a
  // font could come only as a data URL.
  return `<!doctype html>
<html lang="zh-CN"><head><meta charset="utf-8">
<meta http-equiv="Content-Security-Policy" content="default-src 'none'; style-src 'unsafe-inline'; font-src data:">
<style>
@page { size: ${widthMm}mm ${heightMm}mm; margin: 0; }
* { box-sizing: border-box; }
body { margin: 0; color: #1f3d31; font-family: ${EXPORT_FONTS}; }
.sheet { position: relative; width: ${widthMm}mm; min-height: ${heightMm}mm; padding: 16mm 16mm 20mm; overflow: hidden; background: #fff; }
h1 { margin: 0 0 2mm; font-size: 24px; }
.note { margin: 0 0 6mm; font-size: 11px; color: #64736f; }
table { width: 100%; table-layout: fixed; border-collapse: separate; border-spacing: 0; border: 1px solid #cfe0d6; border-radius: 3mm; overflow: hidden; }
th, td { padding: 4mm 4.5mm; font-size: 12px; line-height: 1.55; text-align: left; vertical-align: top; overflow-wrap: anywhere; border-right: 1px solid #dfeae4; border-bottom: 1px solid #dfeae4; }
th { font-weight: 700; background: #e1efe7; }
tr > :last-child { border-right: 0; }
tbody tr:last-child td { border-bottom: 0; }
tbody tr:nth-child(even) td { background: #f6faf8; }
.marks { position: absolute; inset: -10%; display: grid; grid-template-columns: repeat(4, 1fr); gap: 16mm 10mm; transform: rotate(-18deg); opacity: .045; pointer-events: none; font-size: 12px; font-weight: 600; white-space: nowrap; }
.marks span { place-self: center; }
footer { position: absolute; left: 16mm; right: 16mm; bottom: 7mm; display: flex; justify-content: space-between; font-size: 9px; color: #64736f; }
</style></head><body><div class="sheet">
<h1>${escapeExportHtml(title || '对比表格')}</h1>
<p class="note">由澄屿根据对话中的结构化内容整理</p>
<table><thead>${line(header, 'th')}</thead><tbody>${rows.map((row) => line(row, 'td')).join('')}</tbody></table>
<div class="marks">${marks}</div>
<footer><span>澄屿结构化内容 · 仅供学习</span><span>${escapeExportHtml(norvaneUserWatermark(userId))}</span></footer>
</div></body></html>`;
}
