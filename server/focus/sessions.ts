/*
 * Stores focus sessions and turns their rows into answers. A session starts as a row without
 * `settled_at`; settling judges it, fills in the result and pays the pet. Both steps take the next
 * number of a revision kept per user, read just before the write, so they belong inside a
 * transaction opened by the caller. Statistics are worked out anew from the settled rows on each
 * request.
 */
import { randomUUID } from 'node:crypto';
import { cnDayKey } from '@/core/days';
import type { Db } from '../database';
import { gainExp } from '../pet/care';
import { createPets } from '../pet/record';
import { boundaries, judge, levelOf, type Outcome, type ResultKind, streaks, type Timer } from './rules';

/**
 * The partial unique index allows a user one unsettled session, so a second start fails at the
 * insert. The unique settle id does not get in the way of unsettled rows, since SQLite treats
 * nulls as distinct.
 */
export const focusTables = `CREATE TABLE focus_sessions (
    id TEXT PRIMARY KEY,
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    start_request_id TEXT NOT NULL,
    start_revision INTEGER NOT NULL,
    started_at INTEGER NOT NULL,
    timer_kind TEXT NOT NULL,
    duration_seconds INTEGER,
    task_desc TEXT,
    settle_request_id TEXT,
    settle_revision INTEGER,
    settled_at INTEGER,
    outcome TEXT,
    interrupt_reason TEXT,
    result_kind TEXT,
    actual_seconds INTEGER,
    coins INTEGER,
    exp INTEGER,
    momentum_delta INTEGER,
    UNIQUE (user_id, start_request_id),
    UNIQUE (user_id, settle_request_id)
  );
  CREATE UNIQUE INDEX one_running_focus_session ON focus_sessions (user_id) WHERE settled_at IS NULL;
  CREATE INDEX focus_sessions_by_time ON focus_sessions (user_id, started_at);`;

export type Row = {
  id: string;
  start_request_id: string;
  start_revision: number;
  started_at: number;
  timer_kind: Timer['timerKind'];
  duration_seconds: number | null;
  task_desc: string | null;
  settle_request_id: string | null;
  settle_revision: number | null;
  settled_at: number | null;
  outcome: Outcome | null;
  interrupt_reason: string | null;
  result_kind: ResultKind | null;
  actual_seconds: number | null;
  coins: number;
  exp: number;
  momentum_delta: number;
};

const timerOf = (row: Row): Timer => ({ timerKind: row.timer_kind, durationSeconds: row.duration_seconds });
/**
 * The limits are derived from the stored start and timer, not saved, so a change to the constants
 * in the rules also alters what older rows report.
 */
const plan = (row: Row) => ({
  startedAt: row.started_at,
  ...timerOf(row),
  taskDesc: row.task_desc,
  mode: 'gentle',
  ...boundaries(row.started_at, timerOf(row)),
});

export const activeAnswer = (row: Row) => ({
  sessionId: row.id,
  startClientRequestId: row.start_request_id,
  ...plan(row),
});

export const resultAnswer = (row: Row) => ({
  ...plan(row),
  settledAt: row.settled_at,
  outcome: row.outcome,
  interruptReason: row.interrupt_reason,
  resultKind: row.result_kind,
  actualSeconds: row.actual_seconds,
  actualMinutes: Math.floor((row.actual_seconds ?? 0) / 60),
  reward: { coins: row.coins, exp: row.exp, momentumDelta: row.momentum_delta },
});

