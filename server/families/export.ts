import type { Db } from '../database';
import type { Family } from '../family';

/** Keys to the account rather than records of the person. */
const SECRETS = new Set(['sessions', 'request_receipts']);

const ownTables = (db: Db) =>
  (db.prepare(`SELECT name FROM sqlite_master WHERE type = 'table'`).pluck().all() as string[]).filter(
    (table) =>
      !SECRETS.has(table) &&
      (db.pragma(`table_info(${table})`) as { name: string }[]).some((column) => column.name === 'user_id'),
  );

/** A copy of everything that is kept about somebody, whichever family keeps it. */
export default {
  name: 'export',
  routes(route, { db, now }) {
    route('GET', '/me/export', ({ userId }) => {
      const { password_hash: _, ...account } = db.prepare('SELECT * FROM users WHERE id = ?').get(userId) as {
        password_hash: string;
      };
      const records = ownTables(db).map((table) => [
        table,
        db.prepare(`SELECT * FROM ${table} WHERE user_id = ?`).all(userId),
      ]);
      return { exportedAt: new Date(now()).toISOString(), account, records: Object.fromEntries(records) };
    });
  },
} satisfies Family;
