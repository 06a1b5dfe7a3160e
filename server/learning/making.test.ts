/*
 * Runs memory card and knowledge tree generation over HTTP against a fresh server per test, with a
 * mocked model in place of a real one. `says` fixes what the model replies, while the tests of
 * slow work hold its promise open and settle it by hand. Most requests go through `call`, which
 * signs in as the user made in `beforeEach` and returns only the body. The last test instead
 * connects the mock to the server's own test provider.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { type Model, modelFrom } from '../ai/model';
import { TEST_KEYS } from '../ai/testProvider';
import { startTestServer } from '../testing';

let server: Awaited<ReturnType<typeof startTestServer>>;
let token: string;
const model = vi.fn<Model>();
// The order matters: the server takes the mock at its start, and the consent call needs the token
// that signing up returns. The first consent is for the use of third-party AI, the second lets
// generated trees be published.
beforeEach(async () => {
  model.mockReset();
  server = await startTestServer({ model });
  ({ token } = await server.signUp({ consentThirdPartyAi: true }));
  await call('POST', '/auth/consents/public-content-contribution', { authorized: true });
});
afterEach(async () => {
  // One test fakes timers. Restoring them here keeps a failure halfway through it from leaving
  // faked timers to the closing of the server and to later tests.
  vi.useRealTimers();
  await server.close();
});

/**
 * The default for `as` is evaluated at each call, so it is the token of the current test. Tests
 * that need the HTTP status use `server.call` directly.
 */
const call = async (method: string, path: string, body?: unknown, as = token) =>
  (await server.call(method, path, body, as)).body;
/**
 * Holds for every model call until another reply is set.
 */
const says = (answer: unknown) => model.mockResolvedValue({ text: JSON.stringify(answer), finishReason: 'stop' });
const answer = (body: unknown) => ({ text: JSON.stringify(body), finishReason: 'stop' });

/**
 * Three cards are enough for a deck; the failure test below drops one and gets `too_few_cards`.
 */
const DECK = { title: '抗生素', cards: ['一', '二', '三'].map((front) => ({ front, back: '答', hint: '' })) };
const TREE = {
  title: '贫血',
  summary: '',
  nodes: [
    { title: '概念', summary: '血红蛋白低。', children: [{ title: '分度' }] },
    { title: '处理', summary: '先找原因。' },
  ],
};

