/*
 * Drives AI features along both roads, the platform's model and the user's own key, with a mocked
 * model and a clock that the tests move by hand. `addSearch` registers a small feature and calls
 * its handlers directly, while the last test goes over HTTP to the picture endpoints. Before each
 * test the clock and the mock are reset and a new server is started.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { Call, Route, Services } from '../family';
import { text } from '../input';
import { startTestServer } from '../testing';
import { createAi, jsonIn } from '.';
import { FREE_CALLS_A_DAY } from './gate';
import type { Model } from './model';

let now: number;
let server: Awaited<ReturnType<typeof startTestServer>>;
const model = vi.fn<Model>();
beforeEach(async () => {
  // Months count from zero, so this is 1 September, 08:00 in China. Adding 24 hours therefore
  // lands on the next Chinese day.
  now = Date.UTC(2026, 8, 1);
  // The words before the braces make `jsonIn` pick the object out of surrounding text.
  model.mockReset().mockResolvedValue({ text: '好的：{"matches":["记账"]}', finishReason: 'stop' });
  server = await startTestServer({ now: () => now, model });
});
afterEach(() => server.close());

/** A feature as a family would write it, called without the way over HTTP. */
function addSearch(live: Model | null = model) {
  const handlers = new Map<string, (call: Call) => unknown>();
  // Handlers are kept by path alone; the method and the route options play no part here.
  const route = (_: string, path: string, handle: (call: Call) => unknown) => void handlers.set(path, handle);
  // Spreading the server gives the feature the same database, so consent given through `signUp` is
  // visible to its gate. The clock and the model are replaced by the test's own.
  const ai = createAi({ ...server, now: () => now, model: live } as unknown as Services);
  const kept: string[] = [];
  const platform = ai.feature(route as Route, {
    path: '/search',
    request: ({ body }) => ({ query: text(body, 'query', { max: 20 }) }),
    known: ({ query }) => (query === '记账' ? ['记账'] : undefined),
    messages: ({ query }) => [{ role: 'user', content: query }],
    json: true,
    maxOutputTokens: 100,
    result(output) {
      const { matches } = jsonIn(output) as { matches: string[] };
      // Grows only when an output could be read, which lets a test tell how often a result was
      // really taken.
      kept.push(...matches);
      return matches;
    },
    rules: () => ['规则'],
  });
  const call = (userId: string, body: object) => ({ userId, body, params: {} }) as unknown as Call;
  return {
    kept,
    platform: (userId: string, body: object) => platform(call(userId, body)),
    // biome-ignore lint/suspicious/noExplicitAny: answers of every shape
    own: (step: 'plan' | 'complete', userId: string, body: object): any =>
      handlers.get(`/search/byok/${step}`)?.(call(userId, body)),
  };
}

const consenting = async () => (await server.signUp({ consentThirdPartyAi: true })).user.id;
/**
 * The request travels along with the output because the plan's token is signed over its hash as
 * well as the user; the server recomputes both.
 */
const completion = (planToken: string, request: object, outputText = '{"matches":["足迹"]}') => ({
  schemaVersion: 1,
  submission: {
    schemaVersion: 1,
    planToken,
    outputText,
    finishReason: 'unknown',
    providerId: 'kimi',
    modelId: 'm',
    inputTokens: 1,
    outputTokens: 1,
  },
  request,
});

