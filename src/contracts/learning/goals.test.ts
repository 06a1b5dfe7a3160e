/*
 * Checks the readers for learning goals, for the requests that change them and for the answer to
 * such a change, along with the table of status changes. Valid records come first and serve as the
 * base for the faulty ones. Most rules join several members, so a case often lists more than one
 * problem, and the order of the list shows the order in which members are read.
 */
import { expect, it } from 'vitest';
import { changed, problemsOf } from '../testProblems';
import {
  canTransitionLearningGoalStatus,
  LEARNING_GOAL_STATUSES,
  parseLearningGoalCreateRequest,
  parseLearningGoalMutationResponse,
  parseLearningGoalsResponse,
  parseLearningGoalTransitionRequest,
  parseLearningGoalUpdateRequest,
} from './goals';

const nodes = { kind: 'knowledge_nodes', domainId: 'medicine', programId: 'clinical', knowledgeNodeIds: ['heart'] };
const byUser = { kind: 'user_created', referenceId: null };
/**
 * Sits on limits that must pass: the target is a real leap day, the priority is the highest
 * allowed, and confirmedAt equals createdAt. Cases below rely on the times 10, 10 and 20.
 */
const primary = {
  id: 'g1',
  version: 1,
  title: '临床执业医师',
  note: null,
  status: 'active',
  isPrimary: true,
  priority: 5,
  scope: nodes,
  targetDate: '2028-02-29',
  origin: byUser,
  confirmedAt: 10,
  createdAt: 10,
  updatedAt: 20,
  closedAt: null,
};
/**
 * A closed goal needs a closing time between createdAt and updatedAt; 15 lies between 10 and 20.
 * It must also give up isPrimary.
 */
const closed = { ...primary, id: 'g2', status: 'completed', isPrimary: false, closedAt: 15 };
const candidate = {
  source: 'exam_countdown',
  sourceId: 's1',
  title: '期末',
  targetDate: '2027-01-10',
  domainId: 'medicine',
  programId: 'clinical',
  updatedAt: 5,
  requiresConfirmation: true,
};
/**
 * Only g1 is primary, so activePrimaryGoalId has to be g1. Adding a primary goal or removing this
 * one breaks that match.
 */
const list = {
  contractVersion: 1,
  goals: [primary, closed],
  activePrimaryGoalId: 'g1',
  legacyExamCountdownCandidate: candidate,
};
/**
 * Lacks an editable member on purpose: taken alone it is the update that changes nothing.
 */
const write = { clientRequestId: 'r1', expectedVersion: 3, confirmed: true };
/**
 * The counterpart of nodes and byUser: a program scope must have no nodes, and an origin other
 * than the user needs a reference.
 */
const create = {
  clientRequestId: 'r1',
  goalId: 'g1',
  confirmed: true,
  title: '考研',
  note: null,
  priority: 1,
  scope: { ...nodes, kind: 'program', knowledgeNodeIds: [] },
  targetDate: null,
  makePrimary: false,
  origin: { kind: 'exam_countdown', referenceId: 's1' },
};
const transition = { ...write, status: 'active', makePrimary: true };
const mutation = { contractVersion: 1, outcome: 'replayed', goal: primary, activePrimaryGoalId: 'g1' };

it('takes every record as it is meant', () => {
  expect(parseLearningGoalsResponse(list)).toEqual(list);
  expect(parseLearningGoalCreateRequest(create)).toEqual(create);
  // A null note counts as a change, namely to have no note, so this update is not empty.
  expect(parseLearningGoalUpdateRequest({ ...write, note: null })).toEqual({ ...write, note: null });
  expect(parseLearningGoalTransitionRequest(transition)).toEqual(transition);
  expect(parseLearningGoalMutationResponse(mutation)).toEqual(mutation);
});