describe('memory cards of a wish', () => {
  const order = { requestText: '抗生素的分类' };
  // `waitFor` tries again as long as the expectation throws, so this returns the first answer that
  // is not `running`, be it success or failure.
  const settled = (jobId: string) =>
    vi.waitFor(async () => {
      const job = await call('GET', `/memory-cards/jobs/${jobId}`);
      expect(job.status).not.toBe('running');
      return job;
    });

  test('are made by one job, however often it is asked for, and wait at once', async () => {
    // The placeholder only satisfies the type; the promise below hands over its real `resolve`,
    // with which the test decides when the model answers.
    let finish: (value: Awaited<ReturnType<Model>>) => void = () => undefined;
    model.mockReturnValue(new Promise((resolve) => (finish = resolve)));
    const { jobId } = await call('POST', '/memory-cards/generate', order);
    // The model has not answered yet, so the second request must join the first job.
    expect((await call('POST', '/memory-cards/generate', order)).jobId).toBe(jobId);
    expect(await call('GET', `/memory-cards/jobs/${jobId}`)).toEqual({ status: 'running' });
    finish(answer(DECK));
    const { status, deckId } = await settled(jobId);
    expect(status).toBe('succeeded');
    expect((await call('GET', `/memory-cards/due?deckId=${deckId}`)).cards).toHaveLength(3);
    const tasks = await call('GET', '/tasks');
    // The user also learns from the task list that the deck is ready, without asking for the job.
    expect(tasks).toContainEqual(expect.objectContaining({ category: 'memory_cards_ready' }));
  });

  test('say why they could not be made', async () => {
    says({ ...DECK, cards: DECK.cards.slice(1) });
    const { jobId } = await call('POST', '/memory-cards/generate', order);
    expect(await settled(jobId)).toEqual({ status: 'failed', errorCode: 'too_few_cards' });
    // A job id that nobody knows reads as failed, so a client that polls it does not wait forever.
    expect((await call('GET', '/memory-cards/jobs/unknown')).status).toBe('failed');
  });

  // `make` goes through both steps, plan and complete, and sends the same `clientRequestId` each
  // time.
  test('come from an own key as well: once for a request, and anew when that deck was deleted', async () => {
    const request = { stage: 'cards', clientRequestId: 'kc', requestText: '背', sourceKind: 'knowledge_card' };
    const make = async () => {
      const body = { ...request, sourceId: 'im-copd' };
      const planned = await call('POST', '/memory-cards/byok/plan', body);
      // A request that already has its deck gets the result from the plan step, with nothing left
      // to submit.
      if (planned.result) return planned.result;
      // The phrase is not in the request, so it can only have come from the card that `sourceId`
      // names.
      expect(JSON.stringify(planned.plan.messages)).toContain('桶状胸');
      // The client hands in the model's output itself here, so the mock is given no reply.
      const submission = {
        schemaVersion: 1,
        planToken: planned.plan.planToken,
        outputText: JSON.stringify(DECK),
        finishReason: 'stop',
        providerId: 'kimi',
        modelId: 'moonshot-v1-8k',
        inputTokens: 1,
        outputTokens: 1,
      };
      const completion = { schemaVersion: 1, submission, request: body };
      return (await call('POST', '/memory-cards/byok/complete', completion)).result;
    };
    const first = await make();
    expect(first).toMatchObject({ cardCount: 3, title: '抗生素', duplicate: false });
    expect(await make()).toEqual({ ...first, duplicate: true });
    // Deleting the deck frees the request: the same `clientRequestId` then yields a new deck.
    await call('DELETE', `/memory-cards/decks/${first.deckId}`);
    expect((await make()).deckId).not.toBe(first.deckId);
  });
});

