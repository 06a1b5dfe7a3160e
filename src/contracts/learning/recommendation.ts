/*
 * Reads the server's advice on what to learn next and refuses an answer whose parts contradict
 * each other. Goal, evidence and prescription each check their own fields; an item holds the
 * latter two, and a set holds the goal and the items. After these are read, checkItems holds the
 * items against their place, goal and evidence, and checkState holds the state against goal and
 * items. Control starts in the exported function at the end, which picks the item reader by
 * version, so that version 2 comes out shaped as version 3.
 */
import { isRecord } from '@/core/text';
import { ContractSentencesError } from '../issues';
import {
  allDifferent,
  checked,
  type Expect,
  exactly,
  listOf,
  mapped,
  nullable,
  optional,
  type Reader,
  rule,
  sentenceContract,
} from '../reading';
import { among, areObjects, boolean, integer, itemsUpTo, membersOf, real, record, text, time } from './fields';
import { KNOWLEDGE_NODE_TYPES, MASTERY_STATUSES } from './mastery';

/** What the server advises the user to learn next, for the goal that matters most. */
export const LEARNING_RECOMMENDATION_CONTRACT_VERSION = 3;
/**
 * Also the highest rank an item may have, since ranks count up from 1 without gaps.
 */
export const LEARNING_RECOMMENDATION_MAX_ITEMS = 3;
export const LEARNING_RECOMMENDATION_MAX_EVIDENCE_EVENTS = 3;
const MAX_GOAL_NODES = 20;
/** Stands for the days to a date that is none. */
const INVALID_DATE = -100_000;

export const LEARNING_RECOMMENDATION_STATES = [
  'ready',
  'no_explicit_goal',
  'no_primary_goal',
  'unsupported_goal',
  'invalid_goal',
  'goal_expired',
  'no_candidates',
] as const;
export const LEARNING_RECOMMENDATION_KINDS = [
  'recover_weakness',
  'refresh_stale',
  'continue_learning',
  'start_foundation',
  'maintain_mastery',
] as const;
export const LEARNING_RECOMMENDATION_REASONS = [
  'goal_aligned',
  'weak_mastery',
  'stale_evidence',
  'learning_in_progress',
  'no_evidence',
  'stable_maintenance',
] as const;
export const LEARNING_RECOMMENDATION_ACTIVITIES = ['practice_questions', 'review_knowledge'] as const;
export const LEARNING_WEAKNESS_TYPES = [
  'concept_gap',
  'memory_decay',
  'careless_error',
  'question_type_unfamiliar',
  'insufficient_evidence',
  'stable_maintenance',
] as const;
export const LEARNING_PRESCRIPTION_STRATEGIES = [
  'foundation_practice',
  'targeted_practice',
  'knowledge_review',
  'careful_practice',
  'easier_practice',
  'maintenance_review',
] as const;
export const LEARNING_DIAGNOSTIC_CONFIDENCE_LEVELS = ['low', 'medium', 'high'] as const;
/** Minutes. */
export const LEARNING_TASK_DURATIONS = [5, 10, 15] as const;
export const LEARNING_TASK_QUESTION_TARGETS = [3, 6, 10] as const;
export const LEARNING_RECOMMENDATION_FEEDBACK_ACTIONS = ['accepted', 'dismissed'] as const;

/**
 * Two tables below are keyed by Kind, so a new kind does not compile until it has both an implied
 * prescription and its grounds.
 */
type Kind = (typeof LEARNING_RECOMMENDATION_KINDS)[number];
type Reason = (typeof LEARNING_RECOMMENDATION_REASONS)[number];

export class LearningRecommendationValidationError extends ContractSentencesError {
  override readonly name = 'LearningRecommendationValidationError';
}

// ── The goal ─────────────────────────────────────────────────────────────────────────────────────────────────────────

