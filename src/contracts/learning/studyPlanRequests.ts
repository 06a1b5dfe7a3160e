/*
 * Reads the requests that make, personalize and change a study plan, and the answers to them. Most
 * are closed records built from shared fields. Customizing is the involved one: its reader first
 * looks up the request id, then picks a goal reader by mode, and a new goal passes through the
 * general goal rules as if it had been sent alone. Answers embed the full plan reader and read the
 * plan early, so its problems come before most others. All of them refuse with the same error
 * class as the plan itself.
 */
import { isRecord } from '@/core/text';
import { type ContractIssue, contractIssue } from '../issues';
import { allDifferent, checked, exactly, isFilledText, nullable, type Reader, sentenceContract } from '../reading';
import {
  among,
  areObjects,
  closedRecord,
  confirmed,
  contractVersion,
  integer,
  listUpTo,
  membersOf,
  record,
  text,
  time,
} from './fields';
import {
  LEARNING_GOAL_MAX_PRIORITY,
  LEARNING_GOAL_MIN_PRIORITY,
  type LearningGoalCreateRequest,
  parseNewGoal,
} from './goals';
import {
  day,
  embeddedPlan,
  idList,
  PERSONAL_STUDY_PLAN_MAX_SUBJECTS,
  PersonalStudyPlanValidationError,
  profileAnswers,
} from './studyPlan';

/** How a study plan is made and changed. Every answer holds the whole plan. */
const id = text(128);
const clientRequestId = text(200);
/**
 * Versions start at 1, so 0 is refused.
 */
const version = integer(1);

// ── Before there is a plan ───────────────────────────────────────────────────────────────────────────────────────────

/** The subjects of a program, to choose the weak ones from. */
const parseSetupOptions = closedRecord(
  {
    contractVersion,
    generatedAt: time,
    program: membersOf(closedRecord({ domainId: id, programId: id, name: text(200) })),
    subjects: checked(
      listUpTo(PERSONAL_STUDY_PLAN_MAX_SUBJECTS, closedRecord({ nodeId: id, name: text(200) })),
      (subjects, expect) => {
        // A value that is no list is told here too, as it is read as an empty one.
        expect(subjects.length > 0, '', 'must not be empty', subjects);
        const ids = subjects.map(({ nodeId }) => nodeId);
        // Compares node ids only; two subjects may share a name.
        expect(allDifferent(ids), '', 'must not contain duplicate node IDs', subjects);
      },
    ),
  },
  { readFirst: ['contractVersion', areObjects('program'), 'subjects', 'generatedAt'] },
);

/** Comes with the status 404. */
const parseNotFound = closedRecord(
  {
    contractVersion,
    error: text(200),
    code: exactly('personal_study_plan_not_found', 'must be personal_study_plan_not_found'),
  },
  { readFirst: ['contractVersion', 'code'] },
);

// ── A plan is made, with its goal ────────────────────────────────────────────────────────────────────────────────────

const profile = closedRecord(profileAnswers);

/**
 * Closed, so a goal to reuse cannot be described anew at the same time: a title beside the id is
 * refused.
 */
const parseReusedGoal = closedRecord({ mode: exactly('reuse'), goalId: id, expectedVersion: version });

type ReusedGoal = ReturnType<typeof parseReusedGoal>;
/**
 * A general goal may lack a target date, but one made with a plan may not, so the day is a plain
 * string here.
 */
type CreatedGoal = Pick<LearningGoalCreateRequest, 'goalId' | 'title' | 'note' | 'priority' | 'scope' | 'origin'> & {
  mode: 'create';
  targetDate: string;
};
/**
 * The mode tells the two apart, so checking it gives access to the fields of that kind.
 */
export type PersonalStudyPlanGoalInput = ReusedGoal | CreatedGoal;

/**
 * Reached for any mode other than 'reuse', which is why the sentence names both words.
 */
