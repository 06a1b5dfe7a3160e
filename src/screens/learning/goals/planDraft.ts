/*
 * Holds the rules of the plan wizard as functions that neither touch the page nor call the server.
 * Changes to the subject choice pass through one normalizing function, and the check of each step
 * feeds the check of the whole draft. A finished draft is reduced to a signature, which decides
 * whether a submission keeps its earlier request ids or gets new ones. The rest turns plan data
 * into the short texts that are shown.
 */
import type { PersonalStudyPlan, PersonalStudyPlanSubject } from '@/contracts/learning/studyPlan';
import type { PersonalStudyPlanSetupOptions } from '@/contracts/learning/studyPlanRequests';
import { localDayKey } from '@/core/days';
import { isLearningGoalDate } from '@/learning/goalDates';

export type FoundationLevel = PersonalStudyPlan['profile']['foundationLevel'];
export type StudyPlanSubjectOption = PersonalStudyPlanSetupOptions['subjects'][number];
type Subjects = readonly StudyPlanSubjectOption[];

/** What the wizard collects. */
export type PersonalStudyPlanDraft = {
  programId: string;
  targetDate: string;
  dailyMinutes: number;
  coveredSubjectNodeIds: string[];
  weakSubjectNodeIds: string[];
  /**
   * Null means not chosen yet, which keeps the user on the last step.
   */
  foundationLevel: FoundationLevel | null;
};

/**
 * Must agree with the cases of personalStudyPlanStepIssue and with the index list in
 * isPersonalStudyPlanDraftComplete, which count from 0 to 4.
 */
export const PERSONAL_STUDY_PLAN_WIZARD_STEPS = 5;
export const PERSONAL_STUDY_PLAN_DAILY_MINUTE_CHOICES = [15, 30, 45, 60] as const;
const MOST_WEAK = 5;

export const emptyPersonalStudyPlanDraft = (seed?: {
  programId?: string;
  targetDate?: string;
}): PersonalStudyPlanDraft => ({
  programId: seed?.programId?.trim() ?? '',
  targetDate: seed?.targetDate?.trim() ?? '',
  dailyMinutes: 30,
  coveredSubjectNodeIds: [],
  weakSubjectNodeIds: [],
  foundationLevel: null,
});

/**
 * A Set keeps the order of first appearance, so [b, a, b] becomes [b, a].
 */
const once = (ids: readonly string[]) => [...new Set(ids)];

/**
 * Covered ids are settled first because weak ones must be among them. With subjects a and b,
 * covered [a, b, a] and weak [b, c] come out as [a, b] and [b]. Beyond the limit the earliest weak
 * ids stay. The draft passed in isn't changed.
 */
export function normalizeSubjectSelection(draft: PersonalStudyPlanDraft, subjects: Subjects): PersonalStudyPlanDraft {
  const known = new Set(subjects.map(({ nodeId }) => nodeId));
  const covered = once(draft.coveredSubjectNodeIds).filter((id) => known.has(id));
  const weak = once(draft.weakSubjectNodeIds).filter((id) => covered.includes(id));
  return { ...draft, coveredSubjectNodeIds: covered, weakSubjectNodeIds: weak.slice(0, MOST_WEAK) };
}

export const selectAllStudyPlanSubjects = (draft: PersonalStudyPlanDraft, subjects: Subjects) =>
  normalizeSubjectSelection({ ...draft, coveredSubjectNodeIds: subjects.map(({ nodeId }) => nodeId) }, subjects);

/**
 * Taking a subject out also takes it off the weak list through the normalizing. Covered [a, b]
 * with weak [b] becomes [a] and an empty list when b is toggled.
 */
export function toggleStudyPlanSubject(draft: PersonalStudyPlanDraft, nodeId: string, subjects: Subjects) {
  const { coveredSubjectNodeIds: covered } = draft;
  const next = covered.includes(nodeId) ? covered.filter((id) => id !== nodeId) : [...covered, nodeId];
  return normalizeSubjectSelection({ ...draft, coveredSubjectNodeIds: next }, subjects);
}