const parseGoal = record(
  {
    source: among(['learning_goal', 'exam_countdown']),
    sourceId: text(200),
    title: text(100),
    targetDate: checked(nullable(text(10)), (date, expect) => {
      // Only the shape is tested: 2027-2-3 is refused, while 2027-02-31 passes here. A date that
      // is none is told by the state invalid_goal and its day count instead.
      expect(date === null || /^\d{4}-\d{2}-\d{2}$/.test(date), '', 'must use YYYY-MM-DD', date);
    }),
    daysRemaining: nullable(integer(INVALID_DATE, -INVALID_DATE)),
    updatedAt: time,
    legacyExamType: nullable(text(100)),
    programId: nullable(text(200)),
    domainId: nullable(text(160)),
    knowledgeNodeIds: listOf(text(200), {
      max: MAX_GOAL_NODES,
      expected: `must be an array of at most ${MAX_GOAL_NODES} items`,
    }),
  },
  {
    readFirst: [
      'source',
      'targetDate',
      'programId',
      'domainId',
      ({ programId, domainId }, expect) => {
        // Both must be null or both given: a programId beside a null domainId gives false === true
        // and is refused. The sentence continues the path, which is why it begins with "and
        // domainId".
        const isPaired = (programId === null) === (domainId === null);
        expect(isPaired, '.programId', 'and domainId must resolve together', programId);
      },
      'knowledgeNodeIds',
      ({ source, targetDate, programId, domainId, knowledgeNodeIds }, expect, received) => {
        // These two fields are not in the list above, so they are taken raw from what was
        // received. A missing key is undefined here and not null, which matters for the
        // comparisons below; the type of each value is left to its own reader.
        const { daysRemaining, legacyExamType } = isRecord(received) ? received : {};
        if (source === 'exam_countdown') {
          // A countdown needs a date, a day count and an exam type, and must name no knowledge
          // nodes. Its program may be null, which is what makes such a goal unresolved for
          // checkState.
          const isDated = targetDate !== null && daysRemaining !== null;
          const isCountdown = isDated && legacyExamType !== null && knowledgeNodeIds.length === 0;
          expect(isCountdown, '', 'has an invalid exam countdown shape', received);
        } else {
          // A learning goal is the reverse: no exam type, but both program and domain. A null
          // domainId beside a programId is therefore told twice, once by the pairing above and
          // once here.
          const isStructured = legacyExamType === null && programId !== null && domainId !== null;
          expect(isStructured, '', 'has an invalid structured goal shape', received);
        }
      },
    ],
  },
);

// ── One recommendation ───────────────────────────────────────────────────────────────────────────────────────────────

const parseEvidence = record(
  {
    masteryStatus: among(MASTERY_STATUSES),
    masteryScore: nullable(integer(0, 100)),
    confidence: real(1),
    evidenceCount: time,
    lastEvidenceAt: nullable(time),
    stale: boolean('must be boolean'),
    eventIds: itemsUpTo(LEARNING_RECOMMENDATION_MAX_EVIDENCE_EVENTS, text(200)),
  },
  {
    readFirst: [
      'masteryStatus',
      'evidenceCount',
      'masteryScore',
      'confidence',
      'lastEvidenceAt',
      'stale',
      ({ masteryStatus, evidenceCount, masteryScore, confidence, lastEvidenceAt, stale }, expect, received) => {
        // Having no evidence is all or nothing: count and confidence 0, score and time null, and
        // not stale, since there is nothing that could have aged. A single deviation gives one
        // sentence for the evidence as a whole.
        if (masteryStatus === 'no_evidence') {
          const isEmpty = evidenceCount === 0 && masteryScore === null && lastEvidenceAt === null;
          expect(isEmpty && confidence === 0 && !stale, '', 'contradicts no_evidence', received);
        } else {
          // Confidence and stale are left free here. A score of 0 is accepted, as only null means
          // that it is missing.
          const isFounded = evidenceCount > 0 && masteryScore !== null && lastEvidenceAt !== null;
          expect(isFounded, '', 'is missing mastery evidence', received);
        }
      },
      'eventIds',
      ({ masteryStatus, eventIds }, expect) => {
        // Events are limited in one direction only: with evidence the list may still be empty, for
        // instance a count of 5 and no ids.
        const fits = masteryStatus !== 'no_evidence' || eventIds.length === 0;
        expect(fits, '.eventIds', 'must be empty without evidence', eventIds);
      },
    ],
  },
);

/**
 * Only true is accepted, but the sentence depends on the value: false is told "must be true",
 * while a missing value or a text is told "must be boolean".
 */
