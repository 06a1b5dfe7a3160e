/*
 * Records outgoing messages in a database table and reads the latest of them back. Both statements
 * are prepared once, when the outbox is created, so the table from `outboxTables` has to exist by
 * then. The injected clock stamps each row and also sets the limit for reading.
 */
import type { Db } from './database';

export const outboxTables = [
  `CREATE TABLE outbound_messages (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    channel TEXT NOT NULL,
    target TEXT NOT NULL,
    text TEXT NOT NULL,
    code TEXT,
    created_at INTEGER NOT NULL
  );`,
];

export type OutboundMessage = {
  id: number;
  channel: 'email' | 'sms';
  target: string;
  text: string;
  code: string | null;
  createdAt: number;
};

export const MESSAGE_LIFE_MS = 60 * 60 * 1000;

/** Stands in for the mail and SMS providers: what would be sent is kept for an hour, for this machine's eyes only. */
export function createOutbox(db: Db, now: () => number) {
  const add = db.prepare(
    'INSERT INTO outbound_messages (channel, target, text, code, created_at) VALUES (@channel, @target, @text, @code, @at)',
  );
  // Age is checked on reading: a row exactly one hour old still shows. Ordering by id keeps newest
  // first even among rows with the same timestamp.
  const list = db.prepare(
    `SELECT id, channel, target, text, code, created_at AS createdAt FROM outbound_messages
     WHERE created_at >= ? ORDER BY id DESC LIMIT 50`,
  );
  return {
    send(message: Pick<OutboundMessage, 'channel' | 'target' | 'text' | 'code'>) {
      add.run({ ...message, at: now() });
    },
    recent: () => list.all(now() - MESSAGE_LIFE_MS) as OutboundMessage[],
  };
}

export type Outbox = ReturnType<typeof createOutbox>;
