/*
 * Reads one small catalogue with the parser and then changed copies of it, comparing the values or
 * the full list of problems. The fixtures nest from unit to program to domain to catalog, and
 * changed replaces members by a dotted path. The expected lists also pin the order in which
 * problems are told.
 */
import { expect, it } from 'vitest';
import { changed, problemsOf } from '../testProblems';
import { LearningCatalogValidationError, parseLearningCatalogResponse } from './catalog';

const unit = {
  id: 'u1',
  name: '第一单元',
  subjects: ['内科学'],
  questionTypes: ['A1'],
  totalQuestions: 150,
  durationMinutes: null,
};
/**
 * The digest is 'a0' 32 times, which makes the 64 lowercase hex digits that the parser asks for.
 */
const program = {
  id: 'p1',
  code: 'clinical',
  name: '临床执业医师',
  kind: 'exam',
  status: 'active',
  legacyExamType: null,
  curriculum: {
    id: 'c1',
    versionKey: '2026',
    name: '2026 大纲',
    sourceKind: 'legacy_exam_catalog',
    sourceReference: 'catalog/2026',
    contentHash: 'a0'.repeat(32),
    effectiveFrom: null,
    publishedAt: 5,
    snapshot: {
      groupId: null,
      groupLabel: null,
      frameworkOnly: false,
      description: null,
      subjects: ['内科学'],
      units: [unit],
    },
  },
};
/**
 * The id has exactly 160 characters, the longest allowed; a case below takes 161.
 */
const domain = {
  id: '医'.repeat(160),
  code: 'medicine',
  name: '医学',
  status: 'active',
  description: '医学考试',
  programs: [program],
};
const catalog = { catalogVersion: 1, domains: [domain] };

/**
 * Paths for a change use dots, as in domains.0, while problems write domains[0].
 */
const inCurriculum = 'domains.0.programs.0.curriculum';

it('reads a catalogue, without further keys', () => {
  expect(parseLearningCatalogResponse({ catalogVersion: 1, domains: [] })).toEqual({ catalogVersion: 1, domains: [] });
  // One change tests a missing time, which is read as 0, and the other a key that the reader does
  // not know, which is left out without a problem.
  const told = changed(catalog, { [`${inCurriculum}.publishedAt`]: null, [`${inCurriculum}.snapshot.note`]: 'x' });
  expect(parseLearningCatalogResponse(told)).toEqual(changed(catalog, { [`${inCurriculum}.publishedAt`]: 0 }));
});

it('tells the user in one line what is wrong', () => {
  expect(() => parseLearningCatalogResponse({})).toThrow(
    new LearningCatalogValidationError([
      'catalog.catalogVersion 必须是 1',
      'catalog.domains 必须是不超过 100 项的数组',
    ]),
  );
});

// Each row gives a name, the changes and the problems without their "catalog." prefix. An absent
// digest is told twice because it is read as '', which then fails the pattern too; one in capitals
// passes the length and fails the pattern alone. The 501 empty subjects give one problem, which
// shows that they are not read.
it.each<[string, object, string[]]>([
  [
    'a domain without a description',
    { 'domains.0.description': null },
    ['domains[0].description 必须是 1～1000 个字符'],
  ],
  ['a long id', { 'domains.0.id': 'x'.repeat(161) }, ['domains[0].id 必须是 1～160 个字符']],
  [
    'too many domains, reading none beyond the limit',
    { domains: [...Array(100).fill(domain), null] },
    ['domains 必须是不超过 100 项的数组'],
  ],
  [
    'a list of programs before the other members, and its programs after them',
    { 'domains.0.programs': [{ ...program, name: '' }, ...Array(500).fill(program)], 'domains.0.name': '' },
    [
      'domains[0].programs 必须是不超过 500 项的数组',
      'domains[0].name 必须是 1～120 个字符',
      'domains[0].programs[0].name 必须是 1～160 个字符',
    ],
  ],
  [
    'an absent digest twice',
    { [`${inCurriculum}.contentHash`]: undefined },
    [
      'domains[0].programs[0].curriculum.contentHash 必须是 1～64 个字符',
      'domains[0].programs[0].curriculum.contentHash 必须是 64 位小写 SHA-256',
    ],
  ],
  [
    'a digest in capitals',
    { [`${inCurriculum}.contentHash`]: 'A0'.repeat(32), [`${inCurriculum}.effectiveFrom`]: undefined },
    [
      'domains[0].programs[0].curriculum.contentHash 必须是 64 位小写 SHA-256',
      'domains[0].programs[0].curriculum.effectiveFrom 必须是非负安全整数或 null',
    ],
  ],
  [
    'too many subjects, and reads none of them',
    { [`${inCurriculum}.snapshot.subjects`]: Array(501).fill('') },
    ['domains[0].programs[0].curriculum.snapshot.subjects 必须是不超过 500 项的数组'],
  ],
])('refuses %s', (_, changes, problems) => {
  const found = problemsOf(() => parseLearningCatalogResponse(changed(catalog, changes)));
  // The comparison covers the whole list, so an additional problem or another order fails the
  // case.
  expect(found).toEqual(problems.map((problem) => `catalog.${problem}`));
});
