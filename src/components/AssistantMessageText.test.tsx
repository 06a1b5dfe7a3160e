/*
 * Renders replies within a session and checks what a reader gets: the name and size of a table,
 * what copying puts on the clipboard, and how callouts, numbers and blank text come out.
 */
import { fireEvent, render, screen, within } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { clipboard } from '@/native/clipboard';
import { renderInSession } from '@/screens/testScreen';
import { AssistantMessageText } from './AssistantMessageText';

const text = (content: string) => <AssistantMessageText userId="lin" content={content} />;
const show = (content: string) => renderInSession(text(content));
const TABLE = '| 药物 | 作用 |\n|---|---|\n| 呋塞米 | 利尿 |';

test.each([
  [`## 利尿剂\n\n${TABLE}`, '利尿剂'],
  [`## 利尿剂\n常用的有：\n${TABLE}`, '对比表格'],
  [TABLE, '对比表格'],
])('a table is called by the heading right above it', (content, name) => {
  show(content);
  fireEvent.click(screen.getByRole('button', { name: `打开${name}全屏视图，共1行2列` }));
  // The title has to reach both the button and the dialog, as each is looked up by it.
  const whole = within(screen.getByRole('dialog', { name })).getByRole('table');
  expect(whole.textContent).toBe('药物作用呋塞米利尿');
});

test('a long table shows its corner, says how much there is, and is copied whole', async () => {
  const row = '| **呋塞米** | 利尿 | 低钾 | 每日 |';
  show(`| 药物 | 作用 | 留意 | 频次 |\n|---|---|---|---|\n${`${row}\n`.repeat(500)}`);
  expect(screen.getByText('500 行 · 4 列 · 仅显示部分内容')).toBeTruthy();
  // Of the 500 equal rows only three are drawn in place, and the bold marks are gone from the
  // cell.
  expect(screen.getAllByText('呋塞米')).toHaveLength(3);
  const setText = vi.spyOn(clipboard, 'setText').mockResolvedValue();
  fireEvent.click(screen.getByRole('button', { name: '复制表格' }));
  const lines = setText.mock.calls[0][0].split('\n');
  // 502 lines are the header, the separator and 500 rows. The copied cells are plain too, without
  // the asterisks of the source.
  expect([lines.length, lines[1], lines[2]]).toEqual([
    502,
    '| --- | --- | --- | --- |',
    '| 呋塞米 | 利尿 | 低钾 | 每日 |',
  ]);
  expect(await screen.findByText('表格已按 Markdown 格式复制。')).toBeTruthy();
});

test('a callout says its title once, and a blank text keeps the height of a line', () => {
  const { container, rerender } = render(text('> [!WARNING] 注意\n\n12. 复查血钾'));
  // The marker `12.` is drawn without its point, so the number runs straight into the text.
  expect(container.textContent).toContain('注意12复查血钾');
  rerender(text('> [!TIP] 口诀\n> 先保命'));
  expect(container.textContent).toContain('实用提示 · 口诀先保命');
  rerender(text(' '));
  // A blank text still leaves one element, which is empty.
  expect(container.childElementCount).toBe(1);
  expect(container.textContent).toBe('');
});
