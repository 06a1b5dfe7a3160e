/*
 * Feeds the readers of the BYOK contract good and broken values and compares the complete list of
 * problems, in order, so a surplus or misplaced problem fails a case too. One valid plan serves as
 * the base: the cases change single members of it or wrap it in an envelope. Envelopes for reading
 * mostly come from the module's own builders, which ties both directions together.
 */
import { describe, expect, it } from 'vitest';
import {
  type ByokExecutionPlan,
  byokFeatureFailed,
  byokFeaturePlanned,
  byokFeatureReady,
  normalizeProviderJsonText,
  parseByokExecutionPlan,
  parseByokFeatureCompletionRequest,
  parseByokFeatureResponse,
  parseByokPlanEnvelope,
} from './byokExecution';
import { changed, problemsOf } from './testProblems';

/**
 * The shortest token allowed: 16 characters, a dot and 64 lower-case hex digits. In upper case
 * only the part after the dot breaks the pattern.
 */
const token = `${'t'.repeat(16)}.${'0a'.repeat(32)}`;
const plan: ByokExecutionPlan = {
  schemaVersion: 1,
  planToken: token,
  featureType: 'feature_search',
  messages: [{ role: 'user', content: '找\n记账' }],
  jsonMode: true,
  temperature: null,
  maxOutputTokens: 32_000,
  expiresAt: 1,
};
/**
 * Within the 120000 allowed for one message, but two make 140000, so only the total is at fault.
 */
const long = { role: 'user', content: 'x'.repeat(70_000) };

it.each<[string, object, string[]]>([
  ['a plan as it should be', {}, []],
  ['the highest temperature', { temperature: 2 }, []],
  ['too high a temperature', { temperature: 2.5 }, ['$.temperature null or number(0-2)']],
  ['a bell in a message', { 'messages.0.content': '\u0007' }, ['$.messages[0].content safe text(1-120000 chars)']],
  ['two long messages', { messages: [long, long] }, ['$.messages total <= 120000 chars']],
  ['no messages', { messages: [] }, ['$.messages 1-40 messages']],
  ['an upper-case signature', { planToken: token.toUpperCase() }, ['$.planToken signed plan token']],
  ['one output token too many', { maxOutputTokens: 32_001 }, ['$.maxOutputTokens integer(1-32000)']],
  ['a key of its own', { note: 1 }, ['$.note known field']],
])('judges %s', (_, changes, problems) => {
  expect(problemsOf(() => parseByokExecutionPlan(changed(plan, changes)))).toEqual(problems);
});

describe('the answer of a feature', () => {
  // The cast checks nothing: a null result makes this reader throw a TypeError, which must come
  // out as a problem at `$.result`.
  const read = (json: unknown) => parseByokFeatureResponse(json, (result) => (result as { text: string }).text.trim());

  it('gives the plan, the result as the feature reads it, or the failure', () => {
    // `toBe` because a plan is handed on as the very object received, not as a copy.
    expect(read(byokFeaturePlanned(plan)).plan).toBe(plan);
    expect(read({ ...byokFeatureReady({ text: ' 好 ' }), note: 1 })).toEqual(byokFeatureReady('好'));
    // The emoji takes two units, 241 in all. A cut at 240 would halve it, so it goes entirely and
    // 239 remain.
    const failed = byokFeatureFailed('safety_blocked', `${'不'.repeat(239)}😀`);
    expect(failed.safeMessage).toBe('不'.repeat(239));
    expect(read(failed)).toEqual(failed);
  });

  it('names everything that is wrong, places in a plan as in a plan alone', () => {
    // A plan's paths restart at `$`, hence `$.expiresAt` without `plan`. The absent `result` is
    // undefined, which is not the null required here.
    const { result: _, ...withoutResult } = byokFeaturePlanned({ ...plan, expiresAt: 0 });
    expect(problemsOf(() => read(withoutResult))).toEqual(['$.expiresAt positive integer timestamp', '$.result null']);
    expect(problemsOf(() => read(byokFeatureReady(null)))).toEqual(['$.result valid feature result']);
    expect(problemsOf(() => read({ schemaVersion: 1, outcome: 'other' }))).toEqual(['$.outcome planned|ready|failed']);
    expect(problemsOf(() => read([]))).toEqual(['$ object']);
  });
});

it('reads what the provider said together with the request', () => {
  const submission = {
    schemaVersion: 1,
    planToken: token,
    outputText: '{}',
    finishReason: 'unknown',
    providerId: 'kimi',
    modelId: 'moonshot-v1-8k',
    inputTokens: 3,
    outputTokens: 0,
  };
  const body = { schemaVersion: 1, submission, request: null };
  expect(parseByokFeatureCompletionRequest(body)).toEqual(body);
  // `schemaVersion` and `request` are read before `submission`. From `$ object` on, the problems
  // belong to the absent submission, whose paths also restart at `$`.
  expect(problemsOf(() => parseByokFeatureCompletionRequest({ schemaVersion: 1, note: 1 }))).toEqual([
    '$.note known field',
    '$.request required field',
    '$ object',
    '$.schemaVersion 1',
    '$.planToken signed plan token',
    '$.outputText safe text(1-40000 chars)',
    '$.finishReason stop|length|unknown',
    '$.providerId identifier(1-40)',
    '$.modelId identifier(1-160)',
    '$.inputTokens integer(0-10000000)',
    '$.outputTokens integer(0-10000000)',
  ]);
});

it('reads a plan or the reason for none', () => {
  const problems = (changes: object) =>
    problemsOf(() =>
      parseByokPlanEnvelope({ schemaVersion: 1, state: 'planned', plan, safeMessage: null, ...changes }),
    );
  expect(problems({})).toEqual([]);
  expect(problems({ state: 'unavailable' })).toEqual(['$.plan null', '$.safeMessage safe text(1-240 chars)']);
  // With an unknown state, `plan` and `safeMessage` go unjudged, so the plan of 1 adds no problem.
  expect(problems({ state: 'late', plan: 1 })).toEqual(['$.state planned|request_invalid|safety_blocked|unavailable']);
});

// The cut runs from the first `{` to the last `}`, which keeps nested objects whole; without
// braces the trimmed text remains.
it.each([
  ['```json\n{"a":1}\n```', '{"a":1}'],
  ['好的，结果是 {"a":{}} 请查收', '{"a":{}}'],
  [' 没有结果 ', '没有结果'],
])('finds the object in %j', (text, object) => {
  expect(normalizeProviderJsonText(text)).toBe(object);
});
