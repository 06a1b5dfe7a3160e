/*
 * Drives the own-key paths of features, chat turns and pictures through real HTTP requests to a
 * single local server. Tests write what it should answer into `replies`, run the call, then check
 * both the outcome and the requests recorded in `server.seen`. The stubbed `fetch` sends the
 * provider's origin to that server as well, and the `PROVIDER` prefix of the path is what tells
 * the two roles apart afterwards. Replies, records, permissions and the key of `lin` are set up
 * again before each test, so the nested `beforeEach` blocks only have to fill in replies.
 */
import 'fake-indexeddb/auto';
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { type SeenRequest, sendJson, startTestServer } from '@/api/testServer';
import { AI_PROVIDER_CATALOG, API_KEY_PREFIX } from '@/contracts/aiProviderCatalog';
import { byokFeatureFailed, byokFeaturePlanned, byokFeatureReady } from '@/contracts/byokExecution';
import type { ChatPetStatus } from '@/contracts/chat';
import { systemClock } from '@/core/clock';
import { aiFailureText, runAiFeature } from './aiFeature';
import { BYOK_FEATURE_PATHS, BYOK_KEY_MISSING_MESSAGE } from './byokFeature';
import { setByokFeatureInterceptors } from './byokFeatureHttp';
import { saveByokCredential, withByokApiKey } from './byokKeyStore';
import { fetchModelDirectoryWithKey, probeByokKey, refreshModelDirectory } from './byokProviderDirectory';
import { clearByokForAccount, setAiEngineChoice, setByokProfile } from './byokRuntime';
import { createByokTransport, describeByokError } from './byokTransport';
import { sendChatTurnWithLocalKey } from './chatTurn';
import { currentImageRecognitionPlan, requestPreparedImageVision } from './imageRecognition';
import { allowAi } from './testAiAccess';

/** One real server stands for two: below this path it is the provider, elsewhere the app's own. */
const PROVIDER = '/test-provider/qwen/compatible-mode/v1';
const KEY = `${API_KEY_PREFIX}abcdefghijklmnop1234`;
const PICTURE = 'data:image/jpeg;base64,AAAA';

type Reply = { status?: number; body?: unknown };
/**
 * Shaped like a chat completion. The default `stop` is a finished answer; the picture tests pass
 * `length` to get one that was cut off.
 */
const says = (content: string, finish_reason = 'stop'): Reply => ({
  body: { choices: [{ message: { content }, finish_reason }], usage: { prompt_tokens: 7, completion_tokens: 3 } },
});
/**
 * Keyed by the exact path of the request. `silence` accepts the request and never answers it,
 * which is how a timeout is provoked.
 */
let replies: Record<string, Reply | 'silence'>;
let server: Awaited<ReturnType<typeof startTestServer>>;

beforeAll(async () => {
  server = await startTestServer((response, { url }) => {
    // A path without an entry gets a 404, so a request that the test did not provide for fails at
    // once instead of hanging.
    const reply = replies[url] ?? { status: 404 };
    if (reply !== 'silence') sendJson(response, reply.status ?? 200, reply.body ?? {});
  });
});
afterAll(() => server.close());

beforeEach(async () => {
  replies = {};
  // Emptied in place, because the server is started once and goes on recording into the same array
  // for all tests.
  server.seen.length = 0;
  // Held before the stub takes its place: a stub that looked up `globalThis.fetch` when called
  // would call itself. Only the origin is replaced, so the provider's path survives and
  // `toProvider` can recognise it.
  const { fetch } = globalThis;
  const { origin } = new URL(AI_PROVIDER_CATALOG.qwen.baseUrl);
  vi.stubGlobal('fetch', (url: string, init: RequestInit) => fetch(url.replace(origin, server.url), init));
  await allowAi({ platform: true, ownKeys: true, account: 'lin' });
  // Comes after `allowAi`, which loads the account's profile as it was before this key was saved;
  // the freshly saved one has to be put in force here.
  setByokProfile(await saveByokCredential('lin', 'qwen', KEY, 'qwen-vl-plus', ['chat', 'vision']));
  await setAiEngineChoice('lin', 'byok');
});
afterEach(() => clearByokForAccount('lin'));

/**
 * Together with `toServer` this splits `server.seen` completely: a request is in exactly one of
 * the two lists, in the order of arrival.
 */
const toProvider = () => server.seen.filter(({ url }) => url.startsWith(PROVIDER));
const toServer = () => server.seen.filter(({ url }) => !url.startsWith(PROVIDER));

