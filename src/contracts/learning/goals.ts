/*
 * Defines which learning goals are valid, which requests may change them and what the answer to a
 * change must show. Readers for single members are shared by the goal, the list and the requests;
 * rules across members are placed between or after the members they use. That placement also sets
 * the order in which problems are told. The exported parsers give each reader a root name and a
 * common error class, and the types are derived from the readers so that both change together.
 */
import { isCalendarDay } from '@/core/days';
import { ContractSentencesError } from '../issues';
import { allDifferent, checked, exactly, listOf, nullable, optional, type Reader, sentenceContract } from '../reading';
import { among, boolean, closedRecord, confirmed, contractVersion, integer, listUpTo, text, time } from './fields';

/** What the user means to reach in a program of the catalogue, or in some of its knowledge nodes. */
export const LEARNING_GOAL_CONTRACT_VERSION = 1;
export const LEARNING_GOAL_MAX_LIST_ITEMS = 100;
export const LEARNING_GOAL_MAX_KNOWLEDGE_NODES = 20;
export const LEARNING_GOAL_MIN_PRIORITY = 1;
/**
 * Both ends are allowed, so priorities run from 1 to 5.
 */
export const LEARNING_GOAL_MAX_PRIORITY = 5;
export const LEARNING_GOAL_STATUSES = ['active', 'paused', 'completed', 'abandoned'] as const;
export const LEARNING_GOAL_SCOPE_KINDS = ['program', 'knowledge_nodes'] as const;
/**
 * The kind also becomes part of the path when a reference is missing, as in
 * 'origin.recommendation_acceptance requires a reference ID'.
 */
export const LEARNING_GOAL_ORIGIN_KINDS = ['user_created', 'exam_countdown', 'recommendation_acceptance'] as const;
export const LEARNING_GOAL_MUTATION_OUTCOMES = ['applied', 'replayed'] as const;

export type LearningGoalStatus = (typeof LEARNING_GOAL_STATUSES)[number];

export class LearningGoalValidationError extends ContractSentencesError {
  override readonly name = 'LearningGoalValidationError';
}

/**
 * Decides both which goals can still change status and which must have a closedAt. A further
 * status that ends a goal has to be added here, or both rules would treat it as open.
 */
const isClosed = (status: LearningGoalStatus) => status === 'completed' || status === 'abandoned';

/** A closed goal stays closed. */
export function canTransitionLearningGoalStatus(from: LearningGoalStatus, to: LearningGoalStatus): boolean {
  // The target matters only in being different: active to paused is allowed, active to active is
  // not, and completed to active fails on the first condition.
  return !isClosed(from) && from !== to;
}

// ── Members ──────────────────────────────────────────────────────────────────────────────────────────────────────────

const version = integer(1);
const title = text(100);
const note = nullable(text(500));
const priority = integer(LEARNING_GOAL_MIN_PRIORITY, LEARNING_GOAL_MAX_PRIORITY);
/**
 * The length is checked first, then the date. '2027-02-29' has ten characters and passes the first
 * rule, but fails the second because 2027 is no leap year. A missing value fails both.
 */
const day = checked(text(10), (date, expect) => {
  expect(isCalendarDay(date), '', 'must be a real calendar date using YYYY-MM-DD', date);
});

/**
 * A list over the limit comes out empty, so its ids are neither read nor compared.
 */
const knowledgeNodeIds = checked(listUpTo(LEARNING_GOAL_MAX_KNOWLEDGE_NODES, text(200)), (ids, expect) =>
  expect(allDifferent(ids), '', 'must contain unique IDs', ids),
);

const scope = closedRecord(
  {
    kind: among(LEARNING_GOAL_SCOPE_KINDS),
    domainId: text(160),
    programId: text(200),
    knowledgeNodeIds,
  },
  {
    readFirst: [
      'kind',
      'knowledgeNodeIds',
      ({ kind, knowledgeNodeIds: ids }, expect) => {
        // The kind and the list must agree: nodes in a program scope would contradict it, and a
        // node scope without nodes would cover nothing. The second rule also speaks up when an
        // overlong list was dropped.
        if (kind === 'program') {
          expect(ids.length === 0, '.program', 'scope must not include knowledge nodes', ids);
        } else expect(ids.length > 0, '.knowledge_nodes', 'scope requires at least one node', ids);
      },
    ],
  },
);

