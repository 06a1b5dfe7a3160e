/*
 * Checks the readers for everything sent and answered around a study plan: setup, making,
 * updating, personalizing and completing an action. Good records are set up once at the top and
 * reused. One table proves that they come back unchanged, and two tables list faulty variants with
 * the exact sentences expected. Changes to a customize request are given as dotted paths, while
 * the other refusals build their faulty record in place.
 */
import { describe, expect, it } from 'vitest';
import { changed, problemsOf } from '../testProblems';
import {
  parsePersonalStudyPlanActionCompleteRequest,
  parsePersonalStudyPlanActionCompleteResponse,
  parsePersonalStudyPlanCustomizeRequest,
  parsePersonalStudyPlanCustomizeResponse,
  parsePersonalStudyPlanMutationResponse,
  parsePersonalStudyPlanNotFoundResponse,
  parsePersonalStudyPlanPersonalizeRequest,
  parsePersonalStudyPlanProfileUpdateRequest,
  parsePersonalStudyPlanSetupOptionsResponse,
} from './studyPlanRequests';
import { studyPlan } from './testStudyPlan';

const text = (max: number) => `must be a non-empty string up to ${max} characters`;

/**
 * The smallest valid options: one program and one subject, as an empty list of subjects is
 * refused.
 */
const setupOptions = {
  contractVersion: 1,
  generatedAt: 5,
  program: { domainId: 'medicine', programId: 'clinical', name: '临床执业医师' },
  subjects: [{ nodeId: 'heart', name: '循环系统' }],
};
const notFound = { contractVersion: 1, error: '没有计划', code: 'personal_study_plan_not_found' };
/**
 * 15 minutes is the lowest daily amount that is taken.
 */
const profile = { dailyMinutes: 15, foundationLevel: 'starting', weakSubjectNodeIds: ['heart'] };
/**
 * Holds neither a request id nor a confirmation nor makePrimary. The reader adds these three
 * itself before it applies the rules for goals.
 */
const newGoal = {
  mode: 'create',
  goalId: 'g1',
  title: '考研',
  note: null,
  priority: 3,
  scope: { kind: 'program', domainId: 'medicine', programId: 'clinical', knowledgeNodeIds: [] },
  targetDate: '2027-12-20',
  origin: { kind: 'user_created', referenceId: null },
};
const customize = { clientRequestId: 'r1', confirmed: true, goal: newGoal, profile };
/**
 * Only the goal differs from the request above: an existing goal is named by its id and the
 * version the sender expects.
 */
const reuse = { ...customize, goal: { mode: 'reuse', goalId: 'g1', expectedVersion: 2 } };
const update = { clientRequestId: 'r1', expectedVersion: 1, expectedGoalVersion: 1, confirmed: true, profile };
/**
 * An empty list of evidence is valid, while both the revision and the digest must be there.
 */
const complete = {
  clientRequestId: 'r1',
  confirmed: true,
  snapshotRevision: 2,
  planDigest: 'd1',
  evidenceEventIds: [],
};
const answer = { contractVersion: 1, outcome: 'replayed', plan: studyPlan };
const completed = { ...answer, actionId: 'a1', completedAt: 5 };

// Both ways to a goal, create and reuse, go through the same customize reader, so that reader
// appears twice.
it.each<[(value: unknown) => unknown, object]>([
  [parsePersonalStudyPlanSetupOptionsResponse, setupOptions],
  [parsePersonalStudyPlanNotFoundResponse, notFound],
  [parsePersonalStudyPlanCustomizeRequest, customize],
  [parsePersonalStudyPlanCustomizeRequest, reuse],
  [parsePersonalStudyPlanProfileUpdateRequest, update],
  [parsePersonalStudyPlanPersonalizeRequest, { clientRequestId: 'r1' }],
  [parsePersonalStudyPlanActionCompleteRequest, complete],
  [parsePersonalStudyPlanCustomizeResponse, { ...answer, goalOutcome: 'created' }],
  [parsePersonalStudyPlanMutationResponse, answer],
  [parsePersonalStudyPlanActionCompleteResponse, completed],
])('takes every record as it is meant', (parse, value) => {
  // Equality also shows that the request id, confirmation and makePrimary added while a new goal
  // is read do not leak into the result.
  expect(parse(value)).toEqual(value);
});

