import type { NetworkFailureKind } from './networkFailure';

export type RequestTimeoutTier = 'interactive' | 'model';

export const EDGE_PROXY_READ_TIMEOUT_MS = 300_000;
export const CLIENT_MODEL_ABANDON_FLOOR_MS = 120_000;
export const AI_MODEL_TIMEOUT_BUDGET_MS = 90_000;
export const CLIENT_INTERACTIVE_ABANDON_FLOOR_MS = 30_000;

/**
 * Who waits how long, outermost first. Each must outlast the next: a layer that gives up early leaves the one inside
 * computing, and billing, for nobody.
 */
export const WAIT_BUDGET_LADDER = [
  { layer: 'edge_proxy_read', ms: EDGE_PROXY_READ_TIMEOUT_MS },
  { layer: 'client_model', ms: CLIENT_MODEL_ABANDON_FLOOR_MS },
  { layer: 'server_model_budget', ms: AI_MODEL_TIMEOUT_BUDGET_MS },
  { layer: 'client_interactive', ms: CLIENT_INTERACTIVE_ABANDON_FLOOR_MS },
] as const;

export const REQUEST_TIMEOUT_TIERS: Readonly<Record<RequestTimeoutTier, number>> = {
  interactive: CLIENT_INTERACTIVE_ABANDON_FLOOR_MS,
  model: CLIENT_MODEL_ABANDON_FLOOR_MS,
};

/** A path that holds one of these anywhere waits for a language model. */
export const MODEL_TIMEOUT_PATH_FRAGMENTS = [
  '/chat/send',
  '/chat/generate-questions',
  '/memory/summarize',
  '/knowledge-tree/generate',
  '/drug-cards/generate',
  '/features/search/semantic',
  '/footprints/recap',
  '/footprints/weekly-review/draft',
  '/bookkeeping/companion-comment',
  '/learning/quizzes/generate-or-reuse',
  '/communication-board/review',
  '/personalize',
  '/ai-draft',
  '/ai-summary',
  '/byok/complete',
  '/generate',
  '/proofread',
] as const;

export function classifyRequestTimeoutTier(path: string): RequestTimeoutTier {
  const bare = path.split(/[?#]/u, 1)[0];
  return MODEL_TIMEOUT_PATH_FRAGMENTS.some((fragment) => bare.includes(fragment)) ? 'model' : 'interactive';
}

/** A hint can only lengthen the wait that the path asks for. */
export function resolveRequestTimeoutMs(path: string, hint?: number): number {
  const wished = typeof hint === 'number' && Number.isFinite(hint) ? hint : 0;
  return Math.min(
    Math.max(REQUEST_TIMEOUT_TIERS[classifyRequestTimeoutTier(path)], wished),
    EDGE_PROXY_READ_TIMEOUT_MS,
  );
}

export const TRANSPORT_RETRY_MAX_ATTEMPTS = 1;
export const TRANSPORT_RETRY_MIN_DELAY_MS = 300;
export const TRANSPORT_RETRY_MAX_DELAY_MS = 800;
/** A retry that has less time than this left would only fail again. */
export const TRANSPORT_RETRY_MIN_REQUEST_WINDOW_MS = 1_000;

export type FailedAttempt = {
  method: string;
  networkKind: NetworkFailureKind;
  /** Retries so far. */
  attempt: number;
  elapsedMs: number;
  budgetMs: number;
  random?: () => number;
};

/** How long to wait before the request is tried once more; null when it has failed for good. */
export function planTransportRetry({
  method,
  networkKind,
  attempt,
  elapsedMs,
  budgetMs,
  random = Math.random,
}: FailedAttempt): number | null {
  // Only reading is safe to repeat: a write may have arrived although its answer did not.
  if (method.toUpperCase() !== 'GET' || networkKind !== 'unreachable') return null;
  if (attempt >= TRANSPORT_RETRY_MAX_ATTEMPTS) return null;
  if (!Number.isFinite(budgetMs) || !Number.isFinite(elapsedMs)) return null;
  const spread = TRANSPORT_RETRY_MAX_DELAY_MS - TRANSPORT_RETRY_MIN_DELAY_MS + 1;
  const delay = TRANSPORT_RETRY_MIN_DELAY_MS + Math.floor(spread * Math.min(Math.max(random(), 0), 0.999999));
  return elapsedMs + delay + TRANSPORT_RETRY_MIN_REQUEST_WINDOW_MS > budgetMs ? null : delay;
}
