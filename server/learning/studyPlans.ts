/*
 * Builds a learner's study plan for a goal: phases up to the target date, a weight for each
 * subject, milestones, and a short list of steps for today. The tables keep the learner's profile,
 * an optional model-written wording and the steps of the latest day, while build derives the rest
 * from mastery evidence. Reading a plan can also write, since build calls dayFor, which stores a
 * new snapshot once the day, the goal's scope or the plan version differs. customize and update
 * raise that version first and then read the plan back through the same path.
 */
import type { LearningGoal } from '@/contracts/learning/goals';
import type { LearningRecommendation } from '@/contracts/learning/recommendation';
import {
  evidenceSufficiencyOf,
  PERSONAL_STUDY_PLAN_MAX_ACTIONS,
  type PersonalStudyPlan,
  type PersonalStudyPlanAction,
  type PersonalStudyPlanPhase,
  type PersonalStudyPlanSubject,
} from '@/contracts/learning/studyPlan';
import type { PersonalStudyPlanProfileInput } from '@/contracts/learning/studyPlanRequests';
import { cnDayKey, dayKeyDifference } from '@/core/days';
import { sha256Hex } from '@/core/sha256';
import type { Db } from '../database';
import { ApiFailure } from '../errors';
import { createCoachFollow } from './coachFollow';
import { createGoals } from './goals';
import { createMastery } from './mastery';
import { nodesIn } from './programs';
import { createRecommendations, practiceLinkFor } from './recommendations';
import { createReviews, dueIn } from './reviews';

/**
 * The key of study_plan_days leaves out the day, so a goal has one snapshot at a time. Deletes
 * cascade from goal to plan to snapshot. The inserts below give their values by position, so the
 * order of the columns matters.
 */
export const planTables = `CREATE TABLE study_plans (
    user_id TEXT NOT NULL,
    goal_id TEXT NOT NULL,
    version INTEGER NOT NULL,
    profile TEXT NOT NULL,
    wording TEXT,
    created_at INTEGER NOT NULL,
    updated_at INTEGER NOT NULL,
    PRIMARY KEY (user_id, goal_id),
    FOREIGN KEY (user_id, goal_id) REFERENCES learning_goals ON DELETE CASCADE
  ) WITHOUT ROWID;
  CREATE TABLE study_plan_days (
    user_id TEXT NOT NULL,
    goal_id TEXT NOT NULL,
    day TEXT NOT NULL,
    revision INTEGER NOT NULL,
    digest TEXT NOT NULL,
    actions TEXT NOT NULL,
    since INTEGER NOT NULL,
    PRIMARY KEY (user_id, goal_id),
    FOREIGN KEY (user_id, goal_id) REFERENCES study_plans ON DELETE CASCADE
  ) WITHOUT ROWID;`;

/**
 * profile and wording hold JSON text. created_at is also the day from which the phases are
 * counted.
 */
type Row = {
  version: number;
  profile: string;
  wording: string | null;
  created_at: number;
  updated_at: number;
};
/**
 * The source is left out because build sets it, according to whose words it ends up using.
 */
type Wording = Omit<PersonalStudyPlan['personalization'], 'source'>;
/** A model's words speak of the goal, the phase and the day that they were written for. */
type Told = { state: string; wording: Wording };
/**
 * Joins the parts into a key such as "3 foundation 2 pending". When one part changes, for instance
 * because the last step of today gets done, the stored words no longer match and build falls back
 * to its own.
 */
const stateOf = ({ goal, currentPhaseId, today }: PersonalStudyPlan) =>
  [goal.version, currentPhaseId, today.snapshotRevision, today.state].join(' ');
/** `needed` results of the right kind, after the action was set, complete it. */
type DayAction = Omit<PersonalStudyPlanAction, 'status'> & { needed: number; subject: string | null };
/**
 * Evidence counts towards the actions from `since` on. The revision rises by one with each new
 * snapshot of the goal, and the digest tells whether the snapshot still fits.
 */
type Day = { day: string; revision: number; digest: string; actions: DayAction[]; since: number };
type PhaseKind = PersonalStudyPlanPhase['kind'];

