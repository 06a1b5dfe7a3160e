import type { Db } from '../database';
import { ApiFailure } from '../errors';

export const guessTables = `CREATE TABLE guesses (
  key TEXT PRIMARY KEY, count INTEGER NOT NULL, since INTEGER NOT NULL) WITHOUT ROWID;`;

const QUARTER_HOUR = 15 * 60_000;

/** Counts tries at something that could be guessed or flooded, per account, address or machine. */
export function createGuesses(db: Db, now: () => number) {
  const find = db.prepare('SELECT count, since FROM guesses WHERE key = ?');
  const put = db.prepare('INSERT OR REPLACE INTO guesses VALUES (?, ?, ?)');
  const forget = db.prepare('DELETE FROM guesses WHERE since < ?');
  const giveBack = db.prepare('UPDATE guesses SET count = count - 1 WHERE key = ? AND count > 0');

  function take(key: string, limit: number, windowMs = QUARTER_HOUR) {
    const at = now();
    const found = find.get(key) as { count: number; since: number } | undefined;
    const running = found && at - found.since < windowMs ? found : { count: 0, since: at };
    if (running.count >= limit) {
      throw new ApiFailure(429, '尝试次数太多了，请过一会儿再试。', 'too_many_attempts');
    }
    forget.run(at - 24 * 60 * 60_000);
    put.run(key, running.count + 1, running.since);
  }

  return {
    take,
    /**
     * Every try counts before it is checked, so that many sent at once do not slip through; a right one is taken back.
     */
    async guard<T>(limits: Record<string, number>, check: () => T | Promise<T>): Promise<T> {
      const keys = Object.keys(limits);
      for (const key of keys) take(key, limits[key]);
      const result = await check();
      for (const key of keys) giveBack.run(key);
      return result;
    },
  };
}

export type Guesses = ReturnType<typeof createGuesses>;
