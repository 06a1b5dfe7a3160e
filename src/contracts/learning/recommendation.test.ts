/*
 * Checks how an answer with learning advice is read: which sets come back unchanged, how version 2
 * is lifted to version 3, and which sentences a refused set gives. Cases start from shared valid
 * examples and alter a few keys, either within one recommendation or at the top of the set. The
 * sentences are compared as whole lists, so they also pin down the order of reading and show that
 * reading goes on after a first problem.
 */
import { describe, expect, it } from 'vitest';
import { changed, problemsOf } from '../testProblems';
import { parseLearningRecommendationResponse as parse } from './recommendation';
import { countdown, goal, prescription, set, unknown, weak } from './testRecommendations';

/**
 * The list is emptied because every state but ready must come without items.
 */
const without = (state: string, ofGoal: object | null) => ({ ...set, state, goal: ofGoal, recommendations: [] });

it('reads a set, without further keys', () => {
  // Unknown keys must be dropped at both levels, on the set and on an item within it.
  expect(parse({ ...set, note: 'x', recommendations: [{ ...weak, note: 'x' }, unknown] })).toEqual(set);
});

it('gives the advice of version 2 the prescription that its kind implies', () => {
  // The first item loses its prescription and the second keeps its own, so both ways through the
  // old reader are tried.
  const old = changed(set, { contractVersion: 2, 'recommendations.0.prescription': undefined });
  const read = parse(old);
  expect(read.contractVersion).toBe(3);
  expect(read.recommendations.map((item) => item.prescription)).toEqual([
    { ...prescription, diagnosticConfidence: 'low', plateauDetected: false },
    prescription,
  ]);
  // Under version 3 the same answer is not filled in. The missing prescription is told as no
  // object, then field by field, with the two booleans ahead because they are read first.
  expect(problemsOf(() => parse({ ...old, contractVersion: 3 }))).toEqual([
    'recommendation.recommendations[0].prescription must be an object',
    ...['plateauDetected', 'requiresRetest'].map(
      (name) => `recommendation.recommendations[0].prescription.${name} must be boolean`,
    ),
    ...[
      'durationMinutes',
      'questionTarget',
      'weaknessType',
      'diagnosticConfidence',
      'strategy',
      'retestQuestionTarget',
      'difficulty',
    ].map((name) => `recommendation.recommendations[0].prescription.${name} is outside the allowed values`),
  ]);
});

describe('a recommendation', () => {
  // A sentence with a leading space is about the item as a whole, one with a leading dot about a
  // field in it. One change may break two rules: weak_mastery in the place of goal_aligned repeats
  // a reason and also removes the one that is required.
  it.each<[object, string[]]>([
    [{ kind: 'refresh_stale' }, [' kind contradicts evidence']],
    [{ 'reasonCodes.1': 'stale_evidence' }, [' kind contradicts evidence']],
    [{ 'reasonCodes.0': 'weak_mastery' }, ['.reasonCodes must be unique', ' must be goal aligned']],
    [{ 'suggestedActivity.programId': 'p2' }, [' is outside the goal program']],
    [{ 'suggestedActivity.knowledgeNodeId': 'n2' }, [' activity node must match']],
    [{ 'evidence.masteryScore': 55.5 }, ['.evidence.masteryScore must be a safe integer from 0 to 100']],
    [{ 'evidence.evidenceCount': 0 }, ['.evidence is missing mastery evidence']],
    [
      { 'evidence.masteryStatus': 'no_evidence' },
      [
        '.evidence contradicts no_evidence',
        '.evidence.eventIds must be empty without evidence',
        ' kind contradicts evidence',
      ],
    ],
    [{ 'prescription.requiresRetest': false }, ['.prescription.requiresRetest must be true']],
    [
      // That something is no object is said before what lies in it is missed.
      { node: null, reasonCodes: [] },
      [
        '.node must be an object',
        '.reasonCodes must be a non-empty array',
        '.node.id must be a non-empty string up to 200 characters',
        '.node.name must be a non-empty string up to 200 characters',
        '.node.type is outside the allowed values',
        ' must be goal aligned',
        ' activity node must match',
        ' kind contradicts evidence',
      ],
    ],
  ])('refuses %o', (changes, problems) => {
    // The item is alone in its set, so its rank of 1 still fits index 0 and no second item adds
    // sentences.
    expect(problemsOf(() => parse({ ...set, recommendations: [changed(weak, changes)] }))).toEqual(
      problems.map((problem) => `recommendation.recommendations[0]${problem}`),
    );
  });
});

