/*
 * Turns study records into Markdown sections and puts them into notes. Each list formatter maps
 * its records to blocks and hands them to `section`, which sets a second-level heading above them,
 * or gives an empty string when there are no blocks. `appendImportedSection` joins such text to a
 * note body and treats that empty string as nothing to add. `suggestedImportedNoteTitle` goes the
 * other way and reads a plain title out of imported text.
 */
import { takeUnits } from '@/core/text';
import { optionTextsWithoutLabels } from '@/exam/optionLabels';
import { LONGEST_NOTE_TITLE } from './capturedNote';

/** Study records as sections of a note. Text in, text out. */

export type NoteWrongQuestion = {
  question: string;
  options?: readonly string[];
  /**
   * Counted from zero, as are `correctAnswers`; a non-empty `correctAnswers` wins over it.
   */
  answer?: number;
  correctAnswers?: readonly number[];
  explanation?: string;
  subject?: string;
  wrongCount?: number;
};
export type NoteMemoryCard = { front: string; back: string; hint?: string };
export type NoteChatMessage = { role: string; content: string };

/**
 * An option past the tenth has no letter here and gets its number instead, so index 10 is written
 * as "11.".
 */
const LETTERS = 'ABCDEFGHIJ';

const section = (heading: string, blocks: readonly string[], between = '\n\n') =>
  blocks.length === 0 ? '' : `## ${heading}\n\n${blocks.join(between)}`;

/** The text of a heading. Seven marks and more are no heading. */
const withoutHeadingMarker = (text: string) =>
  text
    .trim()
    .replace(/^#{1,6}(?:[ \t]+|$)/u, '')
    .trim();

/**
 * An empty `correctAnswers` counts as absent: with `answer` 1 beside it, the option at index 1 is
 * right. A negative `answer` marks none.
 */
function correctIndexSet({ answer, correctAnswers }: NoteWrongQuestion): ReadonlySet<number> {
  if (correctAnswers?.length) return new Set(correctAnswers);
  return new Set(typeof answer === 'number' && answer >= 0 ? [answer] : []);
}

/**
 * `position` counts from zero. Old labels come off before the new letter goes on, so "B、二甲双胍" at
 * index 1 becomes "- ✅ B. 二甲双胍" if it is right.
 */
export function formatWrongQuestionForNote(question: NoteWrongQuestion, position: number): string {
  const { options = [], subject, wrongCount = 0, explanation } = question;
  const correct = correctIndexSet(question);
  const origin = [subject, wrongCount > 0 && `错过 ${wrongCount} 次`].filter(Boolean).join(' · ');
  const reason = explanation?.trim();
  return [
    `### ${position + 1}. ${withoutHeadingMarker(question.question) || '未命名题目'}`,
    ...optionTextsWithoutLabels(options).map(
      (text, at) => `- ${correct.has(at) ? '✅ ' : ''}${LETTERS[at] ?? at + 1}. ${text}`,
    ),
    ...(origin ? [`*${origin}*`] : []),
    ...(reason ? [`> 解析：${reason}`] : []),
  ].join('\n');
}

/**
 * `repairImportedOptionLabels` finds these sections by the words "错题整理 ·", so the heading must
 * keep them.
 */
export const formatWrongQuestionsForNote = (questions: readonly NoteWrongQuestion[], dateLabel: string) =>
  section(`错题整理 · ${dateLabel}`, questions.map(formatWrongQuestionForNote));

const inBold = (text: string) => (/^(?:\*\*[\s\S]+\*\*|__[\s\S]+__)$/u.test(text) ? text : `**${text}**`);

export const formatMemoryCardsForNote = (deckTitle: string, cards: readonly NoteMemoryCard[]) =>
  section(
    withoutHeadingMarker(deckTitle) || '记忆卡',
    cards.map(({ front, back, hint }, at) => {
      // An empty back still leaves its empty line between the front and the hint.
      const lines = [inBold(withoutHeadingMarker(front) || `卡片 ${at + 1}`), back.trim()];
      return [...lines, ...(hint?.trim() ? [`> 提示：${hint.trim()}`] : [])].join('\n');
    }),
  );

export const formatChatMessagesForNote = (messages: readonly NoteChatMessage[], dateLabel: string) =>
  section(
    `与珀珀的对话 · ${dateLabel}`,
    messages.map(({ role, content }) => `**${role === 'user' ? '我' : '珀珀'}**：\n\n${content.trim()}`),
  );

/**
 * Blank texts go first, so a list of nothing else gives no section. The blank line above "---"
 * matters: directly below a line of text, Markdown would read it as a heading underline.
 */
export const formatImageTextsForNote = (texts: readonly string[], dateLabel: string) =>
  section(`图片文字提取 · ${dateLabel}`, texts.map((text) => text.trim()).filter(Boolean), '\n\n---\n\n');

export function appendImportedSection(body: string, imported: string): string {
  const added = imported.trim();
  if (!added) return body;
  const before = body.trimEnd();
  return `${before ? `${before}\n\n` : ''}${added}\n`;
}

/** The first line that says something, without the marks that give it its form. */
export function suggestedImportedNoteTitle(imported: string): string {
  // The marks come off from the outside in: "> - **心衰**的__治疗__" loses the quote, then the bullet,
  // then the bold, and gives "心衰的治疗". Only the fence lines themselves are skipped; a line of code
  // inside can become the title.
  for (const line of imported.split(/\r?\n/u)) {
    const text = line.trim();
    if (/^(?:`{3}|~{3})/u.test(text)) continue;
    const title = withoutHeadingMarker(text.replace(/^(?:>[ \t]*)+/u, ''))
      .replace(/^(?:[-+*]|\d+[.)、])[ \t]+/u, '')
      .replace(/\*\*(.+?)\*\*|__(.+?)__/gu, '$1$2')
      .trim();
    // A line of marks alone, such as "---", names nothing, so the search goes on.
    if (/[^\s#>*_~`-]/u.test(title)) return takeUnits(title, LONGEST_NOTE_TITLE);
  }
  return '';
}
