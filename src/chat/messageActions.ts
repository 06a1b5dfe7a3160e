import type { ChatMessage } from '@/contracts/chat';

/* What a message hands on to the tools that make something of it. */

type Row = Pick<ChatMessage, 'id' | 'role' | 'content'>;

const MOST_ROWS = 10;
const MOST_TEXT = 6_000;
const LONGEST_TITLE = 36;

/** The talk up to a message, as much of its end as a tool can take. */
export function buildMessageActionHistory(rows: readonly Row[], messageId: string): Omit<Row, 'id'>[] {
  const said = rows
    .slice(0, rows.findIndex(({ id }) => id === messageId) + 1)
    .filter(({ content }) => content.trim() !== '')
    .slice(-MOST_ROWS);
  const history: Omit<Row, 'id'>[] = [];
  let room = MOST_TEXT;
  for (const { role, content } of said.reverse()) {
    if (room <= 0) break;
    const text = content.trim().slice(-room);
    history.unshift({ role, content: text });
    room -= text.length;
  }
  return history;
}

export const formatMessageActionContext = (rows: readonly Omit<Row, 'id'>[]) =>
  rows
    .map(({ role, content }) => `${role === 'user' ? '我' : '珀珀'}：${content.trim()}`)
    .join('\n\n')
    .slice(-MOST_TEXT);

/** The first line that says something, without the marks of a heading or a list. */
export function messageActionTitle(content: string, fallback: string): string {
  const lines = content.split(/\r?\n/u).map((line) => line.replace(/^[#>*\-\d.、)）\s]+/u, '').trim());
  return (lines.find(Boolean) ?? fallback).slice(0, LONGEST_TITLE);
}