const requiresRetest: Reader<true> = (value, path, issues) =>
  exactly(true, value === false ? 'must be true' : 'must be boolean')(value, path, issues);

/**
 * The two booleans are read ahead of the other fields, which puts their sentences first when a
 * whole prescription is missing.
 */
const parsePrescription = record(
  {
    durationMinutes: among(LEARNING_TASK_DURATIONS),
    questionTarget: among(LEARNING_TASK_QUESTION_TARGETS),
    weaknessType: among(LEARNING_WEAKNESS_TYPES),
    diagnosticConfidence: among(LEARNING_DIAGNOSTIC_CONFIDENCE_LEVELS),
    strategy: among(LEARNING_PRESCRIPTION_STRATEGIES),
    plateauDetected: boolean('must be boolean'),
    requiresRetest,
    retestQuestionTarget: among([3]),
    difficulty: among(['easy', 'medium']),
  },
  { readFirst: ['plateauDetected', 'requiresRetest'] },
);

export type LearningPrescription = ReturnType<typeof parsePrescription>;

/**
 * Fills in what all implied prescriptions share: no plateau, and a retest of 3 questions. The
 * result must itself satisfy parsePrescription, because it is put into an item without being read
 * again.
 */
const prescription = (
  durationMinutes: LearningPrescription['durationMinutes'],
  questionTarget: LearningPrescription['questionTarget'],
  weaknessType: LearningPrescription['weaknessType'],
  diagnosticConfidence: LearningPrescription['diagnosticConfidence'],
  strategy: LearningPrescription['strategy'],
  difficulty: LearningPrescription['difficulty'],
): LearningPrescription => ({
  durationMinutes,
  questionTarget,
  weaknessType,
  diagnosticConfidence,
  strategy,
  plateauDetected: false,
  requiresRetest: true,
  retestQuestionTarget: 3,
  difficulty,
});

/** Version 2 of the contract knew no prescriptions; each kind of advice implies one. */
const IMPLIED_PRESCRIPTIONS: Record<Kind, LearningPrescription> = {
  recover_weakness: prescription(15, 10, 'concept_gap', 'low', 'targeted_practice', 'medium'),
  refresh_stale: prescription(5, 3, 'memory_decay', 'medium', 'knowledge_review', 'easy'),
  continue_learning: prescription(10, 6, 'insufficient_evidence', 'low', 'targeted_practice', 'medium'),
  start_foundation: prescription(10, 6, 'insufficient_evidence', 'low', 'foundation_practice', 'easy'),
  maintain_mastery: prescription(5, 3, 'stable_maintenance', 'medium', 'maintenance_review', 'medium'),
};

/**
 * The two versions differ only in how a prescription is read, so that reader is passed in and the
 * rest is shared. An undefined prescription is replaced by the one its kind implies; one that was
 * sent is kept, even in version 2. The kind is read first, and node and suggestedActivity are
 * checked for being objects before reasonCodes, so that this is told before their missing fields
 * are.
 */
const parseItemWith = (prescriptionReader: Reader<LearningPrescription | undefined>) =>
  mapped(
    record(
      {
        id: text(200),
        rank: integer(1, LEARNING_RECOMMENDATION_MAX_ITEMS),
        kind: among(LEARNING_RECOMMENDATION_KINDS),
        priorityScore: integer(0, 100),
        node: membersOf(record({ id: text(200), name: text(200), type: among(KNOWLEDGE_NODE_TYPES) })),
        reasonCodes: checked(
          listOf(among(LEARNING_RECOMMENDATION_REASONS), { min: 1, expected: 'must be a non-empty array' }),
          (reasons, expect) => expect(allDifferent(reasons), '', 'must be unique', reasons),
        ),
        explanation: text(500),
        evidence: parseEvidence,
        prescription: prescriptionReader,
        suggestedActivity: membersOf(
          record({
            type: among(LEARNING_RECOMMENDATION_ACTIVITIES),
            programId: text(200),
            knowledgeNodeId: text(200),
          }),
        ),
      },
      { readFirst: ['kind', areObjects('node', 'suggestedActivity'), 'reasonCodes'] },
    ),
    (item) => ({ ...item, prescription: item.prescription ?? IMPLIED_PRESCRIPTIONS[item.kind] }),
  );

