/*
 * Pins down the text that captured notes, imports, repairs and reading pieces produce. Whole
 * strings are compared in most places, so blank lines, trimmed ends and "\r\n" count. The repair
 * cases work in both directions: damaged text must be mended exactly, and text that merely
 * resembles it must come back unchanged.
 */
import { expect, it } from 'vitest';
import { parseAssistantMessageBlocks } from '@/chat/assistantBlocks';
import type { CapturedNoteSource } from '@/contracts/notes';
import { capturedNoteBody, capturedNoteTitle } from './capturedNote';
import {
  appendImportedSection,
  formatChatMessagesForNote,
  formatImageTextsForNote,
  formatMemoryCardsForNote,
  formatWrongQuestionForNote,
  formatWrongQuestionsForNote,
  suggestedImportedNoteTitle,
} from './importFormat';
import { repairImportedOptionLabels, repairLegacyNoteLayout } from './noteRepairs';
import { readingPieces } from './readingPieces';

/**
 * The default type is "chat", which is why the expected origin reads "聊天" unless a row sets
 * another type.
 */
const capture = (source: Partial<CapturedNoteSource>): CapturedNoteSource => ({
  id: 'c',
  type: 'chat',
  title: '',
  excerpt: '',
  ...source,
});

// In the first row the trimmed excerpt begins the detail and is left out; in the second it does
// not, so both stay. The last row has neither, and the origin stands alone.
it.each([
  [{ excerpt: ' 心衰 ', detail: '心衰的治疗' }, '心衰的治疗\n\n—— 摘自澄屿聊天'],
  [{ excerpt: '先看这里', detail: '心衰的治疗' }, '先看这里\n\n心衰的治疗\n\n—— 摘自澄屿聊天'],
  [{ excerpt: '心衰' }, '心衰\n\n—— 摘自澄屿聊天'],
  [{ type: 'knowledge_tree' as const }, '—— 摘自澄屿知识树'],
])('a captured text stands once in the note, with its origin: %o', (source, body) => {
  expect(capturedNoteBody(capture(source))).toBe(body);
});

it('a captured title is never empty and never ends in half an emoji', () => {
  expect(capturedNoteTitle(capture({ title: '  ' }))).toBe('学习摘录');
  // The emoji takes two UTF-16 units, so the title has 301. A cut at 300 would split the pair; the
  // whole emoji goes and 299 remain.
  expect(capturedNoteTitle(capture({ title: `${'题'.repeat(299)}🩺` }))).toBe('题'.repeat(299));
});

it('writes a wrong question with its right options marked', () => {
  // The empty `correctAnswers` leaves the decision to `answer`, and both the heading marks and the
  // old option labels have to disappear.
  const question = {
    question: '## 首选的降糖药是',
    options: ['A、胰岛素', 'B、二甲双胍'],
    answer: 1,
    correctAnswers: [],
    subject: '内科',
    wrongCount: 2,
    explanation: ' 没有禁忌时首选。 ',
  };
  expect(formatWrongQuestionsForNote([question], '3月7日')).toBe(
    `## 错题整理 · 3月7日

### 1. 首选的降糖药是
- A. 胰岛素
- ✅ B. 二甲双胍
*内科 · 错过 2 次*
> 解析：没有禁忌时首选。`,
  );
  const options = Array.from({ length: 12 }, (_, at) => `选项${at}`);
  const lines = formatWrongQuestionForNote({ question: '', options, answer: -1, wrongCount: 0 }, 0).split('\n');
  expect([lines[0], lines.length, lines[10], lines[11]]).toEqual([
    '### 1. 未命名题目',
    13,
    '- J. 选项9',
    '- 11. 选项10',
  ]);
});

it('writes cards, messages and recognised texts, and nothing for none', () => {
  // The first front is already bold and gets no second pair of marks. The second is blank, so it
  // is named by its place, and its empty back leaves an empty line.
  const cards = [
    { front: '**心输出量**', back: '每搏量 × 心率 ' },
    { front: ' ', back: '', hint: '想想单位' },
  ];
  expect(formatMemoryCardsForNote('# 生理', cards)).toBe(
    '## 生理\n\n**心输出量**\n每搏量 × 心率\n\n**卡片 2**\n\n> 提示：想想单位',
  );
  const messages = [
    { role: 'user', content: '为什么？' },
    { role: 'assistant', content: '因为……' },
  ];
  expect(formatChatMessagesForNote(messages, '3月7日')).toBe(
    '## 与珀珀的对话 · 3月7日\n\n**我**：\n\n为什么？\n\n**珀珀**：\n\n因为……',
  );
  expect(formatImageTextsForNote([' 一 ', ' ', '二'], '3月7日')).toBe('## 图片文字提取 · 3月7日\n\n一\n\n---\n\n二');
  expect([formatMemoryCardsForNote('生理', []), formatImageTextsForNote([' '], '3月7日')]).toEqual(['', '']);
});

