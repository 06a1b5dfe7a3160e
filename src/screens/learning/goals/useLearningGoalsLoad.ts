/*
 * Fills the goals page from the server and writes each answer into the page's fields. A visit
 * first reports a study plan step that was begun earlier, then runs load, which asks five
 * endpoints at once and applies each result on its own. The generations kept on the page let a
 * late answer find out that a newer load or an unmount has overtaken it. latestPlan and
 * latestAdvice are refs written together with the drawn state, so comparisons use what was applied
 * last and not what some render captured.
 */
import { useEffect } from 'react';
import { runAiFeature } from '@/ai/aiFeature';
import { BYOK_FEATURE_PATHS } from '@/ai/byokFeature';
import { api } from '@/api';
import { errorCodeOf } from '@/api/errors';
import { createLearningRequestId } from '@/api/learning';
import type { LearningCatalog } from '@/contracts/learning/catalog';
import type { LearningRecommendationSet } from '@/contracts/learning/recommendation';
import type { PersonalStudyPlan } from '@/contracts/learning/studyPlan';
import { parsePersonalStudyPlanMutationResponse } from '@/contracts/learning/studyPlanRequests';
import { useStableCallback } from '@/core/react';
import { practiceAnswerSync } from '@/exam/practiceAnswerSync';
import {
  activatePersonalStudyPlanActionAccount,
  beginPendingPersonalStudyPlanActionAttempt,
  didPersonalStudyPlanGainEvidence,
  finishPendingPersonalStudyPlanActionAttempt,
} from '@/learning/personalStudyPlanPendingAction';
import {
  isLegacyServerWithoutPersonalStudyPlan,
  isPersonalStudyPlanNotFound,
  messageOf,
  summarizeLearningRecommendationProgress,
} from './coachModel';
import type { CoachProgram, GoalsPage } from './useGoalsPage';

/**
 * The most plan states whose request id is remembered; a thirteenth pushes out the oldest.
 */
const MOST_WORDED = 12;
/**
 * With one of these codes the begun step no longer fits the server's plan, so reconcile ends it
 * for good instead of keeping it for another try.
 */
const OUTDATED = [
  'personal_study_plan_snapshot_stale',
  'personal_study_plan_evidence_mismatch',
  'personal_study_plan_action_not_found',
];

/**
 * Both filters must pass: an active program inside a domain that is not active is left out. Each
 * program takes its domain's id and name along, because the list is flat afterwards.
 */
const activePrograms = ({ domains }: LearningCatalog): CoachProgram[] =>
  domains
    .filter(({ status }) => status === 'active')
    .flatMap(({ id, name, programs }) =>
      programs
        .filter(({ status }) => status === 'active')
        .map((program) => ({ ...program, domainId: id, domainName: name })),
    );

/** Any change of these is told in new words. */
export const personalStudyPlanPersonalizationKey = (accountId: string, plan: PersonalStudyPlan) =>
  JSON.stringify({
    accountId,
    goalId: plan.goal.id,
    goalVersion: plan.goal.version,
    profileVersion: plan.profile.version,
    currentPhaseId: plan.currentPhaseId,
    dailyMinutes: plan.profile.dailyMinutes,
    foundationLevel: plan.profile.foundationLevel,
    overallProgressPercent: plan.overallProgress.percent,
    coveragePercent: plan.overallProgress.coveragePercent,
    evidenceSufficiency: plan.overallProgress.evidenceSufficiency,
    subjects: plan.subjects.map((subject) => [
      subject.nodeId,
      subject.masteryStatus,
      subject.selfReportedPriority,
      subject.stale,
    ]),
    todayActionKinds: plan.today.actions.map(({ kind }) => kind),
  });

