/*
 * Runs the memory routes on a test server, from storing a sentence to confirming what was noticed
 * in a chat. Each test calls `start` itself, because the model is fixed when the server is built.
 * The clock is read through a function, so changing `now` moves time. The helpers answer with the
 * body alone, so a refusal shows up as data.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { MemoryCandidate, MemoryItem } from '@/contracts/memory';
import type { Model } from '../ai/model';
import { startTestServer } from '../testing';

let now: number;
let server: Awaited<ReturnType<typeof startTestServer>>;
let token: string;
const model = vi.fn<Model>();
async function start(live: Model | null = null) {
  server = await startTestServer({ now: () => now, model: live });
  ({ token } = await server.signUp({ consentThirdPartyAi: true }));
}
beforeEach(() => {
  now = Date.UTC(2026, 11, 23);
});
afterEach(() => server.close());

const call = async (method: string, path: string, body?: unknown) =>
  (await server.call(method, path, body, token)).body;
const contents = (list: MemoryItem[]) => list.map(({ content }) => content);
const summarize = (...said: string[]) =>
  call('POST', '/memory/summarize', { recentMessages: said.map((content) => ({ role: 'user', content })) });

it('keeps what it is told, newest first, and changes one at a time', async () => {
  await start();
  await call('POST', '/memory', { content: '喜欢先看框架' });
  // One millisecond sets the two creation times apart, so that newest first has a single right
  // answer.
  now++;
  await call('POST', '/memory', { content: '最近在准备期末' });
  // The button can be pressed twice.
  const list: MemoryItem[] = await call('POST', '/memory', { content: '喜欢先看框架' });
  // The repeated sentence adds no third item and does not move to the front: the list still holds
  // two.
  expect(list).toMatchObject([
    { content: '最近在准备期末', kind: 'temporary', pinned: false, expiresAt: expect.any(Number) },
    { content: '喜欢先看框架', kind: 'preference' },
  ]);
  const [late, early] = list;
  expect(await call('PATCH', `/memory/${early.id}`, { pinned: true })).toMatchObject({ ...early, pinned: true });
  expect(await call('PATCH', `/memory/${early.id}`, { content: '喜欢先看图' })).toMatchObject({
    id: early.id,
    content: '喜欢先看图',
    pinned: true,
  });
  expect(contents(await call('GET', '/memory/highlights?purpose=home&query=看图好吗&limit=4'))).toEqual(['喜欢先看图']);
  now = (late.expiresAt ?? 0) + 1;
  expect(contents(await call('GET', '/memory'))).toEqual(['喜欢先看图']);
  expect(await call('DELETE', `/memory/${early.id}`)).toEqual([]);
  expect((await server.call('DELETE', `/memory/${early.id}`, undefined, token)).status).toBe(404);
});

it('keeps no secret and no cry for help', async () => {
  await start();
  expect(await call('POST', '/memory', { content: '我的银行卡密码是 123456' })).toMatchObject({
    code: 'memory_secret',
  });
  expect(await call('POST', '/memory', { content: '我不想活了' })).toMatchObject({ crisis: { level: 'crisis' } });
  // 跳楼机 is a fairground ride, so the characters 跳楼 in it must not count as a crisis. The third
  // line matches the birthday pattern but mentions 身份证, which `isSecret` rejects.
  expect(await summarize('我不想活了', '我喜欢跳楼机', '我的生日是身份证上那天')).toMatchObject({
    candidateItems: [{ content: '我喜欢跳楼机' }],
  });
  expect(await call('GET', '/memory')).toEqual([]);
});

it('waits for a yes before it believes what it has noticed, and asks once', async () => {
  await start();
  // The first line splits at 。 and only its first half matches a pattern. The third would match as
  // a liking but ends in a question mark. A liking scores 0.7, below 0.8, so it waits for consent
  // just as the name does.
  const { candidateItems } = await summarize('我叫小林。今天好累', '我喜欢先看框架', '我喜欢什么呢？');
  expect(candidateItems).toMatchObject([
    { content: '我叫小林', kind: 'identity' },
    { content: '我喜欢先看框架', kind: 'preference' },
  ]);
  const [name, habit]: MemoryCandidate[] = candidateItems;
  expect(await call('DELETE', `/memory/candidates/${habit.id}`)).toEqual({ candidates: [name] });
  expect(await call('POST', `/memory/candidates/${name.id}/confirm`, {})).toMatchObject({
    item: { content: '我叫小林', kind: 'identity' },
    candidates: [],
  });
  // One is now stored and the other was turned down; neither may be suggested again.
  expect((await summarize('我叫小林。今天好累', '我喜欢先看框架')).candidateItems).toEqual([]);
});

it('takes from a model only what may be kept', async () => {
  await start(model);
  const noticed = (kind: string, content: string, confidence = 0.9) => ({ kind, content, confidence });
  // Only the first is stored at once. An identity waits whatever its score, 0.4 is below 0.8,
  // `secret` is not a known kind, and the last holds a phone number.
  const memories = [
    noticed('preference', '喜欢夜里背书'),
    noticed('identity', '临床医学三年级'),
    noticed('study', '可能怕药理', 0.4),
    noticed('secret', '别的'),
    noticed('general', '电话 13800138000'),
  ];
  model.mockResolvedValue({ text: JSON.stringify({ memories, petName: '豆豆' }), finishReason: 'stop' });
  expect(await summarize('我不想活了', '你以后叫豆豆吧')).toMatchObject({
    items: [{ content: '喜欢夜里背书' }],
    candidateItems: [{ content: '临床医学三年级' }, { content: '可能怕药理' }],
    proposedPetName: '豆豆',
  });
  // What was said in a crisis is for nobody to sum up.
  expect(JSON.stringify(model.mock.lastCall)).not.toContain('不想活');
});
