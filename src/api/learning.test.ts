/*
 * Checks what the learning API sends and which answers it lets through, with the request function,
 * device identity and request ids all supplied by `service`. A table runs the methods against a
 * failing server and compares everything that was sent. The later tests cover the check of
 * answers, failures that must come before any request, and the form of request ids.
 */
import { expect, it, vi } from 'vitest';
import type { LearningGoalCreateRequest } from '@/contracts/learning/goals';
import { createLearningApi, createLearningRequestId } from './learning';

const target = { scope: 'private', treeId: 't1', nodeId: 'heart' } as const;
/**
 * What the hub requests about a single target have in common; the table rows add their own fields
 * to it.
 */
const heart = { schemaVersion: 1, target };
/**
 * Base of the update and transition rows. `as const` keeps `confirmed` as the literal true and
 * does not widen it to boolean.
 */
const change = { expectedVersion: 2, confirmed: true } as const;
const transition = { ...change, status: 'paused', makePrimary: false } as const;
/**
 * The type leaves out both ids because creation is expected to supply them itself.
 */
const goal: Omit<LearningGoalCreateRequest, 'goalId' | 'clientRequestId'> = {
  confirmed: true,
  title: '考研',
  note: null,
  priority: 3,
  scope: { kind: 'program', domainId: 'medicine', programId: 'clinical', knowledgeNodeIds: [] },
  targetDate: null,
  makePrimary: true,
  origin: { kind: 'user_created', referenceId: null },
};
/** What a caller may not choose. */
const ownIds = { goalId: 'mine', clientRequestId: 'mine' };
const feedback = { confirmed: true, action: 'dismissed', createPlanDraft: false } as const;
const follow = { confirmed: true, enabled: true, reminderTime: '20:00' } as const;
/**
 * Expected with the three goal writes: create, update and transition. The other rows name no
 * headers and so expect none.
 */
const device = { 'X-Device-Id': 'install-1' };

/** The service with a server that answers as told. Each new request id tells what it is for, and its number. */
function service(answer: unknown) {
  // One parameter serves both outcomes: an Error is thrown, anything else is returned as the
  // answer. The rest parameter has no use in the body but gives the recorded calls a type that can
  // be destructured.
  const request = vi.fn(async (..._asked: unknown[]) => {
    if (answer instanceof Error) throw answer;
    return answer;
  });
  // A mock, so that a test can make the identity fail.
  const getInstallDeviceIdentity = vi.fn(async () => ({ deviceId: 'install-1', platform: 'android' }) as const);
  // Counts anew for each service, so the expected ids do not depend on which tests ran before.
  let ids = 0;
  const api = createLearningApi({
    request: request as never,
    getInstallDeviceIdentity,
    // The number shows the order in which ids were asked for: creating a goal yields
    // `learning-goal#1` for the goal and then `learning-goal-create#2` for the request.
    createRequestId: (prefix) => `${prefix}#${++ids}`,
  });
  return { api, request, getInstallDeviceIdentity };
}
type Api = ReturnType<typeof service>['api'];

