/*
 * Follows a learner's study plan through the routes of a test server: making it, practising for
 * it, changing its date, taking advice and setting a reminder. Each test starts with a fresh
 * server and learner, a clock that reads the shared `time`, and a mock in place of the AI model.
 * Most tests begin with `customize`, which creates the goal that the plan and the advice rest on,
 * and then use `answer` to supply evidence. Many replies pass through the parsers of the
 * contracts, so their shape is tested along with their values.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { parseLearningCatalogResponse } from '@/contracts/learning/catalog';
import { parseLearningCoachFollowResponse } from '@/contracts/learning/coachFollow';
import { parseLearningGoalMutationResponse, parseLearningGoalsResponse } from '@/contracts/learning/goals';
import { parseMasteryListResponse } from '@/contracts/learning/mastery';
import { parseLearningRecommendationResponse } from '@/contracts/learning/recommendation';
import { parsePersonalStudyPlanResponse } from '@/contracts/learning/studyPlan';
import {
  parsePersonalStudyPlanActionCompleteResponse,
  parsePersonalStudyPlanCustomizeResponse,
  parsePersonalStudyPlanNotFoundResponse,
  parsePersonalStudyPlanSetupOptionsResponse,
} from '@/contracts/learning/studyPlanRequests';
import { parseLearningActionQuickLink } from '@/contracts/learningActionLink';
import { PRACTICE_ANSWER_SYNC_PATH } from '@/contracts/practiceAnswer';
import { correctAnswerIndexes } from '@/exam/answerSelection';
import type { Model } from '../ai/model';
import { bankQuestions } from '../exam/questionBank';
import { startTestServer } from '../testing';
import { phasesOf } from './studyPlans';

const DAY = 24 * 60 * 60_000;

let time: number;
let server: Awaited<ReturnType<typeof startTestServer>>;
let token: string;
const model = vi.fn<Model>();
beforeEach(async () => {
  time = Date.parse('2026-03-02T02:00:00Z');
  server = await startTestServer({ now: () => time, model });
  // Signed up with consent to third-party AI, as one test has the model write the words of the
  // plan.
  ({ token } = await server.signUp({ consentThirdPartyAi: true }));
});
afterEach(() => server.close());

const call = async (method: string, path: string, body?: unknown) => server.call(method, path, body, token);
/**
 * Hands the body to the parser whatever the status was, so use it only where success is expected.
 * Tests of refusals look at the result of `call`.
 */
const get = async <T>(path: string, parse: (value: unknown) => T) => parse((await call('GET', path)).body);
const planOf = () => get('/learning/plans/primary', parsePersonalStudyPlanResponse);
const nextOf = () => get('/learning/recommendations/next', parseLearningRecommendationResponse);

const PROGRAM = 'exam-physician';
const scope = { kind: 'program', domainId: 'medicine', programId: PROGRAM, knowledgeNodeIds: [] as string[] };
/**
 * The goal's subject of worry is 药理学, and several tests count on it coming first in the plan and
 * in the advice. The target lies more than five months after the start, which leaves room for all
 * three phases.
 */
const customization = {
  clientRequestId: 'make-1',
  confirmed: true,
  goal: {
    mode: 'create',
    goalId: 'goal-1',
    title: '临床执业医师',
    note: null,
    priority: 3,
    scope,
    targetDate: '2026-08-20',
    origin: { kind: 'user_created', referenceId: null },
  },
  profile: { dailyMinutes: 30, foundationLevel: 'starting', weakSubjectNodeIds: [`${PROGRAM}:药理学`] },
};
/**
 * Without an argument it sends the very same request again, id included, and that is how a repeat
 * is tested.
 */
const customize = async (body: object = customization) =>
  parsePersonalStudyPlanCustomizeResponse((await call('POST', '/learning/plans/customize', body)).body);

async function answer(subject: string, count: number, right = true) {
  // Takes the first questions of the subject, so a second call for it would repeat the same ones.
  // If the bank held fewer than `count`, fewer answers would be sent and the evidence counts below
  // would not add up.
  const questions = bankQuestions.filter((one) => one.subject === subject && one.questionType === 'A1').slice(0, count);
  for (const question of questions) {
    const correct = correctAnswerIndexes(question)[0];
    const answered = await call('POST', PRACTICE_ANSWER_SYNC_PATH, {
      clientRequestId: `answer-${question.id}-${time}`,
      questionId: question.id,
      selectedAnswer: right ? correct : (correct + 1) % question.options.length,
      examType: 'physician',
      subject,
      mode: 'daily',
    });
    expect(answered.status).toBe(200);
  }
}

