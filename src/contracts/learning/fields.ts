import { isRecord } from '@/core/text';
import { type Check, exactly, isFilledText, isIntegerIn, listOf, oneOf, type Reader, recordIn, rule } from '../reading';

/** What the learning contracts say, in English, of a field that is wrong: "mastery.states[4].stale must be boolean". */
export const MUST_BE_OBJECT = 'must be an object';

export const record = recordIn({ object: MUST_BE_OBJECT });

/** For records that take no further keys. */
export const closedRecord = recordIn({ object: MUST_BE_OBJECT, unknownKey: 'is not allowed' });

export const contractVersion = exactly(1, 'must be 1');

export const text = (max: number) =>
  rule<string>(`must be a non-empty string up to ${max} characters`, (value) => isFilledText(value, max), '');

export const integer = (min: number, max = Number.MAX_SAFE_INTEGER) =>
  rule<number>(`must be a safe integer from ${min} to ${max}`, (value) => isIntegerIn(value, min, max), min);

/** Epoch milliseconds. */
export const time = integer(0);

/** From 0, whole or not. */
export const real = (max: number) =>
  rule<number>(
    `must be a finite number from 0 to ${max}`,
    (value) => typeof value === 'number' && value >= 0 && value <= max,
    0,
  );

export const boolean = (expected = 'must be a boolean') =>
  rule<boolean>(expected, (value) => typeof value === 'boolean', false);

export const confirmed = exactly(true, 'must be true');

export const among = <const T extends string | number>(values: readonly [T, ...T[]]) =>
  oneOf(values, 'is outside the allowed values');

/** Tells a value that is no list from a list that is too long; of the latter the first `max` items are read. */
export function itemsUpTo<T>(max: number, item: Reader<T>): Reader<T[]> {
  const tooLong = listOf(item, { max, expected: `must contain at most ${max} items` });
  const noList = listOf(item, { expected: 'must be an array' });
  return (value, path, issues) => (Array.isArray(value) ? tooLong : noList)(value, path, issues);
}

/** One sentence for a value that is no list and for a list that is too long, of which nothing is read. */
export const listUpTo = <T>(max: number, item: Reader<T>) =>
  listOf(item, { max, expected: `must be an array with at most ${max} items`, excess: 'drop' });

/**
 * Some contracts look at what lies deeper only after other members. `areObjects` says at once which members are no
 * objects; `membersOf` reads them later and takes such a one for empty.
 */
export const areObjects =
  (...names: string[]): Check<unknown> =>
  (_, expect, received) => {
    for (const name of names) {
      const member = isRecord(received) ? received[name] : undefined;
      expect(isRecord(member), `.${name}`, MUST_BE_OBJECT, member);
    }
  };

export const membersOf =
  <T>(reader: Reader<T>): Reader<T> =>
  (value, path, issues) =>
    reader(isRecord(value) ? value : {}, path, issues);
