import { isRecord, type JsonRecord, takeUnits } from '@/core/text';
import { identifier, integer, isCleanText, record, schemaVersion } from './exactRecords';
import { ApiContractValidationError, contractIssue } from './issues';
import {
  checked,
  contract,
  exactly,
  isIntegerIn,
  listOf,
  memberReader,
  objectOnly,
  oneOf,
  type Reader,
  recordIn,
  rule,
} from './reading';

/**
 * How a feature runs on the user's own provider key, which never leaves the phone. The app sends its request to a plan
 * endpoint, which answers with the result, a failure or a prepared call. The app makes that call itself and sends what
 * the provider said to the complete endpoint, which answers with the result or a failure.
 */
export const BYOK_FEATURE_SCHEMA_VERSION = 1;
export const BYOK_EXECUTION_SCHEMA_VERSION = 1;
export const BYOK_FEATURE_OUTCOMES = ['planned', 'ready', 'failed'] as const;
export const BYOK_FEATURE_FAILURE_STATES = [
  'request_invalid',
  'safety_blocked',
  'unavailable',
  'output_invalid',
] as const;
export const BYOK_PLAN_STATES = ['planned', 'request_invalid', 'safety_blocked', 'unavailable'] as const;
export const BYOK_FINISH_REASONS = ['stop', 'length', 'unknown'] as const;
export const BYOK_MAX_PLAN_CHARS = 120_000;
export const BYOK_MAX_OUTPUT_CHARS = 40_000;
/** Only the server looks at the time; the app sends an old plan like any other. */
export const BYOK_PLAN_TTL_MS = 15 * 60_000;

const LONGEST_SAFE_MESSAGE = 240;

const unused = exactly(null);
const count = integer(0, 10_000_000);
const planToken = rule<string>(
  'signed plan token',
  (value) => typeof value === 'string' && /^[\w-]{16,4096}\.[0-9a-f]{64}$/.test(value),
  '',
);
const safeText = (max: number) =>
  rule<string>(`safe text(1-${max} chars)`, (value) => isCleanText(value, max) && value !== '', '');

/** The record stays as it came, and its issues name places within it, also where another record encloses it. */
function asReceived<T>(reader: Reader<T>): Reader<T> {
  return (value, _, issues) => {
    reader(value, '$', issues);
    return value as T;
  };
}

// ── The call that the server prepared ────────────────────────────────────────────────────────────────────────────────

const message = record({
  role: oneOf(['system', 'user', 'assistant']),
  content: safeText(BYOK_MAX_PLAN_CHARS),
});

const messages = checked(
  listOf(message, { min: 1, max: 40, expected: '1-40 messages', excess: 'drop' }),
  (read, expect) => {
    const total = read.reduce((sum, { content }) => sum + content.length, 0);
    expect(total <= BYOK_MAX_PLAN_CHARS, '', `total <= ${BYOK_MAX_PLAN_CHARS} chars`, read);
  },
);

const executionPlan = asReceived(
  record({
    schemaVersion,
    planToken,
    featureType: identifier(80),
    messages,
    jsonMode: rule<boolean>('boolean', (value) => typeof value === 'boolean', false),
    temperature: rule<number | null>(
      'null or number(0-2)',
      (value) => value === null || (typeof value === 'number' && value >= 0 && value <= 2),
      null,
    ),
    maxOutputTokens: integer(1, 32_000),
    expiresAt: rule<number>('positive integer timestamp', (value) => isIntegerIn(value, 1, Number.MAX_SAFE_INTEGER), 1),
  }),
);

export type ByokMessage = ReturnType<typeof message>;
export type ByokExecutionPlan = ReturnType<typeof executionPlan>;

export const parseByokExecutionPlan = contract('BYOK execution plan', executionPlan);

// ── What the provider said ───────────────────────────────────────────────────────────────────────────────────────────

const submission = asReceived(
  record({
    schemaVersion,
    planToken,
    outputText: safeText(BYOK_MAX_OUTPUT_CHARS),
    finishReason: oneOf(BYOK_FINISH_REASONS),
    providerId: identifier(40),
    modelId: identifier(160),
    inputTokens: count,
    outputTokens: count,
  }),
);

export type ByokCompletionSubmission = ReturnType<typeof submission>;

export const parseByokCompletionSubmission = contract('BYOK completion submission', submission);

const completionRequest = recordIn({ unknownKey: 'known field' })(
  {
    schemaVersion,
    submission,
    /** The request that the plan was made for, once more. */
    request: rule<NonNullable<unknown> | null>('required field', (value) => value !== undefined, null),
  },
  { readFirst: ['schemaVersion', 'request'] },
);

export type ByokFeatureCompletionRequest = ReturnType<typeof completionRequest>;

export const parseByokFeatureCompletionRequest = contract(
  'BYOK feature completion request',
  objectOnly(completionRequest),
);

// ── The server's answers ─────────────────────────────────────────────────────────────────────────────────────────────

export type ByokFeatureFailureState = (typeof BYOK_FEATURE_FAILURE_STATES)[number];

