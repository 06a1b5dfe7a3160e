/*
 * Runs the request pipeline against real local HTTP servers and looks at what arrives there, what
 * the caller gets back, and which signals and diagnostic lines are left behind. client builds a
 * pipeline with its own store, base addresses and diagnostics, while serve starts a server that
 * afterEach closes. The handlers for availability, crisis and build identity are shared by the
 * whole module, so they are set and cleared around each test. Where time matters, a clock moved by
 * hand takes the place of waiting.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { type Clock, systemClock } from '@/core/clock';
import { createMemoryStore } from '@/core/storage';
import { registerAppBuildIdentityHeaders } from './appBuildIdentityHeaders';
import { createBaseUrls } from './baseUrls';
import { createFeedbackDiagnosticStore } from './diagnostics';
import { CrisisInterventionError, NetworkError, setCrisisHandler } from './errors';
import { createRequest } from './pipeline';
import { type ServerAvailabilitySignal, setServerAvailabilityHandler, subscribeActivitySignals } from './signals';
import { sendJson, startTestServer } from './testServer';

type TestServer = Awaited<ReturnType<typeof startTestServer>>;

const servers: TestServer[] = [];
const signals: ServerAvailabilitySignal[] = [];

/**
 * Takes the arguments of startTestServer and notes the server for closing. Servers started without
 * it have to be closed by the test itself.
 */
async function serve(...parameters: Parameters<typeof startTestServer>) {
  const server = await startTestServer(...parameters);
  servers.push(server);
  return server;
}

/** An address where nobody listens. */
async function nobody() {
  // Starting and closing a server yields an address whose port was free a moment ago, so that a
  // connection to it is refused at once instead of hanging.
  const server = await startTestServer(() => {});
  await server.close();
  return server.url;
}

/**
 * random returns 0 unless a test says otherwise, so whatever the pipeline draws from it is the
 * same in each run. report is a function because the diagnostics are to be read after the requests
 * have ended.
 */
function client(defaultUrl: string, { clock, random = () => 0 }: { clock?: Clock; random?: () => number } = {}) {
  const store = createMemoryStore();
  const baseUrls = createBaseUrls(store, { defaultUrl, retiredUrl: '' });
  const diagnostics = createFeedbackDiagnosticStore();
  const startDiagnostic = diagnostics.startRequest;
  const request = createRequest({ baseUrls, appVersion: '3.1.62', clock, random, startDiagnostic });
  return { request, baseUrls, store, report: () => diagnostics.report() };
}

/** Real timers, but the clock can be moved by hand. */
function movableClock() {
  // now stands still at its starting value until move is called, whereas the timers taken over
  // from systemClock run in real time.
  let now = Date.now();
  return { ...systemClock, now: () => now, move: (ms: number) => (now += ms) };
}

beforeEach(() => {
  // Empties the array in place, since the handler and the tests hold on to this same array.
  signals.length = 0;
  setServerAvailabilityHandler((signal) => signals.push(signal));
});

afterEach(async () => {
  // Without this reset, handlers and build headers of one test would still be in force in the
  // next.
  setServerAvailabilityHandler(null);
  setCrisisHandler(null);
  registerAppBuildIdentityHeaders(null);
  // splice(0) hands over all servers and empties the list in one step, so the next test does not
  // close them again.
  await Promise.all(servers.splice(0).map((server) => server.close()));
});

