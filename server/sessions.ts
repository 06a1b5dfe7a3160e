import { createHash, randomBytes } from 'node:crypto';
import type { Db } from './database';

/** Tables that every family may point at. Records of an account say `REFERENCES users ON DELETE CASCADE`. */
export const accountTables = [
  `CREATE TABLE users (
    id TEXT PRIMARY KEY,
    email TEXT UNIQUE,
    email_verified INTEGER NOT NULL DEFAULT 0,
    phone TEXT UNIQUE,
    username TEXT UNIQUE COLLATE NOCASE,
    display_name TEXT NOT NULL,
    avatar_url TEXT,
    password_hash TEXT,
    auth_provider TEXT NOT NULL,
    birth_year INTEGER,
    birth_month INTEGER,
    created_at INTEGER NOT NULL
  );
  CREATE TABLE sessions (
    token_hash TEXT PRIMARY KEY,
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    created_at INTEGER NOT NULL
  ) WITHOUT ROWID;
  CREATE INDEX sessions_by_user ON sessions (user_id);`,
];

/** Tokens and tickets are random and long, so one fast hash is enough to keep them unreadable at rest. */
export const hashToken = (token: string) => createHash('sha256').update(token).digest('base64url');
export const newToken = () => randomBytes(32).toString('base64url');
/** Letters and digits only, since ids travel in addresses without encoding. */
export const newId = (prefix: string) => `${prefix}${randomBytes(10).toString('hex')}`;

export function createSessions(db: Db, now: () => number) {
  const find = db.prepare('SELECT user_id FROM sessions WHERE token_hash = ?').pluck();
  const add = db.prepare('INSERT INTO sessions (token_hash, user_id, created_at) VALUES (?, ?, ?)');
  const removeAll = db.prepare('DELETE FROM sessions WHERE user_id = ?');
  return {
    userOf(authorization: string | undefined): string | null {
      const token = /^Bearer (\S+)$/i.exec(authorization ?? '')?.[1];
      return token ? ((find.get(hashToken(token)) as string | undefined) ?? null) : null;
    },
    start(userId: string): string {
      const token = newToken();
      add.run(hashToken(token), userId, now());
      return token;
    },
    /** Signs the account out everywhere. */
    revokeAll(userId: string) {
      removeAll.run(userId);
    },
  };
}
