/*
 * Serves learning goals, the study plan for a goal, recommendations with their feedback, mastery
 * states, and advice worded by the model. A request body is first read by its contract parser
 * through `asked`, then handed to the store that owns the data. Changes to goals and plans carry
 * the version that the client saw, so that an outdated one can be told apart. Recommendations are
 * worked out afresh on each request from what the plans call weak, and feedback, drafts and advice
 * all start from that same list. The model only supplies wording; ids, ranks and figures come from
 * the server.
 */
import { createHash } from 'node:crypto';
import {
  AI_COACH_ADVICE_VERSION,
  type AiCoachAdviceResponse,
  parseAiCoachAdviceRequest,
  parseAiCoachAdviceResponse,
} from '@/contracts/learning/coachAdvice';
import { parseLearningCoachFollowUpdateRequest } from '@/contracts/learning/coachFollow';
import {
  type LearningGoal,
  type LearningGoalMutation,
  parseLearningGoalCreateRequest,
  parseLearningGoalTransitionRequest,
  parseLearningGoalUpdateRequest,
} from '@/contracts/learning/goals';
import {
  type LearningRecommendationFeedbackResponse,
  type LearningRecommendationPlanConfirmResponse,
  parseLearningRecommendationFeedbackRequest,
  parseLearningRecommendationPlanConfirmRequest,
} from '@/contracts/learning/recommendationFeedback';
import {
  type PersonalStudyPlanActionCompleteResponse,
  type PersonalStudyPlanCustomizeResponse,
  type PersonalStudyPlanMutationResponse,
  type PersonalStudyPlanSetupOptions,
  parsePersonalStudyPlanActionCompleteRequest,
  parsePersonalStudyPlanCustomizeRequest,
  parsePersonalStudyPlanPersonalizeRequest,
  parsePersonalStudyPlanProfileUpdateRequest,
} from '@/contracts/learning/studyPlanRequests';
import { cnDayKey } from '@/core/days';
import { isRecord, type JsonRecord } from '@/core/text';
import { createAi, jsonIn, noLiveAi } from '../ai';
import { ApiFailure, badRequest, notFound } from '../errors';
import type { Family } from '../family';
import { record, text } from '../input';
import { createCoachFollow } from '../learning/coachFollow';
import { createGoals, goalChanged, goalTables } from '../learning/goals';
import { createMastery, MASTERY_MODEL } from '../learning/mastery';
import { findProgram, LEARNING_CATALOG } from '../learning/programs';
import { adviceTables, createRecommendations, practiceLinkFor } from '../learning/recommendations';
import { createStudyPlans, planTables } from '../learning/studyPlans';
import { createTasks } from '../tasks';

const MINUTE = 60_000;
const ADVICE_A_MINUTE = 3;
const DRAFT_LIFE = 24 * 60 * MINUTE;
/**
 * A draft is not stored anywhere. Its id is this prefix and the recommendation's id, which
 * confirming cuts apart again.
 */
const DRAFT = 'draft-';

/** The contracts tell what is wrong with a request in words for developers. */
function asked<T>(read: (value: unknown) => T, body: JsonRecord): T {
  // Whatever the parser throws becomes the same plain 400; what it returns is passed on with its
  // type.
  try {
    return read(body);
  } catch {
    throw badRequest();
  }
}

/**
 * Keeps an earlier answer as it was and changes only its outcome: "applied" becomes "replayed",
 * while goal or plan stay as first told.
 */
const replayed = (answer: unknown) => ({ ...(answer as object), outcome: 'replayed' });

