/*
 * Measures how late a 200 ms heartbeat arrives and turns delays within the accepted range into
 * events tagged with page and action. Each event goes into a short list of recent ones and into
 * running totals per page, and the report is built from both. A recorder keeps its state in a
 * closure and takes its clock as a parameter, so it can run without timers. For the app, one
 * shared recorder is installed once, and its text is joined with the module load timings.
 */
import { getLocalDiagnosticContext, safeDiagnosticPage, setDiagnosticPageGetter } from '@/api/diagnostics';
import { appState } from '@/native/appState';
import { getModuleLoadTimingsText } from './moduleLoads';

const HEARTBEAT_MS = 200;
const STALL_MS = 150;
/** Later than this the process was asleep, not busy. */
const SUSPENDED_MS = 10_000;
const KEPT_EVENTS = 80;
const LISTED_ROUTES = 10;
const LISTED_EVENTS = 20;
/**
 * Ticks around a switch between foreground and background say nothing about a busy thread.
 */
const TICKS_SKIPPED_AFTER_STATE_CHANGE = 2;

export type JankEvent = { route: string; action: string; lateMs: number; time: number };
type RouteStats = { count: number; worstMs: number; totalMs: number };
export type JankRecorder = ReturnType<typeof createJankRecorder>;

/** Notices stalls of the event thread by a heartbeat that comes late, and remembers on which page they happened. */
export function createJankRecorder(currentRoute: () => string, now = Date.now) {
  const startedAt = now();
  const events: JankEvent[] = [];
  const routes = new Map<string, RouteStats>();
  let expected = startedAt + HEARTBEAT_MS;
  let skip = 0;

  function pageOnScreen() {
    try {
      // An empty route counts as unknown, while a getter that throws puts the stall under startup.
      return safeDiagnosticPage(currentRoute() || 'unknown');
    } catch {
      return 'startup';
    }
  }

  function record(lateMs: number, time: number) {
    const route = pageOnScreen();
    // Page and action are read when the late beat arrives, so they describe the moment the stall
    // ended.
    events.push({ route, action: getLocalDiagnosticContext().action, lateMs, time });
    // The totals per page keep counting what is dropped here, so they can exceed the events
    // listed.
    if (events.length > KEPT_EVENTS) events.shift();
    const held = routes.get(route) ?? { count: 0, worstMs: 0, totalMs: 0 };
    routes.set(route, {
      count: held.count + 1,
      worstMs: Math.max(held.worstMs, lateMs),
      totalMs: held.totalMs + lateMs,
    });
  }

  function report(): string {
    if (events.length === 0) {
      return '本次会话未记录超过 150ms 的 JS 心跳延迟；不覆盖原生掉帧、网络等待及进程退出。';
    }
    // At least 1, so a report made within the first seconds does not speak of 0 minutes.
    const minutes = Math.max(1, Math.round((now() - startedAt) / 60_000));
    return [
      `── JS 心跳卡顿（本次会话 ${minutes} 分钟，阈值 ${STALL_MS}ms；不覆盖原生掉帧、网络等待及进程退出）──`,
      '按页面聚合：',
      ...[...routes]
        .sort(([, a], [, b]) => b.totalMs - a.totalMs)
        .slice(0, LISTED_ROUTES)
        .map(([route, { count, worstMs, totalMs }]) => `${route}: ${count} 次 / 最长 ${worstMs}ms / 累计 ${totalMs}ms`),
      ...(routes.has('startup') ? ['（startup 为冷启动模块加载与首帧，含一次性预期成本，不代表运行期卡顿）'] : []),
      '最近明细：',
      ...events
        .slice(-LISTED_EVENTS)
        .toReversed()
        .map(
          ({ route, action, lateMs, time }) =>
            `[${new Date(time).toISOString()}] ${route} action=${action} 卡 ${lateMs}ms`,
        ),
    ].join('\n');
  }

  return {
    tick() {
      const time = now();
      const late = Math.round(time - expected);
      // Counted from the actual time, not from the missed due time; otherwise one long stall would
      // make the following beats look late too.
      expected = time + HEARTBEAT_MS;
      if (skip > 0) skip -= 1;
      else if (late >= STALL_MS && late <= SUSPENDED_MS) record(late, time);
    },
    appStateChanged() {
      skip = TICKS_SKIPPED_AFTER_STATE_CHANGE;
      // No ticks run in the background, so the old due time may be long past.
      expected = now() + HEARTBEAT_MS;
    },
    report,
  };
}

let recorder: JankRecorder | null = null;

/** Starts the heartbeat for the life of the process and lets every diagnostic name pages the same way. */
export function installJankRecorder(currentRoute: () => string) {
  // A second call changes nothing, and its route getter is ignored.
  if (recorder) return;
  recorder = createJankRecorder(currentRoute);
  setDiagnosticPageGetter(currentRoute);
  // The method can be handed over bare because it uses closure variables and not `this`.
  appState.subscribe(recorder.appStateChanged);
  // Out of sight a browser lets its timers run late on purpose.
  setInterval(() => appState.current() !== 'background' && recorder?.tick(), HEARTBEAT_MS);
}

export function getJankReportText(): string {
  const heartbeat = recorder?.report() ?? 'JS 心跳监测尚未启动；不代表没有卡顿。';
  return [heartbeat, getModuleLoadTimingsText()].filter(Boolean).join('\n');
}
