import type { JsonRecord } from '@/core/text';
import type { Db } from './database';

export const preferenceTables = `CREATE TABLE preferences (
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    name TEXT NOT NULL,
    value TEXT NOT NULL,
    updated_at INTEGER NOT NULL,
    PRIMARY KEY (user_id, name)
  ) WITHOUT ROWID;`;

/** One settings record per account, kept whole; the caller checks it before it is written. */
export function createPreference<T extends JsonRecord>(db: Db, now: () => number, name: string, initial: () => T) {
  const find = db.prepare('SELECT value, updated_at AS updatedAt FROM preferences WHERE user_id = ? AND name = ?');
  const put = db.prepare('INSERT OR REPLACE INTO preferences VALUES (?, ?, ?, ?)');
  const remove = db.prepare('DELETE FROM preferences WHERE user_id = ? AND name = ?');
  return {
    read(userId: string): { value: T; updatedAt: number | null } {
      const row = find.get(userId, name) as { value: string; updatedAt: number } | undefined;
      return row ? { value: JSON.parse(row.value), updatedAt: row.updatedAt } : { value: initial(), updatedAt: null };
    },
    write: (userId: string, value: T) => put.run(userId, name, JSON.stringify(value), now()),
    /** Nothing is kept any more; reading gives the initial settings. */
    forget: (userId: string) => remove.run(userId, name),
  };
}
