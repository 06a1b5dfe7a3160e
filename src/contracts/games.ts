/*
 * Describes the small games and checks what the server sends for a round. A table holds one reader
 * per game, and its keys also define the game ids and the type of each game's content.
 * parseGameSession picks the reader by id when a round starts; after the round,
 * parseGameSettlementResponse reads what it has brought. The lists and the result of a round are
 * plain types without a check here.
 */
import { contract, isIntegerIn, listOf, oneOf, optional, type Reader, recordIn, rule } from './reading';

/* What the server says of the small games, and what a round tells it. */

export type GameUnlockCondition = {
  /** Each of "all" is needed; one of "any" is enough. */
  group: 'all' | 'any';
  label: string;
  current: number;
  target: number;
  /**
   * Sent along with the two figures and not worked out from them here.
   */
  met: boolean;
};

export type GameListEntry = {
  id: string;
  name: string;
  icon: string;
  category: 'fun' | 'learn' | 'review' | (string & {});
  desc: string;
  unlocked: boolean;
  conditions: GameUnlockCondition[];
  playsToday: number;
  bestScore: number;
  energyCost: number;
  satietyCost: number;
  rewardHint: string;
};

export type GameCenterSummary = { dailyRewardsUsed: number; dailyRewardsLimit: number; games: GameListEntry[] };

/**
 * One answered question; a round may report its totals without such details.
 */
export type GameQuestionResult = {
  questionId?: string;
  /** From the game's own questions, or from the user's wrong ones. */
  sourceType: 'built_in' | 'wrong_book';
  isCorrect: boolean;
};

/** What a game reports once, when its round is over. */
export type GameRoundResult = {
  score: number;
  correct: number;
  wrong: number;
  durationSeconds: number;
  questionResults?: GameQuestionResult[];
};

const record = recordIn();
/**
 * An empty string passes; the type alone is checked.
 */
const text = rule<string>('string', (value) => typeof value === 'string', '');
const flag = rule<boolean>('boolean', (value) => typeof value === 'boolean', false);
/**
 * Number.isFinite does not convert, so '5' is refused, as are NaN and Infinity.
 */
const number = rule<number>('number', Number.isFinite, 0);
/**
 * Counts from zero: position(4) accepts 0 to 3 and position(5) accepts 0 to 4.
 */
const position = (count: number) => rule<number>('index of an option', (value) => isIntegerIn(value, 0, count - 1), 0);

const quizQuestion = record({ statement: text, answer: flag, explain: optional(text) });
const judgeQuestion = record({ id: text, statement: text, answer: flag, explain: text });
const flashcardPair = record({ id: text, term: text, def: text });
const pharmacyRound = record({ id: text, drug: text, options: listOf(text), answer: position(4), explain: text });
/**
 * The limit of five options goes with the answer's range of 0 to 4.
 */
const whackQuestion = record({
  questionId: text,
  question: text,
  options: listOf(text, { min: 2, max: 5 }),
  answer: position(5),
  explanation: optional(text),
  subject: optional(text),
});

export type CatchQuizQuestion = ReturnType<typeof quizQuestion>;
export type JudgeQuestion = ReturnType<typeof judgeQuestion>;
export type FlashcardPair = ReturnType<typeof flashcardPair>;
export type PharmacyRound = ReturnType<typeof pharmacyRound>;
export type WhackQuestion = ReturnType<typeof whackQuestion>;

/** The material of a round, in the form of each game. */
const CONTENTS = {
  catch: record({ learn: optional(flag, false), questions: optional(listOf(quizQuestion), []) }),
  flashcard: record({ pairs: optional(listOf(flashcardPair), []) }),
  judge: record({ questions: optional(listOf(judgeQuestion), []) }),
  whack: record({ enough: optional(flag, true), questions: optional(listOf(whackQuestion), []) }),
  pharmacy: record({ rounds: optional(listOf(pharmacyRound), []) }),
};
/**
 * A new entry in the table is enough to add an id here and a content type below.
 */
export type GameId = keyof typeof CONTENTS;
export type GameContent<Id extends GameId> = ReturnType<(typeof CONTENTS)[Id]>;
/**
 * hasOwn looks at the table's own keys, so a name such as 'toString', which objects inherit, is no
 * game id.
 */
export const isGameId = (id: unknown): id is GameId => typeof id === 'string' && Object.hasOwn(CONTENTS, id);

export type GameSession<Id extends GameId = GameId> = { sessionId: string; content: GameContent<Id> };

/**
 * Ties the type of the content to the id passed in, so a caller with 'judge' gets judge questions
 * without a cast.
 */
export function parseGameSession<Id extends GameId>(id: Id, value: unknown): GameSession<Id> {
  // Indexing with a generic id gives the compiler a union of readers; the cast picks the one that
  // belongs to Id.
  const content = CONTENTS[id] as Reader<GameContent<Id>>;
  // Built per call because both the name and the content reader depend on the id: for 'whack' the
  // name is "POST /games/whack/start response".
  return contract(
    `POST /games/${id}/start response`,
    record({ sessionId: text, content }),
  )(value) as unknown as GameSession<Id>;
}

/**
 * None of these members is optional, so a reward of nothing has to be sent as 0.
 */
const settlement = record({
  score: number,
  correct: number,
  coins: number,
  exp: number,
  spirit: number,
  affection: number,
  energy: number,
  hunger: number,
  isNewBest: flag,
  bestScore: number,
  leveledUp: flag,
  newLevel: number,
  learningState: text,
  learningStateLabel: text,
  lucky: flag,
  rewardLevel: oneOf(['full', 'half', 'none']),
  rewardsRemaining: number,
});

/** What a round has brought; every number is the server's. */
export type GameSettlement = ReturnType<typeof settlement>;

/**
 * The settlement sits under its own key in the body. Unlike at the start of a round, the name
 * keeps ":id" as it is, since the form is the same for each game.
 */
export const parseGameSettlementResponse = contract('POST /games/:id/finish response', record({ settlement }));
