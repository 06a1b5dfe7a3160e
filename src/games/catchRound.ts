import type { CatchQuizQuestion, GameContent, GameQuestionResult, GameRoundResult } from '@/contracts/games';

/*
 * The rules of the catching game, without a screen: what falls, what is caught, when the time is up. Heights count from
 * the top of the field, and the clock stands still while a question shows.
 */

export const CATCH_ROUND_SECONDS = 30;
export const CATCH_MAX_SECONDS = 60;
export const CATCH_FALL_SPEED = 7 / 33;
export const CATCH_FALL_END = 450;
export const CATCH_LINE_TOP = 364;
export const CATCH_LINE_BOTTOM = 390;
export const CATCH_REACH = 42;
export const CATCH_SPAWN_INTERVAL_MS = 165;
export const CATCH_MAX_ITEMS = 6;
export const CATCH_TIME_ITEM_CHANCE = 0.06;
export const CATCH_QUIZ_INTERVAL_MS = 5280;
export const CATCH_FRAME_CAP_MS = 100;
export const PET_WIDTH = 54;
const EDGE = 24;
/** How far a held key takes the pet in a millisecond. */
const STEER_SPEED = 0.6;

export type CatchItemKind = {
  /** Its picture. */
  piece: string;
  score: number;
  bad: boolean;
  timePenalty?: number;
  timeBonus?: number;
};

const COIN: CatchItemKind = { piece: 'coin', score: 2, bad: false };
const KINDS: readonly CatchItemKind[] = [
  COIN,
  COIN,
  { piece: 'star', score: 3, bad: false },
  { piece: 'book', score: 5, bad: false },
  { piece: 'imp', score: -2, bad: true, timePenalty: 1 },
  { piece: 'cloud', score: -2, bad: true },
  { piece: 'burr', score: -3, bad: true },
];
const HOURGLASS: CatchItemKind = { piece: 'hourglass', score: 1, bad: false, timeBonus: 3 };

/** It falls from `startY` since the game's clock showed `startedAtGameMs`. */
export type CatchItem = { id: number; x: number; startY: number; startedAtGameMs: number; kind: CatchItemKind };

export const itemYAt = ({ startY, startedAtGameMs }: CatchItem, clock: number) =>
  startY + Math.max(0, clock - startedAtGameMs) * CATCH_FALL_SPEED;

export function stateLabel(streak: number): string {
  if (streak >= 4) return '🌟 心流状态';
  if (streak >= 2) return '🔥 学霸状态';
  return streak >= 1 ? '✨ 专注状态' : '热身状态';
}

/** What the screen draws. */
export type CatchView = {
  score: number;
  remaining: number;
  items: readonly CatchItem[];
  paused: boolean;
  question: CatchQuizQuestion | null;
  streak: number;
  finished: boolean;
};

type Setup = { content: GameContent<'catch'>; width: number; random?: () => number };