describe('what is sent', () => {
  it('carries who asks, from which build, and the body as JSON', async () => {
    const server = await serve((response) => sendJson(response, 200, { ok: true }));
    const { request } = client(server.url);
    // The identity is given untidy on purpose. The build number loses its spaces, and the 32
    // colon-separated pairs arrive as 64 capital letters without colons.
    registerAppBuildIdentityHeaders({
      packageName: 'app.norvane',
      buildNumber: ' 42 ',
      signingCertificateSha256: 'ab:'.repeat(32),
    });
    // Extra headers may add a device id but may not replace the app version: the server must see
    // 3.1.62, not "forged".
    const extra = { 'X-Device-Id': 'device', 'X-App-Version': 'forged' };
    await request('POST', '/bookkeeping/v2/mutations?x=1', 'secret', { sum: 3 }, undefined, extra);
    await request('GET', '/app/config', '');

    // The two requests were awaited one after the other, so their order in seen is certain.
    const [write, read] = server.seen;
    expect(write).toMatchObject({
      method: 'POST',
      url: '/bookkeeping/v2/mutations?x=1',
      body: '{"sum":3}',
      headers: {
        authorization: 'Bearer secret',
        'content-type': 'application/json',
        'x-app-version': '3.1.62',
        'x-device-id': 'device',
        'x-norvane-app-build': '42',
        'x-norvane-app-signer-sha256': 'AB'.repeat(32),
        'x-bookkeeping-avatar-snapshot': '1',
      },
    });
    expect(read.headers).not.toHaveProperty('authorization');
    expect(read.headers).not.toHaveProperty('content-type');
    // The avatar header goes with the bookkeeping request above and must not appear on other
    // paths.
    expect(read.headers).not.toHaveProperty('x-bookkeeping-avatar-snapshot');
  });
});

describe('an unreachable server', () => {
  // A read can be repeated without harm. A write is tried once, because the client cannot know
  // whether a lost attempt was already applied.
  it.each([
    ['GET', 2],
    ['POST', 1],
  ] as const)('gets a %s %d time(s)', async (method, attempts) => {
    const { request, report } = client(await nobody());
    // Turns the rejection into a value, so that its class and its fields can be checked on the
    // same error.
    const failure = await request(method, '/pet', 'secret').catch((error) => error);
    expect(failure).toBeInstanceOf(NetworkError);
    expect(failure).toMatchObject({ kind: 'unreachable', message: '暂时无法连接服务器，请检查网络后重试。' });
    // One signal for the whole request, even when the GET made two attempts. It is critical
    // because /pet is among the paths the app cannot do without.
    expect(signals).toEqual([{ kind: 'transport_failure', critical: true, networkKind: 'unreachable' }]);
    expect(report()).toContain(`attempts=${attempts}[unreachable`);
  });

  it('is replaced by the fallback, which is then remembered once it has served', async () => {
    // Read at the time of each answer, so the test can switch the same server from failing to
    // working.
    let status = 500;
    const server = await serve((response) => sendJson(response, status, { error: '出错了' }));
    const { request, baseUrls, store } = client(server.url);
    const gone = await nobody();
    // Adopting the dead address makes it the current one and leaves the default address of the
    // client as the fallback.
    await baseUrls.adopt(gone);

    // The fallback is reached, and its error text gets to the caller, but a 500 does not count as
    // having served: the dead address stays current.
    await expect(request('GET', '/notes', 'secret')).rejects.toMatchObject({ status: 500, message: '出错了' });
    expect(baseUrls.current()).toBe(gone);
    // The fallback would now succeed, so the failure that follows can only come from allowFallback
    // being false.
    status = 200;
    await expect(
      request('GET', '/notes', 'secret', undefined, undefined, undefined, { allowFallback: false }),
    ).rejects.toThrow(NetworkError);
    await request('GET', '/notes', 'secret');
    // A success makes the fallback current both in memory and in the store, so the choice can
    // outlive the running app.
    expect(baseUrls.current()).toBe(server.url);
    expect(await store.get('zounpet.api_base_url')).toBe(server.url);
  });
});

