/*
 * Leads the user into the plan wizard, sends what it collected, and opens the practice behind each
 * step of a plan. Opening the wizard fixes its starting values, and submission later reads from
 * them whether a plan is made, built on an existing goal or updated. Request ids live in a ref on
 * the page across failed tries, so sending the same plan again repeats the same ids. Steps of
 * today's plan are queued for reconciling before navigation, and a step that can't be queued
 * doesn't navigate.
 */
import { api } from '@/api';
import { createLearningRequestId } from '@/api/learning';
import type { AppDialogApi } from '@/components/ui';
import type { LearningGoal, LearningGoalScope } from '@/contracts/learning/goals';
import type { LearningRecommendation, LearningRecommendationSet } from '@/contracts/learning/recommendation';
import type { PersonalStudyPlan, PersonalStudyPlanAction } from '@/contracts/learning/studyPlan';
import { type LearningActionQuickLink, parseLearningActionQuickLink } from '@/contracts/learningActionLink';
import { queuePersonalStudyPlanActionReconcile } from '@/learning/personalStudyPlanPendingAction';
import { personalStudyPlanRouteParams } from '@/learning/personalStudyPlanRoute';
import { openDestination } from '@/navigation/pendingNavigation';
import {
  initialLearningBaselineRecommendation,
  latestGoal,
  learningActionForRecommendation,
  messageOf,
} from './coachModel';
import {
  type PersonalStudyPlanDraft,
  personalStudyPlanSubmissionSignature,
  retainPersonalStudyPlanSubmissionAttempt,
} from './planDraft';
import type { GoalsPage, PlanRouteParams } from './useGoalsPage';
import type { GoalsLoad } from './useLearningGoalsLoad';

/**
 * Gives null for a step without a recommendation id, for a set that is missing or not ready, and
 * for an id that the set doesn't hold. The last operator folds the empty, false and undefined
 * results into that null.
 */
export const recommendationForPersonalStudyPlanAction = (
  { recommendationId }: PersonalStudyPlanAction,
  set: LearningRecommendationSet | null,
): LearningRecommendation | null =>
  (recommendationId && set?.state === 'ready' && set.recommendations.find(({ id }) => id === recommendationId)) || null;

/**
 * Node order counts: [a, b] and [b, a] are different here and lead to a goal update. The null
 * character between ids keeps [ab, c] apart from [a, bc].
 */
const sameScope = (goal: PersonalStudyPlan['goal'], scope: LearningGoalScope) =>
  goal.scopeKind === scope.kind &&
  goal.domainId === scope.domainId &&
  goal.programId === scope.programId &&
  goal.knowledgeNodeIds.join('\0') === scope.knowledgeNodeIds.join('\0');

type Inputs = {
  page: GoalsPage;
  loading: GoalsLoad;
  showNotice: AppDialogApi['showNotice'];
  openEdit(goal: LearningGoal): void;
};

