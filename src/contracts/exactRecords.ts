import { blankControls } from '@/core/text';
import { exactly, isIntegerIn, recordIn, rule } from './reading';

/** Records that must hold each of their members, be it null, and nothing else. */
export const record = recordIn({ unknownKey: 'known field', missingKey: 'required field' });

export const schemaVersion = exactly(1);

export const integer = (min: number, max = Number.MAX_SAFE_INTEGER) =>
  rule<number>(`integer(${min}-${max})`, (value) => isIntegerIn(value, min, max), min);

/** Most identifiers are 200 units long at most. */
export const identifier = (max = 200) =>
  rule<string>(
    `identifier(1-${max})`,
    (value) => typeof value === 'string' && value.length <= max && /^[A-Za-z0-9][A-Za-z0-9._:-]*$/.test(value),
    '',
  );

/** Tabs and line ends are fine in a text, other control characters are not. */
export const isCleanText = (value: unknown, max: number): value is string =>
  typeof value === 'string' && value.length <= max && blankControls(value) === value;
