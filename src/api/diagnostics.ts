/*
 * Follows requests and user actions from start to finish and turns them into a bounded text
 * report. Starting one returns a handle; work waits in a pending map until its `finish` moves it
 * to the finished lists. Attempts must finish before their request does, because later results are
 * ignored. Names, ids and numbers are checked or replaced on the way in, so raw paths and free
 * text are not stored. One store is created at the end, and its functions are exported for the
 * whole app to share.
 */
import {
  type DiagnosticAction,
  type DiagnosticMethod,
  type DiagnosticOutcome,
  diagnosticFeature,
  safeDiagnosticAction,
  safeDiagnosticMethod,
  safeDiagnosticOutcome,
  safeDiagnosticPage,
} from './diagnosticNames';
import { diagnosticReport } from './diagnosticReport';

export type { DiagnosticAction, DiagnosticOutcome } from './diagnosticNames';
export { diagnosticFeature, safeDiagnosticPage } from './diagnosticNames';

/**
 * One day, used both as the age limit for records and as the ceiling for a duration.
 */
export const DIAGNOSTIC_MAX_AGE_MS = 86_400_000;
/**
 * Applies to pending requests and pending actions separately.
 */
export const DIAGNOSTIC_MAX_PENDING = 16;
export const DIAGNOSTIC_MAX_REQUESTS = 100;
/**
 * Failed requests share this list with the slow ones, whatever time they took.
 */
export const DIAGNOSTIC_MAX_SLOW_REQUESTS = 30;
export const DIAGNOSTIC_MAX_ACTIONS = 40;
export const DIAGNOSTIC_MAX_ATTEMPTS = 4;
export const DIAGNOSTIC_SLOW_REQUEST_MS = 2_000;

export type AttemptDiagnosticRecord = {
  /** From the start of the attempt to its response headers or its failure. */
  ms: number;
  outcome: DiagnosticOutcome;
  status?: number;
  requestId?: string;
  serverMs?: number;
};

/**
 * One object serves the request for its whole life: it is filled in place and may then stand in
 * both finished lists.
 */
export type RequestDiagnosticRecord = {
  id: number;
  at: number;
  feature: string;
  method: DiagnosticMethod;
  page: string;
  action: DiagnosticAction | 'none';
  timeoutMs: number;
  /**
   * Stays 0 until the request finishes; a pending request's elapsed time has to be worked out from
   * `at`.
   */
  totalMs: number;
  outcome: DiagnosticOutcome;
  /** The last few; `attemptCount` counts them all. */
  attempts: AttemptDiagnosticRecord[];
  attemptCount: number;
};

export type PendingActionDiagnostic = { action: DiagnosticAction; page: string; at: number };
export type ActionDiagnosticRecord = PendingActionDiagnostic & { id: number; ms: number; outcome: DiagnosticOutcome };

/**
 * Raw values as the caller has them; `attemptRecord` decides which are kept.
 */
export type AttemptResult = {
  outcome: DiagnosticOutcome;
  status?: number;
  requestId?: string | null;
  serverDurationMs?: string | null;
};

export type RequestDiagnostic = {
  startAttempt(): { finish(result: AttemptResult): void };
  finish(outcome: DiagnosticOutcome): void;
};

export type FeedbackDiagnosticStore = ReturnType<typeof createFeedbackDiagnosticStore>;

/**
 * Remembers, in memory only, how the latest requests and a few actions went, so that a feedback can say what happened.
 * Everything is bounded in number and age.
 */
