/*
 * Runs the rounds of the pet's games: lists them with their unlock state, starts a round and
 * settles it. Start inserts a row without an end; finish fills in day, score and settlement on
 * that same row. Play counts and best scores are queried from these rows, so finish has to read
 * both before it writes its own. The settlement tells the amounts that the pet really gained or
 * lost.
 */
import { type GameCenterSummary, type GameRoundResult, type GameSettlement, isGameId } from '@/contracts/games';
import { cnDayKey } from '@/core/days';
import { isRecord, type JsonRecord } from '@/core/text';
import { ApiFailure, badRequest, notFound } from '../errors';
import type { Family } from '../family';
import {
  conditionsOf,
  contentOf,
  DAILY_REWARDS,
  GAMES,
  type Game,
  isUnlocked,
  plausible,
  rewardOf,
} from '../games/rounds';
import { integer, text } from '../input';
import { gainExp, type Pet } from '../pet/care';
import { createPets } from '../pet/record';
import { CARE } from '../pet/shop';
import { newId } from '../sessions';

/**
 * Until a round is settled its finished_on, score and settlement are null. Such a row matches no
 * day and max() passes over it, so abandoned rounds count neither as plays nor for the best score.
 */
const tables = `CREATE TABLE game_rounds (
    id TEXT PRIMARY KEY,
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    game_id TEXT NOT NULL,
    started_at INTEGER NOT NULL,
    finished_on TEXT,
    score INTEGER,
    settlement TEXT
  );
  CREATE INDEX game_rounds_by_day ON game_rounds (user_id, finished_on);`;

type Round = { id: string; started_at: number; settlement: string | null };

/** The app compares these letter by letter, to offer the care that helps. */
function refuseUnfit({ energyCost }: Game, pet: Pet) {
  const refuse = (sentence: string) => new ApiFailure(409, sentence);
  // The order decides which sentence is shown when several apply: busy first, then tired, then
  // hungry. Stamina equal to the cost is enough.
  if (pet.activity) throw refuse('珀珀正在忙（休息/学习/打工），先停下再来玩吧。');
  if (pet.stamina < energyCost) throw refuse('珀珀有点累，先休息一下吧。');
  if (pet.satiety < CARE.minPlaySatiety) throw refuse('珀珀有点饿，先喂点零食吧。');
}

const MOST = 100_000;
const MOST_QUESTIONS = 50;

function readResult(body: JsonRecord): GameRoundResult {
  const count = (key: string) => integer(body, key, 0, MOST);
  const { questionResults } = body;
  // The list may be left out. Its entries are only checked for being records, not for their
  // fields, which is why the value is cast below.
  const readable = questionResults === undefined || (Array.isArray(questionResults) && questionResults.every(isRecord));
  if (!readable || (questionResults && questionResults.length > MOST_QUESTIONS)) throw badRequest();
  return {
    score: count('score'),
    correct: count('correct'),
    wrong: count('wrong'),
    durationSeconds: count('durationSeconds'),
    questionResults: questionResults as GameRoundResult['questionResults'],
  };
}