describe('time', () => {
  it('ends a request whose budget is used up, without asking anywhere else', async () => {
    const clock = movableClock();
    const budgets: number[] = [];
    let ring = () => {};
    // A clock whose timer goes off when the server receives the request. after notes the wait and
    // prepares ring; the server's handler calls ring, which moves the time almost to the end of
    // that wait and runs the callback. Ninety seconds thus pass without waiting.
    const rungByServer: Clock = {
      now: clock.now,
      after(ms, run) {
        budgets.push(ms);
        ring = () => {
          // Timers may be a millisecond early.
          clock.move(ms - 1);
          run();
        };
        // No real timer was started, so there is nothing to cancel.
        return () => {};
      },
    };
    // Rings the clock and never answers, which leaves the timeout as the only way for the request
    // to end.
    const silent = await serve(() => ring());
    const other = await serve((response) => sendJson(response, 200, {}));
    const { request, baseUrls, report } = client(other.url, { clock: rungByServer });
    await baseUrls.adopt(silent.url);
    await expect(request('POST', '/exam/sa/answer', 'secret', {}, 90_000)).rejects.toMatchObject({
      kind: 'timeout',
      message: '连接服务器超时，请稍后重试。',
    });
    // A single timer covers the request, and it gets nearly the whole 90 seconds that the caller
    // asked for.
    expect(budgets).toHaveLength(1);
    expect(budgets[0]).toBeGreaterThan(89_000);
    // The early ring leaves one millisecond of the wait, and still the other server must not be
    // asked: what remains is too little for another attempt.
    expect([silent.seen.length, other.seen.length]).toEqual([1, 0]);
    expect(report()).toContain(' timeout total=');
  });

  it('belongs to the caller, who may give up at any moment', async () => {
    const server = await serve(() => {});
    const { request, report } = client(server.url);
    // Already aborted before the request starts, so the server must not see it at all.
    const early = AbortSignal.abort();
    const late = new AbortController();
    const refused = request('POST', '/notes', 's', {}, undefined, undefined, { signal: early });
    await expect(refused).rejects.toMatchObject({ name: 'AbortError', message: 'request_cancelled' });
    expect(server.seen).toHaveLength(0);

    const stopped = request('GET', '/notes', 's', undefined, undefined, undefined, { signal: late.signal });
    // Waits until the request has arrived, so that the abort hits one under way and not one still
    // being prepared.
    await vi.waitFor(() => expect(server.seen).toHaveLength(1));
    late.abort();
    await expect(stopped).rejects.toMatchObject({ name: 'AbortError' });
    // Giving up says nothing about the server, so no availability signal goes out, though the
    // diagnostics list both requests as cancelled.
    expect(signals).toEqual([]);
    expect(report().match(/ cancelled total=/gu)).toHaveLength(2);
  });
});

describe('identical reads', () => {
  it('share one request, and nobody sees what another changes in the answer', async () => {
    const server = await serve((response) => sendJson(response, 200, { coins: 5 }));
    const { request } = client(server.url);
    type Pet = { coins: number };
    // Both reads start before either has an answer, so the second joins the first.
    const [first, second] = await Promise.all([request<Pet>('GET', '/pet', 's'), request<Pet>('GET', '/pet', 's')]);
    first.coins = 999;
    second.coins = 777;
    // This third read is served from what was kept, and it still shows 5, so neither 999 nor 777
    // has reached the kept answer.
    expect(await request('GET', '/pet', 's')).toEqual({ coins: 5 });
    expect(server.seen).toHaveLength(1);
  });

  it('are asked anew for another account, with a signal, after five seconds and after any write', async () => {
    const clock = movableClock();
    const server = await serve((response) => sendJson(response, 200, {}));
    const { request } = client(server.url, { clock });
    // Tells whether a request reached the server, by comparing the number of requests seen before
    // and after.
    const asked = async (...parameters: Parameters<typeof request>) => {
      const before = server.seen.length;
      await request(...parameters);
      return server.seen.length > before;
    };
    expect(await asked('GET', '/tasks', 'a')).toBe(true);
    expect(await asked('GET', '/tasks', 'b')).toBe(true);
    // The read for b in between has not pushed out the answer for a: answers are kept per token.
    expect(await asked('GET', '/tasks', 'a')).toBe(false);
    const { signal } = new AbortController();
    // A read with a signal goes out on its own even though a fresh answer for a is at hand.
    expect(await asked('GET', '/tasks', 'a', undefined, undefined, undefined, { signal })).toBe(true);
    clock.move(4_900);
    expect(await asked('GET', '/tasks', 'a')).toBe(false);
    // 4_900 and 100 make exactly 5_000 ms, and at that age the answer is no longer used.
    clock.move(100);
    expect(await asked('GET', '/tasks', 'a')).toBe(true);
    // This POST leaves kept reads in place, so the next read of /tasks sends nothing.
    await request('POST', '/tasks/sync-holidays', 'a');
    expect(await asked('GET', '/tasks', 'a')).toBe(false);
    // An ordinary write drops kept reads of other paths as well: deleting a note makes /tasks be
    // asked again.
    await request('DELETE', '/notes/1', 'a');
    expect(await asked('GET', '/tasks', 'a')).toBe(true);
    expect(await asked('GET', '/notes', 'a')).toBe(true);
    expect(await asked('GET', '/notes', 'a')).toBe(true);
  });

  it('never bring back what was read before a write', async () => {
    let answerOld = () => {};
    let coins = 5;
    const server = await serve((response, { method }) => {
      // The amount is fixed when the request arrives. The first read therefore carries 5 even
      // though it is answered after coins has become 3.
      const held = coins;
      const answer = () => sendJson(response, 200, { coins: held });
      // Only the very first read is held back; answerOld sends its answer later.
      if (method === 'GET' && server.seen.length === 1) answerOld = answer;
      else answer();
    });
    const { request } = client(server.url);
    const old = request('GET', '/pet', 's');
    // The old read has to be at the server before the write starts, or it would not carry the
    // earlier amount.
    await vi.waitFor(() => expect(server.seen).toHaveLength(1));
    coins = 3;
    await request('POST', '/pet/feed', 's', {});
    // Must not join the old read, which is still open. If it did, it would wait for an answer that
    // is only released further down.
    const fresh = request('GET', '/pet', 's');
    expect(await fresh).toEqual({ coins: 3 });
    answerOld();
    // The late answer still goes to the caller who asked for it, but the next line shows that it
    // does not replace the newer one.
    expect(await old).toEqual({ coins: 5 });
    expect(await request('GET', '/pet', 's')).toEqual({ coins: 3 });
  });
});

