import { allDifferent, checked, type Expect, listOf, type Reader, rule } from '../reading';

/** Null asks for the first page, or says that there is no further one. */
export const cursor = rule<string | null>(
  'base64url cursor(1-500)|null',
  (value) => value === null || (typeof value === 'string' && /^[\w-]{1,500}$/.test(value)),
  null,
);

/** At most `limit` items, no two of the same identity; `unique` says so. */
export const pageOf = <T>(item: Reader<T>, limit: number, unique: string, identityOf: (item: T) => string) =>
  checked(listOf(item, { max: limit, expected: `array(0-${limit})` }), (items, expect) => {
    expect(allDifferent(items.map(identityOf)), '', unique, items);
  });

/** Items that stand in order; `ascending` says so. Numbers go up to 9999, texts follow the language of the device. */
export const inOrder = <T>(items: Reader<T[]>, ascending: string, partsOf: (item: T) => (string | number)[]) =>
  checked(items, (found, expect, received) => {
    const keys = found.map((item) => partsOf(item).map(paddedNumber).join('\0'));
    for (const [index, key] of keys.entries()) {
      const isBehind = index === 0 || key.localeCompare(keys[index - 1]) >= 0;
      expect(isBehind, `[${index}]`, ascending, (received as unknown[])[index]);
    }
  });

const paddedNumber = (part: string | number) => (typeof part === 'number' ? String(part).padStart(4, '0') : part);

type Page = { items: readonly unknown[]; nextCursor: string | null };

export const isEmptyPage = ({ items, nextCursor }: Page) => items.length === 0 && nextCursor === null;

export function expectFullPage(limit: number, { items, nextCursor }: Page, expect: Expect) {
  expect(items.length >= limit || nextCursor === null, '.nextCursor', 'null when page is not full', nextCursor);
}