/** With the words that the contract gives this answer; without them the app takes the server for an old one. */
export const planNotFound = () => {
  const error = '还没有为这个目标定制学习计划。';
  const code = 'personal_study_plan_not_found';
  return new ApiFailure(404, error, code, { exactBody: { contractVersion: 1, error, code } });
};
/**
 * The default 409 is for requests that clash with the present state of the plan; other cases pass
 * their own status.
 */
const planRefusal = (code: string, message: string, status = 409) =>
  new ApiFailure(status, message, `personal_study_plan_${code}`);

const DAY_MS = 24 * 60 * 60_000;

// ── The way to the date ──────────────────────────────────────────────────────────────────────────────────────────────

/** How the time is shared out, by where the learner starts. */
const SHARES = {
  starting: { foundation: 0.5, reinforcement: 0.3, sprint: 0.2 },
  foundation: { foundation: 0.35, reinforcement: 0.4, sprint: 0.25 },
  reinforcing: { foundation: 0.2, reinforcement: 0.5, sprint: 0.3 },
};
/**
 * The title goes into the phase itself, while the intro is shown for the current phase alone.
 */
const PHASES: Record<PhaseKind, { title: string; intro: string }> = {
  foundation: { title: '把每个科目走一遍', intro: '先给每个科目留下第一批作答，看清起点，再决定往哪里用力。' },
  reinforcement: { title: '把薄弱处练稳', intro: '围着错得多的科目练，旧的错题按时回来复习。' },
  sprint: { title: '保持手感，查漏补缺', intro: '少量多次地复测，只补还不稳的地方，不再铺新摊子。' },
};
/** In less time than that there is nothing to divide. */
const SHORTEST_PHASE = 7;

/**
 * A day key without a time is parsed as UTC and written back as UTC, so adding whole days can't
 * slip over a clock change.
 */
const dayAfter = (day: string, days: number) => new Date(Date.parse(day) + days * DAY_MS).toISOString().slice(0, 10);

/**
 * Cuts the days from start to target into phases that follow each other without gap or overlap.
 * With 100 days and level `starting`, foundation gets days 1 to 50, reinforcement 51 to 80 and
 * sprint 81 to 100.
 */
export function phasesOf(
  start: string,
  target: string,
  level: keyof typeof SHARES,
  today: string,
): PersonalStudyPlanPhase[] {
  // Both ends count, so a target on the starting day makes one day. A target before the start is
  // also treated as one day, which keeps the divisions below meaningful.
  const days = Math.max(1, dayKeyDifference(start, target) + 1);
  // Three phases need 35 days and two need 14; anything shorter is all sprint.
  const kinds: PhaseKind[] =
    days >= SHORTEST_PHASE * 5
      ? ['foundation', 'reinforcement', 'sprint']
      : days >= SHORTEST_PHASE * 2
        ? ['foundation', 'sprint']
        : ['sprint'];
  // The shares of the chosen kinds are scaled to add up to one. For `starting` with 20 days,
  // foundation and sprint share 0.7, so foundation gets 0.5 / 0.7 of the time, which rounds to 14
  // days, and sprint the other 6.
  const total = kinds.reduce((sum, kind) => sum + SHARES[level][kind], 0);
  let used = 0;
  let share = 0;
  return kinds.map((kind, index) => {
    share += SHARES[level][kind] / total;
    // The running share is rounded, not the length of each phase, so rounding errors don't pile
    // up. The last phase ends exactly at `days`, whatever the floating-point sum came to.
    const until = index === kinds.length - 1 ? days : Math.round(days * share);
    const startDate = dayAfter(start, used);
    // `until` is exclusive, the end date inclusive; the next phase starts at `until`.
    const endDate = dayAfter(start, until - 1);
    used = until;
    // Day keys sort as text in the order of time. Once the target date is past, all phases are
    // completed and none is current.
    const status = today > endDate ? 'completed' : today < startDate ? 'upcoming' : 'current';
    return { id: kind, kind, title: PHASES[kind].title, startDate, endDate, status };
  });
}