/**
 * A missing prescription is a problem here, so the fallback in parseItemWith has nothing to do.
 */
const parseItem = parseItemWith(parsePrescription);
const parseOldItem = parseItemWith(optional(parsePrescription));

export type LearningRecommendationGoal = ReturnType<typeof parseGoal>;
export type LearningRecommendationEvidence = ReturnType<typeof parseEvidence>;
export type LearningRecommendation = ReturnType<typeof parseItem>;

// ── The set ──────────────────────────────────────────────────────────────────────────────────────────────────────────

/** What must be known of a node for each kind of advice, and the reason that must be named. */
const GROUNDS: Record<Kind, { reason: Reason; holds: (evidence: LearningRecommendationEvidence) => boolean }> = {
  recover_weakness: { reason: 'weak_mastery', holds: ({ masteryStatus }) => masteryStatus === 'weak' },
  refresh_stale: {
    reason: 'stale_evidence',
    // Applies to learning, weak and stable alike once they are stale. A weak and stale node
    // therefore gives grounds for two kinds, this one and recover_weakness, and either is accepted
    // if its own reason is named.
    holds: ({ masteryStatus, stale }) => masteryStatus !== 'no_evidence' && stale,
  },
  continue_learning: {
    reason: 'learning_in_progress',
    // A learning node that is stale no longer fits here and leaves refresh_stale as the only kind
    // that holds.
    holds: ({ masteryStatus, stale }) => masteryStatus === 'learning' && !stale,
  },
  start_foundation: { reason: 'no_evidence', holds: ({ masteryStatus }) => masteryStatus === 'no_evidence' },
  maintain_mastery: {
    reason: 'stable_maintenance',
    // As with learning, staleness rules this kind out, so a stable node is either maintained or
    // refreshed but never both.
    holds: ({ masteryStatus, stale }) => masteryStatus === 'stable' && !stale,
  },
};

/**
 * Only the fields that the checks across the set need. Answers of both versions fit it, because
 * prescriptions are already filled in by then.
 */
type Advice = {
  state: (typeof LEARNING_RECOMMENDATION_STATES)[number];
  goal: LearningRecommendationGoal | null;
  recommendations: LearningRecommendation[];
};

/**
 * A problem does not end the loop, so one item can give several sentences. With null as the path a
 * sentence stands on its own; with a path it is told of the item at that index.
 */
function checkItems({ goal, recommendations }: Advice, expect: Expect) {
  for (const [index, item] of recommendations.entries()) {
    const at = `.recommendations[${index}]`;
    const { rank, kind, node, reasonCodes, suggestedActivity, evidence } = item;
    // The list must already be in order, as nothing is sorted here: ranks 2 and 1 fail at index 0,
    // which wants 1, and again at index 1, which wants 2.
    expect(rank === index + 1, null, 'recommendation ranks must be contiguous and ordered', rank);
    expect(reasonCodes.includes('goal_aligned'), at, 'must be goal aligned', item);
    // Without a goal, or with one that has no program, there is nothing to compare and any program
    // passes. Whether such a goal may have items at all is decided in checkState.
    const isInProgram = !goal?.programId || suggestedActivity.programId === goal.programId;
    expect(isInProgram, at, 'is outside the goal program', item);
    expect(suggestedActivity.knowledgeNodeId === node.id, at, 'activity node must match', item);
    const { reason, holds } = GROUNDS[kind];
    // The evidence must bear the kind out and the matching reason must be named as well. A weak
    // node advised as recover_weakness is still refused if its reasons lack weak_mastery.
    expect(holds(evidence) && reasonCodes.includes(reason), at, 'kind contradicts evidence', item);
  }
  const ids = recommendations.map(({ id }) => id);
  expect(allDifferent(ids), null, 'recommendation ids must be unique', ids);
  // Different ids are not enough: two items with ids of their own may still advise the same node,
  // and that is refused too.
  const nodes = recommendations.map(({ node }) => node.id);
  expect(allDifferent(nodes), null, 'recommendation nodes must be unique', nodes);
}

