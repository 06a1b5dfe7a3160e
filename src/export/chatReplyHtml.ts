import { WEBSITE_URL } from '@/api/hosts';
import { type AssistantMessageBlock, parseAssistantMessageBlocks } from '@/chat/assistantBlocks';
import type { AssistantInlineRun } from '@/chat/assistantInlines';
import { EXPORT_FONTS, escapeExportHtml } from './html';

const LONGEST_REPLY = 100_000;

const inlineHtml = (runs: readonly AssistantInlineRun[]) =>
  runs
    .map(({ text, strong, emphasis }) => {
      const escaped = escapeExportHtml(text);
      if (strong) return `<strong>${escaped}</strong>`;
      return emphasis ? `<em>${escaped}</em>` : escaped;
    })
    .join('');

function blockHtml(block: AssistantMessageBlock): string {
  switch (block.type) {
    case 'divider':
      return '<hr>';
    case 'table': {
      const row = (cells: AssistantInlineRun[][], tag: 'th' | 'td') =>
        `<tr>${cells.map((cell) => `<${tag}>${inlineHtml(cell)}</${tag}>`).join('')}</tr>`;
      const rows = block.rows.map((cells) => row(cells, 'td')).join('');
      return `<table class="content"><thead>${row(block.header, 'th')}</thead><tbody>${rows}</tbody></table>`;
    }
    case 'heading':
      return `<h2>${inlineHtml(block.inlines)}</h2>`;
    case 'callout': {
      const heading = block.headingInlines.length > 0 ? ` · ${inlineHtml(block.headingInlines)}` : '';
      const body = block.inlines.length > 0 ? `<p>${inlineHtml(block.inlines)}</p>` : '';
      return `<aside><strong>${escapeExportHtml(block.title)}${heading}</strong>${body}</aside>`;
    }
    case 'quote':
      return `<blockquote>${inlineHtml(block.inlines)}</blockquote>`;
    case 'bullet':
    case 'numbered':
      return `<p class="list">${escapeExportHtml(block.marker)} ${inlineHtml(block.inlines)}</p>`;
    case 'checklist':
      return `<p class="list">${block.checked ? '☑' : '☐'} ${inlineHtml(block.inlines)}</p>`;
    default:
      return `<p>${inlineHtml(block.inlines)}</p>`;
  }
}

/** One reply as a printed page. Its text is laid out by the same reading of its blocks as in the chat. */
export function chatReplyShareHtml(content: string): string {
  if (!content.trim()) throw new Error('这条回复还没有可分享的正文。');
  if (content.length > LONGEST_REPLY) throw new Error('这条回复太长，请存入笔记后分段导出。');
  const host = new URL(WEBSITE_URL).host;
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
header small { color: #2f7d61; }
h1 { margin: 4px 0 26px; font-size: 38px; line-height: 1.3; }
h2 { margin: 30px 0 10px; font-size: 29px; line-height: 1.4; break-after: avoid; }
p { margin: 0 0 14px; white-space: pre-wrap; orphans: 3; widows: 3; }
.list { padding-left: 1.6em; text-indent: -1.6em; }
blockquote, aside { margin: 0 0 18px; padding: 16px 20px; white-space: pre-wrap; background: #eef6f1; border-left: 5px solid #57a385; border-radius: 0 12px 12px 0; }
aside p { margin: 6px 0 0; }
hr { margin: 26px 0; border: 0; border-top: 2px solid #d6ebe0; }
.content { width: 100%; margin: 0 0 20px; table-layout: fixed; border-collapse: collapse; font-size: 21px; }
.content thead { display: table-header-group; }
.content tr { break-inside: avoid; }
.content th, .content td { padding: 10px 12px; text-align: left; vertical-align: top; border: 1px solid #cfe0d6; }
.content th { background: #e1efe7; }
</style></head><body>
<table class="sheet"><thead><tr><td>AI 生成可能有误，注意核实 · 澄屿 ${escapeExportHtml(host)}</td></tr></thead>
<tbody><tr><td><header><small>澄屿 · 珀珀</small><h1>珀珀的回复</h1></header>
${parseAssistantMessageBlocks(content).map(blockHtml).join('\n')}
</td></tr></tbody></table></body></html>`;
}
