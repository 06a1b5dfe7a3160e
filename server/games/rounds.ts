/*
 * Holds the rules of the small games: what a round is played with, when a game is unlocked, how
 * far a reported result is believed and what it earns. Games and most question material are read
 * from the content when the module loads; the wrong-book game uses the user's own questions from
 * the bank. A reported result should pass through `plausible` before `rewardOf`, which takes the
 * score as it is given.
 */
import { randomInt } from 'node:crypto';
import type { GameId, GameListEntry, GameRoundResult } from '@/contracts/games';
import { shuffled } from '@/core/lists';
import { optionTextsWithoutLabels } from '@/exam/optionLabels';
import { countOf } from '../achievements';
import { readContent } from '../content';
import { findQuestion } from '../exam/questionBank';
import type { Pet } from '../pet/care';
import { random } from '../random';

type Condition = { group: 'all' | 'any'; label: string; count: string; target: number };
export type Game = Pick<
  GameListEntry,
  'id' | 'name' | 'icon' | 'category' | 'desc' | 'energyCost' | 'satietyCost' | 'rewardHint'
> & { id: GameId; perRound: number; conditions: Condition[] };

type Bank<Key extends string> = Record<Key, ({ subject: string } & Record<string, unknown>)[]>;
const banks = readContent<{
  games: Game[];
  flashcard: Bank<'pairs'>;
  judge: Bank<'questions'>;
  pharmacy: Bank<'rounds'>;
}>('game-banks');

export const GAMES: readonly Game[] = banks.games;
export const DAILY_REWARDS = 6;

/**
 * A list shorter than `count` is returned whole, in random order.
 */
const draw = <T>(list: readonly T[], count: number) => shuffled(list, random).slice(0, count);
/**
 * Strips `subject` from the entries before they are handed out.
 */
const drawTold = (bank: Bank<string>[string], count: number) => draw(bank, count).map(({ subject, ...told }) => told);

/** Fewer wrong questions than this are no game. */
const FEWEST_WRONG_QUESTIONS = 4;
/**
 * Questions with more options than this are left out, not shortened.
 */
const MOST_MOLES = 5;

function wrongQuestions(ids: readonly string[], count: number) {
  // Drops ids the bank does not know, questions with several right answers, those without a valid
  // answer and those with fewer than two options.
  const playable = ids
    .map(findQuestion)
    .filter((question) => question !== undefined)
    .filter(({ options, answer, answerMode }) => answerMode !== 'multiple' && answer >= 0 && options.length >= 2)
    .filter(({ options }) => options.length <= MOST_MOLES);
  // Counts what is playable, not what is in the book: ten wrong questions of which three are
  // playable give an empty round.
  if (playable.length < FEWEST_WRONG_QUESTIONS) return { enough: false, questions: [] };
  const questions = draw(playable, count).map(({ id, question, options, answer, explanation, subject, group }) => ({
    questionId: id,
    question: group?.sharedStem ? `${group.sharedStem}\n\n${question}` : question,
    options: optionTextsWithoutLabels(options),
    answer,
    explanation,
    subject,
  }));
  return { enough: true, questions };
}

/** What a round is played with. `wrongIds` are the questions in the user's wrong book. */
export function contentOf({ id, perRound }: Game, learn: boolean, wrongIds: readonly string[]) {
  if (id === 'catch') return { learn, questions: learn ? drawTold(banks.judge.questions, perRound) : [] };
  if (id === 'flashcard') return { pairs: drawTold(banks.flashcard.pairs, perRound) };
  if (id === 'judge') return { questions: drawTold(banks.judge.questions, perRound) };
  if (id === 'pharmacy') return { rounds: drawTold(banks.pharmacy.rounds, perRound) };
  // Any other id ends up here, so a new game with its own material needs a line above.
  return wrongQuestions(wrongIds, perRound);
}

export function conditionsOf({ conditions }: Game, pet: Pet): GameListEntry['conditions'] {
  return conditions.map((condition) => {
    const { group, label, target } = condition;
    const current = countOf(pet, condition);
    return { group, label, current, target, met: current >= target };
  });
}

