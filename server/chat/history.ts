import { randomBytes } from 'node:crypto';
import type { ChatMessage, ChatSendResponse } from '@/contracts/chat';
import type { Db } from '../database';
import { notFound } from '../errors';
import type { Turn } from './turn';

/** A question and its reply are one row: neither is ever there without the other. */
export const turnTables = `CREATE TABLE chat_turns (
    number INTEGER PRIMARY KEY AUTOINCREMENT,
    id TEXT NOT NULL UNIQUE,
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    hash TEXT NOT NULL,
    question TEXT NOT NULL,
    asked_at INTEGER NOT NULL,
    reply TEXT NOT NULL,
    replied_at INTEGER NOT NULL,
    is_crisis INTEGER NOT NULL,
    answer TEXT NOT NULL
  );
  CREATE INDEX chat_turns_by_user ON chat_turns (user_id, number);`;

/**
 * A turn has no name of its own. Sent twice it is the same in every word, the pet's coins included, so within this time
 * it counts as one. Later, the same words open another talk.
 */
const SAME_TURN_MS = 15 * 60_000;

type Row = { id: string; question: string; askedAt: number; reply: string; repliedAt: number; isCrisis: number };
export type PastTurn = Pick<Row, 'question' | 'reply'>;

const questionId = (id: string) => `${id}-q`;
const replyId = (id: string) => `${id}-r`;

/** Plain rows only: cards live as long as the screen that shows them. */
const messagesOf = ({ id, question, askedAt, reply, repliedAt, isCrisis }: Row): ChatMessage[] => [
  { id: questionId(id), role: 'user', content: question, createdAt: askedAt },
  {
    id: replyId(id),
    role: 'assistant',
    content: reply,
    createdAt: repliedAt,
    ...(isCrisis === 1 && { isCrisis: true }),
  },
];

export function createHistory(db: Db, now: () => number) {
  const COLUMNS = `id, question, asked_at AS askedAt, reply, replied_at AS repliedAt, is_crisis AS isCrisis`;
  const rows = db.prepare(`SELECT ${COLUMNS} FROM chat_turns WHERE user_id = ? ORDER BY number`);
  const latest = db.prepare('SELECT question, reply FROM chat_turns WHERE user_id = ? ORDER BY number DESC LIMIT ?');
  const same = db
    .prepare(
      'SELECT answer FROM chat_turns WHERE user_id = ? AND hash = ? AND replied_at > ? ORDER BY number DESC LIMIT 1',
    )
    .pluck();
  const insert = db.prepare(
    `INSERT INTO chat_turns (id, user_id, hash, question, asked_at, reply, replied_at, is_crisis, answer)
     VALUES (@id, @userId, @hash, @question, @askedAt, @reply, @repliedAt, @isCrisis, @answer)`,
  );
  const place = db.prepare('SELECT number, asked_at AS askedAt FROM chat_turns WHERE user_id = ? AND id = ?');
  const since = db.prepare(`SELECT ${COLUMNS} FROM chat_turns WHERE user_id = ? AND number >= ? ORDER BY number`);
  const drop = db.prepare('DELETE FROM chat_turns WHERE user_id = ? AND number >= ?');

  const messages = (userId: string) => (rows.all(userId) as Row[]).flatMap(messagesOf);
  return {
    messages,
    /** The newest last. */
    latest: (userId: string, count: number) => (latest.all(userId, count) as PastTurn[]).reverse(),
    answerTo(userId: string, { hash }: Turn): ChatSendResponse | null {
      const answer = same.get(userId, hash, now() - SAME_TURN_MS) as string | undefined;
      return answer ? JSON.parse(answer) : null;
    },
    add(userId: string, { hash, question }: Turn, askedAt: number, answer: ChatSendResponse) {
      insert.run({
        id: randomBytes(10).toString('hex'),
        userId,
        hash,
        question,
        askedAt,
        reply: answer.reply,
        repliedAt: Math.max(now(), askedAt),
        isCrisis: Number(answer.crisis?.level === 'crisis'),
        answer: JSON.stringify(answer),
      });
    },
    /** Takes away the turn of a message and all that came after it. */
    deleteFrom(userId: string, messageId: string) {
      const found = place.get(userId, messageId.replace(/-[qr]$/, '')) as
        | { number: number; askedAt: number }
        | undefined;
      if (!found) throw notFound('这条消息');
      const deleted = (since.all(userId, found.number) as Row[]).flatMap(messagesOf).map(({ id }) => id);
      drop.run(userId, found.number);
      return { deleted, since: found.askedAt };
    },
  };
}