// Ranks 2 and 1 both miss their place, hence the same sentence twice. In the last cases a day
// count of 0 is not yet past, -99,999 is one off the marker for an invalid date, and a single null
// domainId breaks both the pairing and the shape of the goal.
it.each<[string, object, string[]]>([
  ['an older version', { contractVersion: 1 }, ['recommendation.contractVersion must be 3']],
  [
    'items out of order',
    {
      recommendations: [
        { ...weak, rank: 2 },
        { ...unknown, rank: 1 },
      ],
    },
    Array(2).fill('recommendation ranks must be contiguous and ordered'),
  ],
  [
    'an item twice',
    { recommendations: [weak, { ...weak, rank: 2 }] },
    ['recommendation ids must be unique', 'recommendation nodes must be unique'],
  ],
  [
    'a fourth item, reading the first three',
    { recommendations: [weak, unknown, { ...weak, id: 'r3', rank: 3 }, null] },
    ['recommendation.recommendations must contain at most 3 items', 'recommendation nodes must be unique'],
  ],
  [
    'an unknown state, which reads as ready',
    without('asleep', goal),
    ['recommendation.state is outside the allowed values', 'ready recommendations require a resolved goal and items'],
  ],
  ['items of an empty state', { state: 'no_candidates' }, ['no_candidates must not include recommendation items']],
  ['a goal where there is none', without('no_primary_goal', goal), ['no_primary_goal must not include a goal']],
  [
    'a resolved goal as unsupported',
    without('unsupported_goal', goal),
    ['unsupported_goal requires an unresolved goal'],
  ],
  [
    'a date of today as past',
    without('goal_expired', { ...goal, daysRemaining: 0 }),
    ['goal_expired requires a past target date'],
  ],
  [
    'a real date as invalid',
    without('invalid_goal', { ...goal, daysRemaining: -99_999 }),
    ['invalid_goal requires the invalid-date sentinel'],
  ],
  [
    'a goal of half a program',
    { goal: { ...goal, domainId: null, targetDate: '2027-2-3' } },
    [
      'recommendation.goal.targetDate must use YYYY-MM-DD',
      'recommendation.goal.programId and domainId must resolve together',
      'recommendation.goal has an invalid structured goal shape',
    ],
  ],
  [
    'a countdown without a date',
    without('unsupported_goal', { ...countdown, targetDate: null }),
    ['recommendation.goal has an invalid exam countdown shape'],
  ],
])('refuses %s', (_, changes, problems) => {
  // The spread is shallow, so a case that changes the goal or the items has to give them in full.
  expect(problemsOf(() => parse({ ...set, ...changes }))).toEqual(problems);
});

// Two of these sit right at their limits: -1 is the first day count that is past, and -100,000 the
// only one that invalid_goal takes.
it.each([
  without('no_explicit_goal', null),
  without('unsupported_goal', countdown),
  without('goal_expired', { ...goal, daysRemaining: -1 }),
  without('invalid_goal', { ...goal, daysRemaining: -100_000 }),
  without('no_candidates', goal),
])('takes the empty state $state', (empty) => {
  // Equality also shows that the marker -100,000 is handed on as it is and not turned into null.
  expect(parse(empty)).toEqual(empty);
});
