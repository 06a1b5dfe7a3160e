import {
  BYOK_MAX_PLAN_CHARS,
  BYOK_PLAN_TTL_MS,
  type ByokFeatureEnvelope,
  type ByokMessage,
  byokFeatureFailed,
  byokFeaturePlanned,
  byokFeatureReady,
  normalizeProviderJsonText,
  parseByokFeatureCompletionRequest,
} from '@/contracts/byokExecution';
import { ApiContractValidationError } from '@/contracts/issues';
import { blankControls } from '@/core/text';
import { ApiFailure, badRequest } from '../errors';
import type { Call, Route, Services } from '../family';
import { record } from '../input';
import { bodyHash } from '../receipts';
import { aiCallTable, createGate } from './gate';
import type { ModelAnswer, ModelMessage, ModelRequest } from './model';
import { createPlanTokens, spentPlanTable } from './planTokens';

/**
 * Every AI feature of the server. To add one, its family says what it asks and reads, and gets both roads:
 *
 *   const ai = createAi(services);
 *   const search = ai.feature(route, {
 *     path: '/features/search/semantic',
 *     request: ({ body }) => ({ query: text(body, 'query', { max: 120 }) }),
 *     messages: ({ query }) => [
 *       { role: 'system', content: 'Instructions, with the wanted form at the end of a line: {"matches":[]}' },
 *       { role: 'user', content: query },
 *     ],
 *     json: true,
 *     maxOutputTokens: 600,
 *     result: (output) => parseMatches(jsonIn(output)),
 *   });
 *   route('POST', '/features/search/semantic', search, { waits: true });
 *
 * `feature` answers `/byok/plan` and `/byok/complete` below the path, for the user's own key, and gives the handler for
 * the platform's model. A feature of another kind (the chat, pictures) calls `ai.admit` with what the user wrote and
 * then `ai.ask`, or `ai.plan` and `ai.spend` for the own key. `ai.isLive` tells whether there is a model at all. Consent
 * is for models only: who is answered by rules is not asked for it.
 */
export type AiFeature<Asked, Result> = {
  path: string;
  /** Checks what the app asks for and refuses like any endpoint. It is called again for the user's own key. */
  request(call: Call): Asked;
  /** The part of the body that the user has just written, where that is not all of it. */
  written?(body: Call['body']): unknown;
  /** An answer that needs no model, such as the one that an earlier, lost answer gave. */
  known?(asked: Asked, call: Call): Result | undefined;
  messages(asked: Asked): ByokMessage[];
  json?: boolean;
  temperature?: number;
  maxOutputTokens: number;
  /** What comes of it is shown to everybody, so it may not be written on a phone: there is no road for own keys. */
  forEverybody?: boolean;
  /** Reads what the model wrote, and keeps what is to be kept: it is called within a transaction. */
  result(output: string, asked: Asked, call: Call): Result;
  /** The platform's answer while live AI is off, within a transaction as well. */
  rules?(asked: Asked, call: Call): Result;
};

export const aiTables = [aiCallTable + spentPlanTable];

/** The object in an answer that should be JSON. */
export const jsonIn = (output: string): unknown => JSON.parse(normalizeProviderJsonText(output));

const unusable = () => new ApiFailure(422, '这次的回答没法用，再试一次，或者换个模型。', 'ai_output_invalid');
export const noLiveAi = () => new ApiFailure(409, '澄屿的 AI 服务现在没有开启。', 'live_ai_disabled');

type TextRequest = ModelRequest & { messages: readonly ByokMessage[] };

/** Control characters are blanked, and no model gets more than its share. */
function cleaned<M extends ModelMessage>(messages: readonly M[]): M[] {
  let length = 0;
  const clean = messages.map((message) => {
    if (typeof message.content !== 'string') return message;
    length += message.content.length;
    return { ...message, content: blankControls(message.content) };
  });
  if (length > BYOK_MAX_PLAN_CHARS) throw badRequest('这次的内容太长了，请精简后重试。');
  return clean;
}

/** Readers of an output fail in the ways of those that read a request or an answer. */
function read<T>(work: () => T): T {
  try {
    return work();
  } catch (error) {
    const isUnreadable = error instanceof SyntaxError || error instanceof ApiContractValidationError;
    if (isUnreadable || (error instanceof ApiFailure && error.status === 400)) throw unusable();
    throw error;
  }
}

