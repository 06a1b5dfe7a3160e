/*
 * Drives the study pack endpoints through requests to a test server, and calls readPack directly
 * where only the reading of a model answer matters. Two tests share one server and stay apart by
 * signing up accounts of their own. The two that follow coins through failure and restart start
 * their own servers, with a model function that decides when an answer comes and what it says.
 * NOTES is the usual source text, so evidence offsets can be checked against it.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, it, onTestFinished, vi } from 'vitest';
import type { PersonalStudyPack } from '@/contracts/studyPacks';
import { startTestServer } from '../testing';
import { packMessages, readPack } from './byModel';

/**
 * Each sentence joins a subject to a statement with words such as 是, 表现为 or 用于, the form that
 * readNotes takes for a fact. The first test needs five questions from this text, so shortening it
 * can break that count.
 */
const NOTES = `心力衰竭是心脏结构或功能异常引起的临床综合征。左心衰竭表现为呼吸困难、咳粉红色泡沫样痰。
右心衰竭表现为下肢水肿、颈静脉怒张。利尿剂用于减轻容量负荷。地高辛用于控制心房颤动时的心室率。
急性左心衰竭常见于急性心肌梗死之后。洋地黄中毒可引起黄视和心律失常。`;

/** What the model is shown. */
const EXAMPLE = /\{.*\}$/u.exec(packMessages(NOTES, 5, [])[0].content)?.[0] ?? '';

let server: Awaited<ReturnType<typeof startTestServer>>;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());

/**
 * The random clientRequestId makes each call a new request; a test that wants a repeat must send
 * the same object again. `more` is spread last, so it can replace any field.
 */
const order = (more = {}) => ({
  clientRequestId: `study-pack-${Math.random()}`,
  title: '心衰',
  sourceType: 'paste',
  sourceName: '粘贴内容',
  sourceText: NOTES,
  questionCount: 5,
  rightsConfirmed: true,
  privacyReviewed: true,
  ...more,
});

it('makes a pack of notes that holds together, counts each question once and goes on with new ones', async () => {
  const { token } = await server.signUp();
  const call = async (method: string, path: string, body?: unknown) =>
    (await server.call(method, path, body, token)).body;
  const request = order();
  const { pack }: { pack: PersonalStudyPack } = await call('POST', '/personal-study-packs', request);
  // The same clientRequestId gives back the pack already made, not a second one.
  expect((await call('POST', '/personal-study-packs', request)).pack.id).toBe(pack.id);
  expect(pack).toMatchObject({ status: 'ready', generatedQuestionCount: 5, settledCoins: 0, attempts: [] });
  for (const { question, options, answerResult } of pack.questions) {
    // A set drops equal texts, so its size falls below the number of options as soon as two read
    // alike.
    expect(new Set(options.map(({ text }) => text)).size, question).toBe(options.length);
    expect(answerResult).toBeUndefined();
  }
  const [first] = pack.questions;
  const answer = (selected: string) =>
    call('POST', `/personal-study-packs/${pack.id}/answers`, {
      questionId: first.id,
      selectedAnswers: [selected],
      confidence: 'likely',
      clientRequestId: `answer-${Math.random()}`,
    });
  // A is sent whether or not it is right, because the reply is what reveals the correct answers
  // and the evidence.
  const { correctAnswers, evidenceText, evidenceStart } = await answer('A');
  expect(NOTES.slice(evidenceStart, evidenceStart + evidenceText.length)).toBe(evidenceText);
  // The second answer always differs from the first, yet the first one stands. If C is correct, C
  // is sent here and the reply still says `correct: false` with A selected and one question
  // attempted.
  const again = await answer(correctAnswers[0] === 'A' ? 'B' : correctAnswers[0]);
  expect(again).toMatchObject({
    correct: correctAnswers[0] === 'A',
    attempt: { selectedAnswers: ['A'] },
    mastery: { attempted: 1, total: 5 },
  });

  const more = { clientRequestId: 'study-pack-continue-1', questionCount: 5 };
  const next = (await call('POST', `/personal-study-packs/${pack.id}/continue`, more)).pack as PersonalStudyPack;
  const asked = pack.questions.map(({ question }) => question);
  expect(next.questions.filter(({ question }) => asked.includes(question))).toEqual([]);

  // Two requests with different ids, so this is not the repeat check above: the cards must still
  // be in the collection only once.
  await call('POST', `/personal-study-packs/${pack.id}/links`, { kind: 'knowledge_cards', clientRequestId: 'l1' });
  await call('POST', `/personal-study-packs/${pack.id}/links`, { kind: 'knowledge_cards', clientRequestId: 'l2' });
  expect((await call('GET', '/collections')).items).toHaveLength(pack.cards.length);
  const review = (id: string) => ({ kind: 'review_plan', clientRequestId: id, dueAt: 1 });
  const plans = async () =>
    (await call('GET', '/tasks')).filter(({ link }: { link?: string }) => link?.includes(pack.id));
  // While a review plan is open, asking for another adds none. Once it is done, r3 does add one,
  // which makes two.
  await call('POST', `/personal-study-packs/${pack.id}/links`, review('r1'));
  await call('POST', `/personal-study-packs/${pack.id}/links`, review('r2'));
  const [plan, ...others] = await plans();
  expect(others).toEqual([]);
  await call('POST', `/tasks/${plan.id}/toggle`, { done: true });
  await call('POST', `/personal-study-packs/${pack.id}/links`, review('r3'));
  expect(await plans()).toHaveLength(2);
  // Deleting the pack takes its cards and both plans along, the done one too. The pack made by
  // continuing is separate and is the one left in the list.
  await call('DELETE', `/personal-study-packs/${pack.id}`);
  expect([(await call('GET', '/collections')).items, await plans()]).toEqual([[], []]);
  expect((await call('GET', '/personal-study-packs')).packs).toHaveLength(1);
});

