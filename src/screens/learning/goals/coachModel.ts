/*
 * Holds the coach's rules as functions without state: which goals come first, how mastery is
 * summed up, how a recommendation is worded and which practice it opens. They work on goals,
 * mastery states and recommendation sets passed in by the caller and change none of them. Where
 * several wordings could fit, the first matching check wins, so the order of the checks is part of
 * the rule.
 */
import { ApiError } from '@/api/errors';
import { userFacingErrorMessage } from '@/api/userFacingError';
import type { LearningProgram } from '@/contracts/learning/catalog';
import type { LearningGoal } from '@/contracts/learning/goals';
import type { MasteryState } from '@/contracts/learning/mastery';
import type { LearningRecommendation, LearningRecommendationSet } from '@/contracts/learning/recommendation';
import type { LearningActionQuickLink } from '@/contracts/learningActionLink';

export const LEARNING_COACH_EVIDENCE_COPY =
  '刷题、模拟考、错题复习和知识点练习会更新掌握判断；专注与计划完成会留下学习轨迹，但不会直接把知识掌握分数抬高。';
export const LEARNING_COACH_REFRESH_COPY = '完成学习后回到这里，掌握度和下一步会自动刷新；建议变化是正常的。';
export const LEARNING_BASELINE_COPY =
  '现在还没有足够的作答证据。先完成一组约 10 分钟的基础短练习，珀珀再根据真实结果调整下一步。';
export const LEARNING_GOAL_COUNT_COPY = '可以同时建多个目标；只有“主目标”最多一个。';
export const LEARNING_GOAL_PRIORITY_COPY = '1～5 只是轻重缓急，5 最优先；数字可以重复，不是目标名额。';

export const messageOf = (error: unknown) => userFacingErrorMessage(error, '网络不太顺畅，请稍后重试。');

const PLAN_NOT_FOUND = 'personal_study_plan_not_found';
/**
 * Splits 404 answers together with the function after it: this code means the plan is missing, any
 * other code on a 404 means the server has no plans at all. Other statuses match neither.
 */
export const isPersonalStudyPlanNotFound = (error: unknown) =>
  error instanceof ApiError && error.status === 404 && error.code === PLAN_NOT_FOUND;
/** A server that knows no plans has no words of its own for one that is missing. */
export const isLegacyServerWithoutPersonalStudyPlan = (error: unknown) =>
  error instanceof ApiError && error.status === 404 && error.code !== PLAN_NOT_FOUND;

// ── Goals ────────────────────────────────────────────────────────────────────────────────────────────────────────────

const closedAtOf = ({ closedAt, updatedAt }: LearningGoal) => closedAt ?? updatedAt;

/**
 * Open goals are sorted by primary, active before paused, higher priority, then latest update. An
 * active goal of priority 1 thus comes before a paused one of priority 5, unless the paused one is
 * primary. Archived goals run from the last closed, with updatedAt standing in for a missing
 * closing time. filter makes new arrays, so sorting leaves the caller's list alone.
 */
export function splitLearningGoals(goals: readonly LearningGoal[]) {
  const isOpen = ({ status }: LearningGoal) => status === 'active' || status === 'paused';
  return {
    current: goals
      .filter(isOpen)
      .sort(
        (one, other) =>
          Number(other.isPrimary) - Number(one.isPrimary) ||
          Number(other.status === 'active') - Number(one.status === 'active') ||
          other.priority - one.priority ||
          other.updatedAt - one.updatedAt,
      ),
    archived: goals.filter((goal) => !isOpen(goal)).sort((one, other) => closedAtOf(other) - closedAtOf(one)),
  };
}

/** As it was read last. A form that was opened before keeps the goal of then, whose version the server refuses. */
export const latestGoal = (goal: LearningGoal, goals: readonly LearningGoal[] | undefined) =>
  goals?.find(({ id }) => id === goal.id) ?? goal;

/**
 * Values outside 1 to 5 fall to the nearest end: 0 reads as 稍后, 3 as 优先 3/5 and 7 as 最优先.
 */
export function learningGoalPriorityLabel(priority: number): string {
  if (priority <= 1) return '稍后';
  return priority >= 5 ? '最优先' : `优先 ${priority}/5`;
}

// ── What is known ────────────────────────────────────────────────────────────────────────────────────────────────────

