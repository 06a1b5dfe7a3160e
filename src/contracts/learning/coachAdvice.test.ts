/*
 * Checks the readers for a model's advice: the request for it, the draft, and the answer around
 * the draft. Cases change one valid draft, or swap members of a ready or failed answer, and
 * compare the whole list of problems, order included. A faulty draft is read alone and inside an
 * answer, because the answer adds a problem of its own.
 */
import { describe, expect, it } from 'vitest';
import { changed, problemsOf } from '../testProblems';
import { parseAiCoachAdviceDraft, parseAiCoachAdviceRequest, parseAiCoachAdviceResponse } from './coachAdvice';

/**
 * Derives both ids from the rank, so items of different rank pass the uniqueness rule.
 */
const item = (rank: number) => ({
  rank,
  recommendationId: `r${rank}`,
  knowledgeNodeId: `n${rank}`,
  activityType: 'review_knowledge',
  evidenceCaution: 'limited',
  guidance: '先复习，再练三题',
});
/**
 * Touches limits that must still pass: goalVersion is the highest allowed value, and the summary
 * holds a line feed, which the control character rule lets through.
 */
const draft = {
  schemaVersion: 1,
  adviceVersion: 'ai-coach-advice-v1-2026-07-27',
  sourceContextHash: 'a'.repeat(64),
  goalId: 'g1',
  goalVersion: 1_000_000_000,
  mode: 'informational_only',
  actionsAllowed: false,
  toolsAllowed: false,
  summary: '先补心力衰竭\n再往前学',
  items: [item(1), item(2)],
};
const ready = { schemaVersion: 1, state: 'ready', contextState: 'ready', draft, safeMessage: null };
const failed = { ...ready, state: 'provider_failed', draft: null, safeMessage: '稍后再试' };

it('hands back the value itself', () => {
  const noContext = { ...failed, state: 'context_unavailable', contextState: 'no_active_goal' };
  // toBe compares identity, so a reader that returned an equal copy would fail here.
  for (const answer of [ready, failed, noContext]) expect(parseAiCoachAdviceResponse(answer)).toBe(answer);
  expect(parseAiCoachAdviceDraft(draft)).toBe(draft);
});

it('asks only when the user confirmed', () => {
  expect(problemsOf(() => parseAiCoachAdviceRequest({ schemaVersion: 1, confirmed: 'true' }))).toEqual([
    '$.confirmed true',
  ]);
});

describe('a draft', () => {
  // Problems stand without their root, which the test puts before them. With four items, the null
  // in fourth place draws no problem of its own: reading stops after three, and then the length is
  // refused. The pair repeated 81 times makes 162 characters, two over the limit.
  it.each<[object, string[]]>([
    [{ 'items.1.rank': 3 }, ['.items[1].rank 2']],
    [{ 'items.1.knowledgeNodeId': 'n1' }, ['.items.knowledgeNodeId unique']],
    [
      { items: [item(1), item(2), { ...item(3), guidance: '' }, null] },
      ['.items[2].guidance trimmed safe string(1-220)', '.items array(1-3)'],
    ],
    [{ summary: '\u3000先复习' }, ['.summary trimmed safe string(1-160)']],
    [{ summary: '先复'.repeat(81) }, ['.summary trimmed safe string(1-160)']],
    [{ goalVersion: 2.5 }, ['.goalVersion integer(1-1000000000)']],
    [
      { adviceVersion: 'ai-coach-advice-v2', mode: 'interactive', actionsAllowed: true, tools: [] },
      [
        '.tools known field',
        '.adviceVersion ai-coach-advice-v1-2026-07-27',
        '.mode informational_only',
        '.actionsAllowed false',
      ],
    ],
  ])('refuses %o, alone and in an answer', (changes, problems) => {
    const faulty = changed(draft, changes);
    expect(problemsOf(() => parseAiCoachAdviceDraft(faulty))).toEqual(problems.map((problem) => `$${problem}`));
    // The answer takes a faulty draft for null, and a ready answer needs a draft, so one more
    // problem follows the draft's own.
    expect(problemsOf(() => parseAiCoachAdviceResponse({ ...ready, draft: faulty }))).toEqual([
      ...problems.map((problem) => `$.draft${problem}`),
      '$.draft valid advice draft',
    ]);
  });
});

// In the last case the unknown state is told and then handled as ready: the missing draft is a
// problem, while the null message and the ready context pass.
it.each<[string, object, string[]]>([
  ['advice with an excuse', { ...ready, safeMessage: '稍后再试' }, ['$.safeMessage null']],
  ['a failure without a word', { ...failed, safeMessage: null }, ['$.safeMessage safe user message']],
  ['a failure with advice', { ...failed, draft }, ['$.draft null']],
  ['a failure for want of context', { ...failed, contextState: 'no_candidates' }, ['$.contextState ready']],
  [
    'a missing context that is there',
    { ...failed, state: 'context_unavailable' },
    ['$.contextState non-ready context state'],
  ],
  [
    'an unknown state, which reads as ready',
    { ...ready, state: 'queued', draft: null },
    [
      '$.state ready|context_unavailable|budget_exceeded|provider_failed|evaluation_failed',
      '$.draft valid advice draft',
    ],
  ],
])('refuses %s', (_, answer, problems) => {
  expect(problemsOf(() => parseAiCoachAdviceResponse(answer))).toEqual(problems);
});
