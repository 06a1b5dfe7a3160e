/*
 * Checks the catalogue from the server, which nests domains, programs, a curriculum with its
 * snapshot, and units. The readers are built from the innermost record outwards, and the exported
 * types are derived from them. Most lists of records are read in two parts through lastList, so
 * that a wrong length is told before the owner's members and the faults of the records after them.
 * parseLearningCatalogResponse runs the whole chain and throws the problems as one error.
 */
import { isRecord } from '@/core/text';
import { ContractSentencesError } from '../issues';
import {
  type Check,
  checked,
  exactly,
  isFilledText,
  isIntegerIn,
  listOf,
  mapped,
  nullable,
  oneOf,
  type Reader,
  recordIn,
  rule,
  sentenceContract,
} from '../reading';

/** The programs that can be learned, such as an exam, and the curriculum of each. Problems are told to the user. */
export const LEARNING_CATALOG_VERSION = 1;
export const LEARNING_DOMAIN_STATUSES = ['active', 'planned', 'retired'] as const;
export const LEARNING_PROGRAM_STATUSES = ['active', 'planned', 'retired'] as const;
export const LEARNING_PROGRAM_KINDS = ['exam', 'course', 'general'] as const;

export class LearningCatalogValidationError extends ContractSentencesError {
  override readonly name = 'LearningCatalogValidationError';
}

/**
 * No text is given for unknown keys; they are left out of the result and not refused.
 */
const record = recordIn({ object: '必须是对象' });
const text = (max: number) => rule<string>(`必须是 1～${max} 个字符`, (value) => isFilledText(value, max), '');
const among = <const T extends string>(...values: [T, ...T[]]) => oneOf(values, '不在允许范围内');
const upTo = (max: number) => `必须是不超过 ${max} 项的数组`;
/**
 * More than 500 entries give one problem of length, and the entries are then not read.
 */
const texts = listOf(text(120), { max: 500, expected: upTo(500), excess: 'drop' });
/**
 * Null passes, but an absent member is undefined and fails.
 */
const countOrNull = rule<number | null>(
  '必须是非负安全整数或 null',
  (value) => value === null || isIntegerIn(value, 0, Number.MAX_SAFE_INTEGER),
  null,
);
/**
 * Two checks in a row: an absent digest becomes '' and fails both, while capitals fail just the
 * pattern.
 */
const sha256 = checked(text(64), (hash, expect) => {
  expect(/^[0-9a-f]{64}$/.test(hash), '', '必须是 64 位小写 SHA-256', hash);
});

/**
 * A long list of records stands last in its owner. That it is a list, and not too long, is told before the owner's other
 * members, and its records after them.
 */
const lastList = <T>(name: string, max: number, item: Reader<T>) => ({
  bounds: ((_, expect, owner) => {
    // The owner may itself be no record; the list then counts as absent and fails the check below.
    const list = isRecord(owner) ? owner[name] : undefined;
    expect(Array.isArray(list) && list.length <= max, `.${name}`, upTo(max), list);
  }) satisfies Check<unknown>,
  items: ((value, path, issues) =>
    listOf(item)(Array.isArray(value) ? value.slice(0, max) : [], path, issues)) satisfies Reader<T[]>,
});

const parseUnit = record({
  id: text(80),
  name: text(120),
  subjects: texts,
  questionTypes: texts,
  totalQuestions: countOrNull,
  durationMinutes: countOrNull,
});

/**
 * Split in two: bounds goes into readFirst of the owner, and items is the reader of the member
 * itself. Both are needed, because items cuts the list to its limit without a word.
 */
const units = lastList('units', 100, parseUnit);
const parseSnapshot = record(
  {
    groupId: nullable(text(80)),
    groupLabel: nullable(text(120)),
    frameworkOnly: rule<boolean>('必须是布尔值', (value) => typeof value === 'boolean', false),
    description: nullable(text(1000)),
    subjects: texts,
    units: units.items,
  },
  { readFirst: [units.bounds] },
);

/**
 * The kind of source and the digest are read ahead of the other members. A publishedAt of null
 * becomes 0, so its type is number, whereas effectiveFrom keeps null.
 */
const parseCurriculum = record(
  {
    id: text(160),
    versionKey: text(80),
    name: text(160),
    sourceKind: among('legacy_exam_catalog', 'internal_context_taxonomy'),
    sourceReference: text(500),
    contentHash: sha256,
    effectiveFrom: countOrNull,
    publishedAt: mapped(countOrNull, (time) => time ?? 0),
    snapshot: parseSnapshot,
  },
  { readFirst: ['sourceKind', 'contentHash'] },
);

const parseProgram = record({
  id: text(160),
  code: text(120),
  name: text(160),
  kind: among(...LEARNING_PROGRAM_KINDS),
  status: among(...LEARNING_PROGRAM_STATUSES),
  /** The exam type under which question practice files the program's questions. */
  legacyExamType: nullable(text(80)),
  curriculum: parseCurriculum,
});

/**
 * Of 501 programs the first 500 are still read, so their own problems are told after the one about
 * the length.
 */
const programs = lastList('programs', 500, parseProgram);
const parseDomain = record(
  {
    id: text(160),
    code: text(80),
    name: text(120),
    status: among(...LEARNING_DOMAIN_STATUSES),
    description: text(1000),
    programs: programs.items,
  },
  { readFirst: [programs.bounds] },
);

/**
 * The list of domains needs no split, as the version is the one other member and is read before
 * it.
 */
const parseCatalog = record({
  catalogVersion: exactly(LEARNING_CATALOG_VERSION, '必须是 1'),
  domains: listOf(parseDomain, { max: 100, expected: upTo(100) }),
});

export type LearningCatalog = ReturnType<typeof parseCatalog>;
export type LearningDomain = ReturnType<typeof parseDomain>;
export type LearningProgram = ReturnType<typeof parseProgram>;
export type CurriculumVersion = ReturnType<typeof parseCurriculum>;
export type CurriculumUnit = ReturnType<typeof parseUnit>;

/**
 * The problems start with "catalog", followed by the path, as in catalog.domains[0].id.
 */
export const parseLearningCatalogResponse = sentenceContract('catalog', parseCatalog, LearningCatalogValidationError);