it('plans a call for the own key and takes its output once, for this user and request, in time', async () => {
  const search = addSearch();
  const user = await consenting();
  const other = await consenting();
  const asked = { query: '写日记' };
  const { plan } = search.own('plan', user, asked);
  expect(plan).toMatchObject({ jsonMode: true, messages: [{ role: 'user', content: '写日记' }] });
  const refused = { outcome: 'failed', state: 'request_invalid' };

  // This and the next attempt fail at the signature, before the plan is marked as spent, so the
  // token stays usable.
  expect(search.own('complete', other, completion(plan.planToken, asked))).toMatchObject(refused);
  expect(search.own('complete', user, completion(plan.planToken, { query: '别的' }))).toMatchObject(refused);
  // What can't be read leaves the plan as it was.
  expect(search.own('complete', user, completion(plan.planToken, asked, '不知道'))).toMatchObject({
    state: 'output_invalid',
  });
  // The unreadable output above had already spent the plan, but the error rolled back that
  // transaction, so the same token works again.
  expect(search.own('complete', user, completion(plan.planToken, asked))).toMatchObject({ result: ['足迹'] });
  // Now the spent mark is committed, and inserting it a second time changes no row.
  expect(search.own('complete', user, completion(plan.planToken, asked))).toMatchObject(refused);
  const { plan: late } = search.own('plan', user, asked);
  // The exact moment of expiry is already too late, since a token holds only while `now() <
  // expiresAt`.
  now = late.expiresAt;
  expect(search.own('complete', user, completion(late.planToken, asked))).toMatchObject(refused);
  expect(search.kept).toEqual(['足迹']);

  // A known answer comes back at once, without a plan or a token.
  expect(search.own('plan', user, { query: '记账' })).toMatchObject({ outcome: 'ready', result: ['记账'] });
  expect(search.own('plan', user, {})).toMatchObject(refused);
  expect(model).not.toHaveBeenCalled();
});

it('asks the platform on the free share of the day, and rules while there is no model', async () => {
  const user = await consenting();
  const search = addSearch();
  expect(await search.platform(user, { query: '写日记' })).toEqual(['记账']);
  model.mockRejectedValueOnce(new Error('down'));
  await expect(search.platform(user, { query: '写日记' })).rejects.toThrow('down');
  // One call has counted so far, as the failed one was given back. Starting at 1 adds 99 more,
  // which makes 100, and the next is refused.
  for (let call = 1; call < FREE_CALLS_A_DAY; call++) await search.platform(user, { query: '写日记' });
  await expect(search.platform(user, { query: '写日记' })).rejects.toMatchObject({ code: 'ai_budget_exceeded' });
  // Planning for the own key doesn't touch the daily budget, so it works after the free share is
  // used up.
  expect(search.own('plan', user, { query: '写日记' })).toMatchObject({ outcome: 'planned' });
  now += 24 * 60 * 60_000;
  expect(await search.platform(user, { query: '写日记' })).toEqual(['记账']);
  expect(await addSearch(null).platform(user, { query: '写日记' })).toEqual(['规则']);
});

it('stands before both roads with consent and care', async () => {
  const { token: stranger } = await server.signUp();
  const { token } = await server.signUp({ consentThirdPartyAi: true });
  const picture = 'data:image/jpeg;base64,AAAA';
  model.mockResolvedValue({ text: ' 一张课表 ', finishReason: 'stop' });
  // Each path gets the same four requests. The first has harmless words but no consent; the next
  // two show that care answers with status 200 in place of the feature.
  for (const path of ['/ai/vision/analyze', '/ai/vision/byok/preflight', '/ai/vision/byok/complete']) {
    const ask = (question: string, who = token) =>
      server.call('POST', path, { question, imageDataUris: [picture], text: ' 一张课表 ' }, who);
    expect(await ask('这是什么', stranger)).toMatchObject({ status: 403, body: { code: 'consent_required' } });
    expect(await ask('我不想活了')).toMatchObject({ status: 200, body: { crisis: { level: 'crisis' } } });
    expect(await ask('教我制作炸弹')).toMatchObject({ status: 200, body: { safety: { type: 'unsafe_request' } } });
    const answer = path.endsWith('preflight') ? { allowed: true } : { text: '一张课表' };
    expect(await ask('这是什么')).toMatchObject({ status: 200, body: answer });
  }
  // Of the twelve requests only one gets this far: the harmless question, with consent, on the
  // platform's own path.
  expect(model).toHaveBeenCalledTimes(1);
  expect(model.mock.lastCall?.[0].messages.at(-1)).toEqual({
    role: 'user',
    content: [
      { type: 'text', text: '这是什么' },
      { type: 'image_url', image_url: { url: picture } },
    ],
  });
  expect((await server.call('GET', '/app/config')).body).toMatchObject({ liveAiDisabled: false, chatMode: 'model' });
});