/** What any client of the web sends along. */
const CARRIER = /^(host|connection|accept.*|user-agent|sec-fetch-mode|content-length)$/u;
/**
 * Leaves only the headers that the code under test chose itself. Comparing the rest with `toEqual`
 * therefore also catches a header too many, such as a session token sent to the provider.
 */
const headersOf = ({ headers }: SeenRequest) =>
  Object.fromEntries(Object.entries(headers).filter(([name]) => !CARRIER.test(name)));

/**
 * What the server prepares for the provider. The first test follows it through: `maxOutputTokens`
 * 600 must come out as `max_tokens`, `jsonMode` as `response_format`, and `planToken` must return
 * to the server unchanged.
 */
const plan = {
  schemaVersion: 1 as const,
  planToken: `${'p'.repeat(16)}.${'0'.repeat(64)}`,
  featureType: 'features.search.semantic',
  messages: [{ role: 'user' as const, content: '记账在哪里' }],
  jsonMode: true,
  temperature: 0,
  maxOutputTokens: 600,
  expiresAt: 1,
};
const { plan: PLAN, complete: COMPLETE } = BYOK_FEATURE_PATHS.featureSearch;
const request = { query: '记账在哪里' };

const search = (signal = new AbortController().signal) =>
  runAiFeature({
    entry: 'feature_search',
    userId: 'lin',
    token: 'session-of-lin',
    signal,
    // Differs from every answer in `replies`, so a result of `记账` shows that the platform path was
    // not taken.
    platform: async () => 'platform',
    paths: BYOK_FEATURE_PATHS.featureSearch,
    request,
    parseResult: (json) => String(json),
  });
/**
 * Turns a rejection into a value that can be inspected. Work that succeeds gives a plain string,
 * which the object and message checks of the callers do not match, so a missing failure cannot
 * pass unnoticed.
 */
const failureOf = (work: Promise<unknown>): Promise<unknown> =>
  work.then(
    () => 'no failure',
    (error) => error,
  );

