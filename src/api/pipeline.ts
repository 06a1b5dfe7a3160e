import type { CrisisHotline } from '@/contracts/chat';
import { type Clock, systemClock } from '@/core/clock';
import { isRecord } from '@/core/text';
import { getAppBuildIdentityHeaders } from './appBuildIdentityHeaders';
import type { BaseUrls } from './baseUrls';
import { deliver } from './delivery';
import { type DiagnosticOutcome, startRequestDiagnostic } from './diagnostics';
import { answerHandlers, CrisisInterventionError, NetworkError } from './errors';
import { isAvailabilityCriticalPath } from './maintenance';
import { refusalError } from './refusal';
import { BACKGROUND_WRITES, createRequestSharing, inFlightRequestKey } from './sharing';
import { emitServerAvailabilitySignal, invalidateActivitySignals } from './signals';
import { resolveRequestTimeoutMs } from './timeouts';

export type RequestMethod = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';

export type RequestOptions = {
  /** Aborting it fails the request with an `AbortError`. Such a request is never shared. */
  signal?: AbortSignal;
  /** `false` keeps the request to the current address, for writes that must not arrive twice. */
  allowFallback?: boolean;
};

/** Sends JSON and answers with JSON, or with undefined where the server has nothing to say (204). */
export type Request = <T = unknown>(
  method: RequestMethod,
  path: string,
  token?: string | null,
  body?: unknown,
  /** Longest wait that the caller expects; it can only lengthen the wait that the path has anyway. */
  timeoutMs?: number,
  extraHeaders?: Readonly<Record<string, string>>,
  options?: RequestOptions,
) => Promise<T>;

export type RequestPorts = {
  baseUrls: Pick<BaseUrls, 'current' | 'toTry' | 'adopt'>;
  appVersion: string;
  fetch?: typeof fetch;
  clock?: Clock;
  random?: () => number;
  startDiagnostic?: typeof startRequestDiagnostic;
};

/** These show a crisis in the conversation itself. */
const CRISIS_AWARE_PATHS = ['/chat/send', '/chat/send/byok/complete'];

/** The single road to the server's JSON API. */
export function createRequest({
  baseUrls,
  appVersion,
  fetch = (...args) => globalThis.fetch(...args),
  clock = systemClock,
  random = Math.random,
  startDiagnostic = startRequestDiagnostic,
}: RequestPorts): Request {
  const { shareInFlightRequest, invalidateReusableResults } = createRequestSharing(clock.now);

  const performRequest: Request = async (method, path, token, body, timeoutMs, extraHeaders, options = {}) => {
    const { signal, allowFallback = true } = options;
    const critical = isAvailabilityCriticalPath(path);
    const budgetMs = resolveRequestTimeoutMs(path, timeoutMs);
    const diagnostic = startDiagnostic({ method, path, timeoutMs: budgetMs });
    // What is recorded if the next step fails.
    let outcome: DiagnosticOutcome = 'error';
    try {
      const urls = allowFallback ? baseUrls.toTry() : [baseUrls.current()];
      const headers = requestHeaders(path, token, body, extraHeaders);
      const init = { method, headers, body: body === undefined ? undefined : JSON.stringify(body) };
      const delivery = { baseUrls: urls, path, init, budgetMs, signal, diagnostic };
      const { response, baseUrl } = await deliver(delivery, { fetch, clock, random }).catch((error) => {
        if (error instanceof NetworkError) {
          outcome = error.kind;
          emitServerAvailabilitySignal({ kind: 'transport_failure', critical, networkKind: error.kind });
        }
        throw error;
      });
      if (!response.ok) {
        outcome = 'http_error';
        throw await refusalError(response, { token, critical });
      }
      // A fallback that serves becomes the first choice; whether that can be remembered does not concern this request.
      if (baseUrl !== urls[0]) baseUrls.adopt(baseUrl).catch(() => undefined);
      emitServerAvailabilitySignal({ kind: 'api_reachable', critical });

      outcome = 'invalid_response';
      const answer = response.status === 204 ? undefined : await response.json();
      outcome = 'blocked';
      if (!CRISIS_AWARE_PATHS.includes(path)) stopAtCrisis(answer);
      outcome = 'success';
      return answer;
    } finally {
      diagnostic.finish(signal?.aborted ? 'cancelled' : outcome);
    }
  };

  function requestHeaders(
    path: string,
    token: string | null | undefined,
    body: unknown,
    extraHeaders: Readonly<Record<string, string>> | undefined,
  ): Record<string, string> {
    return {
      ...extraHeaders,
      ...getAppBuildIdentityHeaders(),
      'X-App-Version': appVersion,
      ...(body !== undefined && { 'Content-Type': 'application/json' }),
      ...(token && { Authorization: `Bearer ${token}` }),
      ...(path.startsWith('/bookkeeping/v2/') && { 'x-bookkeeping-avatar-snapshot': '1' }),
    };
  }

  return async (method, path, token, body, timeoutMs, extraHeaders, options) => {
    const send = () => performRequest<never>(method, path, token, body, timeoutMs, extraHeaders, options);
    if (method === 'GET') {
      const { signal, allowFallback } = options ?? {};
      const hasSignal = signal !== undefined;
      const key = inFlightRequestKey({ method, path, token, body, timeoutMs, extraHeaders, hasSignal, allowFallback });
      return shareInFlightRequest(key, send);
    }
    if (BACKGROUND_WRITES.includes(path)) return send();
    // A write spoils what was read before it and, since it may take effect at any moment, what is read during it.
    invalidateReusableResults();
    try {
      return await send();
    } finally {
      invalidateReusableResults();
      if (path.startsWith('/tasks') || path.startsWith('/footprints')) invalidateActivitySignals(token);
    }
  };
}

function stopAtCrisis(answer: unknown): void {
  const crisis = isRecord(answer) && isRecord(answer.crisis) ? answer.crisis : null;
  if (!isRecord(answer) || crisis?.level !== 'crisis') return;
  const reply = answer.reply as string | undefined;
  const hotlines = (crisis.hotlines ?? []) as CrisisHotline[];
  answerHandlers.crisis.call(hotlines, reply, crisis.acute as boolean | undefined);
  throw new CrisisInterventionError(reply, hotlines);
}
