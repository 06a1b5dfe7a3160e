import { createHash, randomBytes } from 'node:crypto';
import type { Db } from './database';
import { accountDeleted, unauthorized } from './errors';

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
  `ALTER TABLE sessions ADD COLUMN used_at INTEGER NOT NULL DEFAULT 0;
  UPDATE sessions SET used_at = created_at;`,
  // The last tokens of deleted accounts, for a device that has not heard of it yet.
  `CREATE TABLE deleted_sessions (token_hash TEXT PRIMARY KEY, deleted_at INTEGER NOT NULL) WITHOUT ROWID;`,
];

/** Tokens and tickets are random and long, so one fast hash is enough to keep them unreadable at rest. */
export const hashToken = (token: string) => createHash('sha256').update(token).digest('base64url');
export const newToken = () => randomBytes(32).toString('base64url');
/** Letters and digits only, since ids travel in addresses without encoding. */
export const newId = (prefix: string) => `${prefix}${randomBytes(10).toString('hex')}`;

const DAY = 24 * 60 * 60_000;
/** A session ends when it was not used for so long. */
export const SESSION_LIFE_MS = 90 * DAY;

type Authorization = string | undefined;

function tokenHash(authorization: Authorization): string {
  const token = /^Bearer (\S+)$/i.exec(authorization ?? '')?.[1];
  return token ? hashToken(token) : '';
}

export function createSessions(db: Db, now: () => number) {
  const find = db.prepare('SELECT user_id AS userId, used_at AS usedAt FROM sessions WHERE token_hash = ?');
  const touch = db.prepare('UPDATE sessions SET used_at = ? WHERE token_hash = ?');
  const add = db.prepare('INSERT INTO sessions (token_hash, user_id, created_at, used_at) VALUES (?, ?, @at, @at)');
  const remove = db.prepare('DELETE FROM sessions WHERE token_hash = ?');
  const removeOthers = db.prepare('DELETE FROM sessions WHERE user_id = ? AND token_hash <> ?');
  const wasDeleted = db.prepare('SELECT 1 FROM deleted_sessions WHERE token_hash = ?');
  const remember = db.prepare('INSERT INTO deleted_sessions SELECT token_hash, ? FROM sessions WHERE user_id = ?');

  const sessions = {
    userOf(authorization: Authorization): string | null {
      const hash = tokenHash(authorization);
      const session = find.get(hash) as { userId: string; usedAt: number } | undefined;
      const unusedMs = session ? now() - session.usedAt : 0;
      if (!session || unusedMs >= SESSION_LIFE_MS) return null;
      // Once a day is exact enough, and spares the reads a write.
      if (unusedMs > DAY) touch.run(now(), hash);
      return session.userId;
    },
    demandUser(authorization: Authorization): string {
      const userId = sessions.userOf(authorization);
      if (userId) return userId;
      throw wasDeleted.get(tokenHash(authorization)) ? accountDeleted() : unauthorized();
    },
    start(userId: string): string {
      const token = newToken();
      add.run(hashToken(token), userId, { at: now() });
      return token;
    },
    end(authorization: Authorization) {
      remove.run(tokenHash(authorization));
    },
    endOthers(userId: string, authorization: Authorization) {
      removeOthers.run(userId, tokenHash(authorization));
    },
    /** Signs the account out everywhere. */
    revokeAll(userId: string) {
      removeOthers.run(userId, '');
    },
    /** Call right before the account goes, and its sessions with it. */
    rememberDeleted(userId: string) {
      remember.run(now(), userId);
    },
  };
  return sessions;
}
