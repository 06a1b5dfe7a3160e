/*
 * Checks the evidence request, the evidence response, and the response held against its request.
 * Two fixtures stand for the two kinds of item, one mapped to a knowledge node and one unmapped,
 * and the refused cases each change one of them slightly. The expected problems are compared as
 * whole lists, so their order and any follow-up problems count too.
 */
import { describe, expect, it } from 'vitest';
import { problemsOf } from '../testProblems';
import {
  parseMedicalKnowledgeHubEvidenceRequest as parseRequest,
  parseMedicalKnowledgeHubEvidenceResponse as parseResponse,
  parseMedicalKnowledgeHubEvidenceResponseForRequest as parseResponseFor,
} from './evidence';

const heart = { scope: 'private', treeId: 't1', nodeId: 'heart' };
const lung = { scope: 'public', treeId: 't1', nodeId: 'lung' };
const noCounts = {
  questionAnswers: 0,
  memoryReviews: 0,
  knowledgePractices: 0,
  medicalNoteReviews: 0,
  currentWrongQuestions: 0,
  dueWrongQuestions: 0,
};
/**
 * The name has blanks around it to show the trimming. Two due out of two wrong questions is the
 * most the rule on counts allows.
 */
const mapped = {
  ...heart,
  mappingState: 'mapped',
  knowledgeNodeId: 'k1',
  canonicalName: ' 心力衰竭 ',
  domainId: 'medicine',
  programId: null,
  masteryStatus: 'stable',
  masteryScore: 62.5,
  confidence: 1,
  stale: false,
  lastLearningAt: 1_700_000_000_000,
  counts: { ...noCounts, currentWrongQuestions: 2, dueWrongQuestions: 2 },
};
/**
 * Apart from its target and state, an unmapped item has nothing but nulls, zeros, false and
 * no_evidence. Changing any one of them makes it invalid.
 */
const unmapped = {
  ...lung,
  mappingState: 'unmapped',
  knowledgeNodeId: null,
  canonicalName: null,
  domainId: null,
  programId: null,
  masteryStatus: 'no_evidence',
  masteryScore: null,
  confidence: 0,
  stale: false,
  lastLearningAt: null,
  counts: noCounts,
};
const request = { schemaVersion: 1, targets: [heart, lung] };
const answer = (...items: unknown[]) => ({ schemaVersion: 1, modelVersion: 'm1', items });

const manyTargets = (count: number) => Array.from({ length: count }, (_, index) => ({ ...heart, nodeId: `n${index}` }));

describe('a request for evidence', () => {
  it('takes 100 targets, and the same node of either scope', () => {
    // 99 targets and one more reach the limit of 100. The last one repeats tree t1 and node n0 and
    // differs only in scope, which is enough to be unique.
    const targets = [...manyTargets(99), { ...heart, nodeId: 'n0', scope: 'public' }];
    expect(parseRequest({ schemaVersion: 1, targets }).targets).toEqual(targets);
  });

  // In the list for faulty targets an unknown or missing field comes before the faulty values of
  // the same target. The missing nodeId is reported twice, once as a required field and once as a
  // bad identifier.
  it.each<[string, unknown, string[]]>([
    ['no target', [], ['$.targets array(1-100)']],
    ['too many', manyTargets(101), ['$.targets array(1-100)']],
    ['one target twice', [heart, lung, heart], ['$.targets unique knowledge targets']],
    [
      'faulty targets',
      [
        { ...heart, treeId: '-t', name: '心' },
        { scope: 'shared', treeId: 'x'.repeat(201) },
      ],
      [
        '$.targets[0].name known field',
        '$.targets[0].treeId identifier(1-200)',
        '$.targets[1].nodeId required field',
        '$.targets[1].scope private|public',
        '$.targets[1].treeId identifier(1-200)',
        '$.targets[1].nodeId identifier(1-200)',
      ],
    ],
  ])('refuses %s', (_, targets, problems) => {
    expect(problemsOf(() => parseRequest({ schemaVersion: 1, targets }))).toEqual(problems);
  });
});

describe('an answer with evidence', () => {
  it('holds an item for each target, with a trimmed name', () => {
    expect(parseResponseFor(request, answer(mapped, unmapped))).toEqual(
      answer({ ...mapped, canonicalName: '心力衰竭' }, unmapped),
    );
  });

  // One fault can bring a second problem. The name of two lines is read as null, so the mapped
  // item then lacks its identity as well. The score of 100.5 is read as 0, which still counts as a
  // score, so the check against the status adds nothing.
  it.each<[string, object, string[]]>([
    [
      'a score without evidence',
      { ...mapped, masteryStatus: 'no_evidence' },
      ['.masteryScore score matching mastery status'],
    ],
    ['evidence without a score', { ...mapped, masteryScore: null }, ['.masteryScore score matching mastery status']],
    [
      'values out of range',
      { ...mapped, masteryScore: 100.5, confidence: 1.01 },
      ['.masteryScore number(0-100)', '.confidence number(0-1)'],
    ],
    [
      'a name of two lines',
      { ...mapped, canonicalName: '心\n肺' },
      ['.canonicalName text(1-240)', ' mapped canonical identity'],
    ],
    [
      'more due than wrong',
      { ...mapped, counts: { ...noCounts, dueWrongQuestions: 1 } },
      ['.counts.dueWrongQuestions at most currentWrongQuestions'],
    ],
    ['an unmapped item that is stale', { ...unmapped, stale: true }, [' zeroed unmapped item']],
    [
      'an unmapped item with counts',
      { ...unmapped, counts: { ...noCounts, memoryReviews: 1 } },
      [' zeroed unmapped item'],
    ],
  ])('refuses %s', (_, item, problems) => {
    // A problem that begins with a blank concerns the item as a whole: its path ends at
    // $.items[0].
    expect(problemsOf(() => parseResponse(answer(item)))).toEqual(problems.map((problem) => `$.items[0]${problem}`));
  });

  // A value that is no object is reported itself, and then each member as if it were missing its
  // value.
  it('must be an object', () => {
    expect(problemsOf(() => parseResponse('evidence'))).toEqual([
      '$ object',
      '$.schemaVersion 1',
      '$.modelVersion identifier(1-200)',
      '$.items array(0-100)',
    ]);
  });

  it('must keep to the targets and their order', () => {
    // Both items are valid and their number is right; only their order is wrong. The first one is
    // for lung where heart was asked.
    expect(() => parseResponseFor(request, answer(unmapped, mapped))).toThrow(
      'Invalid medical knowledge hub evidence response binding: $.items[0] expected item bound to requested target',
    );
    // With one item for two targets both the length and the empty second place are reported.
    expect(problemsOf(() => parseResponseFor(request, answer(mapped)))).toEqual([
      '$.items one item per requested target',
      '$.items[1] item bound to requested target',
    ]);
  });
});
