import { getApiBaseUrl } from '@/api/baseUrls';
import { authenticatedMediaHeaders } from '@/api/request';
import type { CrisisHotline } from '@/contracts/chat';
import { withTimeout } from '@/core/clock';
import { createSlot } from '@/core/signals';
import { isRecord, type JsonRecord } from '@/core/text';

const LIMIT_MS = 25_000;

/** The server refused. The message is its own sentence. */
export class ByokFeatureHttpError extends Error {
  override name = 'ByokFeatureHttpError';
  constructor(
    readonly status: number,
    text: string,
    readonly code?: string,
  ) {
    super(text || `请求失败：${status}`);
  }
}

/** The names of these two are those of the API client's errors: callers know both families by them. */
export class ByokFeatureCrisisError extends Error {
  override name = 'CrisisInterventionError';
  constructor() {
    super('byok_feature_crisis');
  }
}

export class ByokFeatureAiConsentError extends Error {
  override name = 'AiConsentRequiredError';
  constructor() {
    super('ai_consent_required');
  }
}

export class ByokFeatureUnsafeRequestError extends Error {
  override name = 'ByokFeatureUnsafeRequestError';
}

/** The root has already shown help or the consent dialog; callers say nothing more. */
export const isByokFeatureInterceptedError = (error: unknown): boolean =>
  isRecord(error) && (error.name === 'CrisisInterventionError' || error.name === 'AiConsentRequiredError');

export type ByokFeatureInterceptors = {
  onCrisis(hotlines: CrisisHotline[], reply?: string, acute?: boolean): void;
  onAiConsentRequired(): void;
};

const interceptors = createSlot<() => ByokFeatureInterceptors>();

/** Setting replaces the earlier handlers, null removes them. The function given back removes only one's own. */
export const setByokFeatureInterceptors = (handlers: ByokFeatureInterceptors | null) =>
  interceptors.set(handlers && (() => handlers));

export type ByokFeatureHttp = (path: string, body: unknown, signal: AbortSignal) => Promise<unknown>;

/**
 * The server's side of an own-key feature. It is not the app's usual road: a plan is signed for one address and one use,
 * so nothing is sent elsewhere or twice.
 */
export function createByokFeatureHttp(token: string): ByokFeatureHttp {
  return async (path, body, signal) => {
    const init = {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', ...authenticatedMediaHeaders(token) },
      body: JSON.stringify(body),
    };
    const send = (ended: AbortSignal) => fetch(getApiBaseUrl() + path, { ...init, signal: ended });
    const response = await withTimeout(LIMIT_MS, send, undefined, signal);
    if (!response.ok) throw await refusalOf(response);
    const reply: unknown = await response.json();
    stopAtSafety(isRecord(reply) ? reply : {});
    return reply;
  };
}

function stopAtSafety({ crisis, safety, reply }: JsonRecord) {
  const text = typeof reply === 'string' ? reply : undefined;
  if (isRecord(crisis) && crisis.level === 'crisis') {
    const hotlines = (crisis.hotlines ?? []) as CrisisHotline[];
    interceptors.call()?.onCrisis(hotlines, text, crisis.acute as boolean | undefined);
    throw new ByokFeatureCrisisError();
  }
  if (isRecord(safety) && safety.type === 'unsafe_request') {
    throw new ByokFeatureUnsafeRequestError(text?.trim() ? text : '这次请求没有通过内容检查。');
  }
}

async function refusalOf(response: Response): Promise<Error> {
  const text = await response.text().catch(() => '');
  const { error, code } = parseRecord(text);
  if (response.status === 403 && code === 'consent_required') {
    interceptors.call()?.onAiConsentRequired();
    return new ByokFeatureAiConsentError();
  }
  const told = typeof error === 'string' ? error : text;
  return new ByokFeatureHttpError(response.status, told, typeof code === 'string' ? code : undefined);
}

function parseRecord(text: string): JsonRecord {
  try {
    const json: unknown = JSON.parse(text);
    return isRecord(json) ? json : {};
  } catch {
    return {};
  }
}
