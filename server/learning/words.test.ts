/*
 * Exercises word learning and quizzes through the server's routes, with a fresh test server and a
 * newly signed-up user before each test. The server takes its time from `time`, so a test passes
 * hours or days by adding to that variable. `session` fetches cards, `recall` grades one of them,
 * and a later `session` or the wordbooks route shows what the grade changed.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import type { LearningCardSession, LearningQuizSet } from '@/contracts/words';
import { reviewOnlySession } from '@/words/progress';
import { startTestServer } from '../testing';

const HOUR = 60 * 60_000;
const DAY = 24 * HOUR;

let time: number;
let server: Awaited<ReturnType<typeof startTestServer>>;
let token: string;
beforeEach(async () => {
  // Ten in the morning in China, so the next day there begins 14 hours later.
  time = Date.parse('2026-03-02T02:00:00Z');
  server = await startTestServer({ now: () => time });
  ({ token } = await server.signUp());
});
afterEach(() => server.close());

const call = async (method: string, path: string, body?: unknown) =>
  (await server.call(method, path, body, token)).body;
const goal = { targetKind: 'cet4', customLabel: null, pace: 'daily_words', dailyNewWords: 5, targetDate: null };
const session = (query = '?wordbookId=cet4'): Promise<LearningCardSession> =>
  call('GET', `/learning/card-session${query}`);
/**
 * The default request id is made of the card and the moment, so two grades of one card at the same
 * `time` count as one sent twice. Tests about resending name the id themselves.
 */
const recall = (id: string, assessment: string, clientRequestId = `${id}-${time}`, assessedAt = time) =>
  server.call('POST', `/learning/cards/${id}/recall`, { assessment, clientRequestId, assessedAt }, token);

test('each day brings what is due and as many new words as the goal says, over all wordbooks', async () => {
  await call('PUT', '/learning/wordbook-goal', { ...goal, wordbookId: 'cet4' });
  const first = await session();
  expect(first.mix).toEqual({ dueReviewCount: 0, newCount: 5, remainingNewCount: 320, newAllowanceRemaining: 5 });
  // To ask for them uses nothing up.
  expect((await session()).sessionToken).toBe(first.sessionToken);

  const [remembered, forgotten, fuzzy] = first.cards.map(({ id }) => id);
  expect((await recall(remembered, 'remembered')).body).toMatchObject({
    card: { nextReviewAt: time + DAY },
    expGain: 1,
  });
  await recall(forgotten, 'forgotten');
  await recall(fuzzy, 'fuzzy');
  // The three words begun in cet4 come off the same five, which leaves two for cet6.
  expect((await session('?wordbookId=cet6')).mix).toMatchObject({ newCount: 2, newAllowanceRemaining: 2 });

  time += 25 * HOUR;
  const next = await session();
  // The forgotten word fell due before the remembered one and so comes first. The fuzzy one still
  // rests after 25 hours, and the fourth card, which was never graded, leads the new words.
  expect(next.cards.slice(0, 3).map(({ id, reviewCount }) => [id, reviewCount])).toEqual([
    [forgotten, 1],
    [remembered, 1],
    [first.cards[3].id, 0],
  ]);
  expect(next.mix).toEqual({ dueReviewCount: 2, newCount: 5, remainingNewCount: 317, newAllowanceRemaining: 5 });
  expect((await session('?reviewOnly=1')).cards).toHaveLength(2);
  const { wordbooks } = await call('GET', '/learning/wordbooks');
  expect(wordbooks[0]).toMatchObject({
    enrolled: true,
    progress: { newCount: 317, dueReviewCount: 2, learningCount: 1, strugglingCount: 2, reviewedCount: 3 },
  });
});

test('a recall counts once, however late it is sent again, and not before the word is due', async () => {
  const [{ id }] = (await session()).cards;
  const answer = (await recall(id, 'remembered', 'first')).body;
  time += HOUR;
  expect((await recall(id, 'remembered', 'first', time)).body).toEqual(answer);
  // With a new request id this is a second grade, and an hour after the first the word still
  // rests.
  expect(await recall(id, 'remembered', 'second')).toMatchObject({
    status: 409,
    body: { code: 'memory_card_not_due' },
  });
  time += 20 * DAY;
  expect((await recall(id, 'remembered', 'first')).body).toEqual(answer);
  expect((await recall('im-copd', 'remembered')).status).toBe(404);
});

