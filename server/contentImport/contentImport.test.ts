/*
 * Drives the import over HTTP, from opening a session through upload and processing to the
 * library, and calls judged directly for the rules on two models. Most of the tests share one
 * server and stay apart by signing up people of their own; the one about a restart runs two
 * servers in turn on one data folder. Within a session the order matters: files go up first, then
 * processing makes the candidates that can be read.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, it, onTestFinished } from 'vitest';
import type { Model } from '../ai/model';
import { startTestServer } from '../testing';
import { judged } from './candidates';

const NOTES = `心力衰竭是心脏结构或功能异常引起的临床综合征。左心衰竭表现为呼吸困难、咳粉红色泡沫样痰。
右心衰竭表现为下肢水肿、颈静脉怒张。利尿剂用于减轻容量负荷。地高辛用于控制心房颤动时的心室率。`;
const BASE = '/study-content-import/v2';

let server: Awaited<ReturnType<typeof startTestServer>>;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());

/**
 * Signs up a new account that has agreed to AI but not to sharing content. The token is returned
 * beside call because upload builds its own request.
 */
async function person() {
  const { token } = await server.signUp();
  await server.call('POST', '/auth/consents/ai', { authorized: true }, token);
  return {
    token,
    call: (method: string, path: string, body?: unknown) => server.call(method, BASE + path, body, token),
  };
}

/**
 * Each call draws a new idempotency key unless more brings one, so two requests open two sessions,
 * while sending the same object twice repeats one. A Chinese character takes three bytes in UTF-8,
 * hence the factor in sizeBytes.
 */
const request = (more = {}) => ({
  kind: 'private_knowledge_cards',
  processing: 'platform',
  files: [{ name: '心衰.txt', format: 'txt', sizeBytes: NOTES.length * 3 }],
  idempotencyKey: `import:${Math.random()}`,
  ...more,
});

/**
 * Sends the file as a multipart form, with place as its position among the session's declared
 * files. The url can be replaced for a test that runs a server of its own.
 */
async function upload(
  token: string,
  sessionId: string,
  content = NOTES,
  name = '心衰.txt',
  place = 0,
  url = server.url,
) {
  const form = new FormData();
  form.append('file', new Blob([content], { type: 'text/plain' }), name);
  // Content-Type is left out on purpose: fetch adds it together with the boundary of the form.
  const headers = { Authorization: `Bearer ${token}` };
  return fetch(`${url}${BASE}/sessions/${sessionId}/files/${place}`, { method: 'PUT', headers, body: form });
}

