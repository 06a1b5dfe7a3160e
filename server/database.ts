import { createHash } from 'node:crypto';
import { mkdirSync } from 'node:fs';
import { dirname, join, resolve } from 'node:path';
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
  const columns = db.pragma('table_info(migrations)') as { name: string }[];
  if (!columns.some(({ name }) => name === 'step')) db.exec('ALTER TABLE migrations ADD COLUMN step TEXT');
  return db;
}

/** The log beside the file still holds what was deleted, until it is taken into the file and cut off. */
export function wipeDeleted(db: Db) {
  db.pragma('wal_checkpoint(TRUNCATE)');
}

/** Enough to tell whether a step is still the one that ran; how it is laid out does not count. */
const fingerprint = (step: string) => createHash('sha256').update(step.replace(/\s+/g, ' ')).digest('base64url');

/** Runs the steps that this database has not seen yet. Steps are only ever added at the end. */
export function migrate(db: Db, family: string, steps: readonly string[]) {
  const done = db.prepare('SELECT step FROM migrations WHERE family = ? ORDER BY number').pluck().all(family);
  if (done.length > steps.length) throw new Error(`这份数据来自更新的版本（${family}），请先更新程序。`);
  // Data from before this was noted say null.
  if (done.some((step, number) => step !== null && step !== fingerprint(steps[number]))) {
    throw new Error(
      `${family} 的表在这份数据建好之后改过。表还没有发布：删掉文件夹 ${resolve(dirname(db.name))} 再启动。` +
        '已经发布：把原来的步骤改回去，在末尾加一步。',
    );
  }
  for (let number = done.length; number < steps.length; number++) {
    db.transaction(() => {
      db.exec(steps[number]);
      const add = 'INSERT INTO migrations (family, number, step) VALUES (?, ?, ?)';
      db.prepare(add).run(family, number, fingerprint(steps[number]));
    })();
  }
}
