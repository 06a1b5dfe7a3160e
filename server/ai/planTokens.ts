import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';
import type { Db } from '../database';

export const spentPlanTable = `CREATE TABLE ai_spent_plans (
    id TEXT PRIMARY KEY,
    expires_at INTEGER NOT NULL
  ) WITHOUT ROWID;`;

/**
 * Proof that a plan was made here for this user, feature and request. It holds until it expires, once, and not beyond a
 * restart of the server.
 */
export function createPlanTokens(db: Db, now: () => number) {
  const secret = randomBytes(32);
  const add = db.prepare('INSERT OR IGNORE INTO ai_spent_plans VALUES (?, ?)');
  const sign = (id: string, subject: readonly string[]) =>
    createHmac('sha256', secret)
      .update(JSON.stringify([id, ...subject]))
      .digest('hex');
  return {
    issue(subject: readonly string[], expiresAt: number): string {
      const id = Buffer.from(`${expiresAt}:${randomBytes(12).toString('hex')}`).toString('base64url');
      return `${id}.${sign(id, subject)}`;
    },
    /** Part of the transaction that keeps the result. False when the token is not valid, or no longer. */
    spend(token: string, subject: readonly string[]): boolean {
      const [id, signature] = token.split('.');
      if (!timingSafeEqual(Buffer.from(signature), Buffer.from(sign(id, subject)))) return false;
      const expiresAt = Number.parseInt(Buffer.from(id, 'base64url').toString(), 10);
      return now() < expiresAt && add.run(id, expiresAt).changes === 1;
    },
  };
}
