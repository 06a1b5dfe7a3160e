/*
 * Works out what a user should practise next for the primary goal. Each subject of the goal gets
 * its mastery, `adviceFor` turns that into a kind of advice with a base priority, and `ranked`
 * sorts them. `next` then removes what the user dismissed today, keeps the first few and attaches
 * the latest evidence. `choose` records the user's reaction, which the following `next` respects.
 */
import type { LearningGoal } from '@/contracts/learning/goals';
import type {
  LearningPrescription,
  LearningRecommendation,
  LearningRecommendationGoal,
  LearningRecommendationSet,
} from '@/contracts/learning/recommendation';
import { buildLearningActionQuickLink } from '@/contracts/learningActionLink';
import { cnDayKey, dayKeyDifference } from '@/core/days';
import { sha256Hex } from '@/core/sha256';
import type { Db } from '../database';
import { createGoals } from './goals';
import { createMastery, MASTERY_MODEL, type Mastery } from './mastery';
import { findProgram, type KnowledgeNode, nodesIn } from './programs';

const MOST = 3;
/** So much evidence, and still weak: more of the same does not help. */
const PLATEAU = 20;

type Advice = Pick<LearningRecommendation, 'kind' | 'priorityScore' | 'explanation'> & {
  reason: LearningRecommendation['reasonCodes'][number];
  prescription: Partial<LearningPrescription>;
};

/**
 * The base of each prescription. The advice for a subject lists only what differs, and `ranked`
 * lays it over these values.
 */
const FIRST_TASK: LearningPrescription = {
  durationMinutes: 15,
  questionTarget: 10,
  weaknessType: 'insufficient_evidence',
  diagnosticConfidence: 'low',
  strategy: 'foundation_practice',
  plateauDetected: false,
  requiresRetest: true,
  retestQuestionTarget: 3,
  difficulty: 'medium',
};

/** What to do about a subject, and how pressing that is. */
function adviceFor({ name }: KnowledgeNode, { status, score, evidenceCount, stale }: Mastery): Advice {
  // The order of the checks decides: a subject that is both weak and stale gets the advice for
  // weak ones, and only a stable subject with fresh evidence reaches the end.
  if (status === 'no_evidence') {
    return {
      kind: 'start_foundation',
      priorityScore: 50,
      reason: 'no_evidence',
      explanation: `${name}还没有作答记录。先做一组短练习，才知道该从哪里开始。`,
      prescription: {},
    };
  }
  if (status === 'weak') {
    // A weak subject with 19 results gets targeted practice, with 20 it gets easier questions
    // instead.
    const plateauDetected = evidenceCount >= PLATEAU;
    return {
      kind: 'recover_weakness',
      priorityScore: 90,
      reason: 'weak_mastery',
      explanation: `最近在${name}里错得比较多（掌握 ${score}），先把这里补上，收获最大。`,
      prescription: plateauDetected
        ? { weaknessType: 'concept_gap', strategy: 'easier_practice', difficulty: 'easy', plateauDetected }
        : { weaknessType: 'concept_gap', strategy: 'targeted_practice' },
    };
  }
  // Applies to `learning` and `stable` subjects alike. The session is short, as it only has to
  // show what is still remembered.
  if (stale) {
    return {
      kind: 'refresh_stale',
      priorityScore: 75,
      reason: 'stale_evidence',
      explanation: `${name}有一阵子没练了，用几道题看看还记得多少。`,
      prescription: {
        durationMinutes: 5,
        questionTarget: 3,
        weaknessType: 'memory_decay',
        strategy: 'maintenance_review',
      },
    };
  }
  if (status === 'learning') {
    return {
      kind: 'continue_learning',
      priorityScore: 60,
      reason: 'learning_in_progress',
      explanation: `${name}正在学，再练一组，掌握情况会更清楚。`,
      prescription: { durationMinutes: 10, questionTarget: 6, strategy: 'targeted_practice' },
    };
  }
  return {
    kind: 'maintain_mastery',
    priorityScore: 10,
    reason: 'stable_maintenance',
    explanation: `${name}掌握得比较稳，偶尔做几道题保持手感就好。`,
    prescription: {
      durationMinutes: 5,
      questionTarget: 3,
      weaknessType: 'stable_maintenance',
      strategy: 'maintenance_review',
    },
  };
}

/**
 * Up to 4 results are `low`, 5 to 19 `medium`, 20 and more `high`.
 */
const confidenceOf = (count: number): LearningPrescription['diagnosticConfidence'] =>
  count < 5 ? 'low' : count < PLATEAU ? 'medium' : 'high';

/** The practice that a recommendation stands for, as a link that plans and tasks can hold. */
export function practiceLinkFor({ id, node, suggestedActivity, prescription }: LearningRecommendation): string | null {
  const program = findProgram(suggestedActivity.programId);
  // A recommendation whose program is no longer in the catalog has no link, so callers must expect
  // null.
  if (!program) return null;
  const { durationMinutes, questionTarget, retestQuestionTarget, difficulty } = prescription;
  return buildLearningActionQuickLink({
    version: 2,
    activityType: suggestedActivity.type,
    programId: program.id,
    knowledgeNodeId: node.id,
    nodeName: node.name,
    examType: program.examType,
    subject: node.name,
    knowledgeCardId: null,
    recommendationId: id,
    durationMinutes,
    questionTarget,
    retestQuestionTarget,
    difficulty,
  });
}

/**
 * One choice per recommendation. The id contains the day, so a row stops having an effect on the
 * next day without being deleted.
 */
