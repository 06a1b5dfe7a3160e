/*
 * Plays whole rounds without a screen, replacing chance by a fixed cycle of draws and time by
 * frames of 16 ms. The default field is 366 wide, so a draw of 0.5 drops an item at x = 183,
 * exactly where the pet starts.
 */
import { expect, test } from 'vitest';
import { CATCH_FALL_SPEED, createCatchRound } from './catchRound';

const questions = [1, 2].map((number) => ({ statement: `第 ${number} 题`, answer: true }));
/** Draws in turn: whether an hourglass comes, which kind, and where. */
function draws(kind: number, at: number, hourglass = false) {
  // An hourglass takes two draws because its kind is not drawn, other items three. The cycle must
  // match the order in which a spawn draws, or a place would be read as a kind.
  let turn = 0;
  return () => [hourglass ? 0 : 0.5, kind / 7 + 0.01, at][hourglass ? [0, 2][turn++ % 2] : turn++ % 3];
}
const FRAME = 16;
function play(round: ReturnType<typeof createCatchRound>, ms: number) {
  for (let passed = 0; passed < ms && !round.view.finished; passed += FRAME) round.step(FRAME);
  return round.view;
}
const content = { learn: false, questions: [] };

test('what reaches the pet counts, and a round lasts as long as its time', () => {
  const coins = createCatchRound({ content, width: 366, random: draws(0, 0.5) });
  expect(play(coins, 2_500).score).toBeGreaterThan(0);
  expect(play(coins, 60_000)).toMatchObject({ finished: true, remaining: 0 });
  expect(coins.result()).toMatchObject({ wrong: 0, durationSeconds: 30 });
  expect(coins.result().score).toBe(coins.result().correct * 2);
  expect(coins.result()).not.toHaveProperty('questionResults');

  const aside = createCatchRound({ content, width: 366, random: draws(0, 0.5) });
  aside.movePet(0);
  expect(play(aside, 60_000).score).toBe(0);
});

test('bad things cost points and time, hourglasses give it, within bounds', () => {
  const imps = createCatchRound({ content, width: 366, random: draws(4, 0.5) });
  // Ten seconds alone would leave exactly 20; the imps' penalties bring it below that, while the
  // score is held at 0.
  const { remaining, score } = play(imps, 10_000);
  expect(score).toBe(0);
  expect(remaining).toBeLessThan(20);
  const hourglasses = createCatchRound({ content, width: 366, random: draws(0, 0.5, true) });
  const times = Array.from({ length: 40 }, () => play(hourglasses, 1_000).remaining);
  expect(Math.max(...times)).toBe(60);
});

test('a stalled frame moves play by a tenth of a second only', () => {
  const round = createCatchRound({ content, width: 366, random: draws(0, 0.5) });
  // Nine frames capped at 100 ms make 900 ms, so no full second has passed until the tenth. The
  // first item appears at 200 ms and has then fallen for 800 ms.
  for (let frame = 0; frame < 9; frame++) round.step(5_000);
  expect(round.view.remaining).toBe(30);
  round.step(5_000);
  expect(round.view.remaining).toBe(29);
  // So is what is drawn, which falls by a clock of its own.
  expect(round.view.items[0].startY).toBeCloseTo(800 * CATCH_FALL_SPEED);
});

test('a held key leads the pet to the edge, and the last one pressed counts', () => {
  const round = createCatchRound({ content, width: 366, random: draws(0, 0.5) });
  round.steer(-1, true);
  play(round, 160);
  // Ten frames of 16 ms at 0.6 per millisecond make 96.
  expect(round.petX).toBeCloseTo(183 - 96);
  round.steer(1, true);
  // Letting go of the left key changes nothing, since the right one leads by now.
  round.steer(-1, false);
  play(round, 1_000);
  expect(round.petX).toBe(339);
  round.steer(1, false);
  round.resize(200);
  play(round, 160);
  expect(round.petX).toBe(173);
});

test('a question holds everything still until it is answered', () => {
  const round = createCatchRound({ content: { learn: true, questions }, width: 366, random: draws(0, 0.5) });
  const { question, items, remaining } = play(round, 6_000);
  expect(question).toBe(questions[0]);
  expect(play(round, 5_000)).toMatchObject({ items, remaining });
  round.movePet(0);
  expect(round.petX).toBe(183);
  // The first answer takes the question away, so a second finds none and is not recorded.
  expect([round.answer(true), round.answer(true)]).toEqual([true, null]);
  round.resume();
  expect(play(round, 6_000).question).toBe(questions[1]);
  expect(round.answer(false)).toBe(false);
  expect(round.view.streak).toBe(0);
  round.resume();
  play(round, 60_000);
  expect(round.result().questionResults?.map(({ isCorrect }) => isCorrect)).toEqual([true, false]);
});