describe('answers', () => {
  it('may be empty, but an OK answer must otherwise be JSON', async () => {
    // Both answers have an empty body and differ in status: 204 announces that there is none and
    // gives undefined, while an empty 200 fails as JSON.
    const server = await serve((response, { method }) => response.writeHead(method === 'DELETE' ? 204 : 200).end());
    const { request, report } = client(server.url);
    expect(await request('DELETE', '/notes/1', 's')).toBeUndefined();
    await expect(request('POST', '/notes', 's')).rejects.toThrow(SyntaxError);
    // The server answered both times, so both count as reachable, including the one whose body
    // could not be read.
    expect(signals).toEqual(Array(2).fill({ kind: 'api_reachable', critical: false }));
    expect(report()).toContain(' invalid_response total=');
  });

  it('that speak of a crisis stop the request, except in the conversation, which shows them itself', async () => {
    const hotlines = [{ name: '心理援助热线', tel: '12356' }];
    const answer = { reply: '我在。', crisis: { level: 'crisis', hotlines, acute: true } };
    // The same body is sent for either path, so the different outcome depends on the path alone.
    const server = await serve((response) => sendJson(response, 200, answer));
    const { request } = client(server.url);
    const seen = vi.fn();
    setCrisisHandler(seen);
    expect(await request('POST', '/chat/send', 's', {})).toEqual(answer);
    expect(seen).not.toHaveBeenCalled();
    const failure = await request('POST', '/pet/feed', 's', {}).catch((error) => error);
    expect(failure).toBeInstanceOf(CrisisInterventionError);
    expect(failure).toMatchObject({ guidance: '我在。', hotlines });
    // Exactly one call shows that the chat request above did not reach the handler. The arguments
    // are the hotlines, the reply as guidance, and the acute flag.
    expect(seen).toHaveBeenCalledExactlyOnceWith(hotlines, '我在。', true);
  });
});

it('tells of changed tasks and footprints after every write, also a failed one', async () => {
  const server = await serve((response) => sendJson(response, 500, { error: 'x' }));
  const { request } = client(server.url);
  // Of the four requests only the first is told. The second has no token, the third is a read, and
  // the fourth writes to a path that concerns neither tasks nor footprints. The server fails all
  // of them, so the outcome plays no part.
  const told: string[] = [];
  const unsubscribe = subscribeActivitySignals((token) => told.push(token));
  await request('POST', '/tasks/7/toggle', 'mine').catch(() => {});
  await request('POST', '/tasks/7/toggle', null).catch(() => {});
  await request('GET', '/footprints', 'mine').catch(() => {});
  await request('POST', '/notes', 'mine').catch(() => {});
  unsubscribe();
  expect(told).toEqual(['mine']);
});