it('gives the coins of a failed pack back once, however late the model answers', async () => {
  let now = Date.UTC(2026, 11, 23);
  // Holds one resolver for each model call still waiting, so the test chooses the moment of the
  // answer.
  const answers: ((output: string) => void)[] = [];
  const live = await startTestServer({
    now: () => now,
    model: () => new Promise((resolve) => answers.push((text) => resolve({ text, finishReason: 'stop' }))),
  });
  const { token } = await live.signUp({ consentThirdPartyAi: true });
  const call = async (method: string, path: string, body?: unknown) =>
    (await live.call(method, path, body, token)).body;
  const coins = async () => (await call('GET', '/personal-study-packs/capabilities')).currentCoins;
  const start = await coins();
  const make = async () => {
    const { pack } = await call('POST', '/personal-study-packs', order());
    // Expects exactly one waiting call, so the resolver of an earlier pack must be popped before
    // make runs again.
    await vi.waitFor(() => expect(answers).toHaveLength(1));
    expect([pack.status, pack.reservedCoins, await coins()]).toEqual(['generating', 10, start - 10]);
    return async () => (await call('GET', `/personal-study-packs/${pack.id}`)).pack;
  };
  const broken = await make();
  answers.pop()?.('这不是 JSON');
  await vi.waitFor(async () => expect(await broken()).toMatchObject({ status: 'failed', refundedCoins: 10 }));
  expect(await coins()).toBe(start);

  const late = await make();
  // Only the clock moves here; the model has still not answered. Reading the pack is enough to
  // find it failed and refunded.
  now += 11 * 60_000;
  expect(await late()).toMatchObject({ status: 'failed', refundedCoins: 10 });
  // A valid answer now arrives for the failed pack. The short wait gives the server time to handle
  // it, so that a wrong settlement or a second refund would show in the coins.
  answers.pop()?.(EXAMPLE);
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect([(await late()).status, await coins()]).toEqual(['failed', start]);
  await live.close();
});