function readCompletion(body: unknown) {
  try {
    const { submission, request } = parseByokFeatureCompletionRequest(body);
    return { submission, body: record(request) };
  } catch (error) {
    const isOutput = error instanceof ApiContractValidationError && error.issues[0].path === '$.outputText';
    throw isOutput ? unusable() : badRequest();
  }
}

export function createAi(services: Services) {
  const { db, now, model } = services;
  const { admit, careFor, demandConsent, onBudget } = createGate(services);
  const tokens = createPlanTokens(db, now);

  /** Asks the platform's model, on the user's free share. */
  async function ask(userId: string, request: ModelRequest): Promise<ModelAnswer> {
    if (!model) throw noLiveAi();
    demandConsent(userId);
    const messages = cleaned(request.messages);
    return onBudget(userId, () => model({ ...request, messages }));
  }

  /** Prepares a call for the user's own key. `subject` is what the output will be taken for. */
  function plan(featureType: string, userId: string, subject: readonly string[], request: TextRequest) {
    demandConsent(userId);
    const expiresAt = now() + BYOK_PLAN_TTL_MS;
    return byokFeaturePlanned({
      schemaVersion: 1,
      planToken: tokens.issue([userId, ...subject], expiresAt),
      featureType,
      messages: cleaned(request.messages),
      jsonMode: request.jsonMode ?? false,
      temperature: request.temperature ?? null,
      maxOutputTokens: request.maxOutputTokens,
      expiresAt,
    });
  }

  /** Part of the transaction that keeps what is made of the output. */
  function spend(planToken: string, userId: string, subject: readonly string[]) {
    if (tokens.spend(planToken, [userId, ...subject])) return;
    throw badRequest('这次准备的内容已经过期或用过了，请重新开始。');
  }

  /** Refusals travel in the envelope and undo what was begun. What the whole app acts on stays as it is. */
  function inEnvelope<T>(work: () => ByokFeatureEnvelope<T>): ByokFeatureEnvelope<T> {
    try {
      return db.transaction(work)();
    } catch (error) {
      if (!(error instanceof ApiFailure) || error.status === 200 || error.code === 'consent_required') throw error;
      return byokFeatureFailed(
        error.code === 'ai_output_invalid' ? 'output_invalid' : 'request_invalid',
        error.message,
      );
    }
  }

  function feature<Asked, Result>(route: Route, row: AiFeature<Asked, Result>) {
    const { path, written = (body) => body, json = false, temperature = null, maxOutputTokens, rules } = row;
    const featureType = path.slice(1).replace(/\/:?/g, '.');
    const subjectOf = ({ params, body }: Call) => [path, JSON.stringify(params), bodyHash(body)];

    function open(call: Call): Asked {
      careFor(written(call.body));
      return row.request(call);
    }

    /** Within a transaction. An answer that came in the meantime, to the same request sent twice, stands. */
    const finish = (output: string, asked: Asked, call: Call): Result =>
      row.known?.(asked, call) ?? read(() => row.result(output, asked, call));

    const requestFor = (asked: Asked) => ({
      messages: row.messages(asked),
      jsonMode: json,
      temperature,
      maxOutputTokens,
    });

    const planFor = (call: Call) => {
      const asked = open(call);
      const known = row.known?.(asked, call);
      if (known !== undefined) return byokFeatureReady(known);
      return plan(featureType, call.userId, subjectOf(call), requestFor(asked));
    };

    const complete = (completion: Call) => {
      const { submission, body } = readCompletion(completion.body);
      const call = { ...completion, body };
      spend(submission.planToken, call.userId, subjectOf(call));
      const asked = open(call);
      demandConsent(call.userId);
      return byokFeatureReady(finish(submission.outputText, asked, call));
    };

    if (!row.forEverybody) {
      route('POST', `${path}/byok/plan`, (call) => inEnvelope(() => planFor(call)), { ownReceipts: true });
      route('POST', `${path}/byok/complete`, (call) => inEnvelope(() => complete(call)), { ownReceipts: true });
    }

    /** The platform's road. */
    return async (call: Call): Promise<Result> => {
      const asked = open(call);
      const known = row.known?.(asked, call);
      if (known !== undefined) return known;
      const keep = (work: () => Result) => db.transaction(work).immediate();
      if (!model && rules) return keep(() => rules(asked, call));
      const { text } = await ask(call.userId, requestFor(asked));
      return keep(() => finish(text, asked, call));
    };
  }

  return { isLive: model !== null, admit, ask, plan, spend, feature };
}
