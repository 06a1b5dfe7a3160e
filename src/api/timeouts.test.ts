/*
 * Checks the pure timing rules with fixed numbers: the order of the wait budgets, the budget for a
 * path, the retry delay and the sorting of failures.
 */
import { expect, it } from 'vitest';
import { classifyNetworkFailure } from './networkFailure';
import { planTransportRetry, resolveRequestTimeoutMs, WAIT_BUDGET_LADDER } from './timeouts';

it('never lets an outer layer give up before an inner one', () => {
  const budgets = WAIT_BUDGET_LADDER.map(({ ms }) => ms);
  expect(budgets.every((ms, at) => at === 0 || ms < budgets[at - 1])).toBe(true);
});

// What follows ? or # is cut off before the path is matched, so /generate in there earns no model
// budget. A hint of 95 s stays below the model floor of 120 s, and 400 s is cut to 300 s.
it.each([
  ['/learning/goals', 10_000, 30_000],
  ['/exam/sa/answer', 90_000, 90_000],
  ['/exam/generate-typed', 95_000, 120_000],
  ['/chat/send/byok/prepare', undefined, 120_000],
  ['/notes?next=/generate', undefined, 30_000],
  ['/notes#/generate', undefined, 30_000],
  ['/pet', 400_000, 300_000],
  ['/pet', -1, 30_000],
  ['/pet', Number.NaN, 30_000],
])('gives %s with the hint %s a budget of %s ms', (path, hint, budget) => {
  expect(resolveRequestTimeoutMs(path, hint)).toBe(budget);
});

// A random value of 1 is clamped just below 1, so the delay stops at 800. After 29 s even the
// shortest delay needs 29,000 + 300 + 1,000 ms, more than the 30,000 allowed.
it('repeats only an unreachable read, once, and only while there is time', () => {
  const failed = { method: 'get', networkKind: 'unreachable', attempt: 0, elapsedMs: 0, budgetMs: 30_000 } as const;
  expect(planTransportRetry({ ...failed, random: () => 0 })).toBe(300);
  expect(planTransportRetry({ ...failed, random: () => 1 })).toBe(800);
  for (const change of [
    { method: 'POST' },
    { networkKind: 'timeout' as const },
    { attempt: 1 },
    { elapsedMs: 29_000 },
    { budgetMs: Number.NaN },
  ]) {
    expect(planTransportRetry({ ...failed, ...change })).toBeNull();
  }
});

// The word must stand alone, in either case, and only in an error object: 'timeouts' and a bare
// string count as unreachable.
it.each([
  [new Error('Request timed out'), 'timeout'],
  [new Error('TIMEOUT of 3 s'), 'timeout'],
  [new Error('The operation was aborted.'), 'timeout'],
  [Object.assign(new Error('x'), { name: 'AbortError' }), 'timeout'],
  [new Error('Network request failed'), 'unreachable'],
  [new Error('timeouts everywhere'), 'unreachable'],
  ['timeout', 'unreachable'],
])('takes %s for %s', (error, kind) => {
  expect(classifyNetworkFailure(error)).toBe(kind);
});
