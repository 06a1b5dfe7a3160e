import { type AssistantInlineRun, parseAssistantMessageInlines } from './assistantInlines';

export type AssistantTableRow = AssistantInlineRun[][];
export type AssistantCalloutTone = keyof typeof CALLOUT_TITLES;

type WithInlines<T extends string, More = object> = { type: T; inlines: AssistantInlineRun[] } & More;

/** One block of a reply, in the order of its lines. Nothing is nested. */
export type AssistantMessageBlock =
  | { type: 'table'; header: AssistantTableRow; rows: AssistantTableRow[] }
  | { type: 'divider' }
  | WithInlines<'callout', { tone: AssistantCalloutTone; title: string; headingInlines: AssistantInlineRun[] }>
  | WithInlines<'checklist', { checked: boolean }>
  | WithInlines<'bullet' | 'numbered', { marker: string }>
  | WithInlines<'quote' | 'disclosure' | 'heading' | 'paragraph'>;

const CALLOUT_TITLES = {
  note: '补充说明',
  tip: '实用提示',
  warning: '注意',
  important: '重点',
  caution: '高风险',
} as const;
const LONGEST_HEADING = 24;

const inlines = parseAssistantMessageInlines;

function cells(line: string | undefined): string[] | null {
  if (!line?.includes('|')) return null;
  const pieces = line.replace(/^\|/u, '').replace(/\|$/u, '').split('|');
  const trimmed = pieces.map((piece) => piece.trim());
  return trimmed.length >= 2 && trimmed.length <= 4 && trimmed.every(Boolean) ? trimmed : null;
}

/** The text of a line of a plain quote; a line with any kind of marker is none. */
function quoteText(line: string | undefined): string | null {
  const text = /^>\s?(.*)$/su.exec(line ?? '')?.[1];
  return text === undefined || text.trim().startsWith('[!') ? null : text;
}

/** What a rule has made of the lines from one on, and how many of them it took. */
type Taken = { block: AssistantMessageBlock; lines: number } | null;
type Rule = (lines: readonly string[], at: number) => Taken;

/** The values of the lines from `from` on, up to the first that has none. */
function run<T>(lines: readonly string[], from: number, read: (line: string) => T | null): T[] {
  const values: T[] = [];
  for (let at = from; at < lines.length; at++) {
    const value = read(lines[at]);
    if (value === null) break;
    values.push(value);
  }
  return values;
}

const table: Rule = (lines, at) => {
  const header = cells(lines[at]);
  const separator = header && cells(lines[at + 1]);
  if (!header || separator?.length !== header.length) return null;
  if (!separator.every((cell) => /^:?-{3,}:?$/u.test(cell))) return null;
  const rows = run(lines, at + 2, (line) => {
    const row = cells(line);
    return row?.length === header.length ? row.map(inlines) : null;
  });
  return { block: { type: 'table', header: header.map(inlines), rows }, lines: 2 + rows.length };
};

const callout: Rule = (lines, at) => {
  const match = /^>\s*\[!(note|tip|warning|important|caution)\](.*)$/isu.exec(lines[at]);
  if (!match) return null;
  const tone = match[1].toLowerCase() as AssistantCalloutTone;
  const title = CALLOUT_TITLES[tone];
  const written = match[2].trim();
  const heading = written ? inlines(written) : [];
  const plain = heading.map(({ text }) => text).join('');
  // A long or complete sentence is what the callout says, not its heading.
  const short = plain.length <= LONGEST_HEADING && !/[。！？.!?；;：:]/u.test(plain);
  const quoted = run(lines, at + 1, quoteText);
  const body = [...(short ? [] : [written]), ...quoted].join('\n');
  return {
    block: {
      type: 'callout',
      tone,
      title,
      headingInlines: short && plain !== title ? heading : [],
      inlines: body.trim() ? inlines(body) : [],
    },
    lines: 1 + quoted.length,
  };
};

const quote: Rule = (lines, at) => {
  const quoted = run(lines, at, quoteText);
  return quoted.length > 0
    ? { block: { type: 'quote', inlines: inlines(quoted.join('\n')) }, lines: quoted.length }
    : null;
};

/** A rule for one line: what its pattern finds makes the block. */
function line(pattern: RegExp, make: (...groups: string[]) => AssistantMessageBlock): Rule {
  return (lines, at) => {
    const match = pattern.exec(lines[at]);
    return match && { block: make(...match.slice(1)), lines: 1 };
  };
}

/** The first rule that applies makes the block. */
const RULES: readonly Rule[] = [
  table,
  line(/^(?:-{3,}|\*{3,}|_{3,})$/u, () => ({ type: 'divider' })),
  callout,
  quote,
  line(/^((?:资料说明|学习说明)[：:].*)$/su, (text) => ({ type: 'disclosure', inlines: inlines(text) })),
  line(/^#{1,3}\s+(.+)$/su, (text) => ({ type: 'heading', inlines: inlines(text) })),
  line(/^[-*]\s+\[([ xX])\]\s+(.+)$/su, (mark, text) => ({
    type: 'checklist',
    checked: mark !== ' ',
    inlines: inlines(text),
  })),
  line(/^[-*•]\s+(.+)$/su, (text) => ({ type: 'bullet', marker: '•', inlines: inlines(text) })),
  line(/^([0-9]{1,2})[.)、]\s+(.+)$/su, (number, text) => ({
    type: 'numbered',
    marker: `${number}.`,
    inlines: inlines(text),
  })),
  line(/^(.*)$/su, (text) => ({ type: 'paragraph', inlines: inlines(text) })),
];

/** Reads a reply of the pet into blocks. It never fails: what fits no rule is a paragraph. */
export function parseAssistantMessageBlocks(text: string): AssistantMessageBlock[] {
  const lines = text.split(/\r\n|\r|\n/u).map((one) => one.trim());
  const blocks: AssistantMessageBlock[] = [];
  let at = 0;
  while (at < lines.length) {
    if (!lines[at]) {
      at += 1;
      continue;
    }
    for (const rule of RULES) {
      const taken = rule(lines, at);
      if (!taken) continue;
      blocks.push(taken.block);
      at += taken.lines;
      break;
    }
  }
  return blocks;
}
