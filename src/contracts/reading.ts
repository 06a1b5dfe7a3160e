import { isRecord, type JsonRecord } from '@/core/text';
import { ApiContractValidationError, type ContractIssue, contractIssue } from './issues';

/**
 * How every record from outside is read: a reader takes one value, its path and the list of issues. It adds what is
 * wrong to the list and still returns a value of its type (a stand-by), so that one pass finds every problem.
 * `contract` throws once at the end, so a stand-by never gets out.
 *
 *   const parseTag = record({ id: text(128), title: text(40), color: nullable(text(20)) });
 *   export type Tag = ReturnType<typeof parseTag>;
 *   export const parseTagResponse = contract('GET /tags response', parseTag);
 *
 * Each family of contracts makes its own small readers with `rule`, in its own wording. A record whose members depend
 * on each other in unusual ways is read by hand with `memberReader`; the result is a reader like any other.
 */
export type Reader<T> = (value: unknown, path: string, issues: ContractIssue[]) => T;

// ── Values ───────────────────────────────────────────────────────────────────────────────────────────────────────────

/** A value that passes is returned unchanged; any other is an issue and reads as `standBy`. */
export function rule<T>(expected: string, accepts: (value: unknown) => boolean, standBy: T): Reader<T> {
  return (value, path, issues) => {
    if (accepts(value)) return value as T;
    issues.push(contractIssue(path, expected, value));
    return standBy;
  };
}

/** One of a few texts or numbers; any other reads as the first. */
export function oneOf<const T extends string | number>(
  values: readonly [T, ...T[]],
  expected: string = values.join('|'),
): Reader<T> {
  return rule<T>(expected, (value) => (values as readonly unknown[]).includes(value), values[0]);
}

/** Exactly this value, such as a schema version. */
export function exactly<const T extends string | number | boolean | null>(
  required: T,
  expected: string = JSON.stringify(required),
): Reader<T> {
  return rule<T>(expected, (value) => value === required, required);
}

export function isIntegerIn(value: unknown, min: number, max: number): value is number {
  return Number.isSafeInteger(value) && (value as number) >= min && (value as number) <= max;
}

/** Not blank and at most `max` UTF-16 units long, counted before trimming. */
export function isFilledText(value: unknown, max: number): value is string {
  return typeof value === 'string' && value.length <= max && value.trim().length > 0;
}

// ── Around a reader ──────────────────────────────────────────────────────────────────────────────────────────────────

export function nullable<T>(reader: Reader<T>): Reader<T | null> {
  return (value, path, issues) => (value === null ? null : reader(value, path, issues));
}

/** An absent member stays absent, or reads as `whenAbsent`. Null is not absent. */
export function optional<T>(reader: Reader<T>): Reader<T | undefined>;
export function optional<T>(reader: Reader<T>, whenAbsent: T): Reader<T>;
export function optional<T>(reader: Reader<T>, whenAbsent?: T): Reader<T | undefined> {
  return (value, path, issues) => (value === undefined ? whenAbsent : reader(value, path, issues));
}

/** A value that is no object is one issue and reads as nothing, instead of one more issue for each member. */
export function objectOnly<T>(reader: Reader<T>, expected = 'object'): Reader<T | undefined> {
  return (value, path, issues) => {
    if (isRecord(value)) return reader(value, path, issues);
    issues.push(contractIssue(path, expected, value));
    return undefined;
  };
}

/**
 * Adds an issue unless `ok`. `at` continues the path of the record, such as ".updatedAt", or is empty; null is for a
 * sentence that names no path.
 */
export type Expect = (ok: boolean, at: string | null, expected: string, value: unknown) => void;

/** Rules between members, tested on what was read, stand-bys included. `received` is the value as it came. */
export type Check<T> = (read: T, expect: Expect, received: unknown) => void;

function expectIn(path: string, issues: ContractIssue[]): Expect {
  return (ok, at, expected, value) => {
    if (!ok) issues.push(contractIssue(at === null ? '' : `${path}${at}`, expected, value));
  };
}

export function checked<T>(reader: Reader<T>, check: Check<T>): Reader<T> {
  return (value, path, issues) => {
    const read = reader(value, path, issues);
    check(read, expectIn(path, issues), value);
    return read;
  };
}

/** Changes what was read, such as its order. */
export function mapped<T, R>(reader: Reader<T>, change: (read: T) => R): Reader<R> {
  return (value, path, issues) => change(reader(value, path, issues));
}

// ── Lists ────────────────────────────────────────────────────────────────────────────────────────────────────────────

export type ListRules = {
  min?: number;
  max?: number;
  /** Said of a value that is no list, and of one that is too short or too long. */
  expected?: string;
  /** What is still read of a list that is too long: its first `max` elements, all, or none. */
  excess?: 'cut' | 'read' | 'drop';
};

export function listOf<T>(
  item: Reader<T>,
  { min = 0, max = Number.POSITIVE_INFINITY, expected = 'array', excess = 'cut' }: ListRules = {},
): Reader<T[]> {
  return (value, path, issues) => {
    const list: unknown[] = Array.isArray(value) ? value : [];
    const tooLong = list.length > max;
    if (!Array.isArray(value) || list.length < min || tooLong) issues.push(contractIssue(path, expected, value));
    if (tooLong && excess === 'drop') return [];
    return (tooLong && excess === 'cut' ? list.slice(0, max) : list).map((element, index) =>
      item(element, `${path}[${index}]`, issues),
    );
  };
}