/**
 * Replaces the whole weak list with one id or none. An id that isn't covered is filtered out
 * again, which leaves the list empty.
 */
export const selectStudyPlanWeakSubject = (draft: PersonalStudyPlanDraft, nodeId: string | null, subjects: Subjects) =>
  normalizeSubjectSelection({ ...draft, weakSubjectNodeIds: nodeId === null ? [] : [nodeId] }, subjects);

/** The first thing that keeps the user on a step. */
export function personalStudyPlanStepIssue(
  draft: PersonalStudyPlanDraft,
  stepIndex: number,
  subjects: Subjects,
  now = Date.now(),
): string | null {
  // Looks at the given step alone; earlier steps may still have issues of their own.
  switch (stepIndex) {
    case 0:
      return draft.programId ? null : '请选择一个学习方向。';
    case 1:
      if (!isLearningGoalDate(draft.targetDate)) return '请选择有效的目标日期。';
      // Both sides are strings, so this relies on a padded, year-first form in which text order is
      // date order. Today itself is refused.
      return draft.targetDate > localDayKey(now) ? null : '目标日期需要晚于今天，之后可以随时调整。';
    case 2: {
      // Widened to plain numbers because includes on the literal tuple would not accept an
      // arbitrary number.
      const choices: readonly number[] = PERSONAL_STUDY_PLAN_DAILY_MINUTE_CHOICES;
      return choices.includes(draft.dailyMinutes) ? null : '请选择每天可以稳定留出的时间。';
    }
    case 3:
      // Tested before the choice, so that an empty catalog isn't reported as the user having
      // picked nothing.
      if (subjects.length === 0) return '科目目录还没有加载完成，请稍后重试。';
      return normalizeSubjectSelection(draft, subjects).coveredSubjectNodeIds.length > 0
        ? null
        : '至少选择一个要覆盖的科目。';
    case 4:
      return draft.foundationLevel ? null : '请选择最接近你现在状态的起点。';
    // An unknown index gives a message and not null, so it can't pass for a finished step.
    default:
      return '定制步骤无效，请重新打开。';
  }
}

export const isPersonalStudyPlanDraftComplete = (
  draft: PersonalStudyPlanDraft,
  subjects: Subjects,
  now = Date.now(),
): boolean => [0, 1, 2, 3, 4].every((step) => personalStudyPlanStepIssue(draft, step, subjects, now) === null);

// ── Sending it, perhaps more than once ───────────────────────────────────────────────────────────────────────────────

type Submission = {
  accountId: string;
  mode: 'create' | 'reuse' | 'update';
  customization: PersonalStudyPlanDraft;
  existingGoalId?: string | null;
  expectedGoalVersion?: number | null;
  expectedProfileVersion?: number | null;
  legacyReferenceId?: string | null;
};

/**
 * One id for each request a submission may send, all made together. Only some are used in a given
 * mode, such as the goal mutation and profile ids in an update.
 */
export type PersonalStudyPlanSubmissionAttempt = {
  signature: string;
  customizeRequestId: string;
  goalId: string;
  goalMutationRequestId: string;
  profileRequestId: string;
  personalizeRequestId: string;
};

export function personalStudyPlanSubmissionSignature({ accountId, mode, customization, ...more }: Submission): string {
  const { programId, targetDate, dailyMinutes, foundationLevel } = customization;
  // What is shown may change after a lost answer. A plan that is made anew is none the less the same.
  const shown = mode === 'create' ? {} : more;
  // Ids are sorted in copies, so the order of picking doesn't matter. An update whose goal went
  // from version 4 to 5 gets a new signature, while a create ignores those versions. The legacy
  // reference counts in every mode.
  return JSON.stringify({
    accountId,
    mode,
    programId,
    targetDate,
    dailyMinutes,
    coveredSubjectNodeIds: [...customization.coveredSubjectNodeIds].sort(),
    weakSubjectNodeIds: [...customization.weakSubjectNodeIds].sort(),
    foundationLevel,
    existingGoalId: shown.existingGoalId ?? null,
    expectedGoalVersion: shown.expectedGoalVersion ?? null,
    expectedProfileVersion: shown.expectedProfileVersion ?? null,
    legacyReferenceId: more.legacyReferenceId ?? null,
  });
}