/** Milestones are reached by evidence, never by the calendar. */
function milestonesOf(phases: PersonalStudyPlanPhase[], subjects: PersonalStudyPlanSubject[]) {
  // `every` holds for an empty list, so without the length check a goal without subjects would
  // reach all its milestones at once.
  const all = (holds: (subject: PersonalStudyPlanSubject) => boolean) => subjects.length > 0 && subjects.every(holds);
  // The middle milestone also asks for five answers in each subject, because a subject with hardly
  // any evidence may not be rated weak yet.
  const reached: Record<PhaseKind, [title: string, done: boolean]> = {
    foundation: ['每个科目都有第一批作答', all(({ evidenceCount }) => evidenceCount > 0)],
    reinforcement: [
      '没有薄弱科目',
      all(({ evidenceCount, masteryStatus }) => evidenceCount >= 5 && masteryStatus !== 'weak'),
    ],
    sprint: ['每个科目都稳定掌握', all(({ masteryStatus, stale }) => masteryStatus === 'stable' && !stale)],
  };
  return phases.map(({ id, kind, status }) => {
    const [title, done] = reached[kind];
    // A milestone that was missed when its phase ended stays `current`, so it can still be reached
    // later.
    const ahead = status === 'upcoming' ? ('upcoming' as const) : ('current' as const);
    return { id: `${id}-reached`, phaseId: id, title, status: done ? ('completed' as const) : ahead };
  });
}

/** Where the next weeks go: to what is furthest from being known. */
function withWeights(subjects: Omit<PersonalStudyPlanSubject, 'weightPercent'>[]): PersonalStudyPlanSubject[] {
  // Counting from 105 leaves a need of 5 at full progress, so a mastered subject keeps a small
  // weight and the total isn't zero. A subject at 0 percent that the learner marked as weak needs
  // 157.5 and an unmarked one at 50 percent needs 55, which gives weights of 74 and 26.
  const needOf = ({ progressPercent, selfReportedPriority }: (typeof subjects)[number]) =>
    (105 - progressPercent) * (selfReportedPriority ? 1.5 : 1);
  const total = subjects.reduce((sum, subject) => sum + needOf(subject), 0);
  // Each weight is rounded by itself, so the sum can miss 100: three equal subjects get 33 each.
  return subjects.map((subject) => ({ ...subject, weightPercent: Math.round((100 * needOf(subject)) / total) }));
}

/**
 * An empty list gives 0 where the division would give NaN.
 */
const mean = (values: number[]) =>
  values.length > 0 ? values.reduce((sum, value) => sum + value, 0) / values.length : 0;

// ── Today ────────────────────────────────────────────────────────────────────────────────────────────────────────────

const NO_EVIDENCE = { masteryStatus: 'no_evidence', masteryScore: null, confidence: 0, evidenceCount: 0 } as const;
const REVIEW_MINUTES = 5;
/**
 * Caps what completes a review step: 12 due items ask for 5 results, 3 due items for 3.
 */
const MOST_REVIEWS_ASKED = 5;

/**
 * Turns a recommendation into a required step. The node's name is kept as `subject`, because
 * completedAt finds the answers by the subject in the evidence. Half the questions, rounded up,
 * complete the step: 10 ask for 5 results, 5 for 3.
 */
function practiceOf(recommendation: LearningRecommendation): DayAction {
  const { id, node, prescription, evidence, explanation } = recommendation;
  const { masteryStatus, masteryScore, confidence, evidenceCount, stale } = evidence;
  const { questionTarget, durationMinutes } = prescription;
  return {
    id: `practice-${id}`,
    kind: 'practice_questions',
    title: `${node.name} · ${questionTarget} 题短练习`,
    description: explanation,
    durationMinutes,
    required: true,
    deepLink: practiceLinkFor(recommendation),
    recommendationId: id,
    knowledgeNodeId: node.id,
    evidence: { masteryStatus, masteryScore, confidence, evidenceCount, stale, reviewDueCount: 0 },
    // A subject may have fewer fresh questions than were asked for.
    needed: Math.ceil(questionTarget / 2),
    subject: node.name,
  };
}