it('refuses what names somebody, what is too short, and what belongs to somebody else', async () => {
  const [one, other] = [await server.signUp(), await server.signUp()];
  const create = (more: object) => server.call('POST', '/personal-study-packs', order(more), one.token);
  expect((await create({ sourceText: `${NOTES}\n患者姓名：王小明，电话 13812345678` })).status).toBe(400);
  expect((await create({ sourceText: '太短' })).status).toBe(400);
  const inspected = await server.call(
    'POST',
    '/personal-study-packs/inspect',
    { sourceText: '住院号：20231\r\n复查' },
    one.token,
  );
  expect(inspected.body).toMatchObject({ requiresReview: true, issues: [{ kind: '病历号' }], truncated: false });
  // 108 characters without a full stop: long enough to be accepted, unlike the text refused with
  // 400 above, but no question comes of it. The pack is therefore created and ends as failed, with
  // nothing to refund.
  const poor = await create({ sourceText: '今天天气很好我们去公园散步了好久好久'.repeat(6) });
  expect(poor.body.pack).toMatchObject({ status: 'failed', refundedCoins: 0, questions: [] });
  const { id } = (await create({})).body.pack;
  expect((await server.call('GET', `/personal-study-packs/${id}`, undefined, other.token)).status).toBe(404);
});

it('goes on with what a stopped server had begun, and takes the coins once', async () => {
  const dataDir = mkdtempSync(join(tmpdir(), 'packs-'));
  // Four questions for an order of five. Of the 10 coins reserved, 8 are settled and 2 come back.
  const questions = ['甲', '乙', '丙', '丁'].map((name) => {
    return { type: 'single', question: `${name}？`, options: ['是', '否'], answers: [0], source: 1 };
  });
  const text = JSON.stringify({ summary: '要点', labels: [], cards: [], questions });
  // This model never answers, so the pack is still unfinished when the server closes.
  const before = await startTestServer({ dataDir, model: () => new Promise(() => undefined) });
  const { token } = await before.signUp();
  await before.call('POST', '/auth/consents/ai', { authorized: true }, token);
  const coins = async (from: typeof before) =>
    (await from.call('GET', '/personal-study-packs/capabilities', undefined, token)).body.currentCoins;
  const had = await coins(before);
  const { id } = (await before.call('POST', '/personal-study-packs', order(), token)).body.pack;
  expect(await coins(before)).toBe(had - 10);
  await before.close();

  // The same data directory carries the account, its token and the unfinished pack over. No new
  // order is sent: the second server has to take up the work by itself.
  const after = await startTestServer({ dataDir, model: async () => ({ text, finishReason: 'stop' }) });
  // Registered before the checks so that it also runs when one fails. The server closes before its
  // directory is removed.
  onTestFinished(async () => {
    await after.close();
    rmSync(dataDir, { recursive: true });
  });
  const pack = async () => (await after.call('GET', `/personal-study-packs/${id}`, undefined, token)).body.pack;
  await expect.poll(pack).toMatchObject({ status: 'ready', reservedCoins: 10, settledCoins: 8, refundedCoins: 2 });
  expect(await coins(after)).toBe(had - 8);
});

it('keeps of a model answer only the questions that stand', () => {
  // The one valid question; each variant below spoils a single thing. `answers` counts options
  // from 0, so 2 points past the two given, and `multiple` is refused with just one answer.
  const question = { type: 'single', question: '哪个？', options: ['甲', '乙'], answers: [0], source: 1 };
  const output = JSON.stringify({
    summary: '要点',
    labels: ['一', 2],
    cards: [{ title: '心衰', content: '综合征', source: 99 }],
    questions: [
      question,
      { ...question, answers: [2] },
      { ...question, options: ['甲', '甲'] },
      { ...question, type: 'multiple' },
      { ...question, source: 'x' },
      { ...question, type: 'essay' },
    ],
  });
  const { cards, questions, summary } = readPack(output, NOTES, 5);
  // The card falls away for its source 99 and the label 2 for not being a string. One question is
  // fewer than FEWEST_QUESTIONS, yet readPack returns it, so that minimum is not applied there.
  expect([cards, questions.map(({ id }) => id), summary.knowledgeLabels]).toEqual([[], ['q-1'], ['一']]);
  expect(readPack(EXAMPLE, NOTES, 5).questions).toHaveLength(3);
});