const origin = checked(
  closedRecord({ kind: among(LEARNING_GOAL_ORIGIN_KINDS), referenceId: nullable(text(200)) }),
  ({ kind, referenceId }, expect) => {
    // A goal made by the user has nothing to refer to, while the two other kinds must name their
    // source.
    if (kind === 'user_created') {
      expect(referenceId === null, '.user_created', 'must not include a reference ID', referenceId);
    } else expect(referenceId !== null, `.${kind}`, 'requires a reference ID', referenceId);
  },
);

// ── Goals ────────────────────────────────────────────────────────────────────────────────────────────────────────────

const parseGoal = closedRecord(
  {
    id: text(200),
    version,
    title,
    note,
    status: among(LEARNING_GOAL_STATUSES),
    isPrimary: boolean(),
    priority,
    scope,
    targetDate: nullable(day),
    origin,
    confirmedAt: time,
    createdAt: time,
    updatedAt: time,
    closedAt: nullable(time),
  },
  {
    readFirst: [
      'status',
      'isPrimary',
      'confirmedAt',
      'createdAt',
      'updatedAt',
      'closedAt',
      ({ status, isPrimary, confirmedAt, createdAt, updatedAt, closedAt }, expect) => {
        expect(!isPrimary || status === 'active', '.isPrimary', 'is only valid for an active goal', isPrimary);
        // Compares two truths, so it fails both ways: a closed goal without a closing time, and an
        // open goal with one. Paused with null gives false and false, which agree.
        const closes = (closedAt !== null) === isClosed(status);
        expect(closes, '.closedAt', 'must exist exactly for terminal goals', closedAt);
        // Equal times are allowed, as when a goal is confirmed and created at the same moment: 10,
        // 10, 20 passes and 11, 10, 20 does not.
        const inOrder = confirmedAt <= createdAt && createdAt <= updatedAt;
        expect(inOrder, '', 'timestamps must satisfy confirmed <= created <= updated', updatedAt);
        // A null passes here because the rule on closedAt above already decides whether it may be
        // null. With createdAt 10 and updatedAt 20, a closedAt of 15 passes and 9 fails.
        const within = closedAt === null || (createdAt <= closedAt && closedAt <= updatedAt);
        expect(within, '.closedAt', 'must fall between createdAt and updatedAt', closedAt);
      },
    ],
  },
);

/** An exam countdown of older plan data that the user may turn into a goal. */
const parseCountdownCandidate = closedRecord(
  {
    source: exactly('exam_countdown', 'must be exam_countdown'),
    sourceId: text(200),
    title,
    targetDate: day,
    domainId: text(160),
    programId: text(200),
    updatedAt: time,
    requiresConfirmation: confirmed,
  },
  { readFirst: ['source', 'requiresConfirmation'] },
);

const parseGoals = closedRecord(
  {
    contractVersion,
    goals: checked(
      listOf(parseGoal, {
        max: LEARNING_GOAL_MAX_LIST_ITEMS,
        expected: `must contain at most ${LEARNING_GOAL_MAX_LIST_ITEMS} items`,
      }),
      (goals, expect) => expect(allDifferent(goals.map(({ id }) => id)), '', 'must contain unique IDs', goals),
    ),
    activePrimaryGoalId: nullable(text(200)),
    legacyExamCountdownCandidate: nullable(parseCountdownCandidate),
  },
  {
    readFirst: [
      'contractVersion',
      'goals',
      ({ goals }, expect) => {
        // Counts by isPrimary alone; that such a goal is active is checked in parseGoal.
        const primary = goals.filter((goal) => goal.isPrimary);
        expect(primary.length <= 1, '', 'may contain at most one active primary goal', goals);
      },
      'activePrimaryGoalId',
      ({ goals, activePrimaryGoalId }, expect) => {
        const primary = goals.filter((goal) => goal.isPrimary);
        // Without a primary goal the id must be null. With two there is no single one, so null is
        // expected again and a list that names one of them gets a second problem.
        const id = primary.length === 1 ? primary[0].id : null;
        const matches = activePrimaryGoalId === id;
        expect(matches, '.activePrimaryGoalId', 'must match the single primary goal', activePrimaryGoalId);
      },
    ],
  },
);

