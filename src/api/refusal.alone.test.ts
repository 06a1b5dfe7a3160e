/*
 * Sends made-up refusals through refusalError and checks both of its effects: the error that the
 * caller gets, and what the app's handlers and the availability gate hear. The listeners write
 * into two module-wide arrays, signals and told, which are emptied before each test, so an
 * expected list also proves that nothing else was announced. The listeners are module-wide too, so
 * they are set before and taken out after each test.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import {
  AiConsentRequiredError,
  ApiError,
  NetworkError,
  setAccountDeletedHandler,
  setAiBudgetExceededHandler,
  setAiConsentHandler,
  setAppUpdateRequiredHandler,
  setUnauthorizedHandler,
} from './errors';
import { refusalError } from './refusal';
import { type ServerAvailabilitySignal, setServerAvailabilityHandler } from './signals';

const signals: ServerAvailabilitySignal[] = [];
const told: unknown[][] = [];
const listen =
  (name: string) =>
  (...details: unknown[]) =>
    void told.push([name, ...details]);

beforeEach(() => {
  // Emptied in place, because the listeners hold on to these very arrays.
  signals.length = told.length = 0;
  setServerAvailabilityHandler((signal) => signals.push(signal));
  setUnauthorizedHandler(listen('unauthorized'));
  setAccountDeletedHandler(listen('account deleted'));
  setAppUpdateRequiredHandler(listen('update'));
  setAiConsentHandler(listen('consent'));
  setAiBudgetExceededHandler(listen('budget'));
});

afterEach(() => {
  for (const set of [
    setServerAvailabilityHandler,
    setUnauthorizedHandler,
    setAppUpdateRequiredHandler,
    setAiConsentHandler,
    setAiBudgetExceededHandler,
  ]) {
    set(null);
  }
});

/**
 * A string goes out as it is, so '' makes an empty body and plain text stays unparsable; anything
 * else is sent as JSON. Without a fourth argument the request counts as signed in.
 */
const refuse = (status: number, body: unknown, headers: Record<string, string> = {}, token: string | null = 'secret') =>
  refusalError(new Response(typeof body === 'string' ? body : JSON.stringify(body), { status, headers }), {
    token,
    critical: false,
  });

const maintenance = {
  active: true,
  reason: 'schema_migration',
  message: '升级中',
  startedAt: '2026-01-01T00:00:00.000Z',
  expectedEndAt: '2026-01-01T01:00:00.000Z',
  updatedAt: '2026-01-01T00:00:00.000Z',
  incidentId: 'incident-1',
  compensationCoins: 50,
};

describe('what the caller gets', () => {
  // Status 500 is not one of the outage statuses, so every row still reports the server as
  // reachable, even the one with a maintenance document. Without an error text in the body, the
  // raw text becomes the message; an empty body leaves only the status to tell.
  it.each([
    ['an error body', { error: 'x', code: 'y' }, { message: 'x', code: 'y', payload: { error: 'x', code: 'y' } }],
    ['a body without a text', { code: 'c' }, { message: '{"code":"c"}', code: 'c', payload: undefined }],
    ['a body with an empty code', { code: '' }, { code: undefined }],
    ['a text', 'Bad Gateway?', { message: 'Bad Gateway?', rawPayload: undefined, code: undefined }],
    ['nothing', '', { message: 'Request failed: 500' }],
    ['a maintenance document under the wrong status', maintenance, { message: JSON.stringify(maintenance) }],
  ])('is an ApiError that tells %s', async (_, body, expected) => {
    const error = await refuse(500, body);
    expect(error).toBeInstanceOf(ApiError);
    expect(error).toMatchObject({ status: 500, ...expected });
    expect(signals).toEqual([{ kind: 'api_reachable', critical: false }]);
    expect(told).toEqual([]);
  });

  // An active announcement wins over the usual ApiError. The signal goes out all the same, and 502
  // never counts as answered by the edge.
  it('is a sentence about the maintenance while one is announced', async () => {
    const error = await refuse(502, maintenance);
    expect(error).toBeInstanceOf(NetworkError);
    expect(error.message).toBe('服务器暂时不可用，珀珀正在核对维护公告与网络状态，请稍后重试。');
    expect(signals).toMatchObject([{ kind: 'service_unavailable', status: maintenance, edgeAnswered: false }]);
  });

  // The restart sentence replaces the body's own 'busy'. The body is no maintenance document, so
  // the signal carries a null status.
  it('says that the service restarts when the proxy in front answers', async () => {
    const error = await refuse(503, { error: 'busy' }, { 'X-Norvane-Error-Code': 'SERVICE_UNAVAILABLE' });
    expect(error).toMatchObject({ status: 503, message: '服务器正在切换到新版本，请过几十秒再试。' });
    expect(signals).toMatchObject([{ kind: 'service_unavailable', status: null, edgeAnswered: true }]);
  });
});

// 0.2 is rounded up to 1 and 900 is cut to 300. A date is not a number, and a missing header is
// read as 0, so both end as null.
it.each([
  ['20', 20],
  ['0.2', 1],
  ['900', 300],
  ['0', null],
  ['-5', null],
  ['Wed, 21 Oct 2026 07:28:00 GMT', null],
  [undefined, null],
])('reads Retry-After %s as %s', async (header, seconds) => {
  await refuse(503, '', header === undefined ? {} : { 'Retry-After': header });
  expect(signals).toMatchObject([{ retryAfterSeconds: seconds }]);
});

describe('what the app is told', () => {
  const release = { noticeId: 'n', latestVersion: '4', title: 't', message: 'm', downloadUrl: 'https://x.test' };
  // The code counts only in a body that also has an error text, so consent without a text reaches
  // no listener. Only the consent case returns early; a 401 with the budget code therefore tells
  // two listeners, in this order.
  it.each([
    ['a deleted account', 401, { error: '已注销', code: 'account_deleted' }, [['account deleted', 'secret']]],
    ['a session that ended', 401, { error: 'unauthorized' }, [['unauthorized', 'secret']]],
    ['missing consent', 403, { error: 'x', code: 'consent_required' }, [['consent']]],
    ['missing consent without a text', 403, { code: 'consent_required' }, []],
    ['a forced update', 426, { error: 'x', code: 'app_update_required' }, [['update', null]]],
    [
      'a forced update with its release',
      426,
      { error: 'x', code: 'app_update_required', appRelease: release },
      [['update', expect.objectContaining(release)]],
    ],
    ['a spent budget', 429, { error: 'x', code: 'ai_budget_exceeded' }, [['budget']]],
    ['two things at once', 401, { error: 'x', code: 'ai_budget_exceeded' }, [['unauthorized', 'secret'], ['budget']]],
  ])('is %s', async (_, status, body, expected) => {
    const error = await refuse(status, body);
    expect(told).toEqual(expected);
    expect(error instanceof AiConsentRequiredError).toBe(told[0]?.[0] === 'consent');
  });

  // The token has to be null here, since undefined would bring back the default 'secret'.
  it('is nothing when a signed-out request is refused', async () => {
    await refuse(401, { error: 'unauthorized' }, {}, null);
    expect(told).toEqual([]);
  });
});

// With no handler set, one signal is held and the next overwrites it: the 503 replaces the
// reachable signal of the 500, and the late handler gets just that one while it is being set.
it('keeps the latest news of the server for a gate that comes late', async () => {
  setServerAvailabilityHandler(null);
  await refuse(500, '');
  await refuse(503, '');
  const late = vi.fn();
  setServerAvailabilityHandler(late);
  expect(late).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ kind: 'service_unavailable' }));
});
