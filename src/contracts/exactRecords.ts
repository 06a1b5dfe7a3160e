import { exactly, isIntegerIn, recordIn, rule } from './reading';

/** Records that must hold each of their members, be it null, and nothing else. */
export const record = recordIn({ unknownKey: 'known field', missingKey: 'required field' });

export const schemaVersion = exactly(1);

export const integer = (min: number, max = Number.MAX_SAFE_INTEGER) =>
  rule<number>(`integer(${min}-${max})`, (value) => isIntegerIn(value, min, max), min);