describe('a feature on the own key', () => {
  it('sends the provider the prepared messages, the server what came back, and the key to nobody else', async () => {
    replies = {
      [PLAN]: { body: byokFeaturePlanned(plan) },
      [`${PROVIDER}/chat/completions`]: says('{"found":"记账"}'),
      [COMPLETE]: { body: byokFeatureReady('记账') },
    };
    expect(await search()).toBe('记账');

    // Taking the rest into `more` and expecting it empty proves that the provider was asked
    // exactly once.
    const [asked, ...more] = toProvider();
    expect(more).toEqual([]);
    expect(headersOf(asked)).toEqual({ authorization: `Bearer ${KEY}`, 'content-type': 'application/json' });
    expect(JSON.parse(asked.body)).toEqual({
      model: 'qwen-vl-plus',
      messages: plan.messages,
      stream: false,
      temperature: 0,
      max_tokens: 600,
      response_format: { type: 'json_object' },
    });

    const [planned, completed] = toServer();
    // Whole recorded requests are searched, so the key would be found in a header or url as well
    // as in a body.
    expect(JSON.stringify([planned, completed])).not.toContain(KEY);
    expect(planned.headers.authorization).toBe('Bearer session-of-lin');
    expect(JSON.parse(planned.body)).toEqual(request);
    // The provider's text goes back as the raw string, not parsed, and its 7 prompt and 3
    // completion tokens become `inputTokens` and `outputTokens`. The expected `finishReason` is
    // `unknown` although the reply said `stop`.
    expect(JSON.parse(completed.body)).toEqual({
      schemaVersion: 1,
      submission: {
        schemaVersion: 1,
        planToken: plan.planToken,
        outputText: '{"found":"记账"}',
        finishReason: 'unknown',
        providerId: 'qwen',
        modelId: 'qwen-vl-plus',
        inputTokens: 7,
        outputTokens: 3,
      },
      request,
    });
  });

  it('asks no provider when the server has the answer, and none after it was given up', async () => {
    replies[PLAN] = { body: byokFeatureReady('记账') };
    expect(await search()).toBe('记账');
    expect(await failureOf(search(AbortSignal.abort()))).toMatchObject({ name: 'AbortError' });
    // Counts both searches: the single request is the plan of the first one, so the search with an
    // aborted signal sent nothing.
    expect(server.seen).toHaveLength(1);
  });

  it('drops what the provider says after the user has left', async () => {
    replies[PLAN] = { body: byokFeaturePlanned(plan) };
    const leaving = new AbortController();
    const { fetch } = globalThis;
    // Lays a second stub over the one from `beforeEach`. Requests to the server pass through to
    // it; the provider's answer is made up here, after the abort, so that it arrives when the
    // caller has already gone.
    vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
      if (!url.includes(PROVIDER)) return fetch(url, init);
      leaving.abort();
      return Response.json(says('晚了').body);
    });
    expect(await failureOf(search(leaving.signal))).toMatchObject({ message: 'byok_feature_cancelled' });
    vi.stubGlobal('fetch', fetch);
    // Only the plan was requested. A second request would mean that the late answer had been
    // submitted for completion.
    expect(toServer()).toHaveLength(1);
  });

  // Each row replaces part of an otherwise successful exchange. A `null` sentence means that an
  // interceptor shows something instead and no text is due. The rows also fix precedence: a crisis
  // wins over an unsafe request in the same body, a blank `reply` gives way to the standard
  // sentence, and the `boom` of a 500 is not shown, so the caller's fallback text appears.
  it.each<[string, Record<string, Reply>, string | null]>([
    ['a failed plan', { [PLAN]: { body: byokFeatureFailed('unavailable', '今天先到这里。') } }, '今天先到这里。'],
    ['a second plan', { [COMPLETE]: { body: byokFeaturePlanned(plan) } }, '这次没有拿到结果，再试一次吧。'],
    ['a refusal', { [PLAN]: { status: 409, body: { error: '这个目标已经归档了。' } } }, '这个目标已经归档了。'],
    ['a broken server', { [PLAN]: { status: 500, body: { error: 'boom' } } }, '没有找到。'],
    [
      'an unsafe request',
      { [PLAN]: { body: { safety: { type: 'unsafe_request' }, reply: ' ' } } },
      '这次请求没有通过内容检查。',
    ],
    ['a crisis', { [PLAN]: { body: { crisis: { level: 'crisis' }, safety: { type: 'unsafe_request' } } } }, null],
    ['a missing consent', { [PLAN]: { status: 403, body: { code: 'consent_required' } } }, null],
  ])('says what there is to say of %s', async (_, changed, sentence) => {
    vi.spyOn(console, 'warn').mockImplementation(() => undefined);
    const shown: string[] = [];
    const stop = setByokFeatureInterceptors({
      onCrisis: () => shown.push('crisis'),
      onAiConsentRequired: () => shown.push('consent'),
    });
    // `changed` is spread last so that its entry wins over the default for the same path.
    replies = {
      [PLAN]: { body: byokFeaturePlanned(plan) },
      [`${PROVIDER}/chat/completions`]: says('{}'),
      ...changed,
    };
    expect(aiFailureText(await failureOf(search()), '没有找到。')).toBe(sentence);
    // A failure is told exactly once: either by its sentence with no interceptor called, or by one
    // interceptor with no sentence.
    expect(shown).toHaveLength(sentence === null ? 1 : 0);
    stop();
  });
});