it('makes cards of a file, which only their owner sees, edits and deletes', async () => {
  const mine = await person();
  const wish = request();
  const { session } = (await mine.call('POST', '/sessions', wish)).body;
  // The same key again leads back to the session that is already there.
  expect((await mine.call('POST', '/sessions', wish)).body.session.id).toBe(session.id);
  expect((await upload(mine.token, session.id)).status).toBe(200);
  // The second time because the first answer was lost.
  for (const _ of [1, 2]) expect((await mine.call('POST', `/sessions/${session.id}/process`, {})).status).toBe(204);
  const { review } = (await mine.call('GET', `/sessions/${session.id}/status`)).body;
  const { candidates } = (await mine.call('GET', `/sessions/${session.id}/candidates`)).body;
  expect(review).toMatchObject({ status: 'completed', accepted: candidates.length });
  const [card] = candidates;
  expect(card).toMatchObject({ kind: 'knowledge_card', status: 'private_draft', confirmedAt: null });
  // The evidence has to be found word for word in the notes.
  expect(NOTES).toContain(card.sourceEvidence.quote);
  // The file itself has gone.
  expect((await upload(mine.token, session.id)).status).toBe(409);

  const other = await person();
  // A stranger gets 404, the same as for a session that does not exist, and not the 409 that the
  // owner just got.
  expect((await upload(other.token, session.id)).status).toBe(404);
  const actions = [
    ['GET', `/sessions/${session.id}/status`, undefined],
    ['GET', `/sessions/${session.id}/candidates`, undefined],
    ['POST', `/sessions/${session.id}/process`, {}],
    ['POST', `/sessions/${session.id}/byok/plan`, {}],
    ['DELETE', `/sessions/${session.id}`, undefined],
    ['POST', `/candidates/${card.id}/confirm`, {}],
    ['DELETE', `/candidates/${card.id}`, undefined],
    ['PUT', `/candidates/${card.id}`, { content: { front: '甲', back: '乙' } }],
  ] as const;
  // The ids are real, so the 404 depends on who is asking.
  for (const [method, path, body] of actions) expect((await other.call(method, path, body)).status).toBe(404);
  expect((await other.call('GET', '/library?source=private&offset=0&q=')).body.items).toEqual([]);

  await mine.call('PUT', `/candidates/${card.id}`, { content: { front: '改过的正面', back: '乙' } });
  const found = (await mine.call('GET', `/library?source=private&offset=0&q=${encodeURIComponent('改过')}`)).body;
  expect(found.items).toMatchObject([{ id: card.id, mine: true, content: { front: '改过的正面' } }]);
  // "front" is a field name in the stored content and not a word on the card, so a search must not
  // find it.
  expect((await mine.call('GET', '/library?source=private&offset=0&q=front')).body.items).toEqual([]);
  await mine.call('DELETE', `/candidates/${card.id}`);
  const left = (await mine.call('GET', '/library?source=private&offset=0&q=')).body;
  // One deleted card takes neither its siblings nor the import itself with it.
  expect(left.items).toHaveLength(candidates.length - 1);
  expect(left.batches).toMatchObject([{ id: session.id, status: 'completed' }]);
});

it('asks for a consent of its own before anything goes to others, and refuses what is too large', async () => {
  const { call } = await person();
  const shared = { kind: 'public_question_candidates' };
  const reason = 'public_content_contribution_required';
  // Preflight explains the refusal in an ordinary answer; opening the session is what fails with
  // 403.
  expect((await call('POST', '/preflight', request(shared))).body).toEqual({ accepted: false, reason });
  expect((await call('POST', '/sessions', request(shared))).status).toBe(403);
  // The declared size alone is enough for the refusal, as no file is sent here.
  const large = { name: '书.txt', format: 'txt', sizeBytes: 2 * 1024 * 1024 };
  expect(await call('POST', '/preflight', request({ files: [large] }))).toMatchObject({
    status: 413,
    body: { code: 'file_too_large' },
  });
});

it('believes two models only as far as the material says the same', () => {
  const quote = '利尿剂用于减轻容量负荷。';
  const card = { front: '利尿剂', back: '减轻容量负荷', quote };
  // Position 0 passes. Position 1 was accepted by the reviewer, but its quote is not in the notes.
  // Position 2 is a retry, 3 has no review, and 4 is neither reviewed nor a card. That gives one
  // accepted, three rejected and one retry.
  const candidates = [card, { ...card, quote: '利尿剂能治愈心衰。' }, card, card, '不是卡片'];
  const reviews = [
    { index: 0, verdict: 'accept' },
    { index: 1, verdict: 'accept' },
    { index: 2, verdict: 'retry' },
  ];
  const { passed, counts } = judged('private', candidates, reviews, NOTES);
  expect(passed).toEqual([{ content: { front: '利尿剂', back: '减轻容量负荷' }, quote }]);
  expect(counts).toEqual({ accepted: 1, rejected: 3, retry: 1 });
});

