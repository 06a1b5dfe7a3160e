export type QueryPairs = Readonly<Record<string, string | number | boolean | undefined>>;

/** One part of a path, or one value of a hand-written query, whatever characters it has. */
export const seg = (part: string | number): string => encodeURIComponent(part);

/** Form-encoded pairs in the given order; undefined ones are left out. */
export function form(pairs: QueryPairs): string {
  return Object.entries(pairs)
    .filter(([, value]) => value !== undefined)
    .map(([key, value]) => `${formText(key)}=${formText(String(value))}`)
    .join('&');
}

/** The same with its question mark, or nothing when no pair is left. */
export function query(pairs: QueryPairs): string {
  const text = form(pairs);
  return text && `?${text}`;
}

/** For pairs that are written only when they say something: nothing, `false`, 0 and the empty text are left out. */
export function whenSet<T>(value: T): Exclude<T, null | false | 0 | ''> | undefined {
  return (value || undefined) as Exclude<T, null | false | 0 | ''> | undefined;
}

function formText(text: string): string {
  return encodeURIComponent(text)
    .replace(/[!'()~]/gu, (character) => `%${character.charCodeAt(0).toString(16).toUpperCase()}`)
    .replace(/%20/gu, '+');
}
