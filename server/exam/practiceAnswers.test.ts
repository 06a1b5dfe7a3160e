/*
 * Checks how practice answers reach the server. The first group posts them to a test server whose
 * clock it can move, and reads the tables to see what was stored. The long test queues 40 answers
 * offline, then sends them in short lives of app and server that end at random moments. What ties
 * those lives together is one store that outlives them and a `clientRequestId` derived from the
 * question's number, so an answer given twice carries the same id.
 */
import { afterEach, beforeEach, describe, expect, onTestFinished, test } from 'vitest';
import { createRequest } from '@/api/pipeline';
import { PRACTICE_ANSWER_SYNC_PATH, type PracticeAnswerSyncInput } from '@/contracts/practiceAnswer';
import { createMemoryStore, type KeyValueStore } from '@/core/storage';
import { correctAnswerIndexes } from '@/exam/answerSelection';
import { createPracticeAnswerOutbox } from '@/exam/practiceAnswerOutbox';
import { AppServer } from '../../tools/appServer';
import { startTestServer } from '../testing';
import { bankQuestions } from './questionBank';

const questions = bankQuestions.filter(({ questionType }) => questionType === 'A1');
const idOf = (number: number) => `practice-answer-${number}`;

/**
 * Builds an answer to the question at that position. A wrong one takes the option after the right
 * one and wraps round: with five options and index 4 right, it selects 0. `more` is spread last,
 * so it can replace even the request id.
 */
function answer(number: number, right = true, more: Partial<PracticeAnswerSyncInput> = {}): PracticeAnswerSyncInput {
  const { id, subject, ...question } = questions[number];
  const [index] = correctAnswerIndexes(question);
  return {
    clientRequestId: idOf(number),
    questionId: id,
    selectedAnswer: right ? index : (index + 1) % question.options.length,
    examType: 'physician',
    subject,
    mode: 'daily',
    ...more,
  };
}

describe('an answer', () => {
  const HOUR = 60 * 60_000;
  let time: number;
  let server: Awaited<ReturnType<typeof startTestServer>>;
  let token: string;
  beforeEach(async () => {
    time = Date.parse('2026-09-20T12:00:00Z');
    server = await startTestServer({ now: () => time });
    ({ token } = await server.signUp());
  });
  afterEach(() => server.close());

  const send = (body: object) => server.call('POST', PRACTICE_ANSWER_SYNC_PATH, body, token);
  const rows = (table: string) => server.db.prepare(`SELECT * FROM ${table}`).all();

  test('is judged by the server; a wrong one waits in the wrong book until it is right', async () => {
    const { status, body } = await send(answer(0, false, { answerConfidence: 'sure' }));
    expect([status, body]).toEqual([200, { petMessage: expect.any(String) }]);
    expect(rows('review_items')).toMatchObject([{ in_wrong_book: 1, stage: 0, due_at: time + HOUR }]);

    time += HOUR;
    // The new request id makes this a second answer. Under the old id, different content would be
    // a conflict, as the next test shows.
    await send(answer(0, true, { clientRequestId: 'the-same-question-again' }));
    expect(rows('review_items')).toMatchObject([{ in_wrong_book: 0, due_at: time }]);
    expect(rows('learning_evidence')).toMatchObject([
      { outcome: 'incorrect', source_kind: 'exam_answer', confidence: 'sure' },
      { outcome: 'correct' },
    ]);

    await send(answer(0, false, { clientRequestId: 'wrong-once-more-today' }));
    expect(rows('review_items')).toMatchObject([{ in_wrong_book: 1, due_at: time + HOUR, version: 3 }]);
  });

  test('that comes again after weeks counts once and gets the same reply', async () => {
    const first = await send(answer(1, false, { mode: 'memorize' }));
    time += 30 * 24 * HOUR;
    // Without these rows the repeat has to be recognised, and answered alike, from what else is
    // stored.
    server.db.exec('DELETE FROM request_receipts');
    expect((await send(answer(1, false, { mode: 'memorize' }))).body).toEqual(first.body);
    expect(rows('learning_evidence')).toMatchObject([{ type: 'memory_reviewed', outcome: 'forgotten' }]);
    // The id is the same, but the answer is now right and the mode differs, so it must not pass as
    // a repeat.
    expect((await send(answer(1))).status).toBe(409);
  });

  test('that can never count is refused for good', async () => {
    expect((await send(answer(2, true, { questionId: 'gone' }))).status).toBe(404);
    expect((await send({ ...answer(2), learningPhase: 'retest' })).status).toBe(400);
    expect(rows('learning_evidence')).toEqual([]);
  });
});

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));
const upTo = (ms: number) => pause(Math.random() * ms);
const never = () => new Promise<never>(() => undefined);

/** One run of the app. Once it is dead nothing of it goes on: what was on its way may or may not have happened. */
function startApp(disk: KeyValueStore, send: ReturnType<typeof createRequest> | null, token: string) {
  let alive = true;
  // Death is checked on both sides of the work. Before it, the work is not begun; after it, the
  // effect stands but the caller never gets the result. A promise that never settles stops the
  // outbox at that point, as the end of a process would.
  async function living<T>(work: () => Promise<T>): Promise<T> {
    await upTo(3);
    if (!alive) return never();
    const result = await work();
    return alive ? result : never();
  }
  const outbox = createPracticeAnswerOutbox(
    {
      get: (key) => living(() => disk.get(key)),
      set: (key, value) => living(() => disk.set(key, value)),
      remove: (key) => living(() => disk.remove(key)),
    },
    (_, request) =>
      living(() => (send ? send('POST', PRACTICE_ANSWER_SYNC_PATH, token, request) : Promise.reject(new Error()))),
  );
  outbox.activate('lin', token);
  return {
    give: (number: number) => outbox.enqueue('lin', token, answer(number)),
    die: () => {
      alive = false;
    },
  };
}

test('40 answers given offline arrive once and in order, whenever app and server die', {
  timeout: 300_000,
}, async () => {
  const server = new AppServer();
  onTestFinished(() => server.remove());
  await server.start();
  const { token } = await server.signUp();
  const url = server.address;
  const disk = createMemoryStore();

  let app = startApp(disk, null, token);
  for (let number = 0; number < 40; number++) {
    if (Math.random() < 0.4) {
      // Not awaited, because the promise may never settle once the app is dead. The next app gives
      // the same number again, whether or not the first attempt reached the disk.
      void app.give(number);
      await upTo(10);
      app.die();
      app = startApp(disk, null, token);
    }
    await app.give(number);
  }
  app.die();

  const request = createRequest({
    baseUrls: { current: () => url, toTry: () => [url], adopt: async () => undefined },
    appVersion: 'test',
    fetch,
  });
  // Each life is a little longer than the one before, so that a slow machine gets there too.
  for (let life = 1; (await disk.keys()).length > 0; life++) {
    app = startApp(disk, request, token);
    await upTo(life * 20);
    // In lives 4, 8, 12 and so on the server dies first and the app goes on without it for up to
    // 20 ms. The server is back before the next life, and so also before the export below.
    if (life % 4 === 0) await server.kill();
    await upTo(20);
    app.die();
    if (life % 4 === 0) await server.start();
  }

  const { records } = (await request('GET', '/me/export', token)) as {
    records: { learning_evidence: { id: number; request_id: string }[] };
  };
  const arrived = records.learning_evidence.sort((a, b) => a.id - b.id).map(({ request_id }) => request_id);
  // Equality with the full list rules out a lost, a doubled and a swapped answer at once.
  expect(arrived).toEqual(Array.from({ length: 40 }, (_, number) => idOf(number)));
});