export function isUnlocked(conditions: GameListEntry['conditions']): boolean {
  const any = conditions.filter(({ group }) => group === 'any');
  const all = conditions.filter(({ group }) => group === 'all');
  // `every` is true for an empty list but `some` is false, so a game without `any` conditions
  // needs the length check to open at all.
  return all.every(({ met }) => met) && (any.length === 0 || any.some(({ met }) => met));
}

/** No more can fall into a round than this, in points for each second. */
const MOST_CATCH_POINTS_PER_SECOND = 14;
const POINTS_PER_ANSWER = 10;

/** What a phone reports, within what the round could hold and the time that has passed. */
export function plausible(game: Game, result: GameRoundResult, seconds: number): GameRoundResult {
  if (game.id === 'catch') {
    // After 3 seconds at most 42 points count, whatever was reported.
    const most = Math.floor(seconds * MOST_CATCH_POINTS_PER_SECOND);
    const score = Math.min(result.score, most);
    return { ...result, score, correct: Math.min(result.correct, most) };
  }
  // The reported score is replaced, not capped: 8 right answers make 80 points even if the report
  // says otherwise.
  const correct = Math.min(result.correct, game.perRound);
  return { ...result, correct, score: correct * POINTS_PER_ANSWER };
}

type LearningState = { learningState: string; learningStateLabel: string; bonus: number };
/**
 * Sorted from the longest run down, because the first match wins: a run of 3 misses 4 and takes
 * the entry for 2.
 */
const STATES: [streak: number, LearningState][] = [
  [4, { learningState: 'super', learningStateLabel: '心流状态', bonus: 0.3 }],
  [2, { learningState: 'scholar', learningStateLabel: '学霸状态', bonus: 0.2 }],
  [1, { learningState: 'focused', learningStateLabel: '专注状态', bonus: 0.1 }],
];
const WARMUP: LearningState = { learningState: 'warmup', learningStateLabel: '', bonus: 0 };

/** The best run of right answers between falling coins. */
function learningStateOf({ id }: Game, { questionResults = [] }: GameRoundResult): LearningState {
  if (id !== 'catch') return WARMUP;
  let run = 0;
  let best = 0;
  for (const { isCorrect } of questionResults) {
    run = isCorrect ? run + 1 : 0;
    best = Math.max(best, run);
  }
  return STATES.find(([streak]) => best >= streak)?.[1] ?? WARMUP;
}

const FULL_REWARDS = 3;
/** What a perfect round brings, by kind of game. */
const REWARDS: Record<string, { coins: number; exp: number }> = {
  fun: { coins: 12, exp: 4 },
  learn: { coins: 8, exp: 12 },
  review: { coins: 5, exp: 16 },
};
const GOOD_CATCH = 60;
const LUCKY_ONE_IN = 20;
const LUCKY_COINS = 3;

/** What a round has earned, after `used` rewarded rounds on the same day. */
export function rewardOf(game: Game, result: GameRoundResult, used: number, luck = randomInt(LUCKY_ONE_IN) === 0) {
  const rewardLevel = used >= DAILY_REWARDS ? 'none' : used >= FULL_REWARDS ? 'half' : 'full';
  // `bonus` is split off so that it enters the share but not the returned state.
  const { bonus, ...state } = learningStateOf(game, result);
  const goal = game.id === 'catch' ? GOOD_CATCH : game.perRound * POINTS_PER_ANSWER;
  // The bonus comes after the cap at 1, so a share can reach 1.3. In a `learn` game with a goal of
  // 100, a score of 80 at half reward gives 0.4, hence 3 coins and 5 exp.
  const share = { full: 1, half: 0.5, none: 0 }[rewardLevel] * Math.min(1, result.score / goal) * (1 + bonus);
  const most = REWARDS[game.category];
  // Luck adds nothing to a round that earned nothing, be it for a score of 0 or a used-up day.
  const lucky = luck && share > 0;
  // The remaining count already includes this round, so the first of the day returns 5.
  return {
    ...state,
    coins: Math.round(most.coins * share) + (lucky ? LUCKY_COINS : 0),
    exp: Math.round(most.exp * share),
    spirit: rewardLevel === 'none' ? 2 : 5,
    lucky,
    rewardLevel: rewardLevel as 'full' | 'half' | 'none',
    rewardsRemaining: Math.max(0, DAILY_REWARDS - used - 1),
  };
}