test('a grade that was given without a network counts for its own day, unless the word was not due then', async () => {
  await call('PUT', '/learning/wordbook-goal', { ...goal, wordbookId: 'cet4' });
  const [late, both] = (await session()).cards;
  const morning = time;
  time += HOUR;
  await recall(both.id, 'forgotten');
  time += 13 * HOUR;
  expect((await recall(late.id, 'remembered', 'late', morning)).body).toMatchObject({
    card: { nextReviewAt: morning + DAY },
    expGain: 1,
  });
  // It was learned on another phone, an hour after or before.
  for (const at of [morning, morning + 2 * HOUR]) {
    // `both` was graded one hour after `morning`. Even with six hours allowed for a slow clock,
    // these two grades reach only to six and eight hours after `morning`, before the word is due.
    expect((await recall(both.id, 'remembered', `both-${at}`, at)).body.code).toBe('memory_card_not_due');
  }
  // Noon in China has become the small hours of the next day.
  expect((await session()).mix).toMatchObject({ dueReviewCount: 1, newAllowanceRemaining: 5 });
  // A clock that is fast does not put a word off.
  const [{ id }] = (await session()).cards.slice(-1);
  // The time given lies a day ahead and is cut to the present, so the day of rest starts now and
  // not tomorrow.
  expect((await recall(id, 'remembered', 'fast', time + DAY)).body.card.nextReviewAt).toBe(time + DAY);
});

test('a word that was put away before it was learned is one to review once it is back', async () => {
  const [{ id }] = (await session()).cards;
  const act = (action: string) => call('POST', `/memory-cards/${id}/lifecycle`, { action, clientRequestId: action });
  await act('archive');
  expect((await session()).cards.some((card) => card.id === id)).toBe(false);
  await act('restore');
  // Once restored, the word has an entry in the reviews although it was never recalled, and it is
  // due at once.
  expect(reviewOnlySession(await session('?reviewOnly=1')).cards.map((card) => card.id)).toEqual([id]);
});

test('a goal with a day asks for more words each day that nothing was learned', async () => {
  const byDate = { ...goal, pace: 'target_date', dailyNewWords: null, targetDate: '2026-04-10', wordbookId: 'cet4' };
  // With both ends counted, 2 March to 10 April is 40 days, and 320 words over 40 days make 8.
  // Twenty days later 20 days are left, which makes 16. The version stays 1 because reading a goal
  // saves nothing.
  expect((await call('PUT', '/learning/wordbook-goal', byDate)).goal).toMatchObject({ version: 1, dailyNewWords: 8 });
  time += 20 * DAY;
  expect((await call('GET', '/learning/wordbooks')).goal).toMatchObject({ version: 1, dailyNewWords: 16 });
  const late = await server.call('PUT', '/learning/wordbook-goal', { ...byDate, targetDate: '2026-03-01' }, token);
  expect(late.status).toBe(400);
});

test('the words begun today leave the share of a day with a goal as it was', async () => {
  await call('PUT', '/learning/wordbook-goal', {
    ...goal,
    pace: 'target_date',
    dailyNewWords: null,
    targetDate: '2026-03-05',
    wordbookId: 'cet4',
  });
  const { cards, mix } = await session();
  expect(mix?.newAllowanceRemaining).toBe(80);
  // Four days for 320 words make 80. If these four were taken off before dividing, 316 over four
  // days would give 79, and 75 would remain instead of 76.
  for (const { id } of cards.slice(0, 4)) await recall(id, 'remembered');
  expect((await session()).mix?.newAllowanceRemaining).toBe(76);
});

test('quizzes come round without their answers, and a changed answer is judged anew', async () => {
  const wish = 'domain=general_english&level=cet4&kind=single_choice&topic=%E7%BB%BC%E5%90%88%E8%8B%B1%E8%AF%AD';
  const next = async (): Promise<LearningQuizSet> => (await call('GET', `/learning/quizzes/session?${wish}`)).set;
  const seen = new Set<string>();
  // Each set is answered before the next is asked for, and the loop ends when a set comes back
  // that was seen before.
  for (let set = await next(); !seen.has(set.id); set = await next()) {
    seen.add(set.id);
    expect(set.items.every((item) => !('answer' in item))).toBe(true);
    const answer = (choice: number) =>
      call('POST', `/learning/quizzes/${set.id}/answer`, {
        clientRequestId: set.id,
        questionItemId: set.items[0].id,
        answer: choice,
      });
    const { correctAnswer } = await answer(0);
    // Both answers carry the same clientRequestId, yet the second is judged by its own choice. A
    // card recall sent again would get its first answer.
    expect(await answer(correctAnswer)).toMatchObject({ correct: true });
    time += HOUR;
  }
  expect(seen.size).toBeGreaterThan(2);
});