/** The same plan sent again keeps its request ids, so that it is made once. */
export function retainPersonalStudyPlanSubmissionAttempt(
  previous: PersonalStudyPlanSubmissionAttempt | null,
  signature: string,
  createRequestId: (prefix: string) => string,
): PersonalStudyPlanSubmissionAttempt {
  // Returns the very same object, goal id included, so a repeated create names the same new goal.
  // Any difference in the signature replaces all the ids at once.
  if (previous?.signature === signature) return previous;
  return {
    signature,
    customizeRequestId: createRequestId('personal-study-plan-customize'),
    goalId: createRequestId('personal-study-goal'),
    goalMutationRequestId: createRequestId('personal-study-plan-goal-update'),
    profileRequestId: createRequestId('personal-study-plan-profile'),
    personalizeRequestId: createRequestId('personal-study-plan-personalize'),
  };
}

// ── Words for a plan ─────────────────────────────────────────────────────────────────────────────────────────────────

const EVIDENCE = { none: '暂无真实证据', limited: '证据还在积累', sufficient: '证据较充分' };
const FOUNDATIONS = { starting: '刚开始', foundation: '有些基础', reinforcing: '正在强化' };
const PHASES = { foundation: '基础', reinforcement: '强化', sprint: '冲刺' };

export const personalStudyPlanEvidenceLabel = (sufficiency: keyof typeof EVIDENCE) => EVIDENCE[sufficiency];
export const personalStudyPlanFoundationLabel = (level: FoundationLevel) => FOUNDATIONS[level];
export const personalStudyPlanPhaseLabel = (kind: keyof typeof PHASES) => PHASES[kind];
export const personalStudyPlanSourceLabel = ({ personalization }: PersonalStudyPlan) =>
  `珀珀为你定制 · ${personalization.source === 'mipo_ai' ? 'AI 辅助表达' : '规则基础版'}`;

export function personalStudyPlanCurrentStation({ phases, currentPhaseId, state }: PersonalStudyPlan): string {
  // The phase named by the plan comes first, and the first one marked current stands in if that id
  // matches none. If both fail, the plan's state picks the text.
  const phase = phases.find(({ id }) => id === currentPhaseId) ?? phases.find(({ status }) => status === 'current');
  if (phase) return `${personalStudyPlanPhaseLabel(phase.kind)}站 · ${phase.title}`;
  return state === 'target_reached' ? '目标日期已到' : '正在整理当前站点';
}

export function personalStudyPlanSubjectDetail(subject: PersonalStudyPlanSubject): string {
  const { evidenceSufficiency, masteryScore, selfReportedPriority, evidenceCount, stale } = subject;
  // Without evidence or a score no count is shown, and only here does the user's own mark of
  // weakness change the text.
  if (evidenceSufficiency === 'none' || masteryScore === null) {
    return selfReportedPriority ? '你标记为目前薄弱 · 暂无真实证据' : '暂无真实证据，先通过练习建立起点';
  }
  const count = `${personalStudyPlanEvidenceLabel(evidenceSufficiency)} · ${evidenceCount} 条`;
  // Staleness is added behind the count and doesn't replace it, so old evidence stays visible.
  return stale ? `${count} · 需要复测` : count;
}

/** A plan can't do without the date of its goal. */
export const personalStudyPlanGoalRequiresTargetDate = (planGoalId?: string | null, editedGoalId?: string | null) =>
  Boolean(planGoalId) && planGoalId === editedGoalId;