test('knows nothing of somebody new, and says so', async () => {
  await get('/learning/catalog', parseLearningCatalogResponse);
  const missing = await call('GET', '/learning/plans/primary');
  expect(missing.status).toBe(404);
  parsePersonalStudyPlanNotFoundResponse(missing.body);
  expect((await nextOf()).state).toBe('no_explicit_goal');
  const { states } = await get(`/learning/mastery?programId=${PROGRAM}`, parseMasteryListResponse);
  expect(states).toEqual([]);

  const { plan } = await customize();
  // The worries given in the profile are no evidence: progress and coverage stay at zero until
  // something is answered.
  expect(plan.overallProgress).toMatchObject({ percent: 0, coveragePercent: 0, evidenceCount: 0 });
  expect(plan.milestones.some(({ status }) => status === 'completed')).toBe(false);
  const { recommendations } = await nextOf();
  // What the learner worries about comes first as long as nothing else is known.
  expect(recommendations[0]).toMatchObject({
    node: { name: '药理学' },
    evidence: { masteryStatus: 'no_evidence', evidenceCount: 0 },
    prescription: { questionTarget: 10, difficulty: 'medium' },
  });
});

describe('a plan', () => {
  test('opens the right practice, and moves on with the answers alone', async () => {
    const { plan } = await customize();
    const [first] = plan.today.actions;
    expect(parseLearningActionQuickLink(first.deepLink)).toMatchObject({ examType: 'physician', subject: '药理学' });
    const { snapshotRevision, planDigest } = plan.today;
    // Sends the same request id, revision and digest each time. The evidence list is empty, so the
    // server has to find the practice answers by itself.
    const complete = () =>
      call('POST', `/learning/plans/goal-1/today/actions/${encodeURIComponent(first.id)}/complete`, {
        clientRequestId: 'complete-1',
        confirmed: true,
        snapshotRevision,
        planDigest,
        evidenceEventIds: [],
      });
    // Refused, as nothing has been practised yet. The refusal doesn't use up the request id, since
    // the same request goes through below.
    expect((await complete()).body.code).toBe('personal_study_plan_evidence_required');

    await answer('内科学', 6);
    // Six right answers in another subject don't move an action that is about 药理学.
    expect((await planOf()).today.actions[0].status).toBe('pending');
    // Wrong answers are practice too: they complete the action, but they make the subject weak and
    // so put it at the top of the advice.
    await answer('药理学', 6, false);
    const { plan: after } = parsePersonalStudyPlanActionCompleteResponse((await complete()).body);
    expect(after.today.actions[0].status).toBe('completed');
    // Six answers in each of the two subjects; those outside the planned action count as evidence
    // as well.
    expect(after.overallProgress.evidenceCount).toBe(12);
    expect(after.subjects.find(({ name }) => name === '药理学')?.masteryStatus).toBe('weak');
    expect((await nextOf()).recommendations[0]).toMatchObject({ kind: 'recover_weakness', node: { name: '药理学' } });

    time += DAY;
    const tomorrow = await planOf();
    expect(tomorrow.today.actions.every(({ status }) => status === 'pending')).toBe(true);
    // The six mistakes of the day before were due again after an hour, so the new day includes a
    // review of them.
    expect(tomorrow.today.actions.map(({ kind }) => kind)).toContain('wrong_question_review');
    // Revision and digest belong to yesterday's plan. The request is turned down as old, although
    // its id was accepted the day before.
    expect((await complete()).body.code).toBe('personal_study_plan_snapshot_stale');
  });

  test('is told in new words for the state they were written for, and plainly after that', async () => {
    await customize();
    const words = { planTitle: '一起走到八月', phaseIntro: '先打底。', todayEncouragement: '从药理学开始吧。' };
    // The model answers with JSON as plain text, and its three fields must reach the plan
    // unchanged.
    model.mockResolvedValue({ text: JSON.stringify(words), finishReason: 'stop' });
    await call('POST', '/learning/plans/goal-1/personalize', { clientRequestId: 'words-1' });
    expect((await planOf()).personalization).toEqual({ source: 'mipo_ai', ...words });
    // The new day alone is enough to retire the words, without any answer or change to the goal.
    time += DAY;
    expect((await planOf()).personalization.source).toBe('deterministic');
  });

  test('is made once, however often it is sent, and makes its goal the primary one', async () => {
    await customize();
    expect((await customize()).outcome).toBe('replayed');
    // A new request id with a new goal id makes a second goal. The total of two then also shows
    // that the repeat above has added none.
    await customize({ ...customization, clientRequestId: 'make-2', goal: { ...customization.goal, goalId: 'goal-2' } });
    const { goals, activePrimaryGoalId } = await get('/learning/goals', parseLearningGoalsResponse);
    expect([goals.length, activePrimaryGoalId]).toEqual([2, 'goal-2']);
  });

  test('keeps its date, follows a new one, and ends with it', async () => {
    // The version is taken from this first plan and stays the default for each update below.
    const { plan } = await customize();
    const update = (clientRequestId: string, targetDate: string | null, expectedVersion = plan.goal.version) =>
      call('PATCH', '/learning/goals/goal-1', { clientRequestId, confirmed: true, expectedVersion, targetDate });
    // A goal can't lose its date. The refused request leaves the version alone, so the next one
    // may still expect the same.
    expect((await update('a', null)).status).toBe(400);
    parseLearningGoalMutationResponse((await update('b', '2026-04-01')).body);
    // The update before has raised the version, so the old one no longer fits and the date of 1
    // May isn't taken over.
    expect((await update('c', '2026-05-01')).body.code).toBe('learning_goal_version_conflict');
    expect((await planOf()).phases.at(-1)?.endDate).toBe('2026-04-01');
    // One day after the new target, at 10:00 in Beijing.
    time = Date.parse('2026-04-02T02:00:00Z');
    expect(await planOf()).toMatchObject({ state: 'target_reached', today: { state: 'unavailable' } });
    expect((await nextOf()).state).toBe('goal_expired');
  });

  // The nearer the target, the fewer phases: 171 days ahead give all three, 18 days drop the
  // reinforcement, and a target on the day itself leaves a sprint that starts and ends on that
  // day.
  test.each([
    ['2026-08-20', ['foundation', 'reinforcement', 'sprint']],
    ['2026-03-20', ['foundation', 'sprint']],
    ['2026-03-02', ['sprint']],
  ])('leads to %s without a gap', (target, kinds) => {
    const phases = phasesOf('2026-03-02', target, 'starting', '2026-03-02');
    expect(phases.map(({ kind }) => kind)).toEqual(kinds);
    expect([phases[0].startDate, phases.at(-1)?.endDate]).toEqual(['2026-03-02', target]);
    // `slice(1)` shifts the numbering, so `phases[index]` is the phase before the one at hand. A
    // phase ending on the 10th must be followed by one starting on the 11th. With a single phase
    // there is nothing to compare.
    for (const [index, { startDate }] of phases.slice(1).entries()) {
      expect(Date.parse(startDate) - Date.parse(phases[index].endDate)).toBe(DAY);
    }
  });
});