it('keeps nothing of an import with a file that is no good', async () => {
  const { token, call } = await person();
  const files = ['心衰.txt', '图.txt'].map((name) => ({ name, format: 'txt', sizeBytes: 10 }));
  const { session } = (await call('POST', '/sessions', request({ files }))).body;
  expect((await upload(token, session.id)).status).toBe(200);
  // A NUL character makes the second file unreadable as text, after the first was taken without
  // complaint.
  const answer = await upload(token, session.id, '\u0000', '图.txt', 1);
  expect(answer).toMatchObject({ status: 400 });
  expect((await answer.json()).error).toMatch(/读不出来/u);
  // The good file has to go as well, though its own upload had succeeded.
  expect(server.db.prepare('SELECT * FROM content_import_files WHERE import_id = ?').all(session.id)).toEqual([]);
  expect((await call('GET', '/library?source=private&offset=0&q=')).body.batches).toMatchObject([{ status: 'failed' }]);
});

it('takes the same question into the shared pool once, and does not tell whose file it was', async () => {
  // Which questions notes give is left to chance: among four imports, some come again.
  const people = [await person(), await person(), await person(), await person()];
  // All four bring the same notes, one after the other, so the last one's library shows what the
  // pool made of repeated questions.
  for (const { token, call } of people) {
    await server.call('POST', '/auth/consents/public-content-contribution', { authorized: true }, token);
    const { session } = (await call('POST', '/sessions', request({ kind: 'public_question_candidates' }))).body;
    await upload(token, session.id);
    await call('POST', `/sessions/${session.id}/process`, {});
  }
  const { items } = (await people[3].call('GET', '/library?source=community&offset=0&q=')).body;
  const questions = items.map(({ content }: { content: { question: string } }) => content.question);
  expect(new Set(questions).size).toBe(questions.length);
  // Somebody else's question carries a general label in place of the file name.
  expect(items.find(({ mine }: { mine: boolean }) => !mine).sourceLabel).toBe('共创资料');
});

it('goes on with the review of a long text after the server was stopped, and says why it failed', async () => {
  const dataDir = mkdtempSync(join(tmpdir(), 'import-'));
  const start = (model: Model) => startTestServer({ dataDir, model });
  // This model never answers, so both imports are still under way when the server closes.
  const before = await start(() => new Promise(() => undefined));
  const { token } = await before.signUp({ consentThirdPartyAi: true });
  const [one, other] = ['one', 'other'].map((idempotencyKey) => request({ idempotencyKey }));
  const ids: string[] = [];
  for (const wish of [one, other]) {
    const { id } = (await before.call('POST', `${BASE}/sessions`, wish, token)).body.session;
    // The two undefined keep the default name and place, so that the last argument can point at
    // this server.
    await upload(token, id, NOTES.repeat(1_000), undefined, undefined, before.url);
    await before.call('POST', `${BASE}/sessions/${id}/process`, {}, token);
    ids.push(id);
  }
  await before.close();

  const card = { title: '利尿剂', content: '减轻容量负荷', source: 4 };
  // pop takes from the end: the first import to go on gets the valid JSON and completes, the
  // second gets the text that is not JSON and fails.
  const answers = ['不是 JSON', JSON.stringify({ cards: [card], questions: [] })];
  const after = await start(async () => ({ text: answers.pop() ?? '', finishReason: 'stop' }));
  // The server is closed first because it still has its database open in the folder.
  onTestFinished(async () => {
    await after.close();
    rmSync(dataDir, { recursive: true });
  });
  // Gives a function, not a value, so that poll can ask again until the background work is done.
  const review = (id: string) => async () =>
    (await after.call('GET', `${BASE}/sessions/${id}/status`, undefined, token)).body.review;
  await expect.poll(review(ids[0])).toMatchObject({ status: 'completed', accepted: 1 });
  const failureCode = '模型这次没有整理出可用的内容，请重新导入。';
  await expect.poll(review(ids[1])).toMatchObject({ status: 'failed', failureCode });
  // Neither success nor failure leaves the uploaded files behind.
  expect(after.db.prepare('SELECT * FROM content_import_files').all()).toEqual([]);
});