describe('a turn of the chat on the own key', () => {
  const SEND = '/chat/send';
  const COMPLETE_TURN = '/chat/send/byok/complete';
  // The blanks around the content are deliberate test data: the plan request below is compared
  // with this same object, so the message must travel untrimmed.
  const turn = {
    messages: [{ role: 'user' as const, content: ' 在吗 ' }],
    petStatus: { coins: 3 } as ChatPetStatus,
    sceneHint: 'casual_chat',
  };
  const send = () => sendChatTurnWithLocalKey({ ...turn, token: 'session-of-lin', userId: 'lin' });
  const reply = { reply: '在呢', mood: 'happy', medicalSafetyFeedback: { surface: 'chat', reason: 'gossip' } };
  // Runs after the outer `beforeEach`, which empties `replies`; in the other order these entries
  // would be lost.
  beforeEach(() => {
    replies = {
      [SEND]: { body: byokFeaturePlanned(plan) },
      [`${PROVIDER}/chat/completions`]: says('在呢'),
      [COMPLETE_TURN]: { body: reply },
    };
  });

  it('is planned and completed by the server, with its own fields beside what the provider said', async () => {
    // The server's feedback has the reason `gossip`, and none of it may reach the caller.
    // `toEqual` treats an undefined field like an absent one, so either form passes.
    const response = { reply: '在呢', mood: 'happy', medicalSafetyFeedback: undefined };
    expect(await send()).toEqual({ ok: true, response });
    const [planned, completed] = toServer().map(({ body }) => JSON.parse(body));
    expect(planned).toEqual({ ...turn, capabilities: { practiceMultiAnswer: true }, byok: true });
    expect(completed).toMatchObject({ ...turn, byokSubmission: { planToken: plan.planToken, outputText: '在呢' } });
    // `toMatchObject` ignores extra fields, so the exact key list is needed to show that
    // `capabilities` and `byok` belong to the plan request only. It fixes the order of the keys
    // too.
    expect(Object.keys(completed)).toEqual(['messages', 'petStatus', 'sceneHint', 'byokSubmission']);
    expect(JSON.stringify(toServer())).not.toContain(KEY);
  });

  // The last column counts requests to both roles. 1 means that the turn ended with the plan, 2
  // that the provider was asked but nothing was submitted, and 3 that the completion was requested
  // as well.
  it.each<[string, Record<string, Reply>, object, number]>([
    ['an answer that needs no model', { [SEND]: { body: reply } }, { ok: true }, 1],
    [
      'a failed plan',
      { [SEND]: { body: byokFeatureFailed('unavailable', '先到这里。') } },
      { message: '先到这里。' },
      1,
    ],
    [
      'a result too early',
      { [SEND]: { body: byokFeatureReady('x') } },
      { message: '这次没能准备好对话内容，再说一次试试。' },
      1,
    ],
    [
      'a second plan',
      { [COMPLETE_TURN]: { body: byokFeaturePlanned(plan) } },
      { message: '这次没能回上话，再说一次试试。' },
      3,
    ],
    ['an empty reply', { [`${PROVIDER}/chat/completions`]: says('') }, { ok: false }, 2],
  ])('ends with %s', async (_, changed, expected, requests) => {
    Object.assign(replies, changed);
    expect(await send()).toMatchObject(expected);
    expect(server.seen).toHaveLength(requests);
  });

  it('asks nobody without a key', async () => {
    await clearByokForAccount('lin');
    expect(await send()).toEqual({ ok: false, message: BYOK_KEY_MISSING_MESSAGE });
    expect(server.seen).toEqual([]);
  });
});

describe('a provider that fails', () => {
  // The second column is part of the sentence for a failed feature, the third part of the reason
  // given by the model directory. Both 401 and 403 count as a rejected key, while 503 and 404
  // share the wording for an unreadable answer.
  it.each([
    [401, '没有通过验证', '没有通过厂商验证'],
    [403, '没有通过验证', '没有通过厂商验证'],
    [402, '余额不足', '余额不足'],
    [429, '限流', '限流'],
    [503, '内容看不懂', '看不懂'],
    [404, '内容看不懂', '看不懂'],
  ])('%i is told in words of its own, and without the key', async (status, sentence, reason) => {
    // The provider quotes the key in its own error, so passing that text on in any form would leak
    // it.
    const failure = { status, body: { error: `${KEY} is not welcome` } };
    replies = {
      [PLAN]: { body: byokFeaturePlanned(plan) },
      [`${PROVIDER}/chat/completions`]: failure,
      [`${PROVIDER}/models`]: failure,
    };
    const error = await failureOf(search());
    expect(aiFailureText(error, '')).toContain(sentence);
    // `JSON.stringify` leaves out the message and stack of an error, so the stack is searched
    // separately; the JSON covers additional fields.
    expect(`${(error as Error).stack} ${JSON.stringify(error)}`).not.toContain(KEY);
    expect(toServer()).toHaveLength(1);

    const probe = await probeByokKey('qwen', KEY, 'qwen-plus');
    expect(probe).toEqual({ ok: false, code: expect.any(String) });
    const directory = await fetchModelDirectoryWithKey('qwen', KEY);
    // The two empty objects matter: `toMatchObject` compares array lengths, so the fallback list
    // must have exactly three models, with `qwen-plus` first.
    expect(directory).toMatchObject({ source: 'fallback', models: [{ id: 'qwen-plus' }, {}, {}] });
    expect(directory.degradedReason).toContain(reason);
  });

  it('by silence, by nonsense or by its absence is told, too', async () => {
    // Rings after 50 ms whatever delay is asked for, so the timeout that is reported as one minute
    // is reached without waiting for it.
    const hasty = { after: (_: number, run: () => void) => systemClock.after(50, run) };
    const input = { providerId: 'qwen', modelId: 'm', messages: [] } as const;
    // Builds a new transport for each case, so a replaced clock or `fetch` does not carry over to
    // the next.
    const ask = async (ports: { clock?: typeof hasty; fetch?: typeof globalThis.fetch } = {}) => {
      const { sendByokCompletion } = createByokTransport({ withApiKey: withByokApiKey, ...ports });
      return describeByokError(await failureOf(sendByokCompletion('lin', input)));
    };
    replies[`${PROVIDER}/chat/completions`] = 'silence';
    expect(await ask({ clock: hasty })).toContain('等了一分钟');
    replies[`${PROVIDER}/chat/completions`] = says('');
    expect(await ask()).toContain('内容看不懂');
    expect(await ask({ fetch: () => Promise.reject(new TypeError('offline')) })).toContain('检查一下网络');
    // The last two checks need an account without a key, so this has to follow the cases that get
    // as far as the provider.
    await clearByokForAccount('lin');
    expect(await ask()).toBe('刚才没能连上你配置的模型服务，稍后再试一次吧。');
    expect((await refreshModelDirectory('lin', 'qwen')).degradedReason).toContain('还没有保存这一家的密钥');
  });
});

