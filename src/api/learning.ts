/*
 * Turns calls on a learning client into HTTP requests and their answers into checked records.
 * createLearningApi receives the request function, the device identity lookup and the id maker
 * from outside, and returns an object of async methods that close over them and keep no state
 * between calls. A method first loads the contract module it needs, then sends, then hands the raw
 * answer to that module's parser, whose result the caller gets. Goal changes and several plan
 * changes pass through write, which adds the device header; the other methods call request
 * directly. The knowledge hub methods also run the outgoing body through a parser first.
 */
import type { LearningCoachFollowUpdateRequest } from '@/contracts/learning/coachFollow';
import type {
  LearningGoalCreateRequest,
  LearningGoalTransitionRequest,
  LearningGoalUpdateRequest,
} from '@/contracts/learning/goals';
import type {
  LearningRecommendationFeedbackRequest,
  LearningRecommendationPlanConfirmRequest,
} from '@/contracts/learning/recommendationFeedback';
import type {
  PersonalStudyPlanActionCompleteRequest,
  PersonalStudyPlanCustomizeRequest,
  PersonalStudyPlanPersonalizeRequest,
  PersonalStudyPlanProfileUpdateRequest,
} from '@/contracts/learning/studyPlanRequests';
import type { MedicalKnowledgeHubEvidenceQuestionsRequest } from '@/contracts/medicalKnowledgeHub/evidenceQuestions';
import type { MedicalKnowledgeHubFacetsRequest } from '@/contracts/medicalKnowledgeHub/facets';
import type { MedicalKnowledgeTarget } from '@/contracts/medicalKnowledgeHub/frame';
import { query, seg, whenSet } from '@/core/query';
import { random } from '@/native/random';
import type { InstallDeviceIdentity } from './installIdentity';
import type { Request, RequestMethod } from './pipeline';

/** Marks a write, so that the server applies it once however often it arrives. Never fails. */
export function createLearningRequestId(prefix: string, newUuid = random.uuid): string {
  // newUuid may throw, for instance when the native module behind it is not available, so the call
  // stays inside the try and the catch builds an id from plain JavaScript.
  try {
    return `${prefix}-${newUuid()}`;
  } catch {
    // slice(2) drops the leading "0." of the base 36 text: a draw of 0.5 reads "0.i" and leaves
    // "i". One draw can be that short, so two are joined to the current time to keep ids made in
    // the same millisecond apart.
    const digits = () => Math.random().toString(36).slice(2);
    return [prefix, Date.now().toString(36), digits(), digits()].join('-');
  }
}

/**
 * The outside world of the client, passed in so that it can be replaced. createRequestId is called
 * with the prefix alone, so the default keeps random.uuid as its second argument.
 */
type LearningApiPorts = {
  request: Request;
  getInstallDeviceIdentity: () => Promise<InstallDeviceIdentity>;
  createRequestId?: (prefix: string) => string;
};

/**
 * For both fields null and undefined mean the same: the caller has no wish, and the method fills
 * in its default.
 */
type Page = { cursor?: string | null; limit?: number | null };
type Targeted = { target: MedicalKnowledgeTarget };
/**
 * Takes the request id out of what callers hand in, because the method adds it. updateLearningGoal
 * puts it back as an optional field.
 */
type Unmarked<T> = Omit<T, 'clientRequestId'>;

/**
 * Root of the hub's paths. The questions under it are sent as POST, since target, filter and page
 * travel in a JSON body and not in the address.
 */
const HUB = '/learning/medical-knowledge-hub';

// The readers are no part of the app's first load: each comes with the first request that needs it.
const catalog = () => import('@/contracts/learning/catalog');
/**
 * A repeated import() of a loaded module resolves to the same module, so calling these functions
 * before each request does not load anything twice.
 */
const goals = () => import('@/contracts/learning/goals');
const plan = () => import('@/contracts/learning/studyPlan');
const planRequests = () => import('@/contracts/learning/studyPlanRequests');
const mastery = () => import('@/contracts/learning/mastery');
const recommendation = () => import('@/contracts/learning/recommendation');
const feedback = () => import('@/contracts/learning/recommendationFeedback');
const coachFollow = () => import('@/contracts/learning/coachFollow');
const coachAdvice = () => import('@/contracts/learning/coachAdvice');

/** What the caller says of a page, with what stands for the rest. */
const pageOf = ({ cursor, limit }: Page) => ({ cursor: cursor ?? null, limit: limit ?? 20 });