describe('a knowledge tree', () => {
  const grow = (input = '贫血') => call('POST', '/knowledge-tree/generate', { sourceType: 'topic', input });
  const publicIds = async () =>
    (await call('GET', '/knowledge-tree/public/list')).trees.map((tree: { id: string }) => tree.id);

  test('is shared until it is put away, unless it tells who somebody is', async () => {
    says(TREE);
    const { id, publication } = await grow();
    expect([publication.status, await publicIds()]).toEqual(['published', expect.arrayContaining([id])]);
    // This second user gave no consent to contribute, and can read a public tree all the same.
    const other = await server.signUp();
    expect(await call('GET', `/knowledge-tree/public/${id}`, undefined, other.token)).toMatchObject({
      tree: { title: '贫血' },
    });
    // A full stop at the end does not make it a new tree for the public list.
    expect((await grow('贫血。')).publication.status).toBe('already_published');
    // The one tree published here and six that this test did not make.
    expect((await publicIds()).length).toBe(7);

    // The phone number in the summary blocks publication, but the tree is still made and has an
    // id.
    says({ ...TREE, summary: '患者电话 13800138000' });
    const blocked = await grow('另一个');
    expect([blocked.publication.status, await publicIds()]).toEqual([
      'blocked',
      expect.not.arrayContaining([blocked.id]),
    ]);

    // Archiving withdraws the tree from the public list. Restoring brings it back to its owner
    // only, with the status `withdrawn`.
    says({ ...TREE, title: '只有一棵' });
    const single = await grow('只有一棵');
    await call('POST', `/knowledge-tree/${single.id}/archive`, {});
    await call('POST', `/knowledge-tree/${single.id}/restore`, {});
    expect(await publicIds()).not.toContain(single.id);
    const { trees } = await call('GET', '/knowledge-tree/list?state=active');
    expect(trees.find((tree: { id: string }) => tree.id === single.id).publicationStatus).toBe('withdrawn');
  });

  test('that takes long comes by the plans', async () => {
    let finish: (value: Awaited<ReturnType<Model>>) => void = () => undefined;
    model.mockReturnValue(new Promise((resolve) => (finish = resolve)));
    // Only these two functions are faked; dates and other timers stay real.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    const growing = grow();
    // Both must hold before the clock moves: advancing it before the server has set its timer
    // would not run that timer out, and the request would hang.
    await vi.waitUntil(() => model.mock.calls.length > 0 && vi.getTimerCount() > 0);
    vi.advanceTimersByTime(40_000);
    expect(await growing).toMatchObject({ pending: true, message: expect.any(String) });
    vi.useRealTimers();
    // The request was answered long ago, so the finished tree can only reach the user as a task.
    finish(answer(TREE));
    const task = await vi.waitFor(async () => {
      const found = (await call('GET', '/tasks')).find(
        (each: { category: string }) => each.category === 'knowledge_tree_ready',
      );
      expect(found).toBeDefined();
      return found;
    });
    const { kind, treeId } = await call('GET', `/learning/async-task/${task.id}`);
    expect([kind, (await call('GET', `/knowledge-tree/${treeId}`)).tree.title]).toEqual(['knowledge_tree', '贫血']);
  });

  test('remembers where practice went wrong until it goes right', async () => {
    // A built-in tree and one of its nodes, which has written questions, so the model is not
    // needed.
    const node = { treeId: 'tree-heart-failure', nodeId: 'hf-left-right', nodeTitle: '左心' };
    // Written questions come first; those of a lower node are those of its branch.
    expect((await call('POST', '/knowledge-tree/node/practice', node)).questions).toHaveLength(2);
    expect(model).not.toHaveBeenCalled();
    // The count is part of the request id, so the two results are not taken for one request sent
    // twice.
    const practised = (wrongCount: number) =>
      call('POST', '/knowledge-tree/node/practice-result', { ...node, wrongCount, clientRequestId: `p${wrongCount}` });
    // The number of weak nodes and whether the task list mentions one; both have to change
    // together.
    const waiting = async () => [
      (await call('GET', '/knowledge-tree/weak-nodes')).nodes.length,
      (await call('GET', '/tasks')).some(
        ({ description }: { description: string }) => description === '知识树待巩固：1 个',
      ),
    ];
    await practised(1);
    expect(await waiting()).toEqual([1, true]);
    await practised(0);
    expect(await waiting()).toEqual([0, false]);

    const review = () => call('POST', '/knowledge-tree/node/review', node);
    // The second review of the same node changes nothing and says so.
    expect([await review(), await review()]).toEqual([{ already: false }, { already: true }]);
    expect((await server.call('POST', '/knowledge-tree/node/review', { ...node, nodeId: 'no' }, token)).status).toBe(
      404,
    );
  });
});

test('the test provider answers in the form that each asks for', async () => {
  // The base URL leads back to the running test server, so the real model client is exercised
  // without a network service.
  const settings = { OPENAI_BASE_URL: `${server.url}/test-provider/deepseek`, OPENAI_MODEL: 'deepseek-chat' };
  const tested = modelFrom({ ...settings, OPENAI_API_KEY: TEST_KEYS[0].key }) as Model;
  // The mock was given to the server at its start, so passing calls on to the real client is
  // enough to switch it over.
  model.mockImplementation(tested);
  const { id, tree } = await call('POST', '/knowledge-tree/generate', { sourceType: 'topic', input: '贫血' });
  expect(tree.title).toContain('测试');
  const [{ id: nodeId }] = tree.nodes;
  const practice = await call('POST', '/knowledge-tree/node/practice', { treeId: id, nodeId, nodeTitle: '概念' });
  expect(practice.questions.length).toBeGreaterThan(0);
  const { jobId } = await call('POST', '/memory-cards/generate', { requestText: '背一背' });
  await vi.waitFor(async () => expect((await call('GET', `/memory-cards/jobs/${jobId}`)).status).toBe('succeeded'));
});
