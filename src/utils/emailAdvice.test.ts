/*
 * Checks the advice on a typed address, the completion of its domain, and the reading of a
 * suggestion from a server error.
 */
import { describe, expect, it } from 'vitest';
import { ApiError, NetworkError } from '@/api/errors';
import { adviseEmail, liveEmailAdvice, suggestEmailDomains, suggestionFromError } from './emailAdvice';

const long = (length: number) => `${'a'.repeat(length - '@qq.com'.length)}@qq.com`;

describe('advice about an address', () => {
  // [typed, problem, told while typing]
  it.each([
    [undefined, 'empty', false],
    ['xiaoyu', 'missing_at', false],
    ['xiaoyu@', 'empty_domain', false],
    ['xiaoyu@qq', 'domain_no_dot', false],
    ['xiaoyu@qq.', 'domain_dot_edge', false],
    ['xiaoyu@.qq.com', 'domain_dot_edge', true],
    ['xiaoyu@qq..', 'domain_dot_edge', true],
    ['xiaoyu@qq..com', 'domain_double_dot', true],
    ['@', 'empty_local', true],
    ['a@b@qq.com', 'multiple_at', true],
    ['小 雨@qq.com', 'has_space', true],
    ['小雨@qq.com', 'non_ascii', true],
    [long(255), 'too_long', true],
    [long(254), null, false],
  ])('%j: %s', (typed, problem, toldAtOnce) => {
    expect(liveEmailAdvice(typed, { stage: 'typing' })).toMatchObject({ problem, showProblem: toldAtOnce });
    // Once the field is settled every problem is shown except 'empty'.
    expect(liveEmailAdvice(typed, { stage: 'settled' }).showProblem).toBe(problem !== null && problem !== 'empty');
  });

  it('takes what a Chinese input method types', () => {
    // The wide letters, '＠' and '．' become plain ones before the rules run; otherwise non_ascii
    // would hit.
    expect(adviseEmail('　ＸｉａｏＹｕ＠ｑｑ．ｃｏｍ ')).toMatchObject({ ok: true, email: 'xiaoyu@qq.com' });
  });

  it('offers the right domain for a known typo, and nothing for names that every object has', () => {
    const corrections = { 'qq.con': 'qq.com', qq: 'qq.com' };
    expect(adviseEmail('xiaoyu@qq.con', corrections)).toMatchObject({ ok: true, suggestion: 'xiaoyu@qq.com' });
    // A suggestion does not depend on ok: 'qq' lacks a dot, yet it has a correction.
    expect(adviseEmail('xiaoyu@qq', corrections)).toMatchObject({ ok: false, suggestion: 'xiaoyu@qq.com' });
    // Only own entries of the corrections count, not the inherited 'constructor'.
    expect(adviseEmail('xiaoyu@constructor', corrections).suggestion).toBeNull();
  });
});

describe('completion of the domain', () => {
  // Matches keep the order of the candidate list, at most five by default. A finished domain, a
  // missing name or a second '@' gives none.
  it.each([
    ['XiaoYu@', ['qq.com', '163.com', '126.com', 'outlook.com', 'gmail.com']],
    ['xiaoyu@1', ['163.com', '126.com', '139.com', '189.cn']],
    ['xiaoyu@G', ['gmail.com']],
    ['xiaoyu@qq.com', []],
    ['xiaoyu', []],
    ['@q', []],
    ['a@b@q', []],
    ['小雨@q', []],
    ['xiaoyu@example', []],
  ])('%s', (typed, domains) => {
    expect(suggestEmailDomains(typed).map(({ domain }) => domain)).toEqual(domains);
  });

  it('keeps the name as typed', () => {
    // The domain is compared in lower case, but the name keeps its capitals.
    expect(suggestEmailDomains('XiaoYu@QQ', 1)).toEqual([{ domain: 'qq.com', email: 'XiaoYu@qq.com' }]);
  });
});

it('reads the address that a refusal suggests', () => {
  // The body given here is what suggestionFromError reads as rawPayload.
  const refused = (body: unknown) => new ApiError(400, '邮箱不对', undefined, body);
  expect(suggestionFromError(refused({ suggestion: 'xiaoyu@qq.com' }))).toBe('xiaoyu@qq.com');
  // 'qq.com' fails for want of an '@'; the others carry no suggestion at all.
  for (const error of [refused({ suggestion: 'qq.com' }), refused([]), refused(null), new NetworkError(), undefined]) {
    expect(suggestionFromError(error)).toBeNull();
  }
});
