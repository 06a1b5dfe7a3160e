export type JsonRecord = Record<string, unknown>;

export function isRecord(value: unknown): value is JsonRecord {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

/** Looks up a table by text from outside: "constructor" and its like find nothing. */
export function ownEntry<T>(table: Readonly<Record<string, T>>, key: string): T | undefined {
  return Object.hasOwn(table, key) ? table[key] : undefined;
}

/** The first `count` UTF-16 units, without leaving half an emoji at the end. */
export function takeUnits(text: string, count: number): string {
  if (text.length <= count) return text;
  const last = text.charCodeAt(count - 1);
  const halved = last >= 0xd800 && last <= 0xdbff;
  return text.slice(0, halved ? count - 1 : count);
}

// biome-ignore lint/suspicious/noControlCharactersInRegex: they are what it looks for
const CONTROLS = /[\u0000-\u0008\u000b\u000c\u000e-\u001f\u007f]/g;

/** Every control character becomes a blank; tabs and line ends stay. */
export function blankControls(text: string): string {
  return text.replace(CONTROLS, ' ');
}

export const sameTexts = (a: readonly string[], b: readonly string[]) =>
  a.length === b.length && a.every((text, index) => text === b[index]);

/** On one line, white space folded to single blanks. More than `count` units are cut and end in an ellipsis. */
export function oneLine(text: string, count = Number.POSITIVE_INFINITY): string {
  const line = text.replace(/\s+/gu, ' ').trim();
  return line.length > count ? `${takeUnits(line, count)}…` : line;
}
