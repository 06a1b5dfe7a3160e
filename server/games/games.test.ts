/*
 * Checks the games through the HTTP routes of a test server, and the scoring functions directly in
 * the last test. Each test gets a fresh server and a new user, and moves the server's clock by
 * changing `time`. Together they cover settling once, the daily reward limit, locked games, the
 * wrong book and the limits on reported scores.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { type GameId, parseGameSession, parseGameSettlementResponse } from '@/contracts/games';
import { bankQuestions } from '../exam/questionBank';
import { startTestServer } from '../testing';
import { GAMES, plausible, rewardOf } from './rounds';

let server: Awaited<ReturnType<typeof startTestServer>>;
let time: number;
let token: string;
/**
 * Reads `server` and `token` when called, so it follows what `beforeEach` has just assigned.
 */
const call = (method: string, path: string, body?: object) => server.call(method, path, body, token);
const pet = async () => (await call('GET', '/pet')).body;
const start = (id: GameId, mode = 'normal') => call('POST', `/games/${id}/start`, { mode });
const finish = (id: GameId, sessionId: string, correct = 10) =>
  call('POST', `/games/${id}/finish`, { sessionId, score: correct * 10, correct, wrong: 0, durationSeconds: 60 });

/**
 * Not reset between tests, so each answer gets its own request id: the first ends in 000000000001.
 */
let answers = 0;
function answer(questionId: string, selectedAnswer: number) {
  answers++;
  const clientRequestId = `practice-answer-00000000-0000-4000-8000-${String(answers).padStart(12, '0')}`;
  return call('POST', '/exam/answer/sync', {
    clientRequestId,
    questionId,
    selectedAnswer,
    mode: 'daily',
    examType: 'x',
    subject: '',
  });
}

beforeEach(async () => {
  // This is 10:00 in China, far enough from midnight that a few minutes of play stay on one day.
  time = Date.parse('2026-03-09T02:00:00Z');
  server = await startTestServer({ now: () => time });
  ({ token } = await server.signUp());
});
afterEach(() => server.close());

test('a round is settled once, however often its end is told', async () => {
  const before = await pet();
  const { sessionId, content } = parseGameSession('judge', (await start('judge')).body);
  expect(content.questions).toHaveLength(10);
  time += 60_000;
  // Both ends are sent together, to show that they get the same settlement and, further down, that
  // coins and stamina change once.
  const ends = await Promise.all([finish('judge', sessionId), finish('judge', sessionId)]);
  const [{ settlement }, again] = ends.map(({ body }) => parseGameSettlementResponse(body));
  expect(again.settlement).toEqual(settlement);
  expect(settlement).toMatchObject({
    score: 100,
    isNewBest: true,
    energy: -6,
    rewardLevel: 'full',
    rewardsRemaining: 5,
  });
  const after = await pet();
  expect(after).toMatchObject({ coins: before.coins + settlement.coins, stamina: before.stamina - 6 });
  const { body } = await call('GET', '/games');
  expect(body).toMatchObject({ dailyRewardsUsed: 1, dailyRewardsLimit: 6 });
  expect(body.games.find(({ id }: { id: string }) => id === 'judge')).toMatchObject({ playsToday: 1, bestScore: 100 });

  // Another user's token gets a 404 for a session id that does exist.
  const stranger = (await server.signUp()).token;
  const stolen = await server.call('POST', '/games/judge/finish', { sessionId }, stranger);
  expect(stolen.status).toBe(404);
});

test('six rounds a day bring a reward, and a round counts on the day on which it ends', async () => {
  // This is 23:00 in China. Seven rounds of a minute lead to 23:07, and the hour of the eighth
  // ends it at 00:07 on the next day, where the count starts again.
  time = Date.parse('2026-03-09T15:00:00Z');
  const levels: string[] = [];
  for (let round = 1; round <= 8; round++) {
    const { sessionId } = (await start('judge')).body;
    // The last one is played through midnight.
    time += round === 8 ? 3_600_000 : 60_000;
    const { settlement } = (await finish('judge', sessionId)).body;
    levels.push(`${settlement.rewardLevel} ${settlement.rewardsRemaining}`);
  }
  // The first three rounds pay in full, the next three half and the seventh nothing. The number is
  // what remains after the round.
  expect(levels).toEqual(['full 5', 'full 4', 'full 3', 'half 2', 'half 1', 'half 0', 'none 0', 'full 5']);
});

test('a pet that cannot play says why, and a locked game stays closed', async () => {
  expect((await start('whack')).status).toBe(403);
  // The game `judge` is open to a new user, so the refusal here comes from the resting pet and not
  // from a lock.
  await call('POST', '/pet/rest/start', {});
  expect((await start('judge')).body.error).toBe('珀珀正在忙（休息/学习/打工），先停下再来玩吧。');
});

test('the wrong book is played once it holds enough', async () => {
  const single = bankQuestions.filter(({ questionType, group }) => questionType === 'A1' && !group).slice(0, 20);
  // Twenty right answers are enough to open the game but put nothing into the wrong book, so the
  // round starts without enough questions.
  for (const question of single) await answer(question.id, question.answer);
  expect(parseGameSession('whack', (await start('whack')).body).content.enough).toBe(false);
  // Picks the option after the right one, wrapping at the end: with 5 options, answer 4 becomes 0.
  // Five wrong questions exceed the minimum of four.
  for (const question of single.slice(0, 5)) await answer(question.id, (question.answer + 1) % question.options.length);
  const { content } = parseGameSession('whack', (await start('whack')).body);
  // Both sides are sorted because the round draws its questions in random order.
  expect(content.questions.map(({ questionId }) => questionId).sort()).toEqual(
    single
      .slice(0, 5)
      .map(({ id }) => id)
      .sort(),
  );
  // The first answer also brings an outfit.
  expect((await pet()).ownedSkins).toContain('dawn-scholar');
});

test('rewards shrink over a day, and no score is higher than its round', () => {
  // Taken by position, so this depends on the order of the games in the content.
  const [caught, , judge] = GAMES;
  const perfect = { score: 100, correct: 10, wrong: 0, durationSeconds: 60 };
  // Luck is passed as false because the default is drawn at random and could add coins.
  const coins = [0, 2, 3, 5, 6, 9].map((used) => rewardOf(judge, perfect, used, false).coins);
  expect(coins).toEqual([8, 8, 4, 4, 0, 0]);
  expect(rewardOf(judge, { ...perfect, score: 0 }, 0, true)).toMatchObject({ coins: 0, lucky: false });
  expect(plausible(judge, { ...perfect, score: 9_000, correct: 900 }, 60)).toMatchObject({ score: 100, correct: 10 });
  // Three seconds allow 3 × 14 = 42 points.
  expect(plausible(caught, { ...perfect, score: 9_000 }, 3).score).toBeLessThan(50);
  // The best run is 2, broken by the wrong answer; the single right answer after it does not lower
  // the state.
  const questionResults = [true, true, false, true].map((isCorrect) => ({
    sourceType: 'built_in' as const,
    isCorrect,
  }));
  expect(rewardOf(caught, { ...perfect, questionResults }, 0, false).learningState).toBe('scholar');
});