export function buildLearningCoachMasteryOverview(states: readonly MasteryState[]) {
  const count = (holds: (state: MasteryState) => boolean) => states.filter(holds).length;
  const channels = ['questionAnswers', 'memoryReviews', 'knowledgePractices'] as const;
  // The counts overlap and need not add up to observedNodes. A stale weak node counts as both weak
  // and stale, whereas a stale node with status stable counts only as stale. evidenceChannels is
  // between 0 and 3, one for each kind of evidence found in at least one state.
  return {
    observedNodes: states.length,
    stableNodes: count(({ status, stale }) => status === 'stable' && !stale),
    activeLearningNodes: count(({ status }) => status === 'learning'),
    weakNodes: count(({ status }) => status === 'weak'),
    staleNodes: count(({ stale }) => stale),
    evidenceCount: states.reduce((sum, { evidenceCount }) => sum + evidenceCount, 0),
    evidenceChannels: channels.filter((channel) => states.some(({ evidence }) => evidence[channel] > 0)).length,
  };
}

export type LearningCoachMasteryOverview = ReturnType<typeof buildLearningCoachMasteryOverview>;

// ── Advice ───────────────────────────────────────────────────────────────────────────────────────────────────────────

export function learningRecommendationHeadline({ evidence, prescription }: LearningRecommendation): string {
  const { masteryStatus, stale } = evidence;
  if (masteryStatus === 'no_evidence') return '先建立真实起点';
  // Comes before the check for weak, so a node that is both weak and stale is announced as due for
  // a retest.
  if (prescription.weaknessType === 'memory_decay' || stale) return '现在值得复测';
  if (prescription.plateauDetected) return '换一种方法再巩固';
  if (masteryStatus === 'weak') return '先补这处薄弱';
  return masteryStatus === 'learning' ? '继续形成稳定掌握' : '少量复习保持熟练';
}

export function learningRecommendationEvidenceLabel({ evidence }: LearningRecommendation): string {
  const { masteryStatus, masteryScore, evidenceCount } = evidence;
  if (masteryStatus === 'no_evidence') return '还没有真实作答证据';
  // Evidence may exist without a score yet; a null score is shown as 0.
  return `掌握 ${masteryScore ?? 0} · ${evidenceCount} 条证据`;
}

export function learningRecommendationOutcomeCopy({ evidence, reasonCodes }: LearningRecommendation): string {
  const { masteryStatus, evidenceCount, stale } = evidence;
  if (masteryStatus === 'no_evidence' || evidenceCount <= 0) {
    return '做完后：形成第一批真实作答证据，掌握判断和下一步会重新计算。';
  }
  // Weak is checked before stale here, the reverse of the headline. The reason codes count as
  // well, so a node with another status still gets this text when weak_mastery is among them.
  if (masteryStatus === 'weak' || reasonCodes.includes('weak_mastery')) {
    return '做完后：用本次结果复核薄弱点，下一步可能继续巩固，也可能转向更需要练的内容。';
  }
  if (stale || reasonCodes.includes('stale_evidence')) {
    return '做完后：更新这处知识的证据时间，确认现在是否仍需要优先复习。';
  }
  if (masteryStatus === 'learning' || reasonCodes.includes('learning_in_progress')) {
    return '做完后：更新当前掌握进度，并按新结果重新排序下一步。';
  }
  return '做完后：补充一次近期学习证据，确认掌握是否稳定并刷新下一步。';
}

/** Nothing at all is known yet. */
export const shouldOfferLearningBaseline = (recommendations: readonly LearningRecommendation[]) =>
  recommendations.length > 0 &&
  recommendations.every(({ evidence }) => evidence.masteryStatus === 'no_evidence' && evidence.evidenceCount === 0);

export function initialLearningBaselineRecommendation(
  set: LearningRecommendationSet | null,
  goalId: string,
): LearningRecommendation | null {
  if (!goalId || set?.state !== 'ready') return null;
  const isAbout = set.goal?.source === 'learning_goal' && set.goal.sourceId === goalId;
  // The set must be about this very goal, not one from another source with the same id. Taking the
  // first item is sound because shouldOfferLearningBaseline rejects an empty list.
  return isAbout && shouldOfferLearningBaseline(set.recommendations) ? set.recommendations[0] : null;
}

export type LearningRecommendationProgressNote = { title: string; detail: string; nodeId: string };