/** Goals, the plan to reach one, and the coach that says what to learn next. Everything follows from the evidence. */
export default {
  name: 'learning coach',
  migrations: [goalTables + planTables + adviceTables],
  routes(route, services) {
    const { db, now } = services;
    const ai = createAi(services);
    const goals = createGoals(db, now);
    const plans = createStudyPlans(db, now);
    const recommendations = createRecommendations(db, now);
    const mastery = createMastery(db, now);
    const follow = createCoachFollow(db, now);
    const tasks = createTasks(db, now);

    route('GET', '/learning/catalog', () => LEARNING_CATALOG);

    // ── Goals ────────────────────────────────────────────────────────────────────────────────────────────────────────

    const changed = (userId: string, goal: LearningGoal): LearningGoalMutation => ({
      contractVersion: 1,
      outcome: 'applied',
      goal,
      activePrimaryGoalId: goals.primaryOf(userId)?.id ?? null,
    });

    route('GET', '/learning/goals', ({ userId }) => goals.answerFor(userId));
    route(
      'POST',
      '/learning/goals',
      ({ userId, body }) =>
        changed(userId, goals.create(userId, readGoal(asked(parseLearningGoalCreateRequest, body)))),
      { replayed },
    );
    route(
      'PATCH',
      '/learning/goals/:id',
      ({ userId, params, body }) => {
        // clientRequestId and confirmed belong to the request, not to the goal. Taking them out
        // leaves just the fields to be changed for goals.update.
        const { clientRequestId, confirmed, expectedVersion, ...fields } = asked(parseLearningGoalUpdateRequest, body);
        // Null means that the date shall go, undefined that it was not mentioned. Only the first
        // is refused, and only when a plan exists for the goal. The check comes before the update,
        // so a refused request changes nothing.
        if (fields.targetDate === null && plans.exists(userId, params.id)) {
          throw badRequest('专属学习计划需要一个目标日期，可以改到新的日期。', 'learning_goal_date_required');
        }
        return changed(userId, goals.update(userId, params.id, expectedVersion, fields));
      },
      { replayed },
    );
    route(
      'POST',
      '/learning/goals/:id/transition',
      ({ userId, params, body }) => {
        const { expectedVersion, status, makePrimary } = asked(parseLearningGoalTransitionRequest, body);
        // The transition is an argument, so it runs before `changed` asks for the primary goal.
        // The answer therefore names the primary goal as it stands afterwards.
        return changed(userId, goals.transition(userId, params.id, expectedVersion, status, makePrimary));
      },
      { replayed },
    );

    // ── Plans ────────────────────────────────────────────────────────────────────────────────────────────────────────

    route('GET', '/learning/plans/setup-options', ({ query }): PersonalStudyPlanSetupOptions => {
      // A missing programId becomes an empty string and is looked up like any other id, ending in
      // the same 404 if no program has it.
      const program = findProgram(query.programId ?? '');
      if (!program) throw notFound('这个学习项目');
      return {
        contractVersion: 1,
        generatedAt: now(),
        program: { domainId: program.domainId, programId: program.id, name: program.name },
        subjects: program.nodes.map(({ id, name }) => ({ nodeId: id, name })),
      };
    });
    // Everything that `look` does shares one transaction, so a plan is not pieced together from
    // two states of the database, and a throw takes back whatever was written on the way.
    const looking = db.transaction((look: () => unknown) => look());
    route('GET', '/learning/plans/primary', ({ userId }) => looking(() => plans.primary(userId)));
    route('GET', '/learning/plans/:id', ({ userId, params }) => looking(() => plans.of(userId, params.id)));

    route(
      'POST',
      '/learning/plans/customize',
      ({ userId, body }): PersonalStudyPlanCustomizeResponse => {
        const { goal: wish, profile } = asked(parsePersonalStudyPlanCustomizeRequest, body);
        const answer = { contractVersion: 1, outcome: 'applied' } as const;
        // An existing goal is opened with the version that the client saw. The new profile is then
        // applied to it, and no second goal is made.
        if (wish.mode === 'reuse') {
          const goal = goals.open(userId, wish.goalId, wish.expectedVersion);
          return { ...answer, goalOutcome: 'reused', plan: plans.customize(userId, goal, profile) };
        }
        if (wish.targetDate <= cnDayKey(now() - 24 * 60 * MINUTE)) throw badRequest('目标日期需要晚于今天。');
        // The mode only chooses the branch and is no field of a goal. The goal made here always
        // becomes the primary one, and it has to exist before the plan can be built on it.
        const { mode, ...fields } = wish;
        const goal = goals.create(userId, { ...fields, makePrimary: true });
        return { ...answer, goalOutcome: 'created', plan: plans.customize(userId, goal, profile) };
      },
      { replayed },
    );
    route(
      'PUT',
      '/learning/plans/:id/profile',
      ({ userId, params, body }): PersonalStudyPlanMutationResponse => {
        const wish = asked(parsePersonalStudyPlanProfileUpdateRequest, body);
        const goal = goals.find(userId, params.id);
        // Two versions are at play: the goal's is compared here, the plan's own is handed to
        // plans.update. A plan is thus not changed on the strength of a goal that has moved on
        // since.
        if (goal.version !== wish.expectedGoalVersion) throw goalChanged();
        const plan = plans.update(userId, goal, wish.expectedVersion, wish.profile);
        return { contractVersion: 1, outcome: 'applied', plan };
      },
      { replayed },
    );
    // Asked again it looks again, so it keeps no receipt.
    route(
      'POST',
      '/learning/plans/:id/today/actions/:actionId/complete',
      ({ userId, params, body }): PersonalStudyPlanActionCompleteResponse => {
        const { snapshotRevision, planDigest } = asked(parsePersonalStudyPlanActionCompleteRequest, body);
        const { id, actionId } = params;
        // Revision and digest tell which plan the client was looking at when it ticked the action
        // off. The plan in the answer is read afterwards, so it can already reflect the
        // completion.
        const completedAt = plans.completion(userId, id, actionId, snapshotRevision, planDigest);
        return { contractVersion: 1, outcome: 'applied', actionId, completedAt, plan: plans.of(userId, id) };
      },
      { ownReceipts: true },
    );

    const personalize = ai.feature(route, {
      path: '/learning/plans/:id/personalize',
      // The body is parsed only to refuse a malformed one; its content is not used. The plan
      // returned here is what messages and rules work with.
      request: ({ userId, params, body }) => {
        asked(parsePersonalStudyPlanPersonalizeRequest, body);
        return plans.of(userId, params.id);
      },
      written: () => '',
      // The model is given figures and titles as JSON, not the whole plan: today's actions, for
      // example, are cut down to their titles.
      messages: ({ goal, daysRemaining, profile, currentPhaseId, overallProgress, today }) => [
        {
          role: 'system',
          content:
            '你是学习伙伴珀珀，语气平静、亲切。只改写学习计划的措辞，不编造进度、分数或承诺考试结果。用简体中文，只输出 JSON：{"planTitle":"不超过 30 字","phaseIntro":"不超过 80 字","todayEncouragement":"不超过 40 字"}',
        },
        {
          role: 'user',
          content: JSON.stringify({
            goal: goal.title,
            daysRemaining,
            dailyMinutes: profile.dailyMinutes,
            phase: currentPhaseId,
            percent: overallProgress.percent,
            evidenceCount: overallProgress.evidenceCount,
            today: today.actions.map(({ title }) => title),
          }),
        },
      ],
      json: true,
      maxOutputTokens: 500,
      result: (output, _, { userId, params }): PersonalStudyPlanMutationResponse => {
        const written = record(jsonIn(output));
        // The prompt asks for 30, 80 and 40 characters, while up to 100, 300 and 200 are accepted,
        // so a slightly wordy answer is still usable. Other keys in the output are ignored. All
        // three texts are read before reword is called, so one bad text leaves the stored wording
        // untouched.
        const wording = {
          planTitle: text(written, 'planTitle', { max: 100 }),
          phaseIntro: text(written, 'phaseIntro', { max: 300 }),
          todayEncouragement: text(written, 'todayEncouragement', { max: 200 }),
        };
        return { contractVersion: 1, outcome: 'applied', plan: plans.reword(userId, params.id, wording) };
      },
      // The same shape of answer, with the plan just as it was loaded and nothing reworded.
      rules: (plan): PersonalStudyPlanMutationResponse => ({ contractVersion: 1, outcome: 'applied', plan }),
    });
    route('POST', '/learning/plans/:id/personalize', personalize, { waits: true });

    // ── What to learn next ───────────────────────────────────────────────────────────────────────────────────────────

    const nextFor = (userId: string) => recommendations.next(userId, plans.weakIn(userId));
    // Looks in the present list, not in a store of past ones. An id that the learner saw earlier
    // is only found while the list still contains it; after that it is a 404.
    const recommended = (userId: string, id: string) => {
      const found = nextFor(userId).recommendations.find((one) => one.id === id);
      if (!found) throw notFound('这条建议');
      return found;
    };

    route('GET', '/learning/recommendations/next', ({ userId }) => nextFor(userId));
    route(
      'POST',
      '/learning/recommendations/:id/feedback',
      ({ userId, params, body }): LearningRecommendationFeedbackResponse => {
        const { action } = asked(parseLearningRecommendationFeedbackRequest, body);
        // Looked up before the choice is recorded, because the description needs the node and the
        // number of questions, and the choice might alter the list.
        const { id, node, prescription } = recommended(userId, params.id);
        recommendations.choose(userId, id, action);
        const description = `${node.name} · ${prescription.questionTarget} 题短练习`;
        // For a recommendation "r1" the draft is "draft-r1", with an expiry 24 hours ahead. It is
        // always put together but only sent when the action was "accepted".
        const planDraft = { id: DRAFT + id, expiresAt: now() + DRAFT_LIFE, description };
        return {
          outcome: 'recorded',
          action,
          recommendationId: id,
          planDraft: action === 'accepted' ? planDraft : null,
        };
      },
      { replayed },
    );
    route(
      'POST',
      '/learning/recommendations/plan-drafts/:id/confirm',
      ({ userId, params: { id: draftId }, body }): LearningRecommendationPlanConfirmResponse => {
        asked(parseLearningRecommendationPlanConfirmRequest, body);
        // "draft-r1" becomes "r1" again. The recommendation is looked up anew, so the task is
        // worded from the present list and not from the draft that the app holds.
        const item = recommended(userId, draftId.slice(DRAFT.length));
        const link = practiceLinkFor(item) ?? undefined;
        // Whoever tries again, since the answer got lost, has it in the list already.
        const held = tasks.list(userId).find((task) => !task.done && link !== undefined && task.link === link);
        if (held) return { outcome: 'replayed', draftId, taskId: held.id };
        const description = `${item.node.name} · ${item.prescription.questionTarget} 题短练习`;
        const taskId = tasks.add(userId, { description, category: 'study', link });
        return { outcome: 'created', draftId, taskId };
      },
      { replayed },
    );

    route('GET', '/learning/mastery', ({ userId, query }) => {
      const program = findProgram(query.programId ?? '');
      if (!program) throw notFound('这个学习项目');
      // The states of all the program's nodes go out in one answer, which is why nextCursor is
      // null.
      const states = mastery.states(userId, program.id, program.domainId, program.nodes);
      return { contractVersion: 1, modelVersion: MASTERY_MODEL, states, nextCursor: null };
    });

    route('GET', '/learning/coach-follow', ({ userId }) => follow.of(userId));
    route('POST', '/learning/coach-follow', ({ userId, body }) => {
      const { enabled, reminderTime } = asked(parseLearningCoachFollowUpdateRequest, body);
      return follow.set(userId, enabled, reminderTime);
    });

    // When each account last asked for advice. It lives in memory only, so a restart forgets it
    // and each server process counts for itself.
    const advisedAt = new Map<string, number[]>();
    // Throws instead of waiting. The window slides: after requests at 0, 10 and 20 seconds a
    // fourth at 30 is refused, but at 60 the first has dropped out and there is room again. A
    // refused request is not noted down, so trying in vain does not prolong the wait.
    function demandPause(userId: string) {
      const recent = (advisedAt.get(userId) ?? []).filter((at) => now() - at < MINUTE);
      if (recent.length >= ADVICE_A_MINUTE)
        throw new ApiFailure(429, '操作有点频繁，请稍等一分钟再试。', 'rate_limited');
      advisedAt.set(userId, [...recent, now()]);
    }

    route(
      'POST',
      '/learning/coach/advice',
      async ({ userId, body }): Promise<AiCoachAdviceResponse> => {
        asked(parseAiCoachAdviceRequest, body);
        // Checked before the request is counted, so that a server without a live model uses up
        // nobody's allowance.
        if (!ai.isLive) throw noLiveAi();
        demandPause(userId);
        const { state, recommendations: items } = nextFor(userId);
        const goal = goals.primaryOf(userId);
        const none = { schemaVersion: 1, draft: null } as const;
        if (state !== 'ready' || !goal) {
          // Recommendations can be ready while no primary goal is set. That case and
          // "no_explicit_goal" are both told as "no_active_goal"; other states pass through
          // unchanged.
          const contextState = state === 'ready' || state === 'no_explicit_goal' ? 'no_active_goal' : state;
          const safeMessage = '先设一个主目标，有了下一步建议再来。';
          return { ...none, state: 'context_unavailable', contextState, safeMessage };
        }
        // Neither the goal's title nor anything else that the user has written leaves the server.
        const context = items.map(({ rank, node, evidence, prescription }) => ({
          rank,
          subject: node.name,
          score: evidence.masteryScore,
          evidenceCount: evidence.evidenceCount,
          strategy: prescription.strategy,
          questions: prescription.questionTarget,
        }));
        // Kept as one string because it is used twice: it is sent to the model, and its hash goes
        // into the draft. The hash thus stands for exactly the data that the advice was written
        // from.
        const content = JSON.stringify(context);
        // Stands outside the try below. If the call itself fails, the request fails with that
        // error; only an answer that cannot be used ends as "evaluation_failed".
        const { text: output } = await ai.ask(userId, {
          messages: [
            {
              role: 'system',
              content:
                '把这几条已经排好的学习建议讲得更具体：先看什么、怎么练、怎么检查。不改顺序，不编造数据，不承诺考试结果。用简体中文，只输出 JSON：{"summary":"不超过 100 字","guidance":["每条建议一段，不超过 120 字"]}',
            },
            { role: 'user', content },
          ],
          jsonMode: true,
          maxOutputTokens: 800,
        });
        try {
          const written = jsonIn(output);
          // Paragraphs are matched to recommendations by position: the first belongs to items[0],
          // and so on. That is why the prompt forbids changing the order. Where one is missing, or
          // the output has no list at all, the guidance becomes an empty text; surplus paragraphs
          // are dropped.
          const guidance = isRecord(written) && Array.isArray(written.guidance) ? written.guidance : [];
          // The finished answer goes through the contract's own parser, and a throw there leads to
          // the catch below. In the caution, stale wins over a small count: fresh evidence counts
          // as "limited" with 4 pieces and as "none" with 5.
          return parseAiCoachAdviceResponse({
            schemaVersion: 1,
            state: 'ready',
            contextState: 'ready',
            safeMessage: null,
            draft: {
              schemaVersion: 1,
              adviceVersion: AI_COACH_ADVICE_VERSION,
              sourceContextHash: createHash('sha256').update(content).digest('hex'),
              goalId: goal.id,
              goalVersion: goal.version,
              mode: 'informational_only',
              actionsAllowed: false,
              toolsAllowed: false,
              summary: isRecord(written) ? String(written.summary).trim() : '',
              items: items.map(({ id, rank, node, evidence, suggestedActivity }, index) => ({
                rank,
                recommendationId: id,
                knowledgeNodeId: node.id,
                activityType: suggestedActivity.type,
                evidenceCaution: evidence.stale ? 'stale' : evidence.evidenceCount < 5 ? 'limited' : 'none',
                guidance: String(guidance[index] ?? '').trim(),
              })),
            },
          });
        } catch {
          // contextState stays "ready" here: the data was sufficient, it was the written text that
          // could not be used.
          const safeMessage = '这次写出来的建议不够可靠，没有采用。请稍后再试。';
          return { ...none, state: 'evaluation_failed', contextState: 'ready', safeMessage };
        }
      },
      { waits: true },
    );
  },
} satisfies Family;

/**
 * Drops the two fields that concern the request, so goals.create receives only the goal. Standing
 * below the routes does no harm, since they call it when a request arrives, long after the module
 * has loaded.
 */
const readGoal = ({ clientRequestId, confirmed, ...goal }: ReturnType<typeof parseLearningGoalCreateRequest>) => goal;
