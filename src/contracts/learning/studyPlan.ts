/*
 * Reads a personal study plan and refuses one whose parts contradict each other. Shared field
 * readers and two mastery rules come first, then one closed record for each part, and parsePlan
 * puts the parts together and adds the rules that span them. In a closed record an unknown key is
 * a problem. The readFirst lists set the order in which fields are read and problems told, and a
 * rule in such a list must stand after the fields it uses. The same parser serves a plan that
 * arrives alone and one embedded in another answer.
 */
import { isCalendarDay } from '@/core/days';
import { ContractSentencesError } from '../issues';
import { allDifferent, checked, type Expect, exactly, nullable, type Reader, sentenceContract } from '../reading';
import { isLearningCoachReminderTime } from './coachFollow';
import { among, boolean, closedRecord, contractVersion, integer, listUpTo, real, text, time } from './fields';
import { LEARNING_GOAL_MAX_KNOWLEDGE_NODES, LEARNING_GOAL_SCOPE_KINDS } from './goals';
import { MASTERY_STATUSES, type MasteryStatus } from './mastery';

/**
 * The plan for one learning goal, worked out by the server from three answers of the user and the evidence of what was
 * learned: progress, phases, milestones, and what to do today.
 */
export const PERSONAL_STUDY_PLAN_CONTRACT_VERSION = 1;
export const PERSONAL_STUDY_PLAN_MIN_DAILY_MINUTES = 15;
export const PERSONAL_STUDY_PLAN_MAX_DAILY_MINUTES = 240;
export const PERSONAL_STUDY_PLAN_MAX_WEAK_SUBJECTS = 5;
export const PERSONAL_STUDY_PLAN_MAX_ACTIONS = 3;
export const PERSONAL_STUDY_PLAN_MAX_SUBJECTS = 100;
const MAX_PHASES = 3;
const MAX_MILESTONES = 6;
/**
 * The range from 5 to 15 alone would let 7 through, so the durations are also listed one by one.
 */
const ACTION_MINUTES = [5, 10, 15];

/**
 * As with the lists below, 'as const' keeps the literal words, so types can be drawn from the same
 * list that the reader checks against.
 */
export const PERSONAL_STUDY_PLAN_STATES = ['ready', 'target_reached', 'unsupported_goal', 'no_candidates'] as const;
export const PERSONAL_STUDY_PLAN_BASELINE_STATES = ['building', 'evidence_available'] as const;
export const PERSONAL_STUDY_PLAN_FOUNDATION_LEVELS = ['starting', 'foundation', 'reinforcing'] as const;
export const PERSONAL_STUDY_PLAN_EVIDENCE_SUFFICIENCY = ['none', 'limited', 'sufficient'] as const;
export const PERSONAL_STUDY_PLAN_PHASE_KINDS = ['foundation', 'reinforcement', 'sprint'] as const;
export const PERSONAL_STUDY_PLAN_PHASE_STATUSES = ['completed', 'current', 'upcoming'] as const;
/** Whose words the plan is told in: those of rules, or the pet's. */
export const PERSONAL_STUDY_PLAN_PERSONALIZATION_SOURCES = ['deterministic', 'mipo_ai'] as const;
export const PERSONAL_STUDY_PLAN_TODAY_STATES = ['unavailable', 'pending', 'completed'] as const;
export const PERSONAL_STUDY_PLAN_ACTION_KINDS = [
  'wrong_question_review',
  'memory_review',
  'practice_questions',
  'knowledge_review',
] as const;
export const PERSONAL_STUDY_PLAN_ACTION_STATUSES = ['pending', 'completed'] as const;

export type PersonalStudyPlanEvidenceSufficiency = (typeof PERSONAL_STUDY_PLAN_EVIDENCE_SUFFICIENCY)[number];

/**
 * The error class used for plans and for the requests about them, so a caller can tell these
 * refusals from those of other contracts.
 */
export class PersonalStudyPlanValidationError extends ContractSentencesError {
  /**
   * Replaces the name inherited from the base class, so logs and checks by name show this error
   * and not the general one.
   */
  override readonly name = 'PersonalStudyPlanValidationError';
}

/**
 * The one place where the thresholds are set. The reader below recomputes the word from the count
 * with it, so whoever builds a plan must use the same bounds or the plan is refused.
 */
export function evidenceSufficiencyOf(evidenceCount: number): PersonalStudyPlanEvidenceSufficiency {
  if (evidenceCount === 0) return 'none';
  // Counts from 1 to 4 are limited; 5 is the first that is sufficient.
  return evidenceCount < 5 ? 'limited' : 'sufficient';
}

