/*
 * Reads the request for coach advice, the draft that a model wrote, and the answer that carries
 * the draft or says why there is none. Small readers for members are combined into records, and
 * checks across members run on what those records have read. Problems gather in one shared issues
 * list, which the draft reader inside an answer also uses to tell whether the draft was faulty.
 * The exported parsers wrap these readers and refuse a value that has problems.
 */
import { integer, record, schemaVersion } from '../exactRecords';
import {
  allDifferent,
  checked,
  contract,
  exactly,
  isFilledText,
  isIntegerIn,
  nullable,
  oneOf,
  type Reader,
  rule,
} from '../reading';
import { AI_COACH_CONTEXT_STATES } from './coachContext';
import { LEARNING_RECOMMENDATION_ACTIVITIES } from './recommendation';

/** Advice that a model writes for the user's goal. It informs only: it can start nothing. */
export const AI_COACH_ADVICE_SCHEMA_VERSION = 1;
export const AI_COACH_ADVICE_VERSION = 'ai-coach-advice-v1-2026-07-27';
/**
 * Bounds the rank, the number of items read and the length of the list, so a change here moves all
 * three together.
 */
export const AI_COACH_ADVICE_MAX_ITEMS = 3;
/**
 * An unknown state is read as the first entry, so the place of 'ready' decides which rules such an
 * answer meets.
 */
export const AI_COACH_ADVICE_EXECUTION_STATES = [
  'ready',
  'context_unavailable',
  'budget_exceeded',
  'provider_failed',
  'evaluation_failed',
] as const;
export const AI_COACH_ADVICE_EVIDENCE_CAUTIONS = ['none', 'limited', 'stale'] as const;

// biome-ignore lint/suspicious/noControlCharactersInRegex: they are what it looks for
const CONTROLS = /[\u0000-\u0008\u000b\u000c\u000e-\u001f]/;

/**
 * Refuses outer white space instead of cutting it off, since the value is handed back unchanged.
 * Tab, line feed and carriage return are missing from CONTROLS, so they may stand inside the text.
 */
const safeText = (max: number) =>
  rule<string>(
    `trimmed safe string(1-${max})`,
    (value) => isFilledText(value, max) && value === value.trim() && !CONTROLS.test(value),
    '',
  );

const parseRequest = record({ schemaVersion, confirmed: exactly(true) });

// ── The draft ────────────────────────────────────────────────────────────────────────────────────────────────────────

const itemOfRank = (rank: number) =>
  record({
    rank: checked(integer(1, AI_COACH_ADVICE_MAX_ITEMS), (found, expect) => {
      // Ranks must follow the order of the list, counted from 1: rank 3 in second place is refused
      // with '2' as the expected value.
      expect(found === rank, '', String(rank), found);
    }),
    recommendationId: safeText(240),
    knowledgeNodeId: safeText(200),
    activityType: oneOf(LEARNING_RECOMMENDATION_ACTIVITIES),
    evidenceCaution: oneOf(AI_COACH_ADVICE_EVIDENCE_CAUTIONS),
    guidance: safeText(220),
  });

/**
 * The inner ReturnType gives the reader that itemOfRank builds, the outer one the item which that
 * reader returns.
 */
export type AiCoachAdviceItem = ReturnType<ReturnType<typeof itemOfRank>>;

/**
 * Reads at most the first three items, so an overlong list does not add problems for its tail. A
 * value that is no list gives an empty array here and is refused in parseItems, which still sees
 * the received value.
 */
const firstItems: Reader<AiCoachAdviceItem[]> = (value, path, issues) =>
  (Array.isArray(value) ? value.slice(0, AI_COACH_ADVICE_MAX_ITEMS) : []).map((item, index) =>
    itemOfRank(index + 1)(item, `${path}[${index}]`, issues),
  );

