import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import Database from 'better-sqlite3';

export type Db = Database.Database;

/** `:memory:` keeps nothing; any other name is a folder that holds the one database file. */
export function openDatabase(dataDir: string): Db {
  const inMemory = dataDir === ':memory:';
  if (!inMemory) mkdirSync(dataDir, { recursive: true, mode: 0o700 });
  const db = new Database(inMemory ? dataDir : join(dataDir, 'norvane.sqlite'));
  db.pragma('journal_mode = WAL');
  // What was confirmed to a caller is on the disk, also when the power fails.
  db.pragma('synchronous = FULL');
  db.pragma('foreign_keys = ON');
  db.pragma('busy_timeout = 5000');
  // Deleted rows are overwritten, not only let go.
  db.pragma('secure_delete = ON');
  db.exec(`CREATE TABLE IF NOT EXISTS migrations (
    family TEXT NOT NULL, number INTEGER NOT NULL, PRIMARY KEY (family, number)) WITHOUT ROWID`);
  return db;
}

/** The log beside the file still holds what was deleted, until it is taken into the file and cut off. */
export function wipeDeleted(db: Db) {
  db.pragma('wal_checkpoint(TRUNCATE)');
}

/** Runs the steps that this database has not seen yet. Steps are only ever added at the end. */
export function migrate(db: Db, family: string, steps: readonly string[]) {
  const done = db.prepare('SELECT count(*) FROM migrations WHERE family = ?').pluck().get(family) as number;
  if (done > steps.length) throw new Error(`这份数据来自更新的版本（${family}），请先更新程序。`);
  for (let number = done; number < steps.length; number++) {
    db.transaction(() => {
      db.exec(steps[number]);
      db.prepare('INSERT INTO migrations (family, number) VALUES (?, ?)').run(family, number);
    })();
  }
}
