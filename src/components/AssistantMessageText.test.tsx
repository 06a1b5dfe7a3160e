import { render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { AssistantMessageText } from './AssistantMessageText';

const show = (content: string) => render(<AssistantMessageText userId="lin" content={content} />);
const TABLE = '| 药物 | 作用 |\n|---|---|\n| 呋塞米 | 利尿 |';

test.each([
  [`## 利尿剂\n\n${TABLE}`, '利尿剂'],
  [`## 利尿剂\n常用的有：\n${TABLE}`, '对比表格'],
  [TABLE, '对比表格'],
])('a table is called by the heading right above it', (content, name) => {
  show(content);
  expect(screen.getByLabelText(name).textContent).toBe('药物作用呋塞米利尿');
});

test('a callout says its title once, and a blank text keeps the height of a line', () => {
  const { container, rerender } = show('> [!WARNING] 注意\n\n12. 复查血钾');
  expect(container.textContent).toContain('注意12复查血钾');
  rerender(<AssistantMessageText userId="lin" content={'> [!TIP] 口诀\n> 先保命'} />);
  expect(container.textContent).toContain('实用提示 · 口诀先保命');
  rerender(<AssistantMessageText userId="lin" content=" " />);
  expect(container.childElementCount).toBe(1);
  expect(container.textContent).toBe('');
});