test('another account sees nothing of it', async () => {
  await customize();
  const other = await server.signUp();
  expect((await server.call('GET', '/learning/plans/goal-1', undefined, other.token)).status).toBe(404);
  // Asked with the first learner's token again, as `get` doesn't know the other account.
  const options = await get(`/learning/plans/setup-options?programId=${PROGRAM}`, (body) =>
    parsePersonalStudyPlanSetupOptionsResponse(body),
  );
  expect(options.subjects.length).toBeGreaterThan(5);
});

test('advice can be put aside for the day, or become a plan', async () => {
  await customize();
  const [first, second] = (await nextOf()).recommendations;
  // The request id is built from the action alone, so a second piece of advice with the same
  // action would need another id.
  const feedback = (id: string, action: string) =>
    call('POST', `/learning/recommendations/${id}/feedback`, {
      clientRequestId: `${action}-1`,
      confirmed: true,
      action,
      createPlanDraft: action === 'accepted',
    });
  await feedback(first.id, 'dismissed');
  // The dismissed advice makes room, and what was second moves up.
  expect((await nextOf()).recommendations[0].id).toBe(second.id);
  const { planDraft } = (await feedback(second.id, 'accepted')).body;
  const confirm = async (clientRequestId: string) => {
    const path = `/learning/recommendations/plan-drafts/${planDraft.id}/confirm`;
    return (await call('POST', path, { clientRequestId, confirmed: true })).body;
  };
  // The two confirmations carry different ids, so the repeat can be recognised only by the draft.
  // It must lead to the same task and not to a second one.
  const { taskId } = await confirm('confirm-1');
  // The answer got lost, and the user tries again.
  expect(await confirm('confirm-2')).toMatchObject({ outcome: 'replayed', taskId });
  expect((await call('GET', '/tasks')).body.map(({ id }: { id: string }) => id)).toEqual([taskId]);
});

test('keeps one reminder, moves it, and takes it away', async () => {
  const set = async (enabled: boolean, reminderTime: string) =>
    parseLearningCoachFollowResponse(
      (await call('POST', '/learning/coach-follow', { confirmed: true, enabled, reminderTime })).body,
    );
  await set(true, '20:00');
  const { taskId, nextDueAt } = await set(true, '07:30');
  // It is already 10:00 in Beijing, so 07:30 has passed for today and the reminder falls on 3
  // March.
  expect(nextDueAt).toBe(Date.parse('2026-03-03T07:30:00+08:00'));
  // Searches the tasks as text. Exactly one hit means that the change of time has moved the first
  // reminder and not added another.
  expect(JSON.stringify((await call('GET', '/tasks')).body).match(/learning_coach_follow/g)).toHaveLength(1);
  expect(taskId).not.toBeNull();
  expect((await set(false, '07:30')).enabled).toBe(false);
  expect(JSON.stringify((await call('GET', '/tasks')).body)).not.toContain('learning_coach_follow');
});