describe('a customised plan', () => {
  // The day is told in two ways. When the goal is otherwise right, a null day gives the single
  // sentence 'must not be null'. When something else in the goal is wrong, the plan's own rules
  // run as well and describe the null as a missing text and a badly written date. A blank request
  // id is told at the top and once more inside the goal, because the goal is read under that id,
  // whereas a missing confirmation is told only once. Six equal weak subjects earn the length
  // sentence but none about duplicates.
  it.each<[string, object, string[]]>([
    ['a new goal without its day', { 'goal.targetDate': null }, ['.goal.targetDate must not be null']],
    // What a plan itself asks of its goal is told a second time.
    ['a new goal without a title', { 'goal.title': ' ' }, [`.goal.title ${text(100)}`, `.goal.title ${text(100)}`]],
    [
      'an unknown way to a goal, and keys that are not the goal’s',
      { 'goal.mode': 'copy', 'goal.makePrimary': false },
      ['.goal.mode must be create or reuse', '.goal.makePrimary is not allowed'],
    ],
    [
      'a new goal without a day that is wrong elsewhere',
      { 'goal.scope.kind': 'all', 'goal.targetDate': null },
      [
        '.goal.scope.kind is outside the allowed values',
        `.goal.targetDate ${text(10)}`,
        '.goal.targetDate must be a YYYY-MM-DD date',
      ],
    ],
    [
      'no request id',
      { clientRequestId: '', confirmed: 1 },
      [`.clientRequestId ${text(200)}`, '.confirmed must be true', `.goal.clientRequestId ${text(200)}`],
    ],
    [
      'a goal to reuse that is also described',
      { goal: { ...reuse.goal, title: '考研', expectedVersion: 0 } },
      ['.goal.title is not allowed', '.goal.expectedVersion must be a safe integer from 1 to 9007199254740991'],
    ],
    [
      'a profile out of bounds',
      { 'profile.dailyMinutes': 241, 'profile.weakSubjectNodeIds': Array(6).fill('a') },
      [
        '.profile.dailyMinutes must be a safe integer from 15 to 240',
        '.profile.weakSubjectNodeIds must be an array with at most 5 items',
      ],
    ],
  ])('is refused with %s', (_, changes, problems) => {
    const found = problemsOf(() => parsePersonalStudyPlanCustomizeRequest(changed(customize, changes)));
    // Rows leave out the root name, which is the same for this whole table.
    expect(found).toEqual(problems.map((problem) => `customizePlan${problem}`));
  });
});

// Rows spell out the root name, since they come from different readers. Subjects sent as null are
// told as no array and also as empty. The members of a null program come last, because only its
// being an object is checked early. In the last row the plan's problem keeps the root name of a
// plan and precedes that of the answer around it.
it.each<[string, () => unknown, string[]]>([
  [
    'a program without subjects',
    () => parsePersonalStudyPlanSetupOptionsResponse({ ...setupOptions, program: null, subjects: null }),
    [
      'personalStudyPlanSetupOptions.program must be an object',
      'personalStudyPlanSetupOptions.subjects must be an array with at most 100 items',
      'personalStudyPlanSetupOptions.subjects must not be empty',
      `personalStudyPlanSetupOptions.program.domainId ${text(128)}`,
      `personalStudyPlanSetupOptions.program.programId ${text(128)}`,
      `personalStudyPlanSetupOptions.program.name ${text(200)}`,
    ],
  ],
  [
    'one subject twice',
    () =>
      parsePersonalStudyPlanSetupOptionsResponse({
        ...setupOptions,
        subjects: [...setupOptions.subjects, ...setupOptions.subjects],
      }),
    ['personalStudyPlanSetupOptions.subjects must not contain duplicate node IDs'],
  ],
  [
    'another refusal',
    () => parsePersonalStudyPlanNotFoundResponse({ ...notFound, error: '', code: 'not_found' }),
    [
      'personalStudyPlanNotFound.code must be personal_study_plan_not_found',
      `personalStudyPlanNotFound.error ${text(200)}`,
    ],
  ],
  [
    'a wish with more than its id',
    () => parsePersonalStudyPlanPersonalizeRequest({ clientRequestId: 'r1', tone: 'warm' }),
    ['personalizePlan.tone is not allowed'],
  ],
  [
    'the same evidence twice',
    () => parsePersonalStudyPlanActionCompleteRequest({ ...complete, evidenceEventIds: ['e', 'e'] }),
    ['completePlanAction.evidenceEventIds must not contain duplicates'],
  ],
  [
    'an answer around a faulty plan',
    () => parsePersonalStudyPlanMutationResponse({ ...answer, outcome: 'lost', plan: { ...studyPlan, state: 'new' } }),
    [
      'personalStudyPlan.state is outside the allowed values',
      'planMutationResponse.outcome is outside the allowed values',
    ],
  ],
])('refuses %s', (_, read, problems) => {
  // Compares the complete list, so an additional sentence or another order fails as well.
  expect(problemsOf(read)).toEqual(problems);
});
