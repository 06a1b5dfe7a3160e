/*
 * Drives a fresh diagnostic store with a hand-moved clock and checks mostly through the text it
 * reports. Each test starts requests, attempts or actions, advances `now`, finishes them and
 * compares the report, so durations come out exact without waiting. The cases cover the full
 * layout, retention by number and age, repeated finishes, the cap on pending work, the length
 * limit and the replacement of unlisted names.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { createFeedbackDiagnosticStore, diagnosticFeature, safeDiagnosticPage } from './diagnostics';

const DAY = 86_400_000;
const START = Date.parse('2026-03-05T04:07:00.000Z');
/**
 * The store's clock closes over this variable, so adding to it moves time for records that are
 * already running.
 */
let now = START;
let store = createFeedbackDiagnosticStore();

beforeEach(() => {
  now = START;
  store = createFeedbackDiagnosticStore(() => now);
});

/**
 * Runs one request without attempts. The clock moves between start and finish, so the recorded
 * total equals `ms`.
 */
function ask(path: string, ms: number, outcome: Parameters<ReturnType<typeof store.startRequest>['finish']>[0]) {
  const request = store.startRequest({ method: 'GET', path, timeoutMs: 30_000 });
  now += ms;
  request.finish(outcome);
}

it('tells in one text what happened, in words that nobody typed', () => {
  expect(store.report()).toBe('');
  store.setPageGetter(() => '聊天');
  const action = store.startAction('chat_send');
  // The query string must not reach the report; only the feature name `chat_send` may.
  const request = store.startRequest({ method: 'POST', path: '/chat/send?text=秘密', timeoutMs: 120_000 });
  const attempt = request.startAttempt();
  now += 250;
  attempt.finish({ outcome: 'success', status: 200, requestId: 'req-ab12', serverDurationMs: '180' });
  now += 50;
  request.finish('success');
  action.finish('success');
  // The finished action and request keep the page they read at their start, so only the next
  // request sees this unlisted name, which becomes `other`.
  store.setPageGetter(() => '别人的名字');
  const broken = store.startRequest({ method: 'get', path: '/secret/秘密', timeoutMs: Number.NaN });
  // Each value here is refused: the outcome falls back to `error`, the id has capitals, and the
  // server time has nine digits where eight are allowed.
  broken.startAttempt().finish({ outcome: 'aborted' as 'error', requestId: 'req-AB', serverDurationMs: '123456789' });
  now += 10;

  expect(store.report().split('\n')).toEqual([
    'HTTP 及操作（本机有界记录；UTC；total 含回包读取；attempt 为响应头或失败前耗时；server 为服务端处理；差值非纯网络延迟，均非首字延迟）',
    '5分钟窗口 样本/失败/取消/拦截/最长 03-05T04:05Z:1/0/0/0/300ms',
    '等待中 OTHER other page=other elapsed=10ms attempts=1',
    '最近操作',
    '2026-03-05T04:07:00.000Z chat_send page=聊天 success 300ms',
    '最近请求及保留慢/失败请求',
    '2026-03-05T04:07:00.000Z POST chat_send page=聊天 action=chat_send success total=300ms budget=120000ms ' +
      'attempts=1[success/200/250ms/server=180ms/req-ab12]',
  ]);
  broken.finish('error');
  expect(store.report()).toContain(' error total=10ms budget=0ms attempts=1[error/-/0ms/server=-ms/-]');
});

it('keeps slow and failed requests longer than good ones, and nothing for more than a day', () => {
  ask('/notes/1', 2_000, 'success');
  ask('/notes/2', 1_999, 'http_error');
  // These 120 push both notes requests out of the 100 latest. They survive in the slow list, one
  // for lasting exactly 2,000 ms and the other for failing at 1,999 ms.
  for (let each = 0; each < 120; each++) ask('/pet', 1_999, 'success');
  const text = store.report(5000);
  expect(text.match(/ notes /gu)).toHaveLength(2);
  expect(text.match(/ pet /gu)).toHaveLength(10);
  // The last request began 1,999 ms before this jump, so even that one is now older than a day.
  now += DAY;
  expect(store.report()).toBe('');
});

it('counts all attempts, keeps the last four, and hears each end once', () => {
  const request = store.startRequest({ method: 'GET', path: '/pet', timeoutMs: 1 });
  const attempts = [101, 102, 103, 104, 105].map((status) => ({ status, record: request.startAttempt() }));
  for (const { status, record } of attempts) {
    record.finish({ outcome: 'http_error', status });
    // This second finish must change nothing, or the status would turn from 101 to 200 and so on.
    record.finish({ outcome: 'success', status: 200 });
  }
  request.finish('timeout');
  request.finish('success');
  const kept = [102, 103, 104, 105].map((status) => `http_error/${status}/0ms/server=-ms/-`).join(',');
  expect(store.report()).toContain(` timeout total=0ms budget=1ms attempts=5[${kept}]`);
});

it('stays small however much is under way, and forgets none that ends', () => {
  const pending = Array.from({ length: 17 }, () => store.startRequest({ method: 'GET', path: '/pet', timeoutMs: 1 }));
  // The seventeenth start has already pushed this one out of the pending map, yet its finish still
  // counts as one sample.
  pending[0].finish('success');
  expect(store.report()).toContain('04:05Z:1/0/0/0/0ms');
  expect(store.report().match(/等待中/gu)).toHaveLength(4);
});

describe('the report', () => {
  it.each([
    [50, 50],
    [5, 5],
    [10_000, 5000],
    [Number.NaN, 3900],
  ])('asked for %s characters has %s', (limit, length) => {
    // The id and the server time have the greatest length that is accepted, which makes the lines
    // long enough to exceed the 5,000 cap.
    const served = { status: 200, requestId: 'req-abcdefghijklmnop', serverDurationMs: '12345678' };
    for (let each = 0; each < 18; each++) {
      const request = store.startRequest({ method: 'GET', path: '/notes', timeoutMs: 1 });
      for (let attempt = 0; attempt < 4; attempt++) request.startAttempt().finish({ outcome: 'success', ...served });
      request.finish(each < 8 ? 'error' : 'success');
    }
    const text = store.report(limit);
    expect(text).toHaveLength(length);
    // The truncation mark takes ten characters, so a limit of 5 has no room for it.
    expect(text.endsWith('\n[请求记录已截断]')).toBe(limit !== 5);
  });
});

it('names features and pages only from its own lists', () => {
  // `/constructor`, like `toString` below, is a name that plain objects inherit, so a careless
  // lookup would find it.
  const features = ['/pet/feed', '/app/config', '/bookkeeping/v2/books', '/constructor', '', '/chat/send#x'];
  expect(features.map(diagnosticFeature)).toEqual(['pet', 'other', 'bookkeeping', 'other', 'other', 'chat_send']);
  expect(['足迹', '记忆', 'toString', undefined].map(safeDiagnosticPage)).toEqual(['足迹', '记忆', 'other', 'other']);
  // A getter that throws gives `unknown`, which stays distinct from `other` for a page that is not
  // listed.
  store.setPageGetter(() => {
    throw new Error('no navigator yet');
  });
  expect(store.context()).toEqual({ page: 'unknown', action: 'none' });
});