// Problems follow the path of the goal; the one about timestamps begins with a space because it
// concerns the goal as a whole. A member that fails its own rule is replaced by a fallback, on
// which later rules still run. A closedAt of -1 is read as 0, which is not null on an open goal
// and lies before createdAt 10, hence three problems. The 21 empty node ids are dropped unread, so
// the list counts as empty and the scope then lacks a node.
it.each<[string, object, string[]]>([
  ['a paused primary goal', { status: 'paused' }, ['.isPrimary is only valid for an active goal']],
  ['an open goal with an end', { closedAt: 20 }, ['.closedAt must exist exactly for terminal goals']],
  [
    'a goal that ended before it began',
    { status: 'abandoned', closedAt: 9 },
    ['.isPrimary is only valid for an active goal', '.closedAt must fall between createdAt and updatedAt'],
  ],
  [
    'a goal confirmed after it was made',
    { confirmedAt: 11 },
    [' timestamps must satisfy confirmed <= created <= updated'],
  ],
  [
    'a day that does not exist',
    { targetDate: '2027-02-29' },
    ['.targetDate must be a real calendar date using YYYY-MM-DD'],
  ],
  [
    'no target date',
    { targetDate: undefined },
    [
      '.targetDate must be a non-empty string up to 10 characters',
      '.targetDate must be a real calendar date using YYYY-MM-DD',
    ],
  ],
  [
    'nodes in the scope of a whole program',
    { 'scope.kind': 'program' },
    ['.scope.program scope must not include knowledge nodes'],
  ],
  [
    'too many nodes, and reads none of them',
    { 'scope.knowledgeNodeIds': Array(21).fill('') },
    [
      '.scope.knowledgeNodeIds must be an array with at most 20 items',
      '.scope.knowledge_nodes scope requires at least one node',
    ],
  ],
  ['one node twice', { 'scope.knowledgeNodeIds': ['a', 'a'] }, ['.scope.knowledgeNodeIds must contain unique IDs']],
  ['a reference of the user', { 'origin.referenceId': 'r' }, ['.origin.user_created must not include a reference ID']],
  [
    'a recommendation without its reference',
    { 'origin.kind': 'recommendation_acceptance' },
    ['.origin.recommendation_acceptance requires a reference ID'],
  ],
  [
    'further keys, and numbers out of range',
    { extra: 1, priority: 6, version: 0, closedAt: -1 },
    [
      '.extra is not allowed',
      '.closedAt must be a safe integer from 0 to 9007199254740991',
      '.closedAt must exist exactly for terminal goals',
      '.closedAt must fall between createdAt and updatedAt',
      '.version must be a safe integer from 1 to 9007199254740991',
      '.priority must be a safe integer from 1 to 5',
    ],
  ],
])('refuses %s', (_, changes, problems) => {
  // The changes leave id and isPrimary alone, so the rules of the list still hold and the problems
  // found are those of the goal.
  const found = problemsOf(() => parseLearningGoalsResponse({ ...list, goals: [changed(primary, changes)] }));
  expect(found).toEqual(problems.map((problem) => `learningGoals.goals[0]${problem}`));
});

// Each case holds a function, so that the reader throws inside problemsOf and not while the table
// is built. With two primary goals there is no single one, so the expected id becomes null and
// 'g1' is refused as well. In the unconfirmed goal, goalId is told before clientRequestId because
// it is read first.
it.each<[string, () => unknown, string[]]>([
  [
    'two primary goals',
    () => parseLearningGoalsResponse({ ...list, goals: [primary, { ...primary, id: 'g3' }] }),
    [
      'learningGoals may contain at most one active primary goal',
      'learningGoals.activePrimaryGoalId must match the single primary goal',
    ],
  ],
  [
    'one goal twice, and a primary one that is none',
    () => parseLearningGoalsResponse({ ...list, goals: [closed, closed] }),
    [
      'learningGoals.goals must contain unique IDs',
      'learningGoals.activePrimaryGoalId must match the single primary goal',
    ],
  ],
  [
    'a countdown that needs no confirmation',
    () => parseLearningGoalsResponse(changed(list, { 'legacyExamCountdownCandidate.requiresConfirmation': false })),
    ['learningGoals.legacyExamCountdownCandidate.requiresConfirmation must be true'],
  ],
  [
    'a new goal that nobody confirmed',
    () => parseLearningGoalCreateRequest({ ...create, clientRequestId: '', goalId: '', confirmed: false }),
    [
      'createGoal.goalId must be a non-empty string up to 128 characters',
      'createGoal.clientRequestId must be a non-empty string up to 200 characters',
      'createGoal.confirmed must be true',
    ],
  ],
  [
    'an update of nothing',
    () => parseLearningGoalUpdateRequest(write),
    ['updateGoal must include at least one editable field'],
  ],
  [
    'a paused goal as the primary one',
    () => parseLearningGoalTransitionRequest({ ...transition, status: 'paused' }),
    ['transitionGoal.makePrimary requires active status'],
  ],
  [
    'an answer that hides its primary goal',
    () => parseLearningGoalMutationResponse({ ...mutation, activePrimaryGoalId: null }),
    ['goalMutation must expose the returned primary goal as activePrimaryGoalId'],
  ],
  [
    'an answer that calls another goal primary',
    () => parseLearningGoalMutationResponse({ ...mutation, goal: closed, activePrimaryGoalId: 'g2' }),
    ['goalMutation cannot expose a non-primary goal as activePrimaryGoalId'],
  ],
])('refuses %s', (_, read, problems) => {
  expect(problemsOf(read)).toEqual(problems);
});

it('pauses and closes goals, and never opens a closed one', () => {
  // Tries the four statuses as targets, in the order of the constant. A status is missing from its
  // own result, since staying the same is no transition.
  const from = (status: (typeof LEARNING_GOAL_STATUSES)[number]) =>
    LEARNING_GOAL_STATUSES.filter((to) => canTransitionLearningGoalStatus(status, to));
  expect(from('active')).toEqual(['paused', 'completed', 'abandoned']);
  expect(from('paused')).toEqual(['active', 'completed', 'abandoned']);
  // Joins the results of both closed statuses, so one target for either of them would fail the
  // test.
  expect([...from('completed'), ...from('abandoned')]).toEqual([]);
});