/** Fills the page on each visit, after the server has looked whether a step that was begun is done. */
export function useLearningGoalsLoad(page: GoalsPage, isFocused: boolean) {
  const { token, accountId, loads, latestPlan, latestAdvice } = page;

  // Moves the advices generation on besides emptying the fields, so an answer checked against the
  // older generation no longer counts as current.
  function clearCoachAdvice() {
    page.advices.bump();
    page.setCoachLoading(false);
    page.setCoachAdvice(null);
    page.setCoachFailure(null);
  }

  // The ref changes at once, the state only with the next render. It also clears planError, so a
  // message meant to stay has to be set after this call.
  function showPlan(plan: PersonalStudyPlan) {
    latestPlan.current = plan;
    page.setPlan(plan);
    page.setPlanPresentation('shown');
    page.setPlanError(null);
  }

  // With the ref at null, wording still on its way finds no matching revision and is dropped in
  // personalizePlanIfEligible.
  function dropPlan(presentation: 'missing' | 'unsupported' | 'failed', error: string | null = null) {
    latestPlan.current = null;
    page.setPlan(null);
    page.setPlanPresentation(presentation);
    page.setPlanError(error);
  }

  // Reports the step that was begun, if there is one, and files how that went. A failed flush or
  // request is caught here, so visit still goes on to load.
  async function reconcile() {
    activatePersonalStudyPlanActionAccount(accountId);
    const step = beginPendingPersonalStudyPlanActionAttempt(accountId);
    if (!step) return;
    const finish = (outcome: Parameters<typeof finishPendingPersonalStudyPlanActionAttempt>[0]['outcome']) =>
      finishPendingPersonalStudyPlanActionAttempt({ accountId, outcome });
    const { goalId, actionId, clientRequestId, snapshotRevision, planDigest } = step;
    try {
      // The server can only count the answers that it has.
      await practiceAnswerSync.flush();
      // Revision and digest are those stored with the step, not those of the plan now shown, so
      // they name the plan in which the step was begun.
      const { plan } = await api.completePersonalStudyPlanAction(token, goalId, actionId, {
        clientRequestId,
        confirmed: true,
        snapshotRevision,
        planDigest,
        evidenceEventIds: [],
      });
      finish('completed');
      page.setPlanProgressed(didPersonalStudyPlanGainEvidence(latestPlan.current, plan));
      showPlan(plan);
    } catch (error) {
      // An error without a code becomes an empty text, which matches none of the codes, and so
      // ends as retryable_error.
      const code = errorCodeOf(error) ?? '';
      // It stays open in the plan, and counts by itself once there is enough.
      if (code === 'personal_study_plan_evidence_required') return finish('evidence_required');
      const outdated = OUTDATED.includes(code);
      finish(outdated ? 'terminal_error' : 'retryable_error');
      page.setPlanError(
        outdated
          ? '今日安排已经更新，已为你重新刷新；刚才的行动仍只按真实学习证据计算。'
          : '刚才的学习证据暂时没有核对成功，刷新或下次回到本页会再试一次。',
      );
    }
  }

  // Uses the isCurrent of the load that started it, so an overtaken answer or failure writes
  // nothing. A current failure removes the old mastery and leaves only its error.
  async function loadMastery(programId: string, isCurrent: () => boolean) {
    try {
      const mastery = await api.getLearningMastery(token, { programId, limit: 100 });
      if (!isCurrent()) return;
      page.setMastery(mastery);
      page.setMasteryError(null);
    } catch (error) {
      if (!isCurrent()) return;
      page.setMastery(null);
      page.setMasteryError(messageOf(error));
    }
  }

  /** Has the plan told in words of its own, once for each state of it. Without them it keeps its plain ones. */
  async function personalizePlanIfEligible(plan: PersonalStudyPlan, explicitRequestId?: string) {
    if (plan.personalization.source === 'mipo_ai') return;
    const { personalized } = page;
    const key = personalStudyPlanPersonalizationKey(accountId, plan);
    const known = personalized.get(key);
    if (known && !explicitRequestId) return;
    // An explicit id lets a known state be asked for again, but the id first used for that state
    // is the one sent.
    const clientRequestId = known ?? explicitRequestId ?? createLearningRequestId('personal-study-plan-personalize');
    // Noted before the request is awaited: a second load meanwhile starts no other call, and after
    // a failure later loads do not ask again for the same state.
    personalized.set(key, clientRequestId);
    // A Map keeps the order of insertion, and setting a known key does not move it, so the first
    // key is the oldest.
    const [oldest] = personalized.keys();
    if (personalized.size > MOST_WORDED) personalized.delete(oldest);
    const goalId = plan.goal.id;
    try {
      const answer = await runAiFeature({
        entry: 'study_plan_narration',
        userId: accountId,
        token,
        signal: new AbortController().signal,
        platform: () => api.personalizePersonalStudyPlan(token, goalId, { clientRequestId }),
        paths: BYOK_FEATURE_PATHS.studyPlanNarration(goalId),
        request: { clientRequestId },
        parseResult: parsePersonalStudyPlanMutationResponse,
      });
      // Another plan may have been shown, or this one dropped, while the words were being made;
      // applying the answer then would bring back an outdated plan.
      if (latestPlan.current?.planRevision !== plan.planRevision) return;
      latestPlan.current = answer.plan;
      page.setPlan(answer.plan);
    } catch {
      // The plan stands without it.
    }
  }

  function applyAdvice(next: LearningRecommendationSet, isCurrent: () => boolean) {
    // The comparison needs the previous advice, so it comes before the ref is overwritten.
    page.setProgressUpdate(summarizeLearningRecommendationProgress(latestAdvice.current, next));
    latestAdvice.current = next;
    page.setRecommendations(next);
    page.setRecommendationError(null);
    if (next.goal?.programId) void loadMastery(next.goal.programId, isCurrent);
    else page.setMastery(null);
  }

  /** Each part is shown as soon as all have answered; one that failed leaves what was there. */
  async function load(silent = false): Promise<LearningRecommendationSet | null> {
    clearCoachAdvice();
    const isCurrent = loads.next();
    if (!silent) page.setLoading(true);
    // allSettled waits for all five and does not reject, so one failure cannot take the other
    // answers with it.
    const [catalog, goals, advice, follow, plan] = await Promise.allSettled([
      api.getLearningCatalog(token),
      api.getLearningGoals(token),
      api.getLearningRecommendations(token),
      api.getLearningCoachFollow(token),
      api.getPrimaryPersonalStudyPlan(token),
    ]);
    // An overtaken load touches nothing more, not even the loading flags. The caller gets null
    // here as well as when the advice failed.
    if (!isCurrent()) return null;
    const failureOf = (result: PromiseSettledResult<unknown>) =>
      result.status === 'rejected' ? messageOf(result.reason) : null;

    // What was read before is still good to choose from, but not to open practice with.
    if (catalog.status === 'fulfilled') page.setPrograms(activePrograms(catalog.value));
    page.setCatalogVerified(catalog.status === 'fulfilled');
    page.setCatalogError(failureOf(catalog));

    if (goals.status === 'fulfilled') page.setGoals(goals.value);
    page.setGoalsError(failureOf(goals));

    if (advice.status === 'fulfilled') applyAdvice(advice.value, isCurrent);
    else {
      page.setRecommendationError(messageOf(advice.reason));
      page.setMastery(null);
    }

    if (follow.status === 'fulfilled') page.setCoachFollow(follow.value);
    page.setCoachFollowError(failureOf(follow));

    if (plan.status === 'fulfilled') {
      // Compared before showPlan replaces latestPlan; afterwards the plan would be compared with
      // itself. Unlike the other parts, a plan that failed to load is not kept: each branch below
      // drops it.
      page.setPlanProgressed(didPersonalStudyPlanGainEvidence(latestPlan.current, plan.value));
      showPlan(plan.value);
      void personalizePlanIfEligible(plan.value);
    } else if (isPersonalStudyPlanNotFound(plan.reason)) dropPlan('missing');
    else if (isLegacyServerWithoutPersonalStudyPlan(plan.reason)) dropPlan('unsupported');
    else dropPlan('failed', messageOf(plan.reason));

    // Nobody waits for this, and its failure is swallowed so that it cannot become an unhandled
    // rejection.
    void api.registerSyncDevice(token).catch(() => undefined);
    page.setLoading(false);
    page.setRefreshing(false);
    return advice.status === 'fulfilled' ? advice.value : null;
  }

  // The generation is taken before reconcile: if another load starts meanwhile, this visit leaves
  // the loading to it. The loading field starts as true, so the first visit loads openly and later
  // ones silently.
  const visit = useStableCallback(async () => {
    const isCurrent = loads.next();
    await reconcile();
    if (isCurrent()) await load(!page.loading);
  });
  useEffect(() => {
    if (isFocused) void visit();
  }, [isFocused, visit]);
  // On unmount all three generations move on, so answers still under way count as outdated.
  useEffect(
    () => () => {
      loads.bump();
      page.setups.bump();
      page.advices.bump();
    },
    [loads, page.setups, page.advices],
  );

  return { load, clearCoachAdvice, showPlan, dropPlan, personalizePlanIfEligible };
}

export type GoalsLoad = ReturnType<typeof useLearningGoalsLoad>;