// ── Members ──────────────────────────────────────────────────────────────────────────────────────────────────────────

const id = text(128);

/**
 * A day as text, judged in two steps: first how it is written, then whether the calendar has it.
 */
export const day = checked(text(10), (date, expect) => {
  // Months and days need two digits, so 2027-2-28 fails here although the day exists.
  const isWritten = /^\d{4}-\d{2}-\d{2}$/.test(date);
  expect(isWritten, '', 'must be a YYYY-MM-DD date', date);
  // A badly written day passes this step, so it is not told twice. 2027-02-29 is well written and
  // fails only here, as 2027 is no leap year.
  expect(!isWritten || isCalendarDay(date), '', 'must be a real calendar date', date);
});

/**
 * Takes the most ids a list may hold and the most characters an id may have. An empty list passes,
 * and a repeated id is told once for the list, not for the id.
 */
export const idList = (max: number, longest: number) =>
  checked(listUpTo(max, text(longest)), (ids, expect) => {
    expect(allDifferent(ids), '', 'must not contain duplicates', ids);
  });

/** What the user answers when making a plan. */
export const profileAnswers = {
  dailyMinutes: integer(PERSONAL_STUDY_PLAN_MIN_DAILY_MINUTES, PERSONAL_STUDY_PLAN_MAX_DAILY_MINUTES),
  foundationLevel: among(PERSONAL_STUDY_PLAN_FOUNDATION_LEVELS),
  weakSubjectNodeIds: idList(PERSONAL_STUDY_PLAN_MAX_WEAK_SUBJECTS, 128),
};

type Mastery = { masteryStatus: MasteryStatus; masteryScore: number | null; evidenceCount: number };

/**
 * Shared by subjects and by the evidence of an action. It works in one direction only: no_evidence
 * demands a null score and a count of 0, while another status may still come with a null score.
 */
function expectHonestMastery({ masteryStatus, masteryScore, evidenceCount }: Mastery, expect: Expect) {
  const isHonest = masteryStatus !== 'no_evidence' || (masteryScore === null && evidenceCount === 0);
  expect(isHonest, '', 'no_evidence must not claim a score or evidence', masteryScore);
}

type Sufficiency = { evidenceCount: number; evidenceSufficiency: PersonalStudyPlanEvidenceSufficiency };

/**
 * Compares the word sent with the one that follows from the count: a count of 5 beside 'limited'
 * is refused, as 5 gives 'sufficient'. The problem is placed on the word, not on the count.
 */
function expectSufficiency({ evidenceCount, evidenceSufficiency }: Sufficiency, expect: Expect) {
  const fits = evidenceSufficiency === evidenceSufficiencyOf(evidenceCount);
  expect(fits, '.evidenceSufficiency', 'does not match evidenceCount', evidenceSufficiency);
}

// ── Goal and progress ────────────────────────────────────────────────────────────────────────────────────────────────

const parseGoal = closedRecord({
  id,
  version: integer(1),
  title: text(100),
  targetDate: day,
  scopeKind: among(LEARNING_GOAL_SCOPE_KINDS),
  domainId: id,
  programId: id,
  knowledgeNodeIds: idList(LEARNING_GOAL_MAX_KNOWLEDGE_NODES, 128),
});

/**
 * Spreads the same answers that a request to make or update a plan is read with, so a stored
 * profile and a new one obey the same limits.
 */
const parseProfile = closedRecord({
  goalId: id,
  version: integer(1),
  ...profileAnswers,
  customizationCompletedAt: time,
  updatedAt: time,
});

const parsePersonalization = closedRecord({
  source: among(PERSONAL_STUDY_PLAN_PERSONALIZATION_SOURCES),
  planTitle: text(100),
  phaseIntro: text(300),
  todayEncouragement: text(200),
});

/**
 * Whole numbers only, unlike a mastery score, which may be a fraction such as 55.5.
 */
const percent = integer(0, 100);

/**
 * The count and its word are read first because the rule after them needs both. The basis comes
 * next, so a wrong basis is told before a wrong percentage.
 */
const parseOverallProgress = closedRecord(
  {
    percent,
    coveragePercent: percent,
    confidence: real(1),
    evidenceCount: integer(0),
    evidenceSufficiency: among(PERSONAL_STUDY_PLAN_EVIDENCE_SUFFICIENCY),
    basis: exactly('mastery_evidence', 'must be mastery_evidence'),
  },
  {
    readFirst: [
      'evidenceCount',
      'evidenceSufficiency',
      (progress, expect) => expectSufficiency(progress, expect),
      'basis',
    ],
  },
);