export type LearningGoal = ReturnType<typeof parseGoal>;
export type LearningGoalScope = ReturnType<typeof scope>;
export type LearningGoalOrigin = ReturnType<typeof origin>;
export type LegacyExamCountdownCandidate = ReturnType<typeof parseCountdownCandidate>;
export type LearningGoalList = ReturnType<typeof parseGoals>;

// ── Writes ───────────────────────────────────────────────────────────────────────────────────────────────────────────

const clientRequestId = text(200);
/**
 * A new goal must give all of these, an update may give some. The keys also decide what counts as
 * a change in parseUpdate. A member added here must be listed there too, because a closed record
 * refuses unknown keys.
 */
const editable = { title, note, priority, scope, targetDate: nullable(day), makePrimary: boolean() };

/** Also read where a goal is made together with its plan. */
export const parseNewGoal = closedRecord(
  {
    clientRequestId,
    /** Chosen by the app. */
    goalId: text(128),
    confirmed,
    ...editable,
    origin,
  },
  { readFirst: ['goalId'] },
);

const parseUpdate = checked(
  closedRecord({
    clientRequestId,
    expectedVersion: version,
    confirmed,
    title: optional(editable.title),
    note: optional(editable.note),
    priority: optional(editable.priority),
    scope: optional(editable.scope),
    targetDate: optional(editable.targetDate),
    makePrimary: optional(editable.makePrimary),
  }),
  (update, expect) => {
    // Asks whether the key is present, not what it holds, so a null note or target date is a
    // change. The ids, the version and the confirmation do not count.
    const changes = Object.keys(editable).some((name) => name in update);
    expect(changes, '', 'must include at least one editable field', update);
  },
);

const parseTransition = closedRecord(
  {
    clientRequestId,
    expectedVersion: version,
    confirmed,
    status: among(LEARNING_GOAL_STATUSES),
    makePrimary: boolean(),
  },
  {
    readFirst: [
      'status',
      'makePrimary',
      ({ status, makePrimary }, expect) => {
        // Sees just the wanted status. Whether the goal may move there from its present one is
        // answered by canTransitionLearningGoalStatus.
        expect(!makePrimary || status === 'active', '.makePrimary', 'requires active status', makePrimary);
      },
    ],
  },
);

const parseMutation = closedRecord(
  {
    contractVersion,
    outcome: among(LEARNING_GOAL_MUTATION_OUTCOMES),
    goal: parseGoal,
    activePrimaryGoalId: nullable(text(200)),
  },
  {
    readFirst: [
      'contractVersion',
      'goal',
      'activePrimaryGoalId',
      ({ goal, activePrimaryGoalId: primaryId }, expect) => {
        // A null primaryId equals no goal id. It is therefore refused with a primary goal and
        // accepted with any other goal, as is the id of a different goal.
        const names = goal.id === primaryId;
        if (goal.isPrimary) {
          expect(names, '', 'must expose the returned primary goal as activePrimaryGoalId', primaryId);
        } else expect(!names, '', 'cannot expose a non-primary goal as activePrimaryGoalId', primaryId);
      },
    ],
  },
);

/**
 * These types do not express the rules across members: an update without an editable field fits
 * its type, and is refused only when it is read.
 */
export type LearningGoalCreateRequest = ReturnType<typeof parseNewGoal>;
export type LearningGoalUpdateRequest = ReturnType<typeof parseUpdate>;
export type LearningGoalTransitionRequest = ReturnType<typeof parseTransition>;
export type LearningGoalMutation = ReturnType<typeof parseMutation>;

/**
 * Binds the readers below to one error class, so a caller can catch LearningGoalValidationError
 * whichever parser failed. The root begins the problem's path, as in 'createGoal.confirmed must be
 * true'.
 */
const goalContract = <T>(root: string, reader: Reader<T>) =>
  sentenceContract(root, reader, LearningGoalValidationError);

export const parseLearningGoalsResponse = goalContract('learningGoals', parseGoals);
export const parseLearningGoalCreateRequest = goalContract('createGoal', parseNewGoal);
export const parseLearningGoalUpdateRequest = goalContract('updateGoal', parseUpdate);
export const parseLearningGoalTransitionRequest = goalContract('transitionGoal', parseTransition);
export const parseLearningGoalMutationResponse = goalContract('goalMutation', parseMutation);
