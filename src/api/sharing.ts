/** The home screens ask for these again and again, so a fresh answer serves them for a moment. */
export const REUSABLE_RESULT_PATHS: readonly string[] = ['/pet', '/tasks'];
export const REUSABLE_RESULT_WINDOW_MS = 5_000;

/**
 * What the app sends by itself, just when the first page asks for its data. Nobody waits to see what comes of it, so it
 * spoils no answer.
 */
export const BACKGROUND_WRITES: readonly string[] = [
  '/usage/heartbeat',
  '/features/engagement',
  '/tasks/sync-holidays',
  '/exam/companion/sync',
];

export type ShareableRequest = {
  method: string;
  path: string;
  token?: string | null;
  body?: unknown;
  timeoutMs?: number;
  extraHeaders?: Readonly<Record<string, string>>;
  hasSignal: boolean;
  allowFallback?: boolean;
};

/** Requests with equal keys get equal answers; null for a request that must go out on its own. */
export function inFlightRequestKey({
  method,
  path,
  token,
  body,
  timeoutMs,
  extraHeaders,
  hasSignal,
  allowFallback,
}: ShareableRequest): string | null {
  const alone = method !== 'GET' || body !== undefined || hasSignal || Object.keys(extraHeaders ?? {}).length > 0;
  return alone ? null : JSON.stringify([path, token ?? null, timeoutMs ?? null, allowFallback ?? null]);
}

/** A copy of an answer, so that no caller can change what another one sees. */
export function snapshotForSharer<T>(value: T): T {
  if (typeof value !== 'object' || value === null) return value;
  try {
    return JSON.parse(JSON.stringify(value));
  } catch {
    return value;
  }
}

/** Identical reads cost one request, however many screens ask at once. */
export function createRequestSharing(now: () => number) {
  const inFlight = new Map<string, Promise<unknown>>();
  const reusable = new Map<string, { value: unknown; at: number }>();
  let generation = 0;

  return {
    async shareInFlightRequest<T>(key: string | null, run: () => Promise<T>): Promise<T> {
      if (key === null) return run();
      const running = inFlight.get(key) as Promise<T> | undefined;
      if (running) return running.then(snapshotForSharer);
      const kept = reusable.get(key);
      if (kept && now() - kept.at < REUSABLE_RESULT_WINDOW_MS) return snapshotForSharer(kept.value as T);

      const startedIn = generation;
      const own = run();
      inFlight.set(key, own);
      try {
        const value = await own;
        if (generation === startedIn && REUSABLE_RESULT_PATHS.includes(JSON.parse(key)[0])) {
          reusable.set(key, { value: snapshotForSharer(value), at: now() });
        }
        return value;
      } finally {
        if (inFlight.get(key) === own) inFlight.delete(key);
      }
    },

    /** After a write nothing read before it may be served, not even the answer of a read that is still under way. */
    invalidateReusableResults(): void {
      generation += 1;
      inFlight.clear();
      reusable.clear();
    },
  };
}
