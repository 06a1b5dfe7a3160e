/*
 * Runs the two exam priority parsers against fixtures that pass as they stand. The cases for
 * refusal spread a small change over a fixture and compare the whole list of problems, order
 * included, so a second problem or a different sequence fails the test as well. Answers are read
 * together with the request, because the limit and the target in the request decide what an answer
 * may hold.
 */
import { describe, expect, it } from 'vitest';
import { problemsOf } from '../testProblems';
import {
  parseMedicalKnowledgeHubExamPrioritiesRequest as parseRequest,
  parseMedicalKnowledgeHubExamPrioritiesResponseForRequest as parseResponseFor,
} from './examPriorities';

const target = { scope: 'public', treeId: 't1', nodeId: 'heart' };
const request = { schemaVersion: 1, target, cursor: null, limit: 2 };
/**
 * The rationale has blanks at both ends and a line break inside, so that trimming can be told
 * apart from flattening. The hash is the same for each point, which leaves the node as the part
 * that makes two points distinct.
 */
const point = (rank: number, node = 'k1', more = {}) => ({
  pointKnowledgeNodeId: node,
  pointCanonicalName: '心力衰竭',
  pointTreeNodeId: null,
  level: 'high_frequency',
  rank,
  rationale: ' 年年都考\n先看这里 ',
  reviewStatus: 'human_reviewed',
  sourceKind: 'exam_blueprint',
  sourceVersion: '2026',
  sourceContentHash: 'a'.repeat(64),
  ...more,
});
/**
 * Two items fill the requested limit of 2, which is what permits a non-null nextCursor here. Ranks
 * 2 and 10 show that order is numeric: compared as bare text, "10" would come before "2".
 */
const answer = {
  schemaVersion: 1,
  target,
  mappingState: 'mapped',
  knowledgeNodeId: 'k0',
  canonicalName: '循环系统',
  programId: 'p1',
  programName: '执业医师',
  items: [point(2), point(10)].map((item, index) => ({ ...item, pointKnowledgeNodeId: `k${index}` })),
  nextCursor: 'bmV4dA',
};
/**
 * Keeps the node identity of the mapped answer, since this state still requires it, and clears the
 * program, the items and the cursor.
 */
const noProgram = {
  ...answer,
  mappingState: 'no_program',
  programId: null,
  programName: null,
  items: [],
  nextCursor: null,
};

// The limits sit one step outside the range 1-20, and 501 characters one beyond the cursor's 500.
// "=" is not in the cursor's alphabet, so padding is refused. An undefined cursor yields two
// problems: the member counts as absent, and undefined is not null either.
it.each<[string, object, string[]]>([
  ['a limit of none', { limit: 0 }, ['$.limit integer(1-20)']],
  ['a limit that is too high', { limit: 21 }, ['$.limit integer(1-20)']],
  ['a padded cursor', { cursor: 'bmV4dA==' }, ['$.cursor base64url cursor(1-500)|null']],
  ['a long cursor', { cursor: 'x'.repeat(501) }, ['$.cursor base64url cursor(1-500)|null']],
  ['no cursor at all', { cursor: undefined }, ['$.cursor required field', '$.cursor base64url cursor(1-500)|null']],
])('a request refuses %s', (_, change, problems) => {
  expect(problemsOf(() => parseRequest({ ...request, ...change }))).toEqual(problems);
});

describe('an answer', () => {
  it('comes back with trimmed texts that keep their lines', () => {
    expect(parseResponseFor(request, answer).items[0].rationale).toBe('年年都考\n先看这里');
    expect(parseResponseFor(request, noProgram)).toEqual(noProgram);
  });

  it('is not looked at when the request is faulty', () => {
    // The empty response would fail on its own, yet the message speaks of the request alone: it is
    // parsed first, and its error ends the call.
    expect(() => parseResponseFor({ ...request, limit: 0 }, {})).toThrow(
      'Invalid medical knowledge hub exam priorities request: $.limit expected integer(1-20), got number',
    );
  });

  // The null in the first case would be a faulty item, but an overlong list is reported by its
  // length alone. Under "falling nodes" both ranks are 1, so the node decides and k2 may not
  // precede k1. Under "a point twice" the ranks differ, which does not help: hash and node are the
  // identity, rank is not. The cases built on noProgram replace the whole mapped answer, cursor
  // included, so that no page problem joins the expected one.
  it.each<[string, object, string[]]>([
    ['more than was asked for', { items: [...answer.items, null] }, ['$.items array(0-2)']],
    ['a further page after one that is not full', { items: [point(1)] }, ['$.nextCursor null when page is not full']],
    ['falling ranks', { items: [point(10), point(2, 'k2')] }, ['$.items[1] rank and identity ascending order']],
    ['falling nodes', { items: [point(1, 'k2'), point(1)] }, ['$.items[1] rank and identity ascending order']],
    ['a point twice', { items: [point(1), point(2)] }, ['$.items unique source and point identities']],
    [
      'faulty points, the hash first',
      { items: [point(1, 'k1', { sourceContentHash: 'A'.repeat(64), rationale: '\u0007' }), point(1001, 'k2')] },
      [
        '$.items[0].sourceContentHash lowercase sha256',
        '$.items[0].rationale text(1-2000)',
        '$.items[1].rank integer(1-1000)',
      ],
    ],
    ['another target', { target: { ...target, scope: 'private' } }, ['$.target target bound to request']],
    ['a mapped node without its program', { programName: null }, ['$ mapped canonical and exam program identity']],
    [
      'points without a program',
      { ...noProgram, items: [point(1)] },
      ['$ canonical identity with zeroed unavailable program'],
    ],
    [
      'no program and no name',
      { ...noProgram, canonicalName: null },
      ['$ canonical identity with zeroed unavailable program'],
    ],
    [
      'an unmapped node with a name',
      { ...noProgram, mappingState: 'unmapped', knowledgeNodeId: null },
      ['$ zeroed unmapped response'],
    ],
  ])('refuses %s', (_, change, problems) => {
    expect(problemsOf(() => parseResponseFor(request, { ...answer, ...change }))).toEqual(problems);
  });
});
