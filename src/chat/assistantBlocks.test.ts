/*
 * Feeds lines of a reply to the block parser and short texts to the inline parser, and compares
 * what comes out. Blocks are first shortened to one string each, so a case shows order, kind and
 * text together; the inline cases compare the runs themselves.
 */
import { expect, it } from 'vitest';
import { type AssistantMessageBlock, parseAssistantMessageBlocks } from './assistantBlocks';
import { parseAssistantMessageInlines } from './assistantInlines';

const text = (runs: { text: string }[]) => runs.map((run) => run.text).join('');

/** A block in one word or line, so that a case reads like the reply. */
function brief(block: AssistantMessageBlock): string {
  // The kinds with a marker or state of their own are spelled out; the rest share the default and
  // show their type. A callout puts its heading in brackets, so '注意() ' means that a heading equal
  // to the title was dropped.
  switch (block.type) {
    case 'divider':
      return '---';
    case 'table':
      return [block.header, ...block.rows].map((row) => row.map(text).join('|')).join(' / ');
    case 'callout':
      return `${block.title}(${text(block.headingInlines)}) ${text(block.inlines)}`;
    case 'checklist':
      return `${block.checked ? '☑' : '☐'} ${text(block.inlines)}`;
    case 'bullet':
    case 'numbered':
      return `${block.marker} ${text(block.inlines)}`;
    default:
      return `${block.type}: ${text(block.inlines)}`;
  }
}

it.each([
  [['', '  '], []],
  [['| 药物 | 作用 |', '|---|:---:|', '| A | B |', ''], ['药物|作用 / A|B']],
  [['药物 | 作用', '--- | ---'], ['药物|作用']],
  [
    ['| a | b |', '|---|---|---|'],
    ['paragraph: | a | b |', 'paragraph: |---|---|---|'],
  ],
  [
    ['|| a | b ||', '|---|---|'],
    ['paragraph: || a | b ||', 'paragraph: |---|---|'],
  ],
  [['> a | b', '--- | ---'], ['> a|b']],
  [
    ['***', '- - -', '--'],
    ['---', '• - -', 'paragraph: --'],
  ],
  [['> [!tip] 复习顺序'], ['实用提示(复习顺序) ']],
  [
    ['> [!NOTE] 这句话以句号结尾。', '> 后面', '> [!TIP] 下一条'],
    ['补充说明() 这句话以句号结尾。\n后面', '实用提示(下一条) '],
  ],
  [['> [!WARNING] 注意'], ['注意() ']],
  [['> [!FOO] x'], ['paragraph: > [!FOO] x']],
  [
    ['> a', '>', '> b', '', '>'],
    ['quote: a\n\nb', 'quote: '],
  ],
  [
    ['资料说明：来自教材', '资料说明 以下'],
    ['disclosure: 资料说明：来自教材', 'paragraph: 资料说明 以下'],
  ],
  [
    ['### 小结', '#### 小结', '#小结'],
    ['heading: 小结', 'paragraph: #### 小结', 'paragraph: #小结'],
  ],
  [
    ['- [x] 已完成', '- [ ] 待办', '• [ ] 待办', '- [] 待办'],
    ['☑ 已完成', '☐ 待办', '• [ ] 待办', '• [] 待办'],
  ],
  [
    ['3、 c', '07. d', '100. e', '1、e'],
    ['3. c', '07. d', 'paragraph: 100. e', 'paragraph: 1、e'],
  ],
])('reads %j', (lines, blocks) => {
  // Joined with '\r\n', which must count as one line break: the parser trims every line and skips
  // empty ones between blocks.
  expect(parseAssistantMessageBlocks(lines.join('\r\n')).map(brief)).toEqual(blocks);
});

// Neighbouring runs of the same look are merged, so '**a****b**' is a single run 'ab'. Emphasis
// counts only when it spans the whole text, which is why 'a *b* c' keeps its asterisks.
it.each([
  ['*强调*', [{ text: '强调', strong: false, emphasis: true }]],
  ['a *b* c', [{ text: 'a *b* c', strong: false }]],
  ['***粗斜***', [{ text: '粗斜', strong: true }]],
  ['**a****b**', [{ text: 'ab', strong: true }]],
  ['a **b', [{ text: 'a b', strong: false }]],
  ['**', [{ text: '', strong: false }]],
])('finds the runs of %s', (source, runs) => {
  expect(parseAssistantMessageInlines(source)).toEqual(runs);
});