/**
 * Expects at least one due item. The kind doubles as the id, which stays unique because actionsFor
 * adds at most one step of each review kind.
 */
function reviewOf(kind: 'wrong_question_review' | 'memory_review', due: number): DayAction {
  const what = kind === 'wrong_question_review' ? ['错题', '道错题'] : ['记忆卡片', '张卡片'];
  return {
    id: kind,
    kind,
    title: `复习到期的${what[0]}`,
    description: `有 ${due} ${what[1]}到了该复习的时候，趁还没忘先过一遍。`,
    durationMinutes: REVIEW_MINUTES,
    required: false,
    deepLink: null,
    recommendationId: null,
    knowledgeNodeId: null,
    evidence: { ...NO_EVIDENCE, stale: false, reviewDueCount: due },
    needed: Math.min(due, MOST_REVIEWS_ASKED),
    subject: null,
  };
}

/**
 * Which evidence counts for a review step. Mind the names: the source `memory_review` belongs to
 * wrong questions, while the step `memory_review` is completed by `memory_card_review`. These
 * strings go straight into the SQL, so they must stay constants.
 */
const SOURCES: Partial<Record<PersonalStudyPlanAction['kind'], string>> = {
  wrong_question_review: "source_kind = 'memory_review'",
  memory_review: "source_kind = 'memory_card_review'",
};
/**
 * Used for the kinds that have no entry in SOURCES. It compares with the step's subject, so a step
 * whose subject is null would find nothing.
 */
const PRACTICE = "source_kind IN ('exam_answer', 'memorize_answer') AND subject = @subject";

