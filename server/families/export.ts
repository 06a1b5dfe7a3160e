import type { Db } from '../database';
import type { Family } from '../family';

/** Keys to the account rather than records of the person. */
const SECRETS = new Set(['sessions', 'request_receipts']);

/** Picks the rows of one person: those that name the account, and those that belong to such a row. */
function ownRows(db: Db, table: string): string | null {
  const columns = db.pragma(`table_info(${table})`) as { name: string }[];
  if (columns.some(({ name }) => name === 'user_id')) return 'user_id = @userId';
  const links = db.pragma(`foreign_key_list(${table})`) as { table: string; from: string; to: string | null }[];
  for (const link of links) {
    const owned = ownRows(db, link.table);
    if (owned) return `${link.from} IN (SELECT ${link.to ?? 'id'} FROM ${link.table} WHERE ${owned})`;
  }
  return null;
}

/** A copy of everything that is kept about somebody, whichever family keeps it. */
export default {
  name: 'export',
  routes(route, { db, now }) {
    const tables = db.prepare(`SELECT name FROM sqlite_master WHERE type = 'table'`).pluck();
    route('GET', '/me/export', ({ userId }) => {
      const { password_hash: _, ...account } = db.prepare('SELECT * FROM users WHERE id = ?').get(userId) as {
        password_hash: string;
      };
      const records: Record<string, unknown[]> = {};
      for (const table of tables.all() as string[]) {
        const own = SECRETS.has(table) ? null : ownRows(db, table);
        if (own) records[table] = db.prepare(`SELECT * FROM ${table} WHERE ${own}`).all({ userId });
      }
      return { exportedAt: new Date(now()).toISOString(), account, records };
    });
  },
} satisfies Family;
