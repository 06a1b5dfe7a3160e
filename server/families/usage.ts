import type { Family } from '../family';

const HOUR = 60 * 60_000;
const REMIND_EVERY_HOURS = 2;
/** The app reports every minute; a longer silence is a break. */
const BREAK_MS = 5 * 60_000;

type Usage = { since: number; last: number; reminded: number };

/** How long somebody has been at it without a break. */
export default {
  name: 'usage',
  migrations: [
    `CREATE TABLE usage (
      user_id TEXT PRIMARY KEY REFERENCES users ON DELETE CASCADE,
      since INTEGER NOT NULL,
      last INTEGER NOT NULL,
      reminded INTEGER NOT NULL
    ) WITHOUT ROWID;`,
  ],
  routes(route, { db, now }) {
    const find = db.prepare('SELECT since, last, reminded FROM usage WHERE user_id = ?');
    const put = db.prepare('INSERT OR REPLACE INTO usage VALUES (?, ?, ?, ?)');
    route('POST', '/usage/heartbeat', ({ userId }) => {
      const at = now();
      const earlier = find.get(userId) as Usage | undefined;
      const running = earlier && at - earlier.last <= BREAK_MS ? earlier : { since: at, reminded: 0 };
      const continuousHours = Math.floor((at - running.since) / HOUR);
      const due = continuousHours - (continuousHours % REMIND_EVERY_HOURS);
      put.run(userId, running.since, at, Math.max(due, running.reminded));
      // A notice about leaning on the chat too much comes with the chat's own records.
      return { continuousHours, shouldRemindDuration: due > running.reminded, dependencyNotice: false };
    });
  },
} satisfies Family;