/**
 * The rule on honest mastery runs before the sufficiency is read. A subject that breaks both rules
 * is therefore told of its claimed score or evidence first.
 */
const parseSubject = closedRecord(
  {
    nodeId: id,
    name: text(200),
    masteryStatus: among(MASTERY_STATUSES),
    masteryScore: nullable(real(100)),
    confidence: real(1),
    evidenceCount: integer(0),
    stale: boolean(),
    progressPercent: percent,
    weightPercent: percent,
    evidenceSufficiency: among(PERSONAL_STUDY_PLAN_EVIDENCE_SUFFICIENCY),
    /** The user named it a weak one. */
    selfReportedPriority: boolean(),
  },
  {
    readFirst: [
      'evidenceCount',
      'masteryStatus',
      'masteryScore',
      (subject, expect) => expectHonestMastery(subject, expect),
      'evidenceSufficiency',
      (subject, expect) => expectSufficiency(subject, expect),
    ],
  },
);

const parsePhase = closedRecord({
  id,
  kind: among(PERSONAL_STUDY_PLAN_PHASE_KINDS),
  title: text(100),
  startDate: day,
  endDate: day,
  status: among(PERSONAL_STUDY_PLAN_PHASE_STATUSES),
});

const parseMilestone = closedRecord({
  id,
  phaseId: id,
  title: text(200),
  status: among(PERSONAL_STUDY_PLAN_PHASE_STATUSES),
});

// ── Today ────────────────────────────────────────────────────────────────────────────────────────────────────────────

const parseActionEvidence = closedRecord(
  {
    masteryStatus: among(MASTERY_STATUSES),
    masteryScore: nullable(real(100)),
    confidence: real(1),
    evidenceCount: integer(0),
    stale: boolean(),
    reviewDueCount: integer(0),
  },
  {
    readFirst: [
      'masteryStatus',
      'evidenceCount',
      'masteryScore',
      (evidence, expect) => expectHonestMastery(evidence, expect),
    ],
  },
);

/**
 * The duration is read ahead of the other fields, so its problem comes before that of a bad id.
 */
const parseAction = closedRecord(
  {
    id: text(200),
    kind: among(PERSONAL_STUDY_PLAN_ACTION_KINDS),
    title: text(120),
    description: text(300),
    durationMinutes: checked(integer(5, 15), (minutes, expect) => {
      // A duration of 7 passes the range and fails here. One of 20 is told only that it is out of
      // range, not a second time by this rule.
      expect(ACTION_MINUTES.includes(minutes), '', 'must be 5, 10 or 15', minutes);
    }),
    status: among(PERSONAL_STUDY_PLAN_ACTION_STATUSES),
    required: boolean(),
    deepLink: nullable(text(500)),
    recommendationId: nullable(text(300)),
    knowledgeNodeId: nullable(id),
    evidence: parseActionEvidence,
  },
  { readFirst: ['durationMinutes'] },
);

/**
 * The state decides what the other fields may hold, so state, actions and the two naming fields
 * are read before the rule that compares them. The day key and the total minutes are read after
 * it.
 */
const parseToday = closedRecord(
  {
    dayKey: day,
    state: among(PERSONAL_STUDY_PLAN_TODAY_STATES),
    /** These two name the day's actions as they were shown; whoever completes one sends them back. */
    snapshotRevision: nullable(integer(1)),
    planDigest: nullable(id),
    totalMinutes: integer(0, PERSONAL_STUDY_PLAN_MAX_DAILY_MINUTES),
    actions: listUpTo(PERSONAL_STUDY_PLAN_MAX_ACTIONS, parseAction),
  },
  {
    readFirst: [
      'state',
      'actions',
      'snapshotRevision',
      'planDigest',
      ({ state, actions, snapshotRevision, planDigest }, expect) => {
        if (state === 'unavailable') {
          // An unavailable day must carry nothing at all: a leftover digest or a single action is
          // enough to refuse it.
          const isEmpty = snapshotRevision === null && planDigest === null && actions.length === 0;
          expect(isEmpty, '', 'unavailable state must not expose an action snapshot', state);
        } else {
          // Pending and completed days need both names, since completing an action requires a
          // revision and a digest. The list of actions may be empty here.
          const isNamed = snapshotRevision !== null && planDigest !== null;
          expect(isNamed, '', 'available state requires snapshotRevision and planDigest', state);
        }
      },
    ],
  },
);

