import { type Clock, pause } from '@/core/clock';
import type { RequestDiagnostic } from './diagnostics';
import { NetworkError } from './errors';
import { classifyNetworkFailure, type NetworkFailureKind, requestCancelled } from './networkFailure';
import { planTransportRetry } from './timeouts';

export type Delivery = {
  /** Addresses to try in turn, the current one first. */
  baseUrls: readonly string[];
  path: string;
  init: { method: string; headers: Record<string, string>; body?: string };
  /** Covers all attempts together, up to the headers of the answer. */
  budgetMs: number;
  signal?: AbortSignal;
  diagnostic: RequestDiagnostic;
};

export type DeliveryPorts = { fetch: typeof fetch; clock: Clock; random: () => number };

/**
 * Brings a request to the server: one address after another, then, for a read, the current one once more. The first
 * answer counts, whatever its status. Fails with a `NetworkError` when none came, or with an `AbortError` when the
 * caller gave up.
 */
export async function deliver(
  delivery: Delivery,
  ports: DeliveryPorts,
): Promise<{ response: Response; baseUrl: string }> {
  const { baseUrls, init, budgetMs, signal } = delivery;
  const { clock, random } = ports;
  const startedAt = clock.now();
  const ahead = [...baseUrls];
  let retries = 0;
  let timedOut = false;

  for (let baseUrl = ahead.shift(); baseUrl !== undefined; baseUrl = ahead.shift()) {
    if (signal?.aborted) throw requestCancelled();
    const remainingMs = startedAt + budgetMs - clock.now();
    // Timers may ring a millisecond early; what is left then is no time for another attempt.
    if (remainingMs <= 1) {
      timedOut = true;
      break;
    }
    const answer = await attempt(baseUrl, remainingMs, delivery, ports);
    if (signal?.aborted) throw requestCancelled();
    if (typeof answer !== 'string') return { response: answer, baseUrl };
    timedOut ||= answer === 'timeout';
    if (ahead.length > 0) continue;

    const elapsedMs = clock.now() - startedAt;
    const delay = planTransportRetry({
      method: init.method,
      networkKind: answer,
      attempt: retries,
      elapsedMs,
      budgetMs,
      random,
    });
    if (delay === null) break;
    retries += 1;
    await pause(delay, clock, signal);
    ahead.push(baseUrls[0]);
  }
  throw new NetworkError(null, timedOut ? 'timeout' : 'unreachable');
}

async function attempt(
  baseUrl: string,
  remainingMs: number,
  { path, init, signal, diagnostic }: Delivery,
  { fetch, clock }: DeliveryPorts,
): Promise<Response | NetworkFailureKind> {
  const controller = new AbortController();
  const abort = () => controller.abort();
  const stopTimer = clock.after(remainingMs, abort);
  signal?.addEventListener('abort', abort);
  const record = diagnostic.startAttempt();
  try {
    const response = await fetch(baseUrl + path, { ...init, signal: controller.signal });
    record.finish({
      outcome: response.ok ? 'success' : 'http_error',
      status: response.status,
      requestId: response.headers.get('X-Request-Id'),
      serverDurationMs: response.headers.get('X-Server-Duration-Ms'),
    });
    return response;
  } catch (error) {
    const kind = classifyNetworkFailure(error, controller.signal.aborted);
    record.finish({ outcome: signal?.aborted ? 'cancelled' : kind });
    return kind;
  } finally {
    stopTimer();
    signal?.removeEventListener('abort', abort);
  }
}
