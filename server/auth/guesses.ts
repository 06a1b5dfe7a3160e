import type { FastifyRequest } from 'fastify';
import type { Db } from '../database';
import { ApiFailure } from '../errors';

export const guessTables = `CREATE TABLE guesses (
  key TEXT PRIMARY KEY, count INTEGER NOT NULL, since INTEGER NOT NULL) WITHOUT ROWID;`;

/** What is counted, and about whom, stand apart so that a deleted account can be forgotten here too. */
export const guessTablesByPerson = `DROP TABLE guesses;
  CREATE TABLE guesses (
    who TEXT NOT NULL,
    what TEXT NOT NULL,
    count INTEGER NOT NULL,
    since INTEGER NOT NULL,
    PRIMARY KEY (who, what)
  ) WITHOUT ROWID;
  CREATE TABLE sign_in_places (
    machine TEXT NOT NULL,
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    last_at INTEGER NOT NULL,
    PRIMARY KEY (machine, user_id)
  ) WITHOUT ROWID;
  CREATE INDEX sign_in_places_by_user ON sign_in_places (user_id);`;

const MINUTE = 60_000;
const KINDS = {
  tries: { windowMs: 15 * MINUTE, perMachine: 100, perAccount: 30 },
  messages: { windowMs: 60 * MINUTE, perMachine: 100, perAccount: 20 },
};

/** Who calls: a machine, and an account when one is signed in. */
export type Caller = { request: FastifyRequest; userId?: string };

type Subject = {
  what: string;
  /** The account, address or name that the call is about. */
  who: string;
  most: number;
  refusal?: () => ApiFailure;
};

/** Whoever has one address of version 6 has the other 2^64 of the same network. */
const machineOf = ({ ip }: FastifyRequest) => (ip.includes('.') ? ip : ip.split('::')[0].split(':', 4).join(':'));

const tooMany = () => new ApiFailure(429, '尝试次数太多了，请过一会儿再试。', 'too_many_attempts');

/** Counts what could be guessed or flooded: per subject, per machine and per account. */
export function createGuesses(db: Db, now: () => number) {
  const find = db.prepare('SELECT count, since FROM guesses WHERE who = ? AND what = ?');
  const put = db.prepare('INSERT OR REPLACE INTO guesses (who, what, count, since) VALUES (?, ?, ?, ?)');
  const giveBack = db.prepare('UPDATE guesses SET count = count - 1 WHERE who = ? AND what = ? AND count > 0');
  const forget = db.prepare('DELETE FROM guesses WHERE who = ?');
  const addPlace = db.prepare('INSERT OR REPLACE INTO sign_in_places (machine, user_id, last_at) VALUES (?, ?, ?)');
  const findPlace = db.prepare(
    `SELECT 1 FROM sign_in_places JOIN users ON users.id = user_id
     WHERE machine = ? AND ? IN (users.id, users.email, users.phone)`,
  );

  function take({ who, what, most, refusal = tooMany }: Subject, windowMs: number) {
    const at = now();
    const found = find.get(who, what) as { count: number; since: number } | undefined;
    const running = found && at - found.since < windowMs ? found : { count: 0, since: at };
    if (running.count >= most) throw refusal();
    put.run(who, what, running.count + 1, running.since);
  }

  return {
    /**
     * Every try counts before it is checked, so that many sent at once do not slip through. Call what comes back after
     * a right one, and it counts no more. Strangers share one count per subject; a place where the account has signed in
     * before has its own, so that they cannot lock its owner out.
     */
    count: db.transaction((kind: keyof typeof KINDS, { request, userId }: Caller, subject: Subject) => {
      const { windowMs, perMachine, perAccount } = KINDS[kind];
      const machine = machineOf(request);
      const place = findPlace.get(machine, subject.who) ? ` at ${machine}` : '';
      const subjects = [
        { ...subject, what: subject.what + place },
        { who: machine, what: kind, most: perMachine },
        ...(userId ? [{ who: userId, what: kind, most: perAccount }] : []),
      ];
      for (const each of subjects) take(each, windowMs);
      return () => {
        for (const { who, what } of subjects) giveBack.run(who, what);
      };
    }),
    signedIn: (userId: string, { request }: Caller) => addPlace.run(machineOf(request), userId, now()),
    forget: (who: string) => forget.run(who),
  };
}

export type Guesses = ReturnType<typeof createGuesses>;