type Envelope<O, P, R, S, M> = { schemaVersion: 1; outcome: O; plan: P; result: R; state: S; safeMessage: M };
export type ByokFeaturePlanned = Envelope<'planned', ByokExecutionPlan, null, null, null>;
export type ByokFeatureReady<T> = Envelope<'ready', null, T, null, null>;
export type ByokFeatureFailed = Envelope<'failed', null, null, ByokFeatureFailureState, string>;
export type ByokFeatureEnvelope<T> = ByokFeaturePlanned | ByokFeatureReady<T> | ByokFeatureFailed;

const EMPTY = {
  schemaVersion: BYOK_FEATURE_SCHEMA_VERSION,
  outcome: 'ready',
  plan: null,
  result: null,
  state: null,
  safeMessage: null,
} as const;

export const byokFeaturePlanned = (plan: ByokExecutionPlan): ByokFeaturePlanned => ({
  ...EMPTY,
  outcome: 'planned',
  plan,
});

export const byokFeatureReady = <T>(result: T): ByokFeatureReady<T> => ({ ...EMPTY, result });

export const byokFeatureFailed = (state: ByokFeatureFailureState, message: string): ByokFeatureFailed => ({
  ...EMPTY,
  outcome: 'failed',
  state,
  safeMessage: takeUnits(message, LONGEST_SAFE_MESSAGE),
});

/** Tells an envelope from the other answers of an endpoint that gives either. */
export function isByokFeatureEnvelope(value: unknown): boolean {
  return isRecord(value) && (BYOK_FEATURE_OUTCOMES as readonly unknown[]).includes(value.outcome);
}

/** Shown to the user as it is. */
const failureMessage = rule<string>(
  `safe text(1-${LONGEST_SAFE_MESSAGE} chars)`,
  (value) => typeof value === 'string' && value !== '' && value.length <= LONGEST_SAFE_MESSAGE,
  '',
);

/** The feature's own reader may throw whatever it likes. */
function resultOf<T>(parseResult: (result: unknown) => T): Reader<T> {
  return (value, path, issues) => {
    try {
      return parseResult(value);
    } catch (error) {
      const known = error instanceof ApiContractValidationError;
      issues.push(...(known ? error.issues : [contractIssue(path, 'valid feature result', value)]));
      return value as T;
    }
  };
}

export function parseByokFeatureResponse<T>(
  json: unknown,
  parseResult: (result: unknown) => T,
): ByokFeatureEnvelope<T> {
  const envelope: Reader<ByokFeatureEnvelope<T>> = (value, path, issues) => {
    const read = memberReader(value as JsonRecord, path, issues);
    const leaves = (...names: string[]) => names.forEach((name) => void read(name, unused));
    read('schemaVersion', schemaVersion);
    const outcome = read('outcome', oneOf(BYOK_FEATURE_OUTCOMES));
    // Of an answer that is none of the three, nothing else can be judged.
    if (!isByokFeatureEnvelope(value)) return value as ByokFeatureEnvelope<T>;
    if (outcome === 'planned') {
      const plan = read('plan', executionPlan);
      leaves('result', 'state', 'safeMessage');
      return byokFeaturePlanned(plan);
    }
    if (outcome === 'ready') {
      leaves('plan', 'state', 'safeMessage');
      return byokFeatureReady(read('result', resultOf(parseResult)));
    }
    leaves('plan', 'result');
    return byokFeatureFailed(read('state', oneOf(BYOK_FEATURE_FAILURE_STATES)), read('safeMessage', failureMessage));
  };
  return contract('BYOK feature response', objectOnly(envelope))(json);
}

// ── A plan or the reason for none ────────────────────────────────────────────────────────────────────────────────────

const planState = oneOf(BYOK_PLAN_STATES);
const unread: Reader<unknown> = (value) => value;
const planned = record({ schemaVersion, state: exactly('planned'), plan: executionPlan, safeMessage: unused });
const notPlanned = record({
  schemaVersion,
  state: planState,
  plan: unused,
  safeMessage: safeText(LONGEST_SAFE_MESSAGE),
});
const inUnknownState = record({ schemaVersion, state: planState, plan: unread, safeMessage: unread });

export type ByokPlanEnvelope = ReturnType<typeof planned> | ReturnType<typeof notPlanned>;

export const parseByokPlanEnvelope = contract(
  'BYOK plan envelope',
  asReceived<ByokPlanEnvelope>((value, path, issues) => {
    const state = isRecord(value) ? value.state : undefined;
    const known = (BYOK_PLAN_STATES as readonly unknown[]).includes(state);
    const reader = state === 'planned' ? planned : known ? notPlanned : inUnknownState;
    return reader(value, path, issues) as ByokPlanEnvelope;
  }),
);

// ── A provider's JSON ────────────────────────────────────────────────────────────────────────────────────────────────

const FENCED = /^```[\w-]*[^\S\n]*\n([\s\S]*)```$/;

/** The bare object of an answer that should be JSON, without the fence and the sentences that models put around it. */
export function normalizeProviderJsonText(text: string): string {
  const trimmed = text.trim();
  const body = (FENCED.exec(trimmed)?.[1] ?? trimmed).trim();
  const start = body.indexOf('{');
  const end = body.lastIndexOf('}');
  return start >= 0 && end > start ? body.slice(start, end + 1) : body;
}
