/*
 * Wraps console.warn and console.error so that each call leaves a short classified entry before it
 * goes on to the former method. The words of a call are matched against fixed lists, and only
 * names from those lists or fixed fallbacks enter the message. Entries sit in one module-wide
 * array, oldest first and limited to 40, which the report reads in reverse.
 */
import { getLocalDiagnosticContext } from '@/api/diagnostics';

export type CapturedLogEntry = {
  level: 'warn' | 'error';
  /** What kind of thing happened, never the words of the call: those can hold what a user wrote. */
  message: string;
  time: number;
  page: string;
  action: string;
};

const KEPT = 40;
const entries: CapturedLogEntry[] = [];
let installed = false;

type Rule = readonly [patterns: readonly string[], name: string];

/**
 * The first matching rule wins, so the order is a ranking: "chat request failed" is chat, because
 * network comes last. Patterns must be lower case, since the text is lowered before the search.
 */
const AREAS: readonly Rule[] = [
  [['weather', 'location'], 'weather'],
  [['floating', 'overlay', 'screenshot'], 'floating'],
  [['chat', 'vision'], 'chat'],
  [['bookkeeping'], 'bookkeeping'],
  [['sync', 'sqlite', 'database'], 'storage'],
  [['notification', 'reminder'], 'notifications'],
  [['auth', 'login', 'session'], 'auth'],
  [['render', 'component', 'react'], 'render'],
  [['feedback'], 'feedback'],
  [['request', 'network', 'fetch'], 'network'],
];

/**
 * position_timeout has to stand before timeout, which it contains.
 */
const REASONS: readonly Rule[] = [
  [['position_timeout'], 'position_timeout'],
  [['location is unavailable'], 'location_unavailable'],
  [['timeout', 'timed out'], 'timeout'],
  [['cancelled', 'canceled', 'abort'], 'cancelled'],
  [['network request failed', 'failed to fetch'], 'unreachable'],
];

/**
 * An error's name can be set to any text, so names outside this list are replaced by OtherError.
 */
const ERROR_CLASSES = [
  'Error',
  'TypeError',
  'RangeError',
  'SyntaxError',
  'AbortError',
  'NetworkError',
  'ApiError',
  'WeatherDeviceLocationError',
  'CrisisInterventionError',
  'AiConsentRequiredError',
];

function firstMatch(rules: readonly Rule[], text: string, fallback: string): string {
  const lower = text.toLowerCase();
  return rules.find(([patterns]) => patterns.some((pattern) => lower.includes(pattern)))?.[1] ?? fallback;
}

/** One log call as area, class and reason. */
export function summarizeConsoleArguments(args: readonly unknown[]): string {
  // Without a leading string the area falls back to other; an error's message is searched for the
  // reason only.
  const lead = typeof args[0] === 'string' ? args[0] : '';
  const error = args.find((arg) => arg instanceof Error);
  const kind = error ? (ERROR_CLASSES.includes(error.name) ? error.name : 'OtherError') : 'notice';
  return [
    firstMatch(AREAS, lead, 'other'),
    kind,
    firstMatch(REASONS, `${lead} ${error?.message ?? ''}`, 'unspecified'),
  ].join(' ');
}

/** From here on warnings and errors of the console are also kept, reduced to their kind, for feedback reports. */
export function installLogCapture() {
  // A second wrapper around the first would record each call twice.
  if (installed) return;
  installed = true;
  for (const level of ['warn', 'error'] as const) {
    // Taken before the replacement, so that forwarding reaches the former method and not the
    // wrapper itself.
    const forward = console[level];
    console[level] = (...args: unknown[]) => {
      const { page, action } = getLocalDiagnosticContext();
      entries.push({ level, message: summarizeConsoleArguments(args), time: Date.now(), page, action });
      if (entries.length > KEPT) entries.shift();
      forward.apply(console, args);
    };
  }
}

/** The captured calls, newest first. */
export function getRecentLogsText(): string {
  // toReversed works on a copy; the buffer must stay oldest first, because shift drops the oldest
  // entry.
  return entries
    .toReversed()
    .map(
      ({ level, message, time, page, action }) =>
        `[${new Date(time).toISOString()}] ${level.toUpperCase()} page=${page} action=${action}: ${message}`,
    )
    .join('\n');
}