export function allDifferent(values: readonly unknown[]): boolean {
  return new Set(values).size === values.length;
}

// ── Records ──────────────────────────────────────────────────────────────────────────────────────────────────────────

export type RecordWording = {
  /** Said of a value that is no object; it is then read as an empty one. */
  object?: string;
  /** Said of each key that the record does not list. Without it such keys are ignored and left out. */
  unknownKey?: string;
  /** Said of each listed key that is absent, before the members are read. */
  missingKey?: string;
};

type Members = Record<string, Reader<unknown>>;
type Flat<T> = { [K in keyof T]: T[K] };
type AbsentKeys<M extends Members> = {
  [K in keyof M]: undefined extends ReturnType<M[K]> ? K : never;
}[keyof M];

/** The record that a table of readers gives; a member that may read as undefined may be absent. */
export type RecordOf<M extends Members> = Flat<
  { [K in Exclude<keyof M, AbsentKeys<M>>]: ReturnType<M[K]> } & {
    [K in AbsentKeys<M>]?: Exclude<ReturnType<M[K]>, undefined>;
  }
>;

export type RecordRules<M extends Members> = {
  /**
   * Members read before the others; the result keeps the order of the table. The order of issues follows the reading.
   * A check among them is made as soon as the members before it are read, and sees only those.
   */
  readFirst?: readonly ((keyof M & string) | Check<RecordOf<M>>)[];
};

/** Makes the record reader of one family of contracts. */
export function recordIn(wording: RecordWording = {}) {
  return function record<M extends Members>(members: M, { readFirst = [] }: RecordRules<M> = {}): Reader<RecordOf<M>> {
    const names = Object.keys(members);
    const steps = [...readFirst, ...names.filter((name) => !readFirst.includes(name))];
    return (value, path, issues) => {
      const source = openRecord(value, names, path, issues, wording);
      const read = memberReader(source, path, issues);
      const found: JsonRecord = {};
      for (const step of steps) {
        if (typeof step === 'string') found[step] = read(step, members[step]);
        else step(found as RecordOf<M>, expectIn(path, issues), value);
      }
      return Object.fromEntries(
        names.map((name) => [name, found[name]]).filter(([, member]) => member !== undefined),
      ) as RecordOf<M>;
    };
  };
}

/** The value as a record, after the checks of its keys; an empty one when it is none. */
function openRecord(
  value: unknown,
  names: readonly string[],
  path: string,
  issues: ContractIssue[],
  { object = 'object', unknownKey, missingKey }: RecordWording = {},
): JsonRecord {
  if (!isRecord(value)) {
    issues.push(contractIssue(path, object, value));
    return {};
  }
  if (unknownKey) {
    for (const key of Object.keys(value)) {
      if (!names.includes(key)) issues.push(contractIssue(`${path}.${key}`, unknownKey, value[key]));
    }
  }
  if (missingKey) {
    for (const name of names) {
      if (value[name] === undefined) issues.push(contractIssue(`${path}.${name}`, missingKey, undefined));
    }
  }
  return value;
}

/** Reads single members by hand: `read('createdAt', time)`. */
export function memberReader(source: JsonRecord, path: string, issues: ContractIssue[]) {
  return <T>(name: string, reader: Reader<T>): T =>
    reader(Object.hasOwn(source, name) ? source[name] : undefined, `${path}.${name}`, issues);
}

// ── The whole value ──────────────────────────────────────────────────────────────────────────────────────────────────

/** Returns the value, or throws every issue at once. */
export function finish<T>(name: string, value: T, issues: readonly ContractIssue[]): T {
  if (issues.length > 0) throw new ApiContractValidationError(name, issues);
  return value;
}

/** The reader of a whole request or answer. */
export function contract<T>(name: string, reader: Reader<T | undefined>): (value: unknown) => T {
  return (value) => {
    const issues: ContractIssue[] = [];
    return finish(name, reader(value, '$', issues), issues) as T;
  };
}

/**
 * The same for contracts that report sentences: each is the path, a blank and the expected text ("catalog.id 必须是…"),
 * and paths begin with the record's own name.
 */
export function sentenceContract<T>(
  root: string,
  reader: Reader<T | undefined>,
  ValidationError: new (issues: readonly string[]) => Error,
): (value: unknown) => T {
  return (value) => {
    const issues: ContractIssue[] = [];
    const read = reader(value, root, issues);
    if (issues.length > 0) {
      throw new ValidationError(issues.map(({ path, expected }) => (path ? `${path} ${expected}` : expected)));
    }
    return read as T;
  };
}

/** For records that are simply left aside when anything is wrong with them. */
export function readOrNull<T>(reader: Reader<T>, value: unknown): T | null {
  const issues: ContractIssue[] = [];
  const read = reader(value, '$', issues);
  return issues.length > 0 ? null : read;
}