/** The pet's small games. A round belongs to its account and is settled once, however often its end is told. */
export default {
  name: 'games',
  migrations: [tables],
  routes(route, { db, now }) {
    const pets = createPets(db, now);
    const wrongIds = db
      .prepare(
        `SELECT item_id FROM review_items
         WHERE user_id = ? AND kind = 'wrong_question' AND in_wrong_book = 1 AND lifecycle = 'active'`,
      )
      .pluck();
    // LIKE lets one statement serve both counts: a game id matches that game, and '%' matches all
    // of them.
    const playsOn = db
      .prepare('SELECT count(*) FROM game_rounds WHERE user_id = ? AND finished_on = ? AND game_id LIKE ?')
      .pluck();
    // Without a settled round max() gives null, which bestOf turns into 0.
    const best = db.prepare('SELECT max(score) FROM game_rounds WHERE user_id = ? AND game_id = ?').pluck();
    const begin = db.prepare('INSERT INTO game_rounds (id, user_id, game_id, started_at) VALUES (?, ?, ?, ?)');
    const find = db.prepare('SELECT * FROM game_rounds WHERE user_id = ? AND game_id = ? AND id = ?');
    const settle = db.prepare('UPDATE game_rounds SET finished_on = ?, score = ?, settlement = ? WHERE id = ?');

    const plays = (userId: string, gameId = '%') => playsOn.get(userId, cnDayKey(now()), gameId) as number;
    const bestOf = (userId: string, gameId: string) => (best.get(userId, gameId) as number | null) ?? 0;

    function known(id: string): Game {
      const game = isGameId(id) && GAMES.find((listed) => listed.id === id);
      if (!game) throw notFound('这个练习');
      return game;
    }

    route('GET', '/games', ({ userId }): GameCenterSummary => {
      const pet = pets.change(userId);
      return {
        dailyRewardsUsed: Math.min(DAILY_REWARDS, plays(userId)),
        dailyRewardsLimit: DAILY_REWARDS,
        games: GAMES.map((game) => {
          // perRound stays on the server, and the bare conditions give way to those worked out for
          // this pet.
          const { perRound, conditions: _, ...shown } = game;
          const conditions = conditionsOf(game, pet);
          return {
            ...shown,
            conditions,
            unlocked: isUnlocked(conditions),
            playsToday: plays(userId, game.id),
            bestScore: bestOf(userId, game.id),
          };
        }),
      };
    });

    route('POST', '/games/:id/start', ({ userId, params, body }) => {
      const game = known(params.id);
      const pet = pets.change(userId);
      if (!isUnlocked(conditionsOf(game, pet))) throw new ApiFailure(403, '这个练习还没有解锁，先看看它的条件吧。');
      // Only a check. Stamina and satiety are taken when the round is finished, not here.
      refuseUnfit(game, pet);
      const sessionId = newId('game-');
      begin.run(sessionId, userId, game.id, now());
      return { sessionId, content: contentOf(game, body.mode === 'learn', wrongIds.all(userId) as string[]) };
    });

    route('POST', '/games/:id/finish', ({ userId, params, body }) => {
      const game = known(params.id);
      // Account and game are part of the search, so a round of somebody else or of another game is
      // simply not found.
      const round = find.get(userId, game.id, text(body, 'sessionId', { max: 64 })) as Round | undefined;
      if (!round) throw notFound('这一局');
      // A stored settlement marks the round as done; returning it here keeps the pet from being
      // paid twice.
      if (round.settlement) return { settlement: JSON.parse(round.settlement) };

      // The elapsed seconds come from the server's clock, beside the duration that the app
      // reports.
      const result = plausible(game, readResult(body), (now() - round.started_at) / 1000);
      // Read before the row is updated. With an old best of 60 and a score of 80, a later read
      // would give 80 and the new best would go unnoticed.
      const previousBest = bestOf(userId, game.id);
      const reward = rewardOf(game, result, plays(userId));
      let before = 0;
      let felt = { spirit: 0, energy: 0, hunger: 0 };
      const pet = pets.change(userId, (changed) => {
        before = changed.level;
        // A pet in the best of moods cannot cheer up, nor a tired one spend what it lacks.
        felt = {
          spirit: Math.min(reward.spirit, 100 - changed.spirit),
          energy: -Math.min(game.energyCost, changed.stamina),
          hunger: -Math.min(game.satietyCost, changed.satiety),
        };
        // With spirit at 95 and a reward of 10, felt.spirit is 5; with stamina 3 and a cost of 5,
        // felt.energy is -3. The sums end at 100 and 0, never beyond.
        changed.coins += reward.coins;
        changed.spirit += felt.spirit;
        changed.stamina += felt.energy;
        changed.satiety += felt.hunger;
        gainExp(changed, reward.exp);
      });
      // felt is spread after reward, so the spirit really gained replaces the one promised. A tied
      // score is no new best.
      const settlement: GameSettlement = {
        ...reward,
        ...felt,
        score: result.score,
        correct: result.correct,
        affection: 0,
        isNewBest: result.score > previousBest,
        bestScore: Math.max(result.score, previousBest),
        leveledUp: pet.level > before,
        newLevel: pet.level,
      };
      // The day is that of finishing, so a round played across midnight counts for the new day.
      settle.run(cnDayKey(now()), result.score, JSON.stringify(settlement), round.id);
      return { settlement };
    });
  },
} satisfies Family;
