import type { Db } from '../database';
import { ApiFailure } from '../errors';
import { hashToken, newToken } from '../sessions';

const LIFE_MS = 15 * 60_000;

export const ticketTables = `CREATE TABLE tickets (
    hash TEXT PRIMARY KEY,
    kind TEXT NOT NULL,
    target TEXT NOT NULL,
    expires_at INTEGER NOT NULL
  ) WITHOUT ROWID;`;

type Refusal = { expired: () => ApiFailure; invalid: () => ApiFailure };

/** Proof that an address was verified a moment ago, to be shown once in a following step. */
export function createTickets(db: Db, now: () => number) {
  const add = db.prepare('INSERT INTO tickets VALUES (?, ?, ?, ?)');
  const find = db.prepare('SELECT target, expires_at AS expiresAt FROM tickets WHERE hash = ? AND kind = ?');
  const remove = db.prepare('DELETE FROM tickets WHERE kind = ? AND target = ?');
  return {
    issue(kind: string, target: string): string {
      const ticket = newToken();
      add.run(hashToken(ticket), kind, target, now() + LIFE_MS);
      return ticket;
    },
    /** The address that the ticket speaks for. */
    read(kind: string, ticket: unknown, refusal: Refusal): string {
      const found = find.get(hashToken(String(ticket)), kind) as { target: string; expiresAt: number } | undefined;
      if (!found) throw refusal.invalid();
      if (now() >= found.expiresAt) throw refusal.expired();
      return found.target;
    },
    /** Part of the transaction that a ticket allows. Whatever else was proven about the address ends with it. */
    use(kind: string, target: string) {
      remove.run(kind, target);
    },
  };
}

export const registrationRefusal = (channel: 'email' | 'phone'): Refusal => ({
  expired: () => new ApiFailure(400, '验证已过期，请重新获取验证码。', `${channel}_registration_ticket_expired`),
  invalid: () => new ApiFailure(400, '验证已失效，请重新获取验证码。', `${channel}_registration_ticket_invalid`),
});

export const proofRefusal: Refusal = {
  expired: () => new ApiFailure(400, '验证已过期，请从验证当前账号开始重新操作。', 'proof_expired'),
  invalid: () => new ApiFailure(400, '验证已失效，请从验证当前账号开始重新操作。', 'proof_invalid'),
};
