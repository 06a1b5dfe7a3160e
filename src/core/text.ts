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

export type FileNameRules = {
  /** Longest name in UTF-16 units. */
  max: number;
  fallback: string;
  /** What stands for each character that no file system takes. */
  replacement?: string;
  /** What stands for a run of white space; a blank by default. */
  space?: string;
};

/** Turns any text into one safe file name: no path, no control characters, no leading dots. */
export function fileNameText(text: string, { max, fallback, replacement = '-', space = ' ' }: FileNameRules): string {
  const safe = text
    .replace(/\s+/gu, ' ')
    // biome-ignore lint/suspicious/noControlCharactersInRegex: control characters are what is taken out
    .replace(/[\\/:*?"<>|\u0000-\u001f\u007f]/gu, replacement)
    .trim()
    .replace(/^\.+/u, '')
    .replace(/ /gu, space);
  return takeUnits(safe, max).replace(/[. ]+$/u, '') || fallback;
}