/** One round. `step` moves it on by a frame; `view` is the same record until something that shows has changed. */
export function createCatchRound({ content, width: firstWidth, random = Math.random }: Setup) {
  const questions = content.learn ? content.questions : [];
  const learn = questions.length > 0;
  const results: GameQuestionResult[] = [];
  let width = firstWidth;
  let petX = width / 2;
  let heading = 0;
  let clock = 0;
  let rest = 0;
  let spawnWait = 0;
  let nextQuiz = CATCH_QUIZ_INTERVAL_MS;
  let nextId = 1;
  let correct = 0;
  let wrong = 0;
  let view: CatchView = {
    score: 0,
    remaining: CATCH_ROUND_SECONDS,
    items: [],
    paused: false,
    question: null,
    streak: 0,
    finished: false,
  };
  const show = (change: Partial<CatchView>) => {
    view = { ...view, ...change };
  };

  const place = (x: number) => {
    petX = Math.min(width - PET_WIDTH / 2, Math.max(PET_WIDTH / 2, x));
  };

  /** From here on the items fall anew, so that a pause and a drawing begin where they are now. */
  const fromHere = () =>
    view.items.map((item) => ({
      ...item,
      startY: Math.min(CATCH_FALL_END, itemYAt(item, clock)),
      startedAtGameMs: clock,
    }));

  function spawn() {
    if (view.items.length >= CATCH_MAX_ITEMS) return;
    const kind = random() < CATCH_TIME_ITEM_CHANCE ? HOURGLASS : KINDS[Math.floor(random() * KINDS.length)];
    const x = EDGE + random() * (width - 2 * EDGE);
    show({ items: [...view.items, { id: nextId++, x, startY: 0, startedAtGameMs: clock, kind }] });
  }

  function fall(before: number) {
    let sum = 0;
    let seconds = 0;
    const items = view.items.filter((item) => {
      const from = itemYAt(item, before);
      const to = itemYAt(item, clock);
      const caught = to >= CATCH_LINE_TOP && from <= CATCH_LINE_BOTTOM && Math.abs(item.x - petX) < CATCH_REACH;
      if (!caught) return to < CATCH_FALL_END;
      const { score, bad, timeBonus = 0, timePenalty = 0 } = item.kind;
      sum += score;
      seconds += timeBonus - timePenalty;
      if (bad) wrong++;
      else correct++;
      return false;
    });
    if (items.length < view.items.length) show({ items });
    if (sum !== 0) show({ score: Math.max(0, view.score + sum) });
    return seconds;
  }

  return {
    learn,
    get view() {
      return view;
    },
    step(frameMs: number) {
      if (view.paused || view.finished) return;
      const dt = Math.min(CATCH_FRAME_CAP_MS, Math.max(0, frameMs));
      const before = clock;
      clock += dt;
      if (heading !== 0) place(petX + heading * STEER_SPEED * dt);
      const bonus = fall(before);
      // What is drawn fell on while the game stood still.
      if (frameMs > dt) show({ items: fromHere() });
      rest += dt;
      const passed = Math.floor(rest / 1000);
      rest -= passed * 1000;
      if (bonus !== passed) {
        const remaining = Math.min(CATCH_MAX_SECONDS, Math.max(0, view.remaining + bonus - passed));
        show({ remaining, finished: remaining === 0 });
        if (remaining === 0) return;
      }
      spawnWait += dt;
      if (spawnWait >= CATCH_SPAWN_INTERVAL_MS) {
        spawnWait %= CATCH_SPAWN_INTERVAL_MS;
        spawn();
      }
      if (results.length < questions.length && clock >= nextQuiz) {
        nextQuiz += CATCH_QUIZ_INTERVAL_MS;
        heading = 0;
        show({ paused: true, question: questions[results.length], items: fromHere() });
      }
    },
    /** Answers the question that shows, once; play goes on with `resume`. */
    answer(choice: boolean): boolean | null {
      const { question } = view;
      if (!question) return null;
      const isCorrect = choice === question.answer;
      results.push({ sourceType: 'built_in', isCorrect });
      show({ question: null, streak: isCorrect ? view.streak + 1 : 0 });
      return isCorrect;
    },
    resume: () => show({ paused: false }),
    /** The wish to have the pet's middle at `x`. */
    movePet(x: number) {
      if (!view.paused) place(x);
    },
    /** An arrow key goes down or up: the last one that is held leads, -1 to the left and 1 to the right. */
    steer(way: number, held: boolean) {
      if (held) heading = view.paused ? 0 : way;
      else if (heading === way) heading = 0;
    },
    get petX() {
      return petX;
    },
    /** The field has another width after a turn of the phone. */
    resize(next: number) {
      width = next;
      place(petX);
    },
    result: (): GameRoundResult => ({
      score: view.score,
      correct,
      wrong,
      durationSeconds: CATCH_ROUND_SECONDS,
      ...(learn && { questionResults: results }),
    }),
  };
}
export type CatchRound = ReturnType<typeof createCatchRound>;