// Each row gives the expected verb and path, the call to make, then the expected body, hint and
// headers; what a row leaves out must be undefined in the request. The rows also fix the defaults:
// a hub request without a limit asks for 20, and mastery with a null limit asks for 100 and drops
// an empty cursor. An update keeps the caller's request id but replaces null with a new one, while
// create and transition replace even a given one.
it.each<[string, (api: Api) => Promise<unknown>, unknown?, number?, object?]>([
  ['GET /learning/plans/setup-options?programId=a%20b', (api) => api.getPersonalStudyPlanSetupOptions('t', 'a b')],
  ['GET /learning/plans/g%2F1%20a', (api) => api.getPersonalStudyPlan('t', 'g/1 a'), undefined, 30_000],
  [
    'POST /learning/plans/g/personalize',
    (api) => api.personalizePersonalStudyPlan('t', 'g', { clientRequestId: 'r' }),
    { clientRequestId: 'r' },
    40_000,
  ],
  [
    'POST /learning/goals',
    (api) => api.createLearningGoal('t', { ...goal, ...ownIds }),
    { ...goal, goalId: 'learning-goal#1', clientRequestId: 'learning-goal-create#2' },
    10_000,
    device,
  ],
  [
    'PATCH /learning/goals/g',
    (api) => api.updateLearningGoal('t', 'g', { ...change, note: null, clientRequestId: 'again' }),
    { ...change, note: null, clientRequestId: 'again' },
    10_000,
    device,
  ],
  [
    'PATCH /learning/goals/g',
    (api) => api.updateLearningGoal('t', 'g', { ...change, note: null, clientRequestId: null }),
    { ...change, note: null, clientRequestId: 'learning-goal-update#1' },
    10_000,
    device,
  ],
  [
    'POST /learning/goals/g/transition',
    (api) => api.transitionLearningGoal('t', 'g', { ...transition, ...ownIds }),
    { ...transition, ...ownIds, clientRequestId: 'learning-goal-transition#1' },
    10_000,
    device,
  ],
  [
    'POST /learning/recommendations/a/feedback',
    (api) => api.submitLearningRecommendationFeedback('t', 'a', feedback),
    { ...feedback, clientRequestId: 'learning-recommendation-feedback#1' },
  ],
  ['POST /learning/coach-follow', (api) => api.updateLearningCoachFollow('t', follow), follow],
  [
    'POST /learning/coach/advice',
    (api) => api.requestAiCoachAdvice('t'),
    { schemaVersion: 1, confirmed: true },
    40_000,
  ],
  [
    'GET /learning/mastery?programId=a+b&limit=100',
    (api) => api.getLearningMastery('t', { programId: 'a b', limit: null, cursor: '' }),
  ],
  [
    'GET /learning/mastery?programId=p&limit=5&cursor=c',
    (api) => api.getLearningMastery('t', { programId: 'p', limit: 5, cursor: 'c' }),
  ],
  [
    'POST /learning/medical-knowledge-hub/evidence',
    (api) => api.getMedicalKnowledgeHubEvidence('t', [target]),
    { schemaVersion: 1, targets: [target] },
  ],
  [
    'POST /learning/medical-knowledge-hub/facets',
    (api) => api.getMedicalKnowledgeHubFacets('t', { target }),
    { ...heart, facetType: null, cursor: null, limit: 20 },
  ],
  [
    'POST /learning/medical-knowledge-hub/exam-priorities',
    (api) => api.getMedicalKnowledgeHubExamPriorities('t', { target, cursor: 'c', limit: 5 }),
    { ...heart, cursor: 'c', limit: 5 },
  ],
  [
    'POST /learning/medical-knowledge-hub/evidence/questions',
    (api) => api.getMedicalKnowledgeHubEvidenceQuestions('t', { target, filter: 'due_wrong' }),
    { ...heart, filter: 'due_wrong', cursor: null, limit: 20 },
  ],
  [
    'POST /learning/medical-knowledge-hub/evidence/timeline',
    (api) => api.getMedicalKnowledgeHubEvidenceTimeline('t', { target }),
    { ...heart, cursor: null, limit: 20 },
  ],
  [
    'POST /learning/medical-knowledge-hub/evidence/question-detail',
    (api) => api.getMedicalKnowledgeHubEvidenceQuestionDetail('t', { target, questionId: 'q1' }),
    { ...heart, questionId: 'q1' },
  ],
])('asks once for %s, and tells a failure as it is', async (path, ask, body, hint, headers) => {
  // The failure comes after the request was recorded, so the rows need no valid answer for each
  // method, and the same run shows that the error reaches the caller unchanged.
  const { api, request } = service(new Error('offline'));
  await expect(ask(api)).rejects.toThrow('offline');
  // Rules out a silent second attempt after the failure.
  expect(request).toHaveBeenCalledTimes(1);
  // After verb and path, `sent` holds token, body, hint and headers in that order. Reading past
  // its end gives undefined, which matches a row that leaves those out.
  const [method, sentPath, ...sent] = request.mock.calls[0];
  expect([`${method} ${sentPath}`, sent[0], sent[1], sent[2], sent[3]]).toEqual([path, 't', body, hint, headers]);
});

// An unknown field is dropped: the answer with `extra: 1` comes back without it. An answer that
// does not fit at all, here undefined, rejects with the name of the record instead of reaching the
// caller.
it('returns only what the contract of the record accepts', async () => {
  const empty = { catalogVersion: 1, domains: [] };
  expect(await service({ ...empty, extra: 1 }).api.getLearningCatalog('t')).toEqual(empty);
  await expect(service(undefined).api.getLearningGoals('t')).rejects.toThrow('learningGoals must be an object');
});

// Both calls must fail before anything is sent: the first because an empty list falls outside the
// 1 to 100 targets allowed, the second because the device identity cannot be had. They share one
// `request` mock, so the single check at the end covers both.
it('sends nothing that the hub cannot answer, and no goal from an unknown device', async () => {
  const { api, request, getInstallDeviceIdentity } = service({});
  await expect(api.getMedicalKnowledgeHubEvidence('t', [])).rejects.toThrow('array(1-100)');
  // Replaces the identity for all later calls, so it stands before the goal update that is meant
  // to fail by it.
  getInstallDeviceIdentity.mockRejectedValue(new Error('no secure storage'));
  await expect(api.updateLearningGoal('t', 'g', { ...change, title: '考研' })).rejects.toThrow('no secure storage');
  expect(request).not.toHaveBeenCalled();
});

// Covers both forms of an id: with the default source, the prefix and a UUID in lower case; with a
// failing source, the prefix and three groups of digits and lower-case letters.
it('makes a request id also where there is no source of random ids', () => {
  expect(createLearningRequestId('budget')).toMatch(/^budget-[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/);
  // Throws instead of returning nothing, so the fallback has to catch an error and not just test
  // for a missing value.
  const none = () => {
    throw new Error('no source');
  };
  // The prefix has a hyphen of its own, so the pattern spells it out and is anchored at both ends;
  // exactly three groups may follow.
  expect(createLearningRequestId('learning-goal', none)).toMatch(/^learning-goal(-[0-9a-z]+){3}$/);
});