it('adds a section below the text, and names a note by it', () => {
  expect(appendImportedSection('', '\n新的\n')).toBe('新的\n');
  expect(appendImportedSection('旧的\n\n\n', '新的')).toBe('旧的\n\n新的\n');
  // With nothing to add, even the line breaks at the end of the old text stay.
  expect(appendImportedSection('旧的\n\n', ' ')).toBe('旧的\n\n');
  expect(suggestedImportedNoteTitle('```\n---\n> - **心衰**的__治疗__')).toBe('心衰的治疗');
  expect(suggestedImportedNoteTitle('## 与珀珀的对话 · 3月7日\n\n…')).toBe('与珀珀的对话 · 3月7日');
  expect(suggestedImportedNoteTitle('---\n\n> **')).toBe('');
});

/**
 * The old letters run B, A: any order will do as long as they make up the same set as the new
 * ones. The "\r\n" checks that line ends survive the repair.
 */
const twice = '- A. B、胰岛素\r\n- ✅ B. A、二甲双胍';
// The rows with 0 each miss one condition: a first-level heading ends the section, a fence hides
// its lines, one option is too short a run, and the old letters A, A do not match A, B.
it.each([
  ['in a section of wrong questions', `## 错题整理 · 3月7日\n${twice}`, 2],
  ['under another heading', `## 错题整理 · 3月7日\n# 药理\n${twice}`, 0],
  ['in code', `## 错题整理 · 3月7日\n~~~\n${twice}\n~~~`, 0],
  ['a single line', '## 错题整理 · 3月7日\n- A. A、胰岛素', 0],
  ['the same old letter twice', '## 错题整理 · 3月7日\n- A. A、一\n- B. A、二', 0],
])('takes a second letter away only where the app has written it: %s', (_, body, changed) => {
  const repair = repairImportedOptionLabels(body);
  expect(repair.changed).toBe(changed);
  if (changed === 0) expect(repair.body).toBe(body);
  else {
    expect(repair.body).toBe('## 错题整理 · 3月7日\n- A. 胰岛素\r\n- ✅ B. 二甲双胍');
    expect(repair.example).toBe('- A. B、胰岛素\n→ - A. 胰岛素');
  }
});

/**
 * Two numbered headings inside one line are the least that `repairLine` takes for flattened text.
 * The blank before "**病因**" belongs to its heading and must not become a line break.
 */
const FLAT =
  '心衰 ## 1. **病因** - 冠心病 - **高血压** ## 2. 治疗 1. **利尿** 2. **扩血管** > [!TIP] 记住 > 先保命\r\n\r\n—— 摘自澄屿聊天';
it('gives a flattened chat its lines back, and changes no other note', () => {
  expect(repairLegacyNoteLayout(FLAT)).toEqual({
    changed: true,
    body: `心衰

## 1. **病因**
- 冠心病
- **高血压**

## 2. 治疗
1. **利尿**
2. **扩血管**

> [!TIP] 记住
> 先保命\r\n\r\n—— 摘自澄屿聊天`,
  });
  // Each variant fails a different check: another origin, a backtick, an HTML tag, and just one
  // numbered heading left in the line.
  const others = [FLAT.replace('聊天', '错题'), `${FLAT}\`\``, `${FLAT}<br>`, FLAT.replace('## 2.', '2.')];
  for (const body of others) expect(repairLegacyNoteLayout(body)).toEqual({ body, changed: false });
});

it('stays quick on long texts that almost look like what it mends', () => {
  // The text holds the words that both repairs look for first, so neither returns at once. At
  // 30,000 repeats, a search whose cost grows with the square of the length would show in the
  // time.
  const long = `—— 摘自澄屿聊天 错题整理${[' ', '<a', ' ## 1. ', '> '].map((piece) => piece.repeat(30_000)).join('x')}`;
  const start = performance.now();
  repairLegacyNoteLayout(long);
  repairImportedOptionLabels(long);
  expect(performance.now() - start).toBeLessThan(1_000);
});

it('a long text is read in pieces that cut no table or quote, also where it has no blank lines', () => {
  // No line here is blank, so the pieces cannot simply be cut at empty lines.
  const line = `${'利尿'.repeat(20)}\n`;
  const table = `| 药 | 量 |\n|---|---|\n${'| 呋塞米 | 20 mg |\n'.repeat(200)}`;
  const quote = '> 先保命，再减负\n'.repeat(200);
  const body = [line.repeat(200), table, line.repeat(200), quote, line].join('');
  const pieces = readingPieces(body);
  expect(pieces.join('')).toBe(body);
  // Without this, a single piece holding the whole text would pass the other two checks.
  expect(pieces.length).toBeGreaterThan(10);
  // A table or quote cut in two would parse into more blocks than it does in the whole text.
  expect(pieces.flatMap(parseAssistantMessageBlocks)).toEqual(parseAssistantMessageBlocks(body));
});
