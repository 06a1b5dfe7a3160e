/*
 * Turns the text of one chat reply into a complete HTML document for printing. The parser splits
 * the text into blocks, each block becomes one element, and the runs inside it become escaped
 * inline text. The result carries its own styles and its picture as inline SVG, because its
 * content policy blocks everything else from loading.
 */
import { type AssistantMessageBlock, parseAssistantMessageBlocks } from '@/chat/assistantBlocks';
import type { AssistantInlineRun } from '@/chat/assistantInlines';
import { WEBSITE_URL } from '@/core/hosts';
import { EXPORT_FONTS, escapeExportHtml } from './html';
import { PET_PEEK_SVG } from './petPeek';

/**
 * Counted in UTF-16 units, as string length is, so an emoji outside the basic plane counts as two.
 */
const LONGEST_REPLY = 100_000;

const inlineHtml = (runs: readonly AssistantInlineRun[]) =>
  runs
    .map(({ text, strong, emphasis }) => {
      // Escaped before the tags go around it, so markup typed in a reply shows as text while the
      // tags added here still work.
      const escaped = escapeExportHtml(text);
      // Strong wins when a run is both: it comes out bold, without the em.
      if (strong) return `<strong>${escaped}</strong>`;
      return emphasis ? `<em>${escaped}</em>` : escaped;
    })
    .join('');

/**
 * Lists are paragraphs with a hanging marker rather than ul or ol, so a numbered item shows the
 * marker it was parsed with and the browser never counts anew.
 */
const listItemHtml = (marker: string, inlines: readonly AssistantInlineRun[]) =>
  `<p class="list"><span class="marker">${escapeExportHtml(marker)}</span> ${inlineHtml(inlines)}</p>`;

function blockHtml(block: AssistantMessageBlock): string {
  switch (block.type) {
    case 'divider':
      return '<hr>';
    case 'table': {
      // Header and body rows share this helper and differ only in the cell tag. The header goes
      // into a thead, which the styles repeat when a table runs over several pages.
      const row = (cells: AssistantInlineRun[][], tag: 'th' | 'td') =>
        `<tr>${cells.map((cell) => `<${tag}>${inlineHtml(cell)}</${tag}>`).join('')}</tr>`;
      const rows = block.rows.map((cells) => row(cells, 'td')).join('');
      return `<table class="content"><thead>${row(block.header, 'th')}</thead><tbody>${rows}</tbody></table>`;
    }
    case 'heading':
      // Every heading becomes an h2, whatever its depth in the reply, since the h1 belongs to the
      // page title.
      return `<h2>${inlineHtml(block.inlines)}</h2>`;
    case 'callout': {
      // The extra heading follows the title after a dot, as in "title · heading". Without one the
      // dot is left out too, and an empty body adds no paragraph.
      const heading = block.headingInlines.length > 0 ? ` · ${inlineHtml(block.headingInlines)}` : '';
      const body = block.inlines.length > 0 ? `<p>${inlineHtml(block.inlines)}</p>` : '';
      return `<aside><strong>${escapeExportHtml(block.title)}${heading}</strong>${body}</aside>`;
    }
    case 'quote':
      return `<blockquote>${inlineHtml(block.inlines)}</blockquote>`;
    case 'bullet':
    case 'numbered':
      return listItemHtml(block.marker, block.inlines);
    case 'checklist':
      // The box is drawn from the checked state, as this block is the one list kind whose marker
      // is not read from the block.
      return listItemHtml(block.checked ? '☑' : '☐', block.inlines);
    default:
      return `<p>${inlineHtml(block.inlines)}</p>`;
  }
}

/** One reply as a printed page. Its text is laid out by the same reading of its blocks as in the chat. */
export function chatReplyShareHtml(content: string): string {
  // Text of nothing but whitespace would print a page with a title and no reply. The messages of
  // both checks are written for the user.
  if (!content.trim()) throw new Error('这条回复还没有可分享的正文。');
  if (content.length > LONGEST_REPLY) throw new Error('这条回复太长，请存入笔记后分段导出。');
  const host = new URL(WEBSITE_URL).host;
  // The whole reply sits in one cell of an outer table, whose thead makes the AI notice repeat on
  // each printed page. Pages are 900 by 1350 with side margins of 56, so text gets 900 - 112 =
  // 788px. The page size must match the one chatReplyShare.ts passes to the layout.
  return `<!doctype html>
<html lang="zh-CN"><head><meta charset="utf-8">
<meta http-equiv="Content-Security-Policy" content="default-src 'none'; style-src 'unsafe-inline'">
<style>
@page { size: 900px 1350px; margin: 64px 56px 80px; }
* { box-sizing: border-box; }
body { margin: 0; color: #24382f; background: #fff; font: 24px/1.65 ${EXPORT_FONTS}; overflow-wrap: anywhere; }
.sheet { width: 100%; border-collapse: collapse; }
.sheet > thead { display: table-header-group; }
.sheet > thead td { padding: 0 0 18px; font-size: 17px; color: #64736f; }
.sheet > tbody > tr > td { padding: 0; }
header { display: flex; align-items: flex-end; justify-content: space-between; margin: 0 0 26px; border-bottom: 2px solid #d6ebe0; }
header small { color: #2f7d61; font-weight: 700; }
.pet { width: 120px; height: 97px; margin-right: 18px; }
h1 { margin: 2px 0 14px; font-size: 38px; line-height: 1.3; }
h2 { margin: 30px 0 12px; font-size: 29px; line-height: 1.4; color: #255f4a; break-after: avoid; }
p { margin: 0 0 14px; white-space: pre-wrap; orphans: 3; widows: 3; }
.list { margin-bottom: 10px; padding-left: 1.7em; text-indent: -1.7em; }
.marker { display: inline-block; width: 1.45em; color: #2f7d61; font-weight: 700; text-indent: 0; }
blockquote, aside { margin: 20px 0; padding: 16px 22px; white-space: pre-wrap; background: #eef6f1; border-radius: 14px; }
blockquote { padding-left: 20px; color: #3d4f47; background: #f6faf8; border-left: 5px solid #b6ddce; border-radius: 0 14px 14px 0; }
aside > strong { color: #255f4a; }
aside p { margin: 6px 0 0; }
hr { margin: 28px 0; border: 0; border-top: 2px solid #d6ebe0; }
.content { width: 100%; margin: 0 0 22px; table-layout: fixed; border-collapse: collapse; font-size: 21px; }
.content thead { display: table-header-group; }
.content tr { break-inside: avoid; }
.content th, .content td { padding: 11px 14px; text-align: left; vertical-align: top; border-bottom: 1px solid #d6e6dd; }
.content th { color: #255f4a; background: #e1efe7; border-bottom: 0; }
.content th:first-child { border-radius: 12px 0 0 12px; }
.content th:last-child { border-radius: 0 12px 12px 0; }
.content td:first-child { font-weight: 700; }
</style></head><body>
<table class="sheet"><thead><tr><td>AI 生成可能有误，注意核实 · 澄屿 ${escapeExportHtml(host)}</td></tr></thead>
<tbody><tr><td><header><div><small>澄屿 · 珀珀</small><h1>珀珀的回复</h1></div>${PET_PEEK_SVG}</header>
${parseAssistantMessageBlocks(content).map(blockHtml).join('\n')}
</td></tr></tbody></table></body></html>`;
}