/**
 * Each state allows only certain pairs of goal and items. The sentences depend on the state, so a
 * new state has to be placed here on purpose, or it falls through to the rule that wants a
 * resolved goal and no items.
 */
function checkState({ state, goal, recommendations }: Advice, expect: Expect) {
  // False both for no goal at all and for a goal whose programId is null; the branches below tell
  // the two apart where it matters.
  const isResolved = Boolean(goal?.programId);
  const hasItems = recommendations.length > 0;
  const says = (ok: boolean, sentence: string) => expect(ok, null, sentence, goal);
  // The only state that may have items, so it must leave before the check that forbids them.
  if (state === 'ready') return says(isResolved && hasItems, 'ready recommendations require a resolved goal and items');
  // Does not return, so an empty state can be told both that it has items and that its goal is
  // wrong.
  says(!hasItems, `${state} must not include recommendation items`);
  if (state === 'no_explicit_goal' || state === 'no_primary_goal') {
    return says(goal === null, `${state} must not include a goal`);
  }
  if (state === 'unsupported_goal') {
    // A null goal is refused as well: the goal must be there and lack a program, as a countdown
    // may.
    return says(goal !== null && !isResolved, 'unsupported_goal requires an unresolved goal');
  }
  // Reached by invalid_goal, goal_expired and no_candidates, which all speak of a goal that does
  // have a program.
  says(isResolved, `${state} requires a resolved goal`);
  // Without a goal the days are null, which fails both checks below and adds a second sentence to
  // the one about the missing goal.
  const days = goal?.daysRemaining ?? null;
  if (state === 'invalid_goal') says(days === INVALID_DATE, 'invalid_goal requires the invalid-date sentinel');
  // Today counts as 0 and is not past, so -1 is the latest day that passes.
  if (state === 'goal_expired') says(days !== null && days < 0, 'goal_expired requires a past target date');
}

const OLD_VERSION = 2;

/**
 * Takes 2 as well as 3 but hands on 3 in either case, so the result no longer shows which version
 * was sent. The sentence names only 3, as seen when version 1 is refused.
 */
const contractVersion = mapped(
  rule<number>(
    `must be ${LEARNING_RECOMMENDATION_CONTRACT_VERSION}`,
    (value) => value === LEARNING_RECOMMENDATION_CONTRACT_VERSION || value === OLD_VERSION,
    LEARNING_RECOMMENDATION_CONTRACT_VERSION,
  ),
  () => LEARNING_RECOMMENDATION_CONTRACT_VERSION,
);

/**
 * Builds the same set around either item reader. The four listed fields come first because the
 * checks across the set depend on them; modelVersion, masteryModelVersion and generatedAt follow
 * after.
 */
const parseSetOf = (item: Reader<LearningRecommendation>) =>
  record(
    {
      contractVersion,
      modelVersion: text(160),
      masteryModelVersion: text(160),
      generatedAt: time,
      state: among(LEARNING_RECOMMENDATION_STATES),
      goal: nullable(parseGoal),
      recommendations: itemsUpTo(LEARNING_RECOMMENDATION_MAX_ITEMS, item),
    },
    {
      readFirst: [
        'contractVersion',
        'state',
        'goal',
        'recommendations',
        (advice, expect) => {
          // Sentences about items come before those about the state, an order that callers see in
          // the list of problems.
          checkItems(advice, expect);
          checkState(advice, expect);
        },
      ],
    },
  );

const parseSet = parseSetOf(parseItem);
const parseOldSet = parseSetOf(parseOldItem);

/**
 * Holds for old answers too, since parseItemWith leaves no prescription undefined.
 */
export type LearningRecommendationSet = ReturnType<typeof parseSet>;

export const parseLearningRecommendationResponse = sentenceContract<LearningRecommendationSet>(
  'recommendation',
  (value, path, issues) => {
    // The version is looked at in the raw value, because the item reader must be chosen before
    // anything is read and the version read is always 3. The comparison is strict: a text "2" goes
    // to the current reader and is refused there, as is a value that is no object.
    const isOld = isRecord(value) && value.contractVersion === OLD_VERSION;
    return (isOld ? parseOldSet : parseSet)(value, path, issues);
  },
  LearningRecommendationValidationError,
);