const parseItems = checked(firstItems, (items, expect, received) => {
  // Looks at the received value, not at items: items was cut to three, so a list of four would
  // pass unnoticed. An empty list is refused too.
  const isList = Array.isArray(received) && isIntegerIn(received.length, 1, AI_COACH_ADVICE_MAX_ITEMS);
  expect(isList, '', `array(1-${AI_COACH_ADVICE_MAX_ITEMS})`, received);
  for (const name of ['recommendationId', 'knowledgeNodeId'] as const) {
    const ids = items.map((item) => item[name]);
    // The two kinds of id are compared separately, so a recommendation may share its id with a
    // knowledge node.
    expect(allDifferent(ids), `.${name}`, 'unique', ids);
  }
});

const parseDraft = record({
  schemaVersion,
  adviceVersion: exactly(AI_COACH_ADVICE_VERSION, AI_COACH_ADVICE_VERSION),
  sourceContextHash: rule<string>(
    'lowercase SHA-256',
    (value) => typeof value === 'string' && /^[0-9a-f]{64}$/.test(value),
    '',
  ),
  goalId: safeText(200),
  goalVersion: integer(1, 1_000_000_000),
  mode: exactly('informational_only', 'informational_only'),
  actionsAllowed: exactly(false),
  toolsAllowed: exactly(false),
  summary: safeText(160),
  items: parseItems,
});

export type AiCoachAdviceDraft = ReturnType<typeof parseDraft>;

/** A faulty draft counts as none. */
const parseDraftOrNone: Reader<AiCoachAdviceDraft | null> = (value, path, issues) => {
  // The issues list may already hold problems from other members, so only its growth during this
  // read tells that the draft is faulty.
  const before = issues.length;
  const draft = nullable(parseDraft)(value, path, issues);
  // Null thus means either that no draft was sent or that it had problems. In a failed answer a
  // faulty draft still reports its own problems, but does not also break the rule that the draft
  // must be null.
  return issues.length === before ? draft : null;
};

// ── The answer ───────────────────────────────────────────────────────────────────────────────────────────────────────

const parseResponse = checked(
  record({
    schemaVersion,
    state: oneOf(AI_COACH_ADVICE_EXECUTION_STATES),
    contextState: oneOf(AI_COACH_CONTEXT_STATES),
    draft: parseDraftOrNone,
    safeMessage: nullable(safeText(160)),
  }),
  ({ state, contextState, draft, safeMessage }, expect) => {
    // Leaves early because the rules below ask for the opposite: no draft, and a message for the
    // user.
    if (state === 'ready') {
      expect(draft !== null, '.draft', 'valid advice draft', draft);
      expect(contextState === 'ready', '.contextState', 'ready', contextState);
      expect(safeMessage === null, '.safeMessage', 'null', safeMessage);
      return;
    }
    expect(draft === null, '.draft', 'null', draft);
    if (state === 'context_unavailable') {
      expect(contextState !== 'ready', '.contextState', 'non-ready context state', contextState);
    } else {
      // The other failures happen with a usable context. A state such as 'no_candidates' belongs
      // with 'context_unavailable' alone.
      expect(contextState === 'ready', '.contextState', 'ready', contextState);
    }
    expect(safeMessage !== null, '.safeMessage', 'safe user message', safeMessage);
  },
);

export type AiCoachAdviceRequest = ReturnType<typeof parseRequest>;
export type AiCoachAdviceResponse = ReturnType<typeof parseResponse>;

/** These readers only check; what they return is the very value they were given. */
function checking<T>(name: string, reader: Reader<T>) {
  // Built once per parser and reused by its calls. The record that read returns is dropped; it
  // matters here just for the error it throws.
  const read = contract(name, reader);
  return (value: unknown): T => {
    read(value);
    return value as T;
  };
}

export const parseAiCoachAdviceRequest = checking('ai coach advice request', parseRequest);
/**
 * Uses parseDraft itself, without nullable, so a draft read alone cannot be null as it can inside
 * an answer.
 */
export const parseAiCoachAdviceDraft = checking('ai coach advice', parseDraft);
export const parseAiCoachAdviceResponse = checking('ai coach advice response', parseResponse);
