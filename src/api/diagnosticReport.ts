/*
 * Formats the diagnostic records as a bounded plain text. Work still in progress comes first after
 * the summary by time window, then finished actions, then requests. The records arrive oldest
 * first; `union` merges the two request lists and turns them newest first, an order that `windows`
 * depends on. The length limit is applied last, to the joined text, so the oldest requests at the
 * end are the first to go.
 */
import type {
  ActionDiagnosticRecord,
  AttemptDiagnosticRecord,
  PendingActionDiagnostic,
  RequestDiagnosticRecord,
} from './diagnostics';

export type DiagnosticRecords = {
  /** Oldest first, as all lists here. */
  requests: readonly RequestDiagnosticRecord[];
  /**
   * May share records with `requests`; `union` removes the doubles by `id`.
   */
  slowRequests: readonly RequestDiagnosticRecord[];
  actions: readonly ActionDiagnosticRecord[];
  running: { actions: readonly PendingActionDiagnostic[]; requests: readonly RequestDiagnosticRecord[] };
  /** Milliseconds from a moment until now. */
  since(at: number): number;
};

const HEADER =
  'HTTP 及操作（本机有界记录；UTC；total 含回包读取；attempt 为响应头或失败前耗时；server 为服务端处理；差值非纯网络延迟，均非首字延迟）';
const CUT_MARK = '\n[请求记录已截断]';
const WINDOW_MS = 300_000;

/** The text that goes with a feedback; empty when nothing happened yet. */
export function diagnosticReport(records: DiagnosticRecords, maxChars = 3900): string {
  const { requests, slowRequests, actions, running, since } = records;
  const inProgress = [
    ...running.actions.slice(-4).map(({ action, page, at }) => `进行中 ${action} page=${page} elapsed=${since(at)}ms`),
    ...running.requests
      .slice(-4)
      .map(
        ({ method, feature, page, at, attemptCount }) =>
          `等待中 ${method} ${feature} page=${page} elapsed=${since(at)}ms attempts=${attemptCount}`,
      ),
  ];
  if (requests.length + actions.length + inProgress.length === 0) return '';
  // The window line counts all records handed over, while the list at the end takes only the
  // latest 10 requests and 8 kept ones. The counts can therefore be higher than the number of
  // lines below.
  const lines = [
    HEADER,
    `5分钟窗口 样本/失败/取消/拦截/最长 ${windows(union(requests, slowRequests)).join(' ')}`,
    ...inProgress,
    '最近操作',
    ...actions.slice(-8).reverse().map(actionLine),
    '最近请求及保留慢/失败请求',
    ...union(requests.slice(-10), slowRequests.slice(-8)).map(requestLine),
  ];
  return cut(lines.join('\n'), maxChars);
}

/** Each record once, newest start first. */
function union(...lists: (readonly RequestDiagnosticRecord[])[]): RequestDiagnosticRecord[] {
  // For a repeated `id` the record from the later list wins. Records that started in the same
  // millisecond are ordered by the higher `id`.
  const byId = new Map(lists.flat().map((record) => [record.id, record]));
  return [...byId.values()].sort((a, b) => b.at - a.at || b.id - a.id);
}

const iso = (at: number) => new Date(at).toISOString();

function actionLine({ at, action, page, outcome, ms }: ActionDiagnosticRecord): string {
  return `${iso(at)} ${action} page=${page} ${outcome} ${ms}ms`;
}

function requestLine(record: RequestDiagnosticRecord): string {
  const { at, method, feature, page, action, outcome, totalMs, timeoutMs, attemptCount, attempts } = record;
  return [
    iso(at),
    method,
    feature,
    `page=${page}`,
    `action=${action}`,
    outcome,
    `total=${totalMs}ms`,
    `budget=${timeoutMs}ms`,
    `attempts=${attemptCount}[${attempts.map(attemptText).join(',')}]`,
  ].join(' ');
}

/**
 * A missing value becomes `-`, while a 0 is kept. An attempt that timed out after 50 ms reads
 * `timeout/-/50ms/server=-ms/-`.
 */
function attemptText({ outcome, status, ms, serverMs, requestId }: AttemptDiagnosticRecord): string {
  return `${outcome}/${status ?? '-'}/${ms}ms/server=${serverMs ?? '-'}ms/${requestId ?? '-'}`;
}

/** How the requests of each five minutes went, the newest eight windows first. */
function windows(newestFirst: readonly RequestDiagnosticRecord[]): string[] {
  const byStart = new Map<number, RequestDiagnosticRecord[]>();
  for (const record of newestFirst) {
    // Windows begin at multiples of five minutes, not at the first record: a start at 1,000,000
    // falls into the window from 900,000.
    const start = Math.floor(record.at / WINDOW_MS) * WINDOW_MS;
    byStart.set(start, [...(byStart.get(start) ?? []), record]);
  }
  // A `Map` keeps the order of insertion, so with records coming newest first the first eight
  // entries are the latest windows. Windows without a request do not appear.
  return [...byStart].slice(0, 8).map(([start, records]) => {
    const count = (outcome: string) => records.filter((record) => record.outcome === outcome).length;
    const [cancelled, blocked] = [count('cancelled'), count('blocked')];
    // Whatever is not a success, cancelled or blocked counts as failed. Of 5 records with 2
    // successes and 1 cancelled, 2 are failures.
    const failed = records.length - count('success') - cancelled - blocked;
    const longest = Math.max(...records.map(({ totalMs }) => totalMs));
    return `${iso(start).slice(5, 16)}Z:${records.length}/${failed}/${cancelled}/${blocked}/${longest}ms`;
  });
}

function cut(text: string, maxChars: number): string {
  // Keeps the limit between 0 and 5000 and whole; `NaN` and infinite values fall back to 3900.
  const limit = Number.isFinite(maxChars) ? Math.min(5000, Math.max(0, Math.floor(maxChars))) : 3900;
  if (text.length <= limit) return text;
  // The mark counts towards the limit: with 3900, 3890 characters stay and the mark takes 10. A
  // limit shorter than the mark leaves it out.
  return limit < CUT_MARK.length ? text.slice(0, limit) : text.slice(0, limit - CUT_MARK.length) + CUT_MARK;
}
