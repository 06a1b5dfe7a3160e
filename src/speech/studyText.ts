import { oneLine, takeUnits } from '@/core/text';
import { SEGMENT_LENGTH } from './requests';

export const AUDIOBOOK_SEGMENTS = 500;

const FENCES = [/```[\s\S]*?```/g, /~~~[\s\S]*?~~~/g];
const TABLE_ROW = /^[^\S\n]*\|.*\|[^\S\n]*$/gm;
const RULE = /^(?:[-:| ]{3,}|[^\S\n]*(?:[*_][^\S\n]*){3,})$/gm;

/**
 * Marks at the start of a line, a quoted list's in one go. ">100" is no quote: texts about medicine are full of values,
 * and here as below a sign that may be part of one stays.
 */
const LINE_MARKS = /^[^\S\n]*(?:>(?![=\d.])[^\S\n]*)*(?:#{1,6}[^\S\n]+|(?:[-*+]|\d+[.)])[^\S\n]+(?=\S))?/gm;

const ATTRIBUTE = String.raw`\s+[\w:-]+\s*=\s*(?:"[^"]*"|'[^']*'|[^\s"'<>]+)`;

/** In this order. */
const INLINE_MARKS: [marks: RegExp, spoken: string][] = [
  [/!\[[^\]]*\]\([^)]*\)/g, ' '],
  [/\[([^\]]+)\]\([^)]*\)/g, '$1'],
  [/`[^`]*`/g, ' '],
  [/<!--[\s\S]*?-->|<(?:https?:|mailto:)[^\s<>]*>/gi, ' '],
  [new RegExp(String.raw`</?[a-z][a-z\d-]*(?:${ATTRIBUTE})*\s*/?>`, 'gi'), ' '],
  [/(\*\*|__|~~)(?=\S)([\s\S]+?)(?<=\S)\1/g, '$2'],
  // Between letters and digits these are a product or part of a name.
  [/(?<![\w)*])\*(?=\S)([^*]+)(?<=\S)\*(?![\w(*])/g, '$1'],
  [/(?<!\w)_(?=\S)([^_]+)(?<=\S)_(?!\w)/g, '$1'],
];

const withoutMarks = (paragraph: string) =>
  INLINE_MARKS.reduce((text, [marks, spoken]) => text.replace(marks, spoken), paragraph);

function slicesOf(text: string): string[] {
  const slices: string[] = [];
  for (let rest = text; rest !== ''; rest = rest.slice(slices[slices.length - 1].length)) {
    slices.push(takeUnits(rest, SEGMENT_LENGTH));
  }
  return slices;
}

/** A study text in Markdown as pieces to be heard, without tables, diagrams and marks. */
export function extractSpeechSegments(text: string): string[] {
  return [...FENCES, TABLE_ROW, RULE]
    .reduce((left, blocks) => left.replace(blocks, '\n'), text)
    .replace(LINE_MARKS, '')
    .split(/\n\s*\n/)
    .flatMap((paragraph) => withoutMarks(paragraph).split(/(?<=[。！？.!?])\s+/))
    .map((piece) => oneLine(piece))
    .filter((piece) => piece !== '')
    .flatMap(slicesOf)
    .slice(0, AUDIOBOOK_SEGMENTS);
}