/**
 * A reminder's time is checked for length first and then as a clock time, so an empty text earns
 * both sentences, while null means that no time is set.
 */
const parseReminder = closedRecord(
  {
    enabled: boolean(),
    reminderTime: nullable(
      checked(text(5), (clock, expect) => expect(isLearningCoachReminderTime(clock), '', 'must be HH:mm', clock)),
    ),
    taskId: nullable(id),
    goalId: nullable(id),
    recommendationId: nullable(text(300)),
    nextDueAt: nullable(time),
  },
  {
    readFirst: [
      'enabled',
      'reminderTime',
      'taskId',
      ({ enabled, reminderTime, taskId }, expect) => {
        // Only the time and the task must be null when the reminder is off; the goal, the
        // recommendation and the next due time may stay. A reminder that is on passes whatever
        // these two hold.
        const isSilent = reminderTime === null && taskId === null;
        expect(enabled || isSilent, '', 'disabled reminder must not expose scheduling fields', reminderTime);
      },
    ],
  },
);

// ── The plan ─────────────────────────────────────────────────────────────────────────────────────────────────────────

const parsePlan = checked(
  closedRecord(
    {
      contractVersion,
      state: among(PERSONAL_STUDY_PLAN_STATES),
      planRevision: id,
      generatedAt: time,
      daysRemaining: integer(-100_000, 100_000),
      goal: parseGoal,
      profile: parseProfile,
      personalization: parsePersonalization,
      baselineState: among(PERSONAL_STUDY_PLAN_BASELINE_STATES),
      overallProgress: parseOverallProgress,
      subjects: listUpTo(PERSONAL_STUDY_PLAN_MAX_SUBJECTS, parseSubject),
      phases: listUpTo(MAX_PHASES, parsePhase),
      currentPhaseId: nullable(id),
      milestones: listUpTo(MAX_MILESTONES, parseMilestone),
      today: parseToday,
      reminder: parseReminder,
    },
    {
      readFirst: [
        'contractVersion',
        'subjects',
        'phases',
        'milestones',
        'currentPhaseId',
        ({ phases, currentPhaseId }, expect) => {
          // It is not enough that the id belongs to a phase: that phase must also have the status
          // 'current'. Naming an upcoming phase is refused.
          const isCurrent = phases.some((phase) => phase.id === currentPhaseId && phase.status === 'current');
          // Null stands for a day between two phases and is accepted without looking at the
          // phases.
          const fits = currentPhaseId === null || isCurrent;
          expect(fits, '.currentPhaseId', 'must identify the current phase', currentPhaseId);
        },
      ],
    },
  ),
  ({ state, goal, profile, today }, expect) => {
    // Only a goal made of chosen knowledge nodes limits the weak subjects. For other scopes the
    // loop runs over an empty list, so a program accepts any weak subject.
    for (const weak of goal.scopeKind === 'knowledge_nodes' ? profile.weakSubjectNodeIds : []) {
      const isInside = goal.knowledgeNodeIds.includes(weak);
      // Told once for each subject outside the goal, with the profile as its path; three weak
      // subjects of which one is inside give two sentences.
      expect(isInside, '.profile', 'weak subject must remain inside goal scope', weak);
    }
    // Only a ready plan must have a usable day. The other plan states may come with an unavailable
    // one.
    const hasToday = state !== 'ready' || today.state !== 'unavailable';
    expect(hasToday, '', "ready state requires today's projection", today.state);
  },
);

/**
 * The types follow from the readers, so a field added to a record above appears here without
 * further work.
 */
export type PersonalStudyPlan = ReturnType<typeof parsePlan>;
export type PersonalStudyPlanSubject = ReturnType<typeof parseSubject>;
export type PersonalStudyPlanPhase = ReturnType<typeof parsePhase>;
export type PersonalStudyPlanToday = ReturnType<typeof parseToday>;
export type PersonalStudyPlanAction = ReturnType<typeof parseAction>;

/**
 * Shared by the reader below and the embedded one, which keeps their sentences identical.
 */
const ROOT = 'personalStudyPlan';

export const parsePersonalStudyPlanResponse = sentenceContract(ROOT, parsePlan, PersonalStudyPlanValidationError);

/** The plan inside another answer; its problems are told as if it stood alone. */
export const embeddedPlan: Reader<PersonalStudyPlan> = (value, _path, issues) => parsePlan(value, ROOT, issues);