export function createFeedbackDiagnosticStore(clock: () => number = Date.now) {
  // Maps keep insertion order, which both the eviction of the oldest entry and the search for the
  // newest action rely on.
  const pendingRequests = new Map<number, RequestDiagnosticRecord>();
  const pendingActions = new Map<number, PendingActionDiagnostic>();
  const requests: RequestDiagnosticRecord[] = [];
  const slowRequests: RequestDiagnosticRecord[] = [];
  const actions: ActionDiagnosticRecord[] = [];
  let lastId = 0;
  let getPage: () => unknown = () => 'startup';

  // A clock that has been set back gives 0 rather than a negative time.
  const since = (at: number) => duration(clock() - at);
  const isRecent = ({ at }: { at: number }) => clock() - at < DIAGNOSTIC_MAX_AGE_MS;

  // Trims in place, since the lists are shared constants. Age goes first, then the count: with 101
  // records and a limit of 100, the one that finished earliest is dropped.
  function prune(records: { at: number }[], limit: number) {
    const oldest = clock() - DIAGNOSTIC_MAX_AGE_MS;
    // Records stand in the order in which they finished, so an old one may be anywhere.
    if (records.some(({ at }) => at < oldest)) {
      records.splice(0, records.length, ...records.filter(({ at }) => at >= oldest));
    }
    if (records.length > limit) records.splice(0, records.length - limit);
  }

  // Reporting must not break the request it describes, so an error from the getter ends here.
  function currentPage(): string {
    try {
      return safeDiagnosticPage(getPage());
    } catch {
      return 'unknown';
    }
  }

  // With several actions under way the one started last wins; when it finishes, the one before it
  // is named again.
  function context(): { page: string; action: DiagnosticAction | 'none' } {
    const newest = [...pendingActions.values()].filter(isRecent).pop();
    return { page: currentPage(), action: newest?.action ?? 'none' };
  }

  // Page and action are read once, at the start, so navigating during the request doesn't change
  // where it is said to come from.
  function startRequest(request: { method: string; path: string; timeoutMs: number }): RequestDiagnostic {
    const record: RequestDiagnosticRecord = {
      id: ++lastId,
      at: clock(),
      feature: diagnosticFeature(request.path),
      method: safeDiagnosticMethod(request.method),
      ...context(),
      timeoutMs: duration(request.timeoutMs),
      totalMs: 0,
      outcome: 'error',
      attempts: [],
      attemptCount: 0,
    };
    let finished = false;
    addPending(pendingRequests, record.id, record);

    return {
      startAttempt() {
        const startedAt = clock();
        let recorded = false;
        // Counted at the start, so an attempt that never finishes is in the count but not in the
        // list.
        record.attemptCount += 1;
        return {
          finish(result) {
            // The second condition keeps a late attempt from altering a request that is already
            // recorded.
            if (recorded || finished) return;
            recorded = true;
            record.attempts.push(attemptRecord(since(startedAt), result));
            if (record.attempts.length > DIAGNOSTIC_MAX_ATTEMPTS) record.attempts.shift();
          },
        };
      },
      finish(outcome) {
        if (finished) return;
        finished = true;
        // Does nothing if the entry was evicted; the record itself lives on in this closure and is
        // still stored below.
        pendingRequests.delete(record.id);
        record.totalMs = since(record.at);
        record.outcome = safeDiagnosticOutcome(outcome);
        requests.push(record);
        // Uses the checked outcome. A success of 1,999 ms stays out, one of 2,000 ms goes in.
        if (record.outcome !== 'success' || record.totalMs >= DIAGNOSTIC_SLOW_REQUEST_MS) slowRequests.push(record);
        prune(requests, DIAGNOSTIC_MAX_REQUESTS);
        prune(slowRequests, DIAGNOSTIC_MAX_SLOW_REQUESTS);
      },
    };
  }

  function startAction(name: DiagnosticAction): { finish(outcome: DiagnosticOutcome): void } {
    const id = ++lastId;
    const pending = { action: safeDiagnosticAction(name), page: currentPage(), at: clock() };
    let finished = false;
    addPending(pendingActions, id, pending);
    return {
      finish(outcome) {
        if (finished) return;
        finished = true;
        pendingActions.delete(id);
        actions.push({ id, ...pending, ms: since(pending.at), outcome: safeDiagnosticOutcome(outcome) });
        prune(actions, DIAGNOSTIC_MAX_ACTIONS);
      },
    };
  }

  // Prunes again because records age even when nothing finishes. Pending entries are only
  // filtered, so an old one can still finish later.
  function report(maxChars?: number): string {
    prune(requests, DIAGNOSTIC_MAX_REQUESTS);
    prune(slowRequests, DIAGNOSTIC_MAX_SLOW_REQUESTS);
    prune(actions, DIAGNOSTIC_MAX_ACTIONS);
    const running = {
      actions: [...pendingActions.values()].filter(isRecent),
      requests: [...pendingRequests.values()].filter(isRecent),
    };
    // Passing `since` makes elapsed times use the same clock as the records.
    return diagnosticReport({ requests, slowRequests, actions, running, since }, maxChars);
  }

  return {
    startRequest,
    startAction,
    context,
    report,
    // The getter is called at each start or context lookup, not here, so it may be set before it
    // can answer.
    setPageGetter(getter: () => unknown): void {
      getPage = getter;
    },
  };
}

/**
 * Entries come in one at a time, so removing the first key is enough to hold the limit.
 */
function addPending<T>(pending: Map<number, T>, id: number, entry: T) {
  pending.set(id, entry);
  if (pending.size > DIAGNOSTIC_MAX_PENDING) pending.delete(pending.keys().next().value as number);
}

/**
 * A field that fails its check is left out, while the attempt itself is still recorded.
 */
function attemptRecord(ms: number, { outcome, status, requestId, serverDurationMs }: AttemptResult) {
  const record: AttemptDiagnosticRecord = { ms, outcome: safeDiagnosticOutcome(outcome) };
  if (Number.isInteger(status) && Number(status) >= 100 && Number(status) <= 599) record.status = status;
  if (requestId && /^req-[a-z0-9]{1,16}$/u.test(requestId)) record.requestId = requestId;
  // Eight digits can still exceed a day: `90000000` fits the pattern but is above 86,400,000 and
  // is dropped.
  if (serverDurationMs && /^\d{1,8}$/u.test(serverDurationMs) && Number(serverDurationMs) <= DIAGNOSTIC_MAX_AGE_MS) {
    record.serverMs = Number(serverDurationMs);
  }
  return record;
}

/**
 * Gives a whole number from 0 to one day: 12.4 becomes 12, -5 becomes 0, and NaN or Infinity
 * becomes 0.
 */
function duration(ms: number): number {
  return Number.isFinite(ms) ? Math.min(DIAGNOSTIC_MAX_AGE_MS, Math.max(0, Math.round(ms))) : 0;
}

const diagnostics = createFeedbackDiagnosticStore();

/**
 * The store's functions use closures rather than `this`, so they work when detached like this.
 */
export const startRequestDiagnostic = diagnostics.startRequest;
export const startLocalDiagnosticAction = diagnostics.startAction;
export const getLocalDiagnosticContext = diagnostics.context;
export const getFeedbackNetworkDiagnosticsText = diagnostics.report;
export const setDiagnosticPageGetter = diagnostics.setPageGetter;