/** The ways to a plan, through it, and from it into practice. */
export function createPersonalPlanActions({ page, loading, showNotice, openEdit }: Inputs) {
  const { token, accountId, programs, catalogVerified, plan } = page;
  const warn = (title: string, message: string) => showNotice({ title, tone: 'warning', message });

  async function loadPersonalPlanSetup(programId: string) {
    if (!programId) return;
    // Takes a turn and gets a check for it. A user who moves from one program to another starts a
    // second request, and the check lets the first one see that its answer is no longer wanted.
    const isCurrent = page.setups.next();
    page.setSetupLoading(true);
    page.setSetupError(null);
    try {
      const setup = await api.getPersonalStudyPlanSetupOptions(token, programId);
      if (isCurrent()) page.setSetup(setup);
    } catch (error) {
      // A failure that comes too late must not wipe the subjects of the newer program.
      if (!isCurrent()) return;
      page.setSetup(null);
      page.setSetupError(messageOf(error));
    }
    // Only the latest request ends the loading state. An older one finishing first would otherwise
    // hide that the newer is still running.
    if (isCurrent()) page.setSetupLoading(false);
  }

  /** The wizard asks for the subjects of its program by itself. */
  function openPersonalPlanWizard(
    params: PlanRouteParams,
    initialDraft: PersonalStudyPlanDraft | null = null,
    reuse: LearningGoal | null = null,
  ) {
    // A fresh opening starts without kept request ids; they only carry over between submissions of
    // the same opening.
    page.attempt.current = null;
    const programId = initialDraft?.programId ?? params.presetProgramId ?? programs.at(0)?.id;
    // An empty list is final only once the catalog is verified. Before that the wizard opens
    // without a program.
    if (!programId && catalogVerified) return warn('暂无可选学习项目', '学习目录里暂时没有可定制的项目。');
    page.setWizard({ params, initialDraft, reuse });
  }

  function retunePersonalPlan() {
    if (!plan) return;
    const { goal, profile } = plan;
    // Passing a draft without a goal to reuse is what makes the submission an update of the
    // current plan. The id lists are copied, so the draft doesn't share its arrays with the plan.
    openPersonalPlanWizard(
      personalStudyPlanRouteParams({ presetProgramId: goal.programId, source: 'learning_goals' }),
      {
        programId: goal.programId,
        targetDate: goal.targetDate,
        dailyMinutes: profile.dailyMinutes,
        coveredSubjectNodeIds: [...goal.knowledgeNodeIds],
        weakSubjectNodeIds: [...profile.weakSubjectNodeIds],
        foundationLevel: profile.foundationLevel,
      },
    );
  }

  function reuseCurrentGoalForPersonalPlan(goal: LearningGoal) {
    const { targetDate, scope } = goal;
    // Reuse sends the goal's id and version but no date, so a goal without one can't get it on
    // this way.
    if (!targetDate) {
      return warn(
        '当前目标还没有日期',
        '沿用模式不会暗改旧目标。请选择“新建目标”，在同一次定制里设置日期；旧目标会保留为非主目标。',
      );
    }
    const params: PlanRouteParams = personalStudyPlanRouteParams({
      presetProgramId: scope.programId,
      source: 'learning_goals',
    });
    // Thirty minutes is one of the wizard's choices. The level starts as null, and submission
    // refuses that, so the user has to pick one.
    const draft = {
      programId: scope.programId,
      targetDate,
      dailyMinutes: 30,
      coveredSubjectNodeIds: [...scope.knowledgeNodeIds],
      weakSubjectNodeIds: [],
      foundationLevel: null,
    };
    openPersonalPlanWizard(params, draft, goal);
  }

  function editPersonalPlanDate() {
    // The plan's own copy of the goal isn't enough for the editor, so the full goal is looked up
    // in the list. Without a plan the function does nothing.
    const goal = page.goals?.goals.find(({ id }) => id === plan?.goal.id);
    if (goal) openEdit(goal);
    else if (plan) warn('目标列表还没有同步', '请先刷新本页，再修改目标日期。');
  }

  // The answer tells the caller whether it may navigate; on false the notice has already been
  // shown.
  function queue(action: PersonalStudyPlanAction): boolean {
    // Missing values become null, including when there is no plan or no today. The test is for
    // null and not for falsy, so a revision of 0 is accepted.
    const { snapshotRevision = null, planDigest = null } = plan?.today ?? {};
    if (!plan || snapshotRevision === null || planDigest === null) {
      warn('今日安排正在更新', '请刷新后再进入这一步，避免把旧安排误记为完成。');
      return false;
    }
    const step = { accountId, goalId: plan.goal.id, actionId: action.id, snapshotRevision, planDigest };
    queuePersonalStudyPlanActionReconcile(step, createLearningRequestId);
    return true;
  }

  // The time serves as the request id, so pressing the same action again later sends different
  // params.
  const practise = (action: LearningActionQuickLink) =>
    openDestination({ tab: '学习', params: { learningActionQuick: { requestId: Date.now(), action } } });

  function openRecommendationAction(recommendation: LearningRecommendation, beforeNavigate = () => true) {
    if (!catalogVerified) {
      return warn('学习目录还没有恢复', '请先点“重试”刷新目录。目录确认成功后，才能安全打开对应练习或知识卡。');
    }
    const action = learningActionForRecommendation(recommendation, programs);
    if (!action) return warn('这个学习范围暂时不能直接打开', '课程目录可能刚刚更新了，请刷新本页后再试。');
    // Runs after the catalog and scope checks, so a step is queued only once its practice is known
    // to open.
    if (beforeNavigate()) practise(action);
  }

  function openPersonalPlanAction(action: PersonalStudyPlanAction) {
    if (action.status === 'completed') return;
    const recommendation = recommendationForPersonalStudyPlanAction(action, page.recommendations);
    // A matching recommendation wins over the step's own deep link. Queuing is passed along as the
    // callback, so it waits for the checks made there.
    if (recommendation) return openRecommendationAction(recommendation, () => queue(action));
    const link = parseLearningActionQuickLink(action.deepLink);
    // A practice link needs the verified catalog, but the two review screens below don't. A step
    // that fits none of these is neither queued nor opened.
    if (link) {
      if (!catalogVerified) {
        warn('学习目录还没有恢复', '请先点“重试”刷新目录。目录确认成功后，才能安全打开对应练习。');
      } else if (queue(action)) practise(link);
    } else if (action.kind === 'wrong_question_review') {
      if (queue(action)) openDestination({ route: '错题记忆复习' });
    } else if (action.kind === 'memory_review') {
      if (queue(action)) openDestination({ route: '遗忘曲线' });
    } else warn('这一步正在重新连接', '请刷新后再试。只有进入真实练习并产生证据，今日行动才会完成。');
  }

  // ── Making and changing a plan ─────────────────────────────────────────────────────────────────────────────────────

  async function submitPersonalPlanCustomization(customization: PersonalStudyPlanDraft) {
    const { wizard, setup, submitting } = page;
    if (!wizard || submitting) return;
    const { programId, targetDate, dailyMinutes, foundationLevel, weakSubjectNodeIds } = customization;
    // Catches both a setup that never loaded and one that belongs to another program than the
    // draft.
    if (setup?.program.programId !== programId) {
      const message = page.setupError ?? '请返回科目步骤重试，目录确认成功后再生成计划。';
      return warn('科目目录还没有准备好', message);
    }
    // Repeated ids and ids outside the setup are dropped. With subjects a and b, a choice of [a,
    // a, x] becomes [a], which is one of two and so a scope of single nodes.
    const nodeIds = [...new Set(customization.coveredSubjectNodeIds)].filter((id) =>
      setup.subjects.some(({ nodeId }) => nodeId === id),
    );
    // Covering every subject is stored as the whole program with an empty id list, not as a list
    // of all of them.
    const whole = nodeIds.length === setup.subjects.length;
    const scope: LearningGoalScope = {
      kind: whole ? 'program' : 'knowledge_nodes',
      domainId: setup.program.domainId,
      programId,
      knowledgeNodeIds: whole ? [] : nodeIds,
    };
    // This also stops the case where the setup has no subjects at all, in which zero of zero would
    // have counted as whole.
    if (!foundationLevel || nodeIds.length === 0) {
      return warn('定制内容还不完整', '请确认科目范围和当前起点后再生成。');
    }
    // An existing plan rules out reuse. With a plan and a starting draft the mode is update, with
    // no plan and a goal to reuse it is reuse, and everything else creates.
    const reuse = plan || !wizard.reuse ? null : latestGoal(wizard.reuse, page.goals?.goals);
    const updated = reuse || !wizard.initialDraft ? null : plan;
    const candidate = wizard.params.legacyCandidate;
    const attempt = retainPersonalStudyPlanSubmissionAttempt(
      page.attempt.current,
      personalStudyPlanSubmissionSignature({
        accountId,
        mode: reuse ? 'reuse' : updated ? 'update' : 'create',
        customization,
        existingGoalId: reuse?.id ?? updated?.goal.id,
        expectedGoalVersion: reuse?.version ?? updated?.goal.version,
        expectedProfileVersion: updated?.profile.version,
        legacyReferenceId: candidate?.sourceId,
      }),
      createLearningRequestId,
    );
    // Stored before anything is sent, so a retry after an error finds the ids of the failed try.
    page.attempt.current = attempt;
    const profile = { dailyMinutes, foundationLevel, weakSubjectNodeIds };
    const confirmed = true as const;

    async function change({ goal, profile: known }: PersonalStudyPlan) {
      let goalVersion = goal.version;
      // The goal is written only if its date or scope differs, which spares it a needless new
      // version.
      if (goal.targetDate !== targetDate || !sameScope(goal, scope)) {
        const answer = await api.updateLearningGoal(token, goal.id, {
          clientRequestId: attempt.goalMutationRequestId,
          expectedVersion: goal.version,
          confirmed,
          scope,
          targetDate,
        });
        // The profile write must name the goal version that is current by then. If version 4 was
        // sent and the answer says 5, the profile goes out with 5; without a goal write it stays
        // 4.
        goalVersion = answer.goal.version;
      }
      return api.updatePersonalStudyPlanProfile(token, goal.id, {
        clientRequestId: attempt.profileRequestId,
        expectedVersion: known.version,
        expectedGoalVersion: goalVersion,
        confirmed,
        profile,
      });
    }
    const make = () =>
      api.customizePersonalStudyPlan(token, {
        clientRequestId: attempt.customizeRequestId,
        confirmed,
        goal: reuse
          ? { mode: 'reuse', goalId: reuse.id, expectedVersion: reuse.version }
          : {
              mode: 'create',
              goalId: attempt.goalId,
              title: candidate?.title ?? setup.program.name,
              note: null,
              priority: candidate ? 5 : 3,
              scope,
              targetDate,
              origin: candidate
                ? { kind: 'exam_countdown', referenceId: candidate.sourceId }
                : { kind: 'user_created', referenceId: null },
            },
        profile,
      });

    page.setSubmitting(true);
    try {
      const { plan: next } = await (updated ? change(updated) : make());
      // The plan from the answer is shown and the attempt cleared before the reload. On failure
      // neither happens, so the wizard stays open with its ids.
      loading.showPlan(next);
      page.setWizard(null);
      page.attempt.current = null;
      // The words may take a model's time; the plan is there already.
      void loading.personalizePlanIfEligible(next, attempt.personalizeRequestId);
      const advice = await loading.load(true);
      // A first practice is offered only when the wizard began without a draft, so neither
      // retuning nor reuse brings it up.
      const first = wizard.initialDraft ? null : initialLearningBaselineRecommendation(advice, next.goal.id);
      if (first && catalogVerified && learningActionForRecommendation(first, programs)) page.setFirstPractice(first);
    } catch (error) {
      await loading.load(true);
      const title = wizard.initialDraft ? '计划没有更新' : '计划没有生成';
      showNotice({ title, tone: 'danger', message: messageOf(error) });
    } finally {
      page.setSubmitting(false);
    }
  }

  return {
    loadPersonalPlanSetup,
    openPersonalPlanWizard,
    retunePersonalPlan,
    reuseCurrentGoalForPersonalPlan,
    editPersonalPlanDate,
    openRecommendationAction,
    openPersonalPlanAction,
    submitPersonalPlanCustomization,
  };
}

export type PlanActions = ReturnType<typeof createPersonalPlanActions>;