/** Every request of the learning service. What a method returns has passed the contract of its record. */
export function createLearningApi({
  request,
  getInstallDeviceIdentity,
  createRequestId = createLearningRequestId,
}: LearningApiPorts) {
  // The id is spread in last, so it wins over a clientRequestId that slipped into fields at run
  // time. Each call makes a new id: calling an API method again counts as a new write, while a
  // resend of the finished body below this layer keeps its id.
  const marked = <T extends object>(fields: T, prefix: string) => ({
    ...fields,
    clientRequestId: createRequestId(prefix),
  });

  /** Goals and plans note the device that changed them. */
  async function write(method: RequestMethod, path: string, token: string, body: object, hint = 30_000) {
    // The identity is awaited before request is called. If the lookup rejects, the write is not
    // sent at all, and the time it takes is not part of hint.
    const { deviceId } = await getInstallDeviceIdentity();
    // hint is the time allowance in milliseconds: 30 seconds unless the caller of write says
    // otherwise, as the goal methods do with 10_000.
    return request(method, path, token, body, hint, { 'X-Device-Id': deviceId });
  }

  // The methods are arrow functions over the arguments above and do not use this, so a caller may
  // take single methods out of the object.
  return {
    // The order inside the expression matters here and in the methods below: the reader is awaited
    // first, and only then does request run. If the module fails to load, nothing has been sent,
    // so no write can succeed on the server while its answer stays unreadable here.
    getLearningCatalog: async (token: string) =>
      (await catalog()).parseLearningCatalogResponse(await request('GET', '/learning/catalog', token)),

    getLearningGoals: async (token: string) =>
      (await goals()).parseLearningGoalsResponse(await request('GET', '/learning/goals', token)),
    // The client names the new goal itself, which is why goalId is missing from the argument type.
    createLearningGoal: async (token: string, fields: Omit<Unmarked<LearningGoalCreateRequest>, 'goalId'>) => {
      // Two separate ids come from the same maker: goalId names the goal, clientRequestId marks
      // this one attempt. Both are new at each call, so calling the method again after a failure
      // asks for another goal and is not recognisable as a repeat.
      const body = marked({ ...fields, goalId: createRequestId('learning-goal') }, 'learning-goal-create');
      return (await goals()).parseLearningGoalMutationResponse(
        await write('POST', '/learning/goals', token, body, 10_000),
      );
    },
    /** Who repeats an update gives the same request id again. */
    updateLearningGoal: async (
      token: string,
      goalId: string,
      fields: Unmarked<LearningGoalUpdateRequest> & { clientRequestId?: string | null },
    ) => {
      // Only null and undefined lead to a new id; any other value is kept as given. The result is
      // written over the field in the body below, so a null from the caller is not sent.
      const clientRequestId = fields.clientRequestId ?? createRequestId('learning-goal-update');
      return (await goals()).parseLearningGoalMutationResponse(
        await write('PATCH', `/learning/goals/${seg(goalId)}`, token, { ...fields, clientRequestId }, 10_000),
      );
    },
    // Unlike an update, a transition offers no way to hand in an earlier request id: the type
    // leaves it out, and marked would overwrite it anyway.
    transitionLearningGoal: async (token: string, goalId: string, fields: Unmarked<LearningGoalTransitionRequest>) => {
      const body = marked(fields, 'learning-goal-transition');
      return (await goals()).parseLearningGoalMutationResponse(
        await write('POST', `/learning/goals/${seg(goalId)}/transition`, token, body, 10_000),
      );
    },

    // A plan goes by the id of its goal.
    getPersonalStudyPlanSetupOptions: async (token: string, programId: string) =>
      (await planRequests()).parsePersonalStudyPlanSetupOptionsResponse(
        await request('GET', `/learning/plans/setup-options?programId=${seg(programId)}`, token),
      ),
    // "primary" stands where getPersonalStudyPlan puts a goal id. Goal ids made by
    // createLearningGoal start with "learning-goal-", so they cannot collide with this word. The
    // undefined only fills the place of the body, so that the time allowance lands in the fifth
    // argument.
    getPrimaryPersonalStudyPlan: async (token: string) =>
      (await plan()).parsePersonalStudyPlanResponse(
        await request('GET', '/learning/plans/primary', token, undefined, 30_000),
      ),
    getPersonalStudyPlan: async (token: string, goalId: string) =>
      (await plan()).parsePersonalStudyPlanResponse(
        await request('GET', `/learning/plans/${seg(goalId)}`, token, undefined, 30_000),
      ),
    // The plan methods send the body as it comes and add no id to it. Where the contract asks for
    // a request id, the caller has to have put it in already.
    customizePersonalStudyPlan: async (token: string, body: PersonalStudyPlanCustomizeRequest) =>
      (await planRequests()).parsePersonalStudyPlanCustomizeResponse(
        await write('POST', '/learning/plans/customize', token, body),
      ),
    // Replaces the profile of one plan with a PUT. The answer has the same shape as that of
    // personalizePersonalStudyPlan, and both go through one parser.
    updatePersonalStudyPlanProfile: async (
      token: string,
      goalId: string,
      body: PersonalStudyPlanProfileUpdateRequest,
    ) =>
      (await planRequests()).parsePersonalStudyPlanMutationResponse(
        await write('PUT', `/learning/plans/${seg(goalId)}/profile`, token, body),
      ),
    // Calls request directly with 40_000, ten seconds more than write allows by default, and
    // without the device header that write would add.
    personalizePersonalStudyPlan: async (token: string, goalId: string, body: PersonalStudyPlanPersonalizeRequest) =>
      (await planRequests()).parsePersonalStudyPlanMutationResponse(
        await request('POST', `/learning/plans/${seg(goalId)}/personalize`, token, body, 40_000),
      ),
    // Addresses the action by two ids, its goal and its own, each passed through seg separately so
    // that they stay two parts of the path.
    completePersonalStudyPlanAction: async (
      token: string,
      goalId: string,
      actionId: string,
      body: PersonalStudyPlanActionCompleteRequest,
    ) =>
      (await planRequests()).parsePersonalStudyPlanActionCompleteResponse(
        await write('POST', `/learning/plans/${seg(goalId)}/today/actions/${seg(actionId)}/complete`, token, body),
      ),

    getLearningRecommendations: async (token: string) =>
      (await recommendation()).parseLearningRecommendationResponse(
        await request('GET', '/learning/recommendations/next', token, undefined, 30_000),
      ),
    submitLearningRecommendationFeedback: async (
      token: string,
      recommendationId: string,
      fields: Unmarked<LearningRecommendationFeedbackRequest>,
    ) => {
      // The recommendation is named in the path only; the body holds the caller's fields and the
      // new request id. With no allowance given, the default of request applies, as it does when a
      // plan draft is confirmed below.
      const body = marked(fields, 'learning-recommendation-feedback');
      return (await feedback()).parseLearningRecommendationFeedbackResponse(
        await request('POST', `/learning/recommendations/${seg(recommendationId)}/feedback`, token, body),
      );
    },
    confirmLearningRecommendationPlan: async (
      token: string,
      planDraftId: string,
      fields: Unmarked<LearningRecommendationPlanConfirmRequest>,
    ) => {
      // The prefix differs from that of the feedback above, so the kind of write can be told from
      // its id.
      const body = marked(fields, 'learning-recommendation-plan');
      return (await feedback()).parseLearningRecommendationPlanConfirmResponse(
        await request('POST', `/learning/recommendations/plan-drafts/${seg(planDraftId)}/confirm`, token, body),
      );
    },

    getLearningMastery: async (token: string, { programId, limit, cursor }: Page & { programId: string }) => {
      // The default is 100 here, against the 20 of pageOf, and a limit of 0 stays 0 because ??
      // replaces only null and undefined. The text from query is appended straight to the path, so
      // it has to bring its own question mark.
      const asked = query({ programId, limit: limit ?? 100, cursor: whenSet(cursor) });
      return (await mastery()).parseMasteryListResponse(await request('GET', `/learning/mastery${asked}`, token));
    },

    getLearningCoachFollow: async (token: string) =>
      (await coachFollow()).parseLearningCoachFollowResponse(await request('GET', '/learning/coach-follow', token)),
    // The update is answered with the same record as the read above, so a caller can take the
    // result as the new state without asking again.
    updateLearningCoachFollow: async (token: string, body: LearningCoachFollowUpdateRequest) =>
      (await coachFollow()).parseLearningCoachFollowResponse(
        await request('POST', '/learning/coach-follow', token, body),
      ),
    // The schema version is read from the contract module, so the module has to be there before
    // the body can be built.
    requestAiCoachAdvice: async (token: string) => {
      const { AI_COACH_ADVICE_SCHEMA_VERSION, parseAiCoachAdviceResponse } = await coachAdvice();
      // confirmed is fixed at true and no argument can change it. Calling this method is itself
      // the confirmation, so it must not be called before the user has agreed.
      const body = { schemaVersion: AI_COACH_ADVICE_SCHEMA_VERSION, confirmed: true };
      return parseAiCoachAdviceResponse(await request('POST', '/learning/coach/advice', token, body, 40_000));
    },

    // What the knowledge hub is asked is checked before it is sent, and the answer against what was asked.
    getMedicalKnowledgeHubEvidence: async (token: string, targets: readonly MedicalKnowledgeTarget[]) => {
      const hub = await import('@/contracts/medicalKnowledgeHub/evidence');
      // From here on asked, the parser's result, is used in place of the caller's list. The same
      // value is sent and later held against the answer, so the two cannot differ. If the parser
      // throws, request is never reached.
      const asked = hub.parseMedicalKnowledgeHubEvidenceRequest({
        schemaVersion: hub.MEDICAL_KNOWLEDGE_HUB_EVIDENCE_SCHEMA_VERSION,
        targets,
      });
      const answer = await request('POST', `${HUB}/evidence`, token, asked);
      return hub.parseMedicalKnowledgeHubEvidenceResponseForRequest(asked, answer);
    },
    // page is what remains after target is taken out. pageOf fills it up: no cursor and no limit
    // become a null cursor and 20, while a limit of 0 is passed on and left to the parser.
    getMedicalKnowledgeHubExamPriorities: async (token: string, { target, ...page }: Page & Targeted) => {
      const hub = await import('@/contracts/medicalKnowledgeHub/examPriorities');
      const asked = hub.parseMedicalKnowledgeHubExamPrioritiesRequest({
        schemaVersion: hub.MEDICAL_KNOWLEDGE_HUB_EXAM_PRIORITIES_SCHEMA_VERSION,
        target,
        ...pageOf(page),
      });
      const answer = await request('POST', `${HUB}/exam-priorities`, token, asked);
      return hub.parseMedicalKnowledgeHubExamPrioritiesResponseForRequest(asked, answer);
    },
    getMedicalKnowledgeHubFacets: async (
      token: string,
      { target, facetType, ...page }: Page & Targeted & { facetType?: MedicalKnowledgeHubFacetsRequest['facetType'] },
    ) => {
      // The version constant and both parsers come from one module, so the version that is sent
      // fits the code that reads the answer.
      const hub = await import('@/contracts/medicalKnowledgeHub/facets');
      // A missing facetType is sent as null, so the key is present in either case. pageOf builds a
      // new object from cursor and limit alone, which keeps stray keys in the caller's page out of
      // the body.
      const asked = hub.parseMedicalKnowledgeHubFacetsRequest({
        schemaVersion: hub.MEDICAL_KNOWLEDGE_HUB_FACETS_SCHEMA_VERSION,
        target,
        facetType: facetType ?? null,
        ...pageOf(page),
      });
      const answer = await request('POST', `${HUB}/facets`, token, asked);
      return hub.parseMedicalKnowledgeHubFacetsResponseForRequest(asked, answer);
    },
    getMedicalKnowledgeHubEvidenceQuestions: async (
      token: string,
      { target, filter, ...page }: Page & Targeted & Pick<MedicalKnowledgeHubEvidenceQuestionsRequest, 'filter'>,
    ) => {
      const hub = await import('@/contracts/medicalKnowledgeHub/evidenceQuestions');
      // filter has no default here, unlike facetType above; it goes to the parser exactly as the
      // caller gave it.
      const asked = hub.parseMedicalKnowledgeHubEvidenceQuestionsRequest({
        schemaVersion: hub.MEDICAL_KNOWLEDGE_HUB_EVIDENCE_QUESTIONS_SCHEMA_VERSION,
        target,
        filter,
        ...pageOf(page),
      });
      const answer = await request('POST', `${HUB}/evidence/questions`, token, asked);
      return hub.parseMedicalKnowledgeHubEvidenceQuestionsResponseForRequest(asked, answer);
    },
    getMedicalKnowledgeHubEvidenceTimeline: async (token: string, { target, ...page }: Page & Targeted) => {
      const hub = await import('@/contracts/medicalKnowledgeHub/evidenceTimeline');
      // The timeline differs from the exam priorities only in module, version and path; the page
      // gets the same defaults of a null cursor and 20.
      const asked = hub.parseMedicalKnowledgeHubEvidenceTimelineRequest({
        schemaVersion: hub.MEDICAL_KNOWLEDGE_HUB_EVIDENCE_TIMELINE_SCHEMA_VERSION,
        target,
        ...pageOf(page),
      });
      const answer = await request('POST', `${HUB}/evidence/timeline`, token, asked);
      return hub.parseMedicalKnowledgeHubEvidenceTimelineResponseForRequest(asked, answer);
    },
    getMedicalKnowledgeHubEvidenceQuestionDetail: async (
      token: string,
      { target, questionId }: Targeted & { questionId: string },
    ) => {
      const hub = await import('@/contracts/medicalKnowledgeHub/questionDetail');
      // questionId goes into the body beside target and not into the path, so it needs no seg.
      // There is no page, because one question is asked for.
      const asked = hub.parseMedicalKnowledgeHubEvidenceQuestionDetailRequest({
        schemaVersion: hub.MEDICAL_KNOWLEDGE_HUB_EVIDENCE_QUESTION_DETAIL_SCHEMA_VERSION,
        target,
        questionId,
      });
      const answer = await request('POST', `${HUB}/evidence/question-detail`, token, asked);
      return hub.parseMedicalKnowledgeHubEvidenceQuestionDetailResponseForRequest(asked, answer);
    },
  };
}
