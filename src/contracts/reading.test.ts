/*
 * Exercises the readers of `./reading` by way of small contracts built here. Most tests feed a
 * value to a finished contract and compare the issues or the thrown message, where the order
 * counts as much as the wording. `parseEntry` is the main subject: it joins a strict record, a
 * nested list, a member read ahead of its turn and a check across list elements. The later tests
 * build their own readers for inherited names, reading by hand, checks between members and
 * contracts that report sentences.
 */
import { describe, expect, it } from 'vitest';
import { type ApiContractValidationError, type ContractIssue, ContractSentencesError } from './issues';
import {
  allDifferent,
  checked,
  contract,
  exactly,
  isFilledText,
  isIntegerIn,
  listOf,
  memberReader,
  nullable,
  oneOf,
  type Reader,
  recordIn,
  rule,
  sentenceContract,
} from './reading';

/** Two families with their own wording, as real contracts have them. */
const strict = recordIn({ unknownKey: 'known field', missingKey: 'required field' });
/**
 * The stand-by is itself blank, and checks see it: two parts with faulty ids both read as '' and
 * so also count as not different.
 */
const id = rule('non-empty string', (value) => isFilledText(value, 128), '');
/**
 * The stand-by is the lower bound, so a faulty amount still reads as a number within the range.
 */
const cents = (min = 1) => rule(`integer >= ${min}`, (value) => isIntegerIn(value, min, 999), min);

/**
 * `parts` is read first, so its issues come before those of `id`, although the table names it
 * last.
 */
const parseEntry = checked(
  strict(
    {
      id,
      kind: oneOf(['income', 'expense']),
      note: nullable(id),
      parts: listOf(strict({ id, cents: cents() }), { max: 2, expected: 'at most 2 parts' }),
    },
    { readFirst: ['parts'] },
  ),
  (entry, expect) => {
    // Runs after all members are read, so its issue comes last. The path given here is appended to
    // that of the record: '$' and '.parts' make '$.parts'.
    expect(allDifferent(entry.parts.map((part) => part.id)), '.parts', 'unique part ids', entry.parts);
  },
);
const parseEntryResponse = contract('GET /entry response', parseEntry);

/**
 * Flattens each issue to one string, so that a whole list can be compared at once. The wording of
 * `kind` holds a bar of its own, which is why its line has four parts instead of three.
 */
function issuesOf(value: unknown): string[] {
  try {
    parseEntryResponse(value);
    return [];
  } catch (error) {
    return (error as ApiContractValidationError).issues.map(
      ({ path, expected, actual }) => `${path}|${expected}|${actual}`,
    );
  }
}

describe('a contract', () => {
  const entry = { id: 'e1', kind: 'expense', note: null, parts: [{ id: 'a', cents: 5 }] };

  // `toEqual` takes no notice of the order of keys, hence the second comparison. `parts` is read
  // first and must still stand last.
  it('returns a fresh record whose members stand in the order of the table', () => {
    const read = parseEntryResponse({ ...entry });
    expect(read).toEqual(entry);
    expect(Object.keys(read)).toEqual(['id', 'kind', 'note', 'parts']);
  });

  // An absent key is reported twice: by the key check, then by its reader, as undefined is not
  // null. An array is no record, so it is read as an empty one before any key check, and no
  // 'required field' appears. The list of three is cut to two, so its null is never read.
  it.each<[string, unknown, string[]]>([
    ['a key that is not listed', { ...entry, constructor: 1 }, ['$.constructor|known field|number']],
    [
      'an absent key',
      { ...entry, note: undefined },
      ['$.note|required field|undefined', '$.note|non-empty string|undefined'],
    ],
    [
      'elements by their place, before the members after them',
      {
        ...entry,
        id: ' ',
        parts: [
          { id: 'a', cents: 5 },
          { id: 'a', cents: 1.5 },
        ],
      },
      ['$.parts[1].cents|integer >= 1|number', '$.id|non-empty string|string', '$.parts|unique part ids|array'],
    ],
    [
      'a long list once, and none of what lies beyond its end',
      { ...entry, parts: [{ id: 'a', cents: 5 }, { id: 'b', cents: 5 }, null] },
      ['$.parts|at most 2 parts|array'],
    ],
    [
      'a value that is no object, whose members then all fail',
      [],
      [
        '$|object|array',
        '$.parts|at most 2 parts|undefined',
        '$.id|non-empty string|undefined',
        '$.kind|income|expense|undefined',
        '$.note|non-empty string|undefined',
      ],
    ],
  ])('reports %s', (_, value, issues) => {
    expect(issuesOf(value)).toEqual(issues);
  });

  it('does not take inherited members for data', () => {
    // An empty object still answers to `toString` through its prototype. Looking at own members
    // alone gives undefined, and the message has to say so instead of naming a function.
    const parse = contract('x', recordIn()({ toString: nullable(id) }));
    expect(() => parse({})).toThrow('Invalid x: $.toString expected non-empty string, got undefined');
  });

  it('lets a record be read by hand where one member sets the bounds of another', () => {
    // `from` has to be read first, because its result becomes the minimum of `to`: with 5 read, 4
    // fails against 'integer >= 5'.
    const parseSpan: Reader<{ from: number; to: number }> = (value, path, issues: ContractIssue[]) => {
      const read = memberReader(value as Record<string, unknown>, path, issues);
      const from = read('from', cents(0));
      return { from, to: read('to', cents(from)) };
    };
    expect(() => contract('span', parseSpan)({ from: 5, to: 4 })).toThrow('$.to expected integer >= 5, got number');
  });
});

it('checks between two members, in the order of reading', () => {
  // The check stands after `from` and `to` but ahead of `note`, which is read last for want of a
  // place in `readFirst`. So the complaint about 5 and 4 precedes the one about the empty note,
  // and its empty path names the record itself.
  const span = strict(
    { note: nullable(id), from: cents(0), to: cents(0) },
    {
      readFirst: ['from', 'to', ({ from, to }, expect, received) => expect(from <= to, '', 'from <= to', received)],
    },
  );
  expect(() => contract('span', span)({ from: 5, to: 4, note: '' })).toThrow(
    'Invalid span: $ expected from <= to, got object; $.note expected non-empty string, got string',
  );
});

it('reports sentences for the contracts that speak in them', () => {
  class CatalogError extends ContractSentencesError {
    override readonly name = 'CatalogError';
  }
  // No wording for absent keys is given, so `{}` yields one sentence for each member, from its
  // reader.
  const catalog = recordIn({ object: '必须是对象' })({
    version: exactly(1, '必须是 1'),
    items: listOf(id, { max: 100, expected: '必须是不超过 100 项的数组' }),
  });
  // A null path makes the sentence stand alone, without 'catalog' before it. When `items` is
  // faulty the check sees the stand-by list, which is empty, and adds nothing.
  const inOrder = checked(catalog, ({ items }, expect) => expect(!items.includes('z'), null, '顺序不对', items));
  const parse = sentenceContract('catalog', inOrder, CatalogError);
  expect(parse({ version: 1, items: [] })).toEqual({ version: 1, items: [] });
  expect(() => parse({})).toThrow(
    new CatalogError(['catalog.version 必须是 1', 'catalog.items 必须是不超过 100 项的数组']),
  );
  expect(() => parse({ version: 1, items: ['z'] })).toThrow(new CatalogError(['顺序不对']));
});