/**
 * From null to 40 the score is reported as established, from 40 to 55 as a change. An unchanged
 * score or one that has become null gives no text.
 */
function scoreChange(before: number | null, after: number | null): string | null {
  if (before === after || after === null) return null;
  return before === null ? `掌握分已建立为 ${after}` : `掌握分 ${before} → ${after}`;
}

/** What the latest answers have changed in the advice, in one sentence. */
export function summarizeLearningRecommendationProgress(
  previous: LearningRecommendationSet | null,
  next: LearningRecommendationSet,
): LearningRecommendationProgressNote | null {
  // Two sets are comparable only for the same goal in the same version. updatedAt is part of the
  // key, so an edit to the goal is not presented as learning progress.
  const keyOf = ({ state, goal }: LearningRecommendationSet) =>
    state === 'ready' && goal ? [goal.source, goal.sourceId, goal.programId, goal.updatedAt].join('\0') : null;
  // The null check is needed because two sets that are not ready would otherwise have equal keys.
  if (!previous || keyOf(previous) === null || keyOf(previous) !== keyOf(next)) return null;
  const changes = next.recommendations.flatMap((item) => {
    const before = previous.recommendations.find(({ node }) => node.id === item.node.id);
    if (!before) return [];
    // A drop in evidence, say from 5 to 3, counts as 0 and not as -2.
    const added = Math.max(0, item.evidence.evidenceCount - before.evidence.evidenceCount);
    const score = scoreChange(before.evidence.masteryScore, item.evidence.masteryScore);
    const rank = before.rank === item.rank ? null : `优先顺序 ${before.rank} → ${item.rank}`;
    return added > 0 || score || rank ? { item, added, score, rank } : [];
  });
  // Only the most telling change is reported: most new evidence first, then a changed score, then
  // the better rank. An item with 3 new answers beats one with 1 new answer and a new score. With
  // no changes the result is undefined.
  const [change] = changes.sort(
    (one, other) =>
      other.added - one.added ||
      Number(other.score !== null) - Number(one.score !== null) ||
      one.item.rank - other.item.rank,
  );
  if (change) {
    const { item, added, score, rank } = change;
    // At least one part is left, as items without any change were dropped above. With 2 new pieces
    // of evidence, the same score and a move from rank 3 to 1, the sentence names the evidence and
    // the ranks.
    const parts = [added > 0 ? `新增 ${added} 条学习证据` : null, score, rank].filter(Boolean);
    return {
      title: '学习路线已按最新进度更新',
      detail: `“${item.node.name}”${parts.join('，')}。`,
      nodeId: item.node.id,
    };
  }
  // Reached when no node found in both sets has changed. The top can still differ, for example
  // when the first node has left the list and a new one has taken rank 1 while the others kept
  // theirs.
  const [from, to] = [previous.recommendations.at(0), next.recommendations.at(0)];
  if (!from || !to || from.node.id === to.node.id) return null;
  const detail = `已从“${from.node.name}”调整为“${to.node.name}”，列表按最新学习证据重新排序。`;
  return { title: '下一步优先项已调整', detail, nodeId: to.node.id };
}

/** The practice that the learning tab opens for a piece of advice; null when the catalogue has its subject no longer. */
export function learningActionForRecommendation(
  { id, node, prescription, suggestedActivity }: LearningRecommendation,
  programs: readonly LearningProgram[],
): LearningActionQuickLink | null {
  const program = programs.find((one) => one.id === suggestedActivity.programId);
  // The subject is matched by its exact name across all units, not by id, so a renamed subject is
  // not found and the recommendation yields no link.
  const subject = program?.curriculum.snapshot.units
    .flatMap(({ subjects }) => subjects)
    .find((name) => name === node.name);
  // A program without a legacyExamType gives null as well, because the link has to carry one.
  if (!program?.legacyExamType || !subject) return null;
  const { durationMinutes, questionTarget, retestQuestionTarget, difficulty } = prescription;
  return {
    version: 2,
    activityType: suggestedActivity.type,
    programId: suggestedActivity.programId,
    knowledgeNodeId: suggestedActivity.knowledgeNodeId,
    nodeName: node.name,
    examType: program.legacyExamType,
    subject,
    knowledgeCardId: null,
    recommendationId: id,
    durationMinutes,
    questionTarget,
    retestQuestionTarget,
    difficulty,
  };
}
