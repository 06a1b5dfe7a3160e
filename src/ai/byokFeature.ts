import { type ByokExecutionPlan, type ByokFeatureEnvelope, parseByokFeatureResponse } from '@/contracts/byokExecution';
import { seg } from '@/core/query';
import { type ByokFeatureHttp, createByokFeatureHttp } from './byokFeatureHttp';
import { getByokProfile } from './byokRuntime';
import { describeByokError, sendByokCompletion } from './byokTransport';

export type ByokFeaturePaths = { plan: string; complete: string };

const below = (path: string): ByokFeaturePaths => ({ plan: `${path}/byok/plan`, complete: `${path}/byok/complete` });

/** Where the server prepares each feature for the user's own model, and where it takes what that model has answered. */
export const BYOK_FEATURE_PATHS = {
  notesDiagram: below('/notes/diagram'),
  notesDiagramRefine: below('/notes/diagram/refine'),
  featureSearch: below('/features/search/semantic'),
  studyPlanNarration: (goalId: string) => below(`/learning/plans/${seg(goalId)}/personalize`),
  saGrading: below('/exam/sa/answer'),
  bookkeepingComment: below('/bookkeeping/companion-comment'),
  chatQuestions: below('/chat/generate-questions'),
  clinicalDraft: (documentId: string, sectionKey: string) =>
    below(`/clinical/documents/${seg(documentId)}/sections/${seg(sectionKey)}/ai-draft`),
  clinicalPolish: (documentId: string) => below(`/clinical/documents/${seg(documentId)}/polish`),
  clinicalAnalysis: (caseId: string) => below(`/clinical/cases/${seg(caseId)}/learning-analysis`),
  clinicalProofread: below('/clinical/proofread/ai-review'),
  documentWorkshop: below('/document-workshop/generate'),
  personalStudyPack: below('/personal-study-packs'),
  personalStudyPackContinue: (packId: string) => below(`/personal-study-packs/${seg(packId)}/continue`),
  memoryCards: below('/memory-cards'),
  memorySummary: below('/memory/summarize'),
} as const;

export const BYOK_KEY_MISSING_MESSAGE = '没有读到你保存在这台手机上的 API 密钥，去「设置 → AI 密钥」看一下再试。';

export type ByokFeatureResult<T> =
  | { ok: true; result: T }
  /** The message is a sentence for the user. */
  | { ok: false; state: string; message: string };

type Feature<T> = {
  /** Goes to both server calls. */
  request: unknown;
  /** Reads what the server has made of the model's answer, or throws. */
  parseResult(json: unknown): T;
  signal: AbortSignal;
};

type Executed = { text: string; providerId: string; modelId: string; inputTokens: number; outputTokens: number };

export type ByokFeatureInput<T> = Feature<T> & {
  http: ByokFeatureHttp;
  planPath: string;
  completePath: string;
  /** Asks the user's model what the server has planned. */
  execute(plan: ByokExecutionPlan): Promise<Executed>;
  describeError(error: unknown): string;
};

const cancelled = () => Object.assign(new Error('byok_feature_cancelled'), { name: 'AbortError' });

/** The server writes the question, the phone asks the user's model, the server checks the answer. */
export async function runByokFeature<T>(input: ByokFeatureInput<T>): Promise<ByokFeatureResult<T>> {
  const { http, planPath, completePath, request, parseResult, signal, execute, describeError } = input;
  const stopIfCancelled = () => {
    if (signal.aborted) throw cancelled();
  };
  async function ask(path: string, body: unknown) {
    stopIfCancelled();
    const envelope = parseByokFeatureResponse(await http(path, body, signal), parseResult);
    stopIfCancelled();
    return envelope;
  }

  const planned = await ask(planPath, request);
  if (planned.outcome !== 'planned') return resultOf(planned);
  const { plan } = planned;

  let executed: Executed;
  try {
    executed = await execute(plan);
  } catch (error) {
    if (signal.aborted || (error instanceof Error && error.name === 'AbortError')) throw cancelled();
    return { ok: false, state: 'provider_failed', message: describeError(error) };
  }
  const { text, ...source } = executed;
  const submission = {
    schemaVersion: 1,
    planToken: plan.planToken,
    outputText: text,
    finishReason: 'unknown',
    ...source,
  };
  return resultOf(await ask(completePath, { schemaVersion: 1, submission, request }));
}

function resultOf<T>(envelope: ByokFeatureEnvelope<T>): ByokFeatureResult<T> {
  switch (envelope.outcome) {
    case 'ready':
      return { ok: true, result: envelope.result };
    case 'failed':
      return { ok: false, state: envelope.state, message: envelope.safeMessage };
    case 'planned':
      return { ok: false, state: 'output_invalid', message: '这次没有拿到结果，再试一次吧。' };
  }
}

/** The same with the key that the account keeps on this phone; its profile of now serves the whole run. */
export async function runByokFeatureWithLocalKey<T>({
  userId,
  token,
  paths,
  ...feature
}: Feature<T> & { userId: string; token: string; paths: ByokFeaturePaths }): Promise<ByokFeatureResult<T>> {
  const profile = getByokProfile();
  if (!profile) return { ok: false, state: 'unavailable', message: BYOK_KEY_MISSING_MESSAGE };
  const { providerId, modelId } = profile;
  return runByokFeature({
    ...feature,
    http: createByokFeatureHttp(token),
    planPath: paths.plan,
    completePath: paths.complete,
    describeError: describeByokError,
    async execute({ messages, maxOutputTokens, jsonMode, temperature }) {
      const { text, usage } = await sendByokCompletion(userId, {
        providerId,
        modelId,
        messages,
        maxTokens: maxOutputTokens,
        jsonMode,
        temperature: temperature ?? undefined,
      });
      return { text, providerId, modelId, ...usage };
    },
  });
}