const goalMode = record({ mode: exactly('create', 'must be create or reuse') });

/**
 * Passes a value on without judging it, so the record below looks only at the names of the keys.
 */
const asSent: Reader<unknown> = (value) => value;
/**
 * Refuses keys that a sender may not set, such as makePrimary, before the reader adds its own. The
 * values are judged later by the goal rules.
 */
const newGoalKeys = membersOf(
  closedRecord({
    mode: asSent,
    goalId: asSent,
    title: asSent,
    note: asSent,
    priority: asSent,
    scope: asSent,
    targetDate: asSent,
    origin: asSent,
  }),
);

/** What a plan itself asks of its goal, told besides what is wrong with the goal. */
const planGoal = record({
  goalId: id,
  title: text(100),
  note: nullable(text(500)),
  priority: integer(LEARNING_GOAL_MIN_PRIORITY, LEARNING_GOAL_MAX_PRIORITY),
  targetDate: day,
});

/** A new goal is held to the rules of any new goal, under the request id of the plan. */
const newGoal =
  (requestId: string): Reader<CreatedGoal> =>
  (value, path, issues) => {
    // Only the mode is judged here. Reading goes on after a wrong one, so further problems of the
    // goal are told in the same refusal.
    const { mode } = goalMode(value, path, issues);
    // The mode belongs to the plan's request, so it is taken out before the rest is treated as a
    // request for a goal.
    const { mode: _, ...sent } = newGoalKeys(value, path, issues);
    // Kept apart from the caller's list, so that the length below counts the problems of this goal
    // alone and not those found earlier in the request.
    const goalIssues: ContractIssue[] = [];
    // The added fields stand after the spread and so win over anything sent. The confirmation is
    // fixed to true because the outer record judges the real one; otherwise it would be told
    // twice.
    const request = { ...sent, clientRequestId: requestId, confirmed: true, makePrimary: true };
    const { goalId, title, note, priority, scope, targetDate, origin } = parseNewGoal(request, path, goalIssues);
    issues.push(...goalIssues);
    // Reads the values as sent, not as parsed, and can therefore repeat a sentence: a blank title
    // is told by the goal rules and again here. A goal without problems skips this and needs only
    // the check for a null day.
    if (goalIssues.length > 0) planGoal(sent, path, issues);
    else if (targetDate === null) issues.push(contractIssue(`${path}.targetDate`, 'must not be null', null));
    // The fallback only satisfies the type: whenever the day is null at this point, a problem has
    // already been recorded.
    return { mode, goalId, title, note, priority, scope, targetDate: targetDate ?? '', origin };
  };

/**
 * Takes the request id first and returns the reader. Only the exact mode 'reuse' leads to the
 * reader for existing goals; a missing or unknown mode, or a value that is no object, goes to the
 * one for new goals.
 */
const goalInput =
  (requestId: string): Reader<PersonalStudyPlanGoalInput> =>
  (value, path, issues) =>
    (isRecord(value) && value.mode === 'reuse' ? parseReusedGoal : newGoal(requestId))(value, path, issues);

const parseCustomizeRequest: Reader<PersonalStudyPlanCustomizeRequest> = (value, path, issues) => {
  // Looked up ahead of the record, because the goal reader needs the id before the fields are read
  // in turn.
  const sent = isRecord(value) ? value.clientRequestId : undefined;
  // An id that is blank or longer than 200 characters is replaced by an empty one, so the goal
  // rules report it as well. The limit must match that of clientRequestId above.
  const goal = goalInput(isFilledText(sent, 200) ? sent : '');
  // Built anew for each request, since the goal reader depends on the request id. Problems follow
  // the order of the keys.
  return closedRecord({ clientRequestId, confirmed, goal, profile })(value, path, issues);
};

// ── A plan is changed ────────────────────────────────────────────────────────────────────────────────────────────────

const parseProfileUpdate = closedRecord({
  clientRequestId,
  expectedVersion: version,
  expectedGoalVersion: version,
  confirmed,
  profile,
});

