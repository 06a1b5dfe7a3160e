/*
 * Starts one server for all three tests and calls its test provider in two ways: through
 * `modelFrom`, as the app would reach a provider, and with plain `fetch` for the list of models.
 * Keys are looked up by what they bring about, so the tests do not depend on how a key is written.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { startTestServer } from '../testing';
import { modelFrom } from './model';
import { TEST_KEYS } from './testProvider';

let server: Awaited<ReturnType<typeof startTestServer>>;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());

const keyFor = (means: string) => TEST_KEYS.find((key) => key.means === means)?.key ?? '';
const model = (key: string) =>
  modelFrom({
    OPENAI_BASE_URL: `${server.url}/test-provider/kimi/v1/`,
    OPENAI_API_KEY: key,
    OPENAI_MODEL: 'moonshot-v1-8k',
  });
const ask = async (key: string, system: string) =>
  model(key)?.({
    messages: [
      { role: 'system', content: system },
      { role: 'user', content: '记账在哪里' },
    ],
    maxOutputTokens: 100,
  });

it('answers like a model, says that it is a test, and fills the form that is asked for', async () => {
  // Without `OPENAI_MODEL` there is no model at all, which is why `ask` has to allow for null.
  expect(modelFrom({ OPENAI_BASE_URL: server.url, OPENAI_API_KEY: 'x' })).toBeNull();
  const key = keyFor('正常回答');
  expect(await ask(key, '简短回答。')).toMatchObject({ text: expect.stringMatching(/测试.*记账在哪里/) });
  const filled = await ask(key, '只输出 JSON：\n{"kind":"found","title":"标题"}');
  expect(JSON.parse(filled?.text ?? '')).toEqual({ kind: 'found', title: '【测试】标题' });
});

it('brings about each failure, none of which tells the key', async () => {
  for (const means of ['密钥无效', '余额不足', '被限流', '服务故障', '回答是空白', '没有这个密钥']) {
    // The last entry names no test key, so the made-up key takes its place and has to fail with
    // the same message as the others.
    const key = keyFor(means) || 'te-unknown000000000000';
    const error = (await ask(key, '').catch((failure: unknown) => failure)) as Error & { cause: string };
    expect(error.message).toBe('AI 这次没有回应，请稍后再试。');
    expect(`${error.stack}${error.cause}`).not.toContain(key);
  }
});

it('answers this machine only', async () => {
  const headers = { Authorization: `Bearer ${keyFor('正常回答')}` };
  const url = `${server.url}/test-provider/qwen/compatible-mode/v1/models`;
  expect((await fetch(url, { headers })).status).toBe(200);
  expect((await fetch(url, { headers: { ...headers, 'Sec-Fetch-Site': 'cross-site' } })).status).toBe(403);
});