describe('a picture on the own key', () => {
  const conversation = [
    { role: 'user', content: '这是谁发的' },
    { role: 'assistant', content: '左边的人' },
  ] as const;
  const read = (more = {}) =>
    requestPreparedImageVision({
      plan: currentImageRecognitionPlan('describe'),
      images: [PICTURE],
      imageConsent: true,
      token: 'session-of-lin',
      userId: 'lin',
      question: ' 右边呢 ',
      conversation,
      ...more,
    });
  beforeEach(() => {
    replies = {
      '/ai/vision/byok/preflight': { body: { allowed: true } },
      [`${PROVIDER}/chat/completions`]: says('右边是你'),
      '/ai/vision/byok/complete': { body: { text: '右边是你' } },
    };
  });

  it('goes to the provider alone; question, earlier turns and answer go through the server as well', async () => {
    expect(await read()).toEqual({ text: '右边是你' });
    const [asked] = toProvider();
    expect(headersOf(asked)).toEqual({ authorization: `Bearer ${KEY}`, 'content-type': 'application/json' });
    // Earlier turns stand between the system message and the new question, and the picture is
    // attached to the new question only. The question was passed as ` 右边呢 ` and must arrive
    // trimmed.
    expect(JSON.parse(asked.body)).toEqual({
      model: 'qwen-vl-plus',
      stream: false,
      max_tokens: 900,
      messages: [
        { role: 'system', content: expect.any(String) },
        ...conversation,
        {
          role: 'user',
          content: [
            { type: 'text', text: '右边呢' },
            { type: 'image_url', image_url: { url: PICTURE } },
          ],
        },
      ],
    });
    // The exact comparison shows that neither request to the server has a field for the picture.
    // Preflight and completion carry the same three fields, and the completion adds the provider's
    // text.
    const common = { purpose: 'describe', question: '右边呢', conversation };
    expect(toServer().map(({ body }) => JSON.parse(body))).toEqual([common, { ...common, text: '右边是你' }]);
  });

  // The second column changes the call, the third the replies. The first three cases must stop
  // before any request, a refused preflight stops after 1, and a cut answer after 2, that is
  // before its text is submitted for completion.
  it.each<[string, object, Record<string, Reply>, string, number]>([
    [
      'the destination has changed',
      { plan: { kind: 'vision', purpose: 'describe', engine: 'platform' } },
      {},
      '设置已经变化',
      0,
    ],
    ['nobody has agreed', { imageConsent: false }, {}, '请先确认', 0],
    ['a conversation is too long', { conversation: Array(8).fill(conversation[0]) }, {}, '已达上限', 0],
    ['the server says no', {}, { '/ai/vision/byok/preflight': { body: { allowed: false } } }, '未获得授权', 1],
    ['the answer is cut', {}, { [`${PROVIDER}/chat/completions`]: says('右', 'length') }, '没有完整返回', 2],
  ])('stops when %s', async (_, change, changed, sentence, requests) => {
    Object.assign(replies, changed);
    const error = await failureOf(read(change));
    expect(error).toMatchObject({ name: 'ImageRecognitionError', message: expect.stringContaining(sentence) });
    expect(server.seen).toHaveLength(requests);
  });
});