export const adviceTables = `CREATE TABLE learning_advice_choices (
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    recommendation_id TEXT NOT NULL,
    action TEXT NOT NULL,
    at INTEGER NOT NULL,
    PRIMARY KEY (user_id, recommendation_id)
  ) WITHOUT ROWID;`;

/** What to learn next for the primary goal, ranked by rules from the evidence alone. */
export function createRecommendations(db: Db, now: () => number) {
  const goals = createGoals(db, now);
  const mastery = createMastery(db, now);
  // A later choice replaces the earlier one, so any other action after `dismissed` lets the
  // recommendation appear again.
  const choose = db.prepare('INSERT OR REPLACE INTO learning_advice_choices VALUES (?, ?, ?, ?)');
  const dismissed = db
    .prepare("SELECT recommendation_id FROM learning_advice_choices WHERE user_id = ? AND action = 'dismissed'")
    .pluck();

  /** All subjects of a goal, the most pressing first. `weak` are those the user worries about. */
  function ranked(userId: string, goal: LearningGoal, weak: readonly string[] = []): LearningRecommendation[] {
    // Loaded once for the whole ranking rather than once per subject.
    const masteryOf = mastery.of(userId);
    const today = cnDayKey(now());
    // Sorting is stable, so subjects of equal priority stay in the order of the program.
    // `eventIds` is left empty here and filled in by `next`, which saves a query for each subject
    // that is not shown.
    return nodesIn(goal.scope)
      .map((node) => {
        const known = masteryOf(node);
        // The 8 points for a subject the user worries about are less than any gap between two
        // kinds of advice, which are 10, 50, 60, 75 and 90. A `learning` subject rises from 60 to
        // 68 and still comes after a stale one at 75. The worry thus only decides among subjects
        // of the same kind.
        const { reason, prescription, priorityScore, ...advice } = adviceFor(node, known);
        const { status, score, confidence, evidenceCount, lastEvidenceAt, stale } = known;
        const diagnosticConfidence = confidenceOf(evidenceCount);
        return {
          ...advice,
          // Another day asks anew, also for what was put aside.
          id: `next-${sha256Hex([goal.id, node.id, today].join('\n')).slice(0, 32)}`,
          rank: 0,
          priorityScore: priorityScore + (weak.includes(node.id) ? 8 : 0),
          node: { ...node, type: 'curriculum_subject' as const },
          reasonCodes: ['goal_aligned' as const, reason],
          evidence: {
            masteryStatus: status,
            masteryScore: score,
            confidence,
            evidenceCount,
            lastEvidenceAt,
            stale,
            eventIds: [] as string[],
          },
          prescription: { ...FIRST_TASK, diagnosticConfidence, ...prescription },
          suggestedActivity: {
            type: 'practice_questions' as const,
            programId: goal.scope.programId,
            knowledgeNodeId: node.id,
          },
        };
      })
      .sort((one, other) => other.priorityScore - one.priorityScore)
      .map((item, index) => ({ ...item, rank: index + 1 }));
  }

  // Days are counted between calendar days, not in hours, and the result is negative once the
  // target day has passed.
  function goalFor({ id, title, targetDate, updatedAt, scope }: LearningGoal): LearningRecommendationGoal {
    return {
      source: 'learning_goal',
      sourceId: id,
      title,
      targetDate,
      daysRemaining: targetDate === null ? null : dayKeyDifference(cnDayKey(now()), targetDate),
      updatedAt,
      legacyExamType: null,
      programId: scope.programId,
      domainId: scope.domainId,
      knowledgeNodeIds: scope.knowledgeNodeIds,
    };
  }

  return {
    ranked,
    next(userId: string, weak: readonly string[]): LearningRecommendationSet {
      const answer = {
        contractVersion: 3,
        modelVersion: 'next-step-rules-1',
        masteryModelVersion: MASTERY_MODEL,
        generatedAt: now(),
      };
      // `state` tells the two empty cases apart: there are open goals but none is primary, or
      // there is no open goal at all.
      const nothing = { goal: null, recommendations: [] };
      const primary = goals.primaryOf(userId);
      if (!primary) {
        return { ...answer, state: goals.hasOpen(userId) ? 'no_primary_goal' : 'no_explicit_goal', ...nothing };
      }
      const goal = goalFor(primary);
      // A goal without a date counts as 0 and so does not expire. On the target day itself the
      // difference is 0 too, and advice is still given.
      if ((goal.daysRemaining ?? 0) < 0) return { ...answer, state: 'goal_expired', goal, recommendations: [] };
      const putAside = new Set(dismissed.all(userId));
      // Dismissed items go before the cut, so the next subject moves up into the free place. Ranks
      // are then numbered again, or there would be gaps: with the first one dismissed, the old
      // ranks 2, 3 and 4 become 1, 2 and 3.
      const recommendations = ranked(userId, primary, weak)
        .filter(({ id }) => !putAside.has(id))
        .slice(0, MOST)
        .map((item, index) => ({
          ...item,
          rank: index + 1,
          evidence: { ...item.evidence, eventIds: mastery.latestEvents(userId, item.node) },
        }));
      // `no_candidates` means that the goal has no known subjects or that all of them were
      // dismissed today.
      return { ...answer, state: recommendations.length > 0 ? 'ready' : 'no_candidates', goal, recommendations };
    },
    choose: (userId: string, id: string, action: string) => choose.run(userId, id, action, now()),
  };
}