/** The plan for a goal: its answers are kept, and everything else is worked out anew from the evidence at each look. */
export function createStudyPlans(db: Db, now: () => number) {
  const goals = createGoals(db, now);
  const mastery = createMastery(db, now);
  const recommendations = createRecommendations(db, now);
  const reviews = createReviews(db, now);
  const follow = createCoachFollow(db, now);
  const one = db.prepare('SELECT * FROM study_plans WHERE user_id = ? AND goal_id = ?');
  // Serves both the first profile and later ones. On conflict the version goes up, for instance
  // from 1 to 2, and the model's words are dropped because they were written for the old profile.
  // created_at stays, so the phases keep their starting day.
  const put = db.prepare(
    `INSERT INTO study_plans VALUES (@userId, @goalId, 1, @profile, NULL, @at, @at)
     ON CONFLICT DO UPDATE SET version = version + 1, profile = @profile, wording = NULL, updated_at = @at`,
  );
  const word = db.prepare('UPDATE study_plans SET wording = ? WHERE user_id = ? AND goal_id = ?');
  const dayOf = db.prepare('SELECT * FROM study_plan_days WHERE user_id = ? AND goal_id = ?');
  // Replaces the goal's former snapshot, so the steps of earlier days aren't kept.
  const putDay = db.prepare(
    'INSERT OR REPLACE INTO study_plan_days VALUES (@userId, @goalId, @day, @revision, @digest, @actions, @since)',
  );
  // Skips needed - 1 matching rows and takes the next. With 5 needed, it returns the time of the
  // fifth result since the step was set, or no row when there are fewer.
  const resultsOf = (kind: DayAction['kind']) =>
    db
      .prepare(
        `SELECT occurred_at FROM learning_evidence WHERE user_id = @userId AND occurred_at >= @since
           AND ${SOURCES[kind] ?? PRACTICE} ORDER BY id LIMIT 1 OFFSET @needed - 1`,
      )
      .pluck();
  // Prepared once per kind, so completedAt can pick the statement by the kind of the action.
  const results = {
    wrong_question_review: resultsOf('wrong_question_review'),
    memory_review: resultsOf('memory_review'),
    practice_questions: resultsOf('practice_questions'),
    knowledge_review: resultsOf('knowledge_review'),
  };

  // Gives the time of the result that completed the step, or null while there are too few. Nothing
  // is stored about completion; it follows from the evidence at each call.
  function completedAt(userId: string, { since }: Day, { kind, needed, subject }: DayAction): number | null {
    return (results[kind].get({ userId, since, needed, subject }) as number | undefined) ?? null;
  }

  const rowOf = (userId: string, goalId: string) => one.get(userId, goalId) as Row | undefined;
  const profileIn = ({ profile }: Row): PersonalStudyPlanProfileInput => JSON.parse(profile);

  /** As many steps as the day has time for: practice first, then what is due for review. */
  function actionsFor(userId: string, goal: LearningGoal, profile: PersonalStudyPlanProfileInput): DayAction[] {
    const ranked = recommendations.ranked(userId, goal, profile.weakSubjectNodeIds);
    // The best recommendation is set apart so that the reviews can come between it and the others.
    const [first, ...others] = ranked.slice(0, PERSONAL_STUDY_PLAN_MAX_ACTIONS).map(practiceOf);
    const waiting = reviews.waiting(userId);
    const wrong = dueIn(waiting, 'wrong_question');
    // Whatever is due and isn't a wrong question counts as a card.
    const cards = dueIn(waiting) - wrong;
    // The order is the priority, since time is given out from the front. `first` is undefined when
    // nothing was recommended.
    const wished = [
      first,
      wrong > 0 ? reviewOf('wrong_question_review', wrong) : undefined,
      cards > 0 ? reviewOf('memory_review', cards) : undefined,
      ...others,
    ];
    const actions: DayAction[] = [];
    let minutes = 0;
    for (const action of wished) {
      if (!action || actions.length === PERSONAL_STUDY_PLAN_MAX_ACTIONS) continue;
      // A step that doesn't fit is passed over, but a shorter one after it can still get in. With
      // 20 minutes a day, a practice of 12 and a review of 5 fit, a second review would make 22
      // and is left out. The list may end up empty.
      if (minutes + action.durationMinutes > profile.dailyMinutes) continue;
      actions.push(action);
      minutes += action.durationMinutes;
    }
    return actions;
  }

  /** The steps of a day stay as they were first shown, unless the goal or the plan was changed. */
  function dayFor(userId: string, goal: LearningGoal, row: Row): Day {
    const day = cnDayKey(now());
    const scope = [goal.scope.kind, ...goal.scope.knowledgeNodeIds, goal.scope.programId];
    // Title and target date are not part of the digest, so changing them leaves today's steps
    // alone. A new day, another scope or a higher plan version gives a new digest.
    const digest = sha256Hex(JSON.stringify([day, scope, row.version])).slice(0, 32);
    const kept = dayOf.get(userId, goal.id) as (Omit<Day, 'actions'> & { actions: string }) | undefined;
    // The stored steps are returned without asking for recommendations again, so answering
    // questions doesn't reshuffle the day.
    if (kept?.digest === digest) return { ...kept, actions: JSON.parse(kept.actions) };
    const isToday = kept?.day === day;
    // The first snapshot has revision 1. On a new day `since` is the moment of the first look, so
    // results from before it don't count.
    const next: Day = {
      day,
      revision: (kept?.revision ?? 0) + 1,
      digest,
      actions: actionsFor(userId, goal, profileIn(row)),
      // What was done today counts for the changed plan as well.
      since: isToday ? kept.since : now(),
    };
    // Stored before it is returned, so the next look finds the same digest and gets these steps
    // back.
    putDay.run({ ...next, userId, goalId: goal.id, actions: JSON.stringify(next.actions) });
    return next;
  }

  // ── The whole plan ─────────────────────────────────────────────────────────────────────────────────────────────────

  function build(userId: string, goal: LearningGoal, row: Row): PersonalStudyPlan {
    const { id, version, title, scope } = goal;
    const targetDate = goal.targetDate as string;
    const today = cnDayKey(now());
    const profile = profileIn(row);
    const nodes = nodesIn(scope);
    // The profile may name subjects that a changed scope no longer contains. They are left out of
    // the answer but stay in the stored profile.
    const weakSubjectNodeIds = profile.weakSubjectNodeIds.filter((weak) => nodes.some((node) => node.id === weak));
    const masteryOf = mastery.of(userId);
    // Weights depend on the total need, so they are added after all the subjects are known.
    const subjects = withWeights(
      nodes.map((node) => {
        const { status, score, confidence, evidenceCount, stale, progress } = masteryOf(node);
        return {
          nodeId: node.id,
          name: node.name,
          masteryStatus: status,
          masteryScore: score,
          confidence,
          evidenceCount,
          stale,
          progressPercent: progress,
          evidenceSufficiency: evidenceSufficiencyOf(evidenceCount),
          selfReportedPriority: weakSubjectNodeIds.includes(node.id),
        };
      }),
    );
    const evidenceCount = subjects.reduce((sum, subject) => sum + subject.evidenceCount, 0);
    // The start is fixed, but the target is read from the goal as it is now, so moving the date
    // cuts the phases anew.
    const phases = phasesOf(cnDayKey(row.created_at), targetDate, profile.foundationLevel, today);
    const current = phases.find(({ status }) => status === 'current') ?? null;
    const daysRemaining = dayKeyDifference(today, targetDate);
    // On the target date itself the difference is 0, and the plan is still running.
    const isOver = daysRemaining < 0;
    // After the date no snapshot is made or stored, and today's state becomes `unavailable`.
    const day = isOver ? null : dayFor(userId, goal, row);
    // `needed` and `subject` serve the counting of results and are taken out of what the app
    // receives.
    const actions = (day?.actions ?? []).map(({ needed, subject, ...action }): PersonalStudyPlanAction => {
      const done = day && completedAt(userId, day, { ...action, needed, subject }) !== null;
      return { ...action, status: done ? 'completed' : 'pending' };
    });
    // A day without steps is not a finished day; it stays `pending`.
    const allDone = actions.length > 0 && actions.every(({ status }) => status === 'completed');
    const wording: Wording = {
      planTitle: isOver
        ? `${title.slice(0, 80)} · 目标日期已到`
        : `${title.slice(0, 80)} · 每天 ${profile.dailyMinutes} 分钟`,
      phaseIntro: current ? PHASES[current.kind].intro : '目标日期已经过去。改一个新日期，珀珀会重新安排路线。',
      todayEncouragement: allDone ? '今天该做的都做完了，好好休息。' : '先做第一步就好，做完再看下一步。',
    };
    // The plan revision changes with the goal, the profile, the amount of evidence or the day's
    // snapshot, but not with the time of the request or the model's words. Coverage is the share
    // of subjects with any evidence, so 3 of 4 give 75.
    const plan: PersonalStudyPlan = {
      contractVersion: 1,
      state: isOver ? 'target_reached' : 'ready',
      planRevision: sha256Hex(JSON.stringify([version, row.version, evidenceCount, day?.revision])).slice(0, 32),
      generatedAt: now(),
      daysRemaining,
      goal: {
        id,
        version,
        title,
        targetDate,
        scopeKind: scope.kind,
        domainId: scope.domainId,
        programId: scope.programId,
        knowledgeNodeIds: scope.knowledgeNodeIds,
      },
      profile: {
        goalId: id,
        version: row.version,
        dailyMinutes: profile.dailyMinutes,
        foundationLevel: profile.foundationLevel,
        weakSubjectNodeIds,
        customizationCompletedAt: row.created_at,
        updatedAt: row.updated_at,
      },
      personalization: { source: 'deterministic', ...wording },
      baselineState: evidenceCount > 0 ? 'evidence_available' : 'building',
      overallProgress: {
        percent: Math.round(mean(subjects.map(({ progressPercent }) => progressPercent))),
        coveragePercent: Math.round(100 * mean(subjects.map((subject) => Number(subject.evidenceCount > 0)))),
        confidence: mean(subjects.map(({ confidence }) => confidence)),
        evidenceCount,
        evidenceSufficiency: evidenceSufficiencyOf(evidenceCount),
        basis: 'mastery_evidence',
      },
      subjects,
      phases,
      currentPhaseId: current?.id ?? null,
      milestones: milestonesOf(phases, subjects),
      today: {
        dayKey: today,
        state: day ? (allDone ? 'completed' : 'pending') : 'unavailable',
        snapshotRevision: day?.revision ?? null,
        planDigest: day?.digest ?? null,
        totalMinutes: actions.reduce((sum, { durationMinutes }) => sum + durationMinutes, 0),
        actions,
      },
      reminder: follow.reminderIn(userId),
    };
    // The plan has to be complete before this check, since the key is made from it. Words that no
    // longer match are ignored here, not deleted.
    const told: Told | null = row.wording && JSON.parse(row.wording);
    if (told?.state !== stateOf(plan)) return plan;
    return { ...plan, personalization: { source: 'mipo_ai', ...told.wording } };
  }

  // The row is looked up before the goal, so a missing plan gets its own answer first.
  function of(userId: string, goalId: string): PersonalStudyPlan {
    const row = rowOf(userId, goalId);
    if (!row) throw planNotFound();
    return build(userId, goals.find(userId, goalId), row);
  }

  const demandVersion = (holds: boolean) => {
    if (!holds) throw planRefusal('version_conflict', '计划刚刚在别处更新过，请刷新后重试。');
  };

  return {
    of,
    // Having no primary goal is answered in the same way as having no plan.
    primary(userId: string): PersonalStudyPlan {
      const goal = goals.primaryOf(userId);
      if (!goal) throw planNotFound();
      return of(userId, goal.id);
    },
    // Looks at the row alone, so asking doesn't create a snapshot for today.
    exists: (userId: string, goalId: string) => rowOf(userId, goalId) !== undefined,
    // Gives an empty list without a primary goal or a plan. The ids come as stored, not filtered
    // by the goal's present scope.
    weakIn(userId: string): string[] {
      const goal = goals.primaryOf(userId);
      const row = goal && rowOf(userId, goal.id);
      return row ? profileIn(row).weakSubjectNodeIds : [];
    },
    /** Makes the plan of a goal, or makes it anew. */
    customize(userId: string, goal: LearningGoal, profile: PersonalStudyPlanProfileInput): PersonalStudyPlan {
      if (!goal.targetDate) throw planRefusal('date_required', '先给这个目标定一个日期，才能排出计划。', 400);
      // Unlike update, this overwrites an existing plan without asking for its version.
      put.run({ userId, goalId: goal.id, profile: JSON.stringify(profile), at: now() });
      return of(userId, goal.id);
    },
    update(userId: string, goal: LearningGoal, expectedVersion: number, profile: PersonalStudyPlanProfileInput) {
      const row = rowOf(userId, goal.id);
      if (!row) throw planNotFound();
      // A client that read version 3 is refused once the row is at 4, so it can't overwrite a
      // change it hasn't seen. Nothing is awaited between this check and the write.
      demandVersion(row.version === expectedVersion);
      put.run({ userId, goalId: goal.id, profile: JSON.stringify(profile), at: now() });
      return of(userId, goal.id);
    },
    reword(userId: string, goalId: string, wording: Wording): PersonalStudyPlan {
      // The key comes from the plan as it stands at this moment, so the words last until the goal,
      // the phase or the day's state moves on.
      const told: Told = { state: stateOf(of(userId, goalId)), wording };
      word.run(JSON.stringify(told), userId, goalId);
      return of(userId, goalId);
    },
    /** Says when a step of today was completed. Only evidence completes one; asking for it does not. */
    completion(userId: string, goalId: string, actionId: string, revision: number, digest: string): number {
      const row = rowOf(userId, goalId);
      if (!row) throw planNotFound();
      // May itself store a new snapshot. A request with yesterday's revision and digest then fails
      // the comparison below, even if a step with the same id exists today.
      const day = dayFor(userId, goals.find(userId, goalId), row);
      if (day.revision !== revision || day.digest !== digest) {
        throw planRefusal('snapshot_stale', '今日安排已经更新，请刷新后再看。');
      }
      const action = day.actions.find(({ id }) => id === actionId);
      if (!action) throw planRefusal('action_not_found', '今日安排里没有这一步，请刷新后再看。', 404);
      // The same count that build uses for the status, so the two agree on what is done.
      const at = completedAt(userId, day, action);
      if (at === null) throw planRefusal('evidence_required', '这一步还没有足够的学习记录，做完练习会自动完成。');
      return at;
    },
  };
}