export function createFocus(db: Db, now: () => number) {
  const pets = createPets(db, now);
  // `where` becomes part of the SQL text and must be a fixed string; values from a request go in
  // as `values`, bound after the user id.
  const one = (where: string) => {
    const query = db.prepare(`SELECT * FROM focus_sessions WHERE user_id = ? AND ${where}`);
    return (userId: string, ...values: unknown[]) => query.get(userId, ...values) as Row | undefined;
  };
  const history = db.prepare('SELECT * FROM focus_sessions WHERE user_id = ? ORDER BY started_at DESC LIMIT ?');
  const completed = db.prepare(
    `SELECT settled_at, actual_seconds FROM focus_sessions
     WHERE user_id = ? AND result_kind = 'completed' ORDER BY settled_at`,
  );
  // The order matters because the running total is clamped after each step.
  const deltas = db
    .prepare(
      'SELECT momentum_delta FROM focus_sessions WHERE user_id = ? AND settled_at IS NOT NULL ORDER BY settled_at',
    )
    .pluck();
  const start = db.prepare(
    `INSERT INTO focus_sessions (id, user_id, start_request_id, start_revision, started_at, timer_kind,
       duration_seconds, task_desc) VALUES (?, ?, ?, ?, ?, ?, ?, ?)`,
  );
  const settle = db.prepare(
    `UPDATE focus_sessions SET settle_request_id = ?, settle_revision = ?, settled_at = ?, outcome = ?,
       interrupt_reason = ?, result_kind = ?, actual_seconds = ?, coins = ?, exp = ?, momentum_delta = ? WHERE id = ?`,
  );
  // With two arguments, SQLite's `max` compares within one row and yields null if either is null,
  // hence the `ifnull` for running sessions. The sort then puts the highest revision first, and
  // `get` takes that row.
  const newest = db
    .prepare(
      'SELECT max(start_revision, ifnull(settle_revision, 0)) AS r FROM focus_sessions WHERE user_id = ? ORDER BY r DESC',
    )
    .pluck();

  const running = one('settled_at IS NULL');
  const byId = one('id = ?');
  const revision = (userId: string) => (newest.get(userId) as number | undefined) ?? 0;

  return {
    running,
    revision,
    byId,
    startedBy: one('start_request_id = ?'),
    settledBy: one('settle_request_id = ?'),
    lastSettled: one('settled_at IS NOT NULL ORDER BY settle_revision DESC LIMIT 1'),
    history: (userId: string, limit: number) => history.all(userId, limit) as Row[],

    stats(userId: string) {
      const sessions = completed.all(userId) as { settled_at: number; actual_seconds: number }[];
      // Rounded down per session, not over the sum: two sessions of 359 seconds give 5 + 5 = 10
      // minutes, not 11.
      const minutes = sessions.reduce((sum, { actual_seconds }) => sum + Math.floor(actual_seconds / 60), 0);
      // The query sorts by `settled_at` and a Set keeps insertion order, which gives `streaks` the
      // distinct, ascending days it requires.
      const days = [...new Set(sessions.map(({ settled_at }) => cnDayKey(settled_at)))];
      // Deltas of -5 and then +6 end at 6, because the total cannot fall below 0; in the other
      // order they end at 1.
      const momentum = (deltas.all(userId) as number[]).reduce(
        (sum, delta) => Math.max(0, Math.min(100, sum + delta)),
        0,
      );
      return {
        totalFocusMinutes: minutes,
        totalSessions: sessions.length,
        ...streaks(days, now()),
        focusDays: days.length,
        momentum,
        ...levelOf(minutes),
      };
    },

    start(userId: string, requestId: string, { timerKind, durationSeconds }: Timer, taskDesc: string | null): Row {
      const id = randomUUID();
      // `start` here is the prepared statement above, not this method. The same holds for `settle`
      // below.
      start.run(id, userId, requestId, revision(userId) + 1, now(), timerKind, durationSeconds, taskDesc);
      return byId(userId, id) as Row;
    },

    /** Ends the session and hands the pet what was earned, in the transaction of the caller. */
    settle(userId: string, row: Row, requestId: string, outcome: Outcome, reason: string | null): Row {
      const { resultKind, actualSeconds, reward } = judge(row.started_at, now(), timerOf(row), outcome);
      const { coins, exp, momentumDelta } = reward;
      const next = revision(userId) + 1;
      // The update matches on the id alone, so the row passed in must still be running.
      settle.run(requestId, next, now(), outcome, reason, resultKind, actualSeconds, coins, exp, momentumDelta, row.id);
      // Other results carry no coins or exp. The loss of momentum for giving up is kept in the row
      // and takes effect through `stats`.
      if (resultKind === 'completed') {
        pets.change(userId, (pet) => {
          pet.coins += coins;
          pet.counts.focusSessions++;
          gainExp(pet, exp);
        });
      }
      return byId(userId, row.id) as Row;
    },
  };
}