const parsePersonalize = closedRecord({ clientRequestId });

/**
 * Here the revision and the digest may not be null, though they may be in a plan: without them the
 * day's actions are not named. Up to 20 evidence ids are taken, none twice.
 */
const parseActionComplete = closedRecord({
  clientRequestId,
  confirmed,
  snapshotRevision: version,
  planDigest: id,
  evidenceEventIds: idList(20, 200),
});

// ── Answers ──────────────────────────────────────────────────────────────────────────────────────────────────────────

const outcome = among(['applied', 'replayed']);

/**
 * The plan comes before the outcome, so a faulty plan is told first, under its own root name.
 */
const parseCustomizeAnswer = closedRecord(
  { contractVersion, outcome, goalOutcome: among(['created', 'reused']), plan: embeddedPlan },
  { readFirst: ['contractVersion', 'plan'] },
);

const parseMutation = closedRecord(
  { contractVersion, outcome, plan: embeddedPlan },
  { readFirst: ['contractVersion', 'plan'] },
);

const parseActionCompleteAnswer = closedRecord(
  { contractVersion, outcome, actionId: text(200), completedAt: time, plan: embeddedPlan },
  { readFirst: ['contractVersion', 'plan'] },
);

export type PersonalStudyPlanSetupOptions = ReturnType<typeof parseSetupOptions>;
export type PersonalStudyPlanNotFound = ReturnType<typeof parseNotFound>;
export type PersonalStudyPlanProfileInput = ReturnType<typeof profile>;
/**
 * Written out by hand, because the reader is annotated with this type; deriving it from the reader
 * would make the two refer to each other.
 */
export type PersonalStudyPlanCustomizeRequest = {
  clientRequestId: string;
  confirmed: true;
  goal: PersonalStudyPlanGoalInput;
  profile: PersonalStudyPlanProfileInput;
};
export type PersonalStudyPlanProfileUpdateRequest = ReturnType<typeof parseProfileUpdate>;
export type PersonalStudyPlanPersonalizeRequest = ReturnType<typeof parsePersonalize>;
export type PersonalStudyPlanActionCompleteRequest = ReturnType<typeof parseActionComplete>;
export type PersonalStudyPlanCustomizeResponse = ReturnType<typeof parseCustomizeAnswer>;
export type PersonalStudyPlanMutationResponse = ReturnType<typeof parseMutation>;
export type PersonalStudyPlanActionCompleteResponse = ReturnType<typeof parseActionCompleteAnswer>;

/**
 * Binds the shared error class once; a caller supplies only the root name that starts the
 * sentences.
 */
const planContract = <T>(root: string, reader: Reader<T>) =>
  sentenceContract(root, reader, PersonalStudyPlanValidationError);

export const parsePersonalStudyPlanSetupOptionsResponse = planContract(
  'personalStudyPlanSetupOptions',
  parseSetupOptions,
);
export const parsePersonalStudyPlanNotFoundResponse = planContract('personalStudyPlanNotFound', parseNotFound);
export const parsePersonalStudyPlanCustomizeRequest = planContract('customizePlan', parseCustomizeRequest);
export const parsePersonalStudyPlanProfileUpdateRequest = planContract('updatePlanProfile', parseProfileUpdate);
export const parsePersonalStudyPlanPersonalizeRequest = planContract('personalizePlan', parsePersonalize);
export const parsePersonalStudyPlanActionCompleteRequest = planContract('completePlanAction', parseActionComplete);
export const parsePersonalStudyPlanCustomizeResponse = planContract('customizePlanResponse', parseCustomizeAnswer);
export const parsePersonalStudyPlanMutationResponse = planContract('planMutationResponse', parseMutation);
export const parsePersonalStudyPlanActionCompleteResponse = planContract(
  'completePlanActionResponse',
  parseActionCompleteAnswer,
);
