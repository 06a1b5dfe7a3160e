import { sha256Hex } from '@/core/sha256';
import type { JsonRecord } from '@/core/text';
import { isRecord } from '@/core/text';
import type { Db } from './database';
import { ApiFailure } from './errors';

export const receiptTables = [
  `CREATE TABLE request_receipts (
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    route TEXT NOT NULL,
    request_id TEXT NOT NULL,
    body_hash TEXT NOT NULL,
    answer TEXT NOT NULL,
    PRIMARY KEY (user_id, route, request_id)
  ) WITHOUT ROWID;`,
  `ALTER TABLE request_receipts ADD COLUMN created_at INTEGER NOT NULL DEFAULT 0;
  UPDATE request_receipts SET created_at = unixepoch() * 1000;`,
];

function ordered(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(ordered);
  if (!isRecord(value)) return value;
  return Object.fromEntries(
    Object.keys(value)
      .sort()
      .map((key) => [key, ordered(value[key])]),
  );
}

/** Tells whether a repeated write is still the same one. */
export const bodyHash = (body: JsonRecord) => sha256Hex(JSON.stringify(ordered(body)));

export const requestConflict = () =>
  new ApiFailure(409, '这次提交和之前的内容不一致，请刷新后重试。', 'request_id_conflict');

type Write = {
  userId: string;
  route: string;
  body: JsonRecord;
  replayed?: (answer: unknown) => unknown;
  sameBodyFor?: number;
};

/**
 * A write that names itself (`clientRequestId`) is applied once: sent again, it gets the first answer again. One without
 * a name goes by its body, for as long as `sameBodyFor` says. Call this inside the transaction of the write, so that
 * record and receipt are kept together or not at all.
 */
export function createReceipts(db: Db, now: () => number) {
  const find = db.prepare(
    `SELECT body_hash AS hash, answer FROM request_receipts
     WHERE user_id = ? AND route = ? AND request_id = ? AND created_at > ?`,
  );
  const add = db.prepare('INSERT OR REPLACE INTO request_receipts VALUES (?, ?, ?, ?, ?, ?)');
  return function once(
    { userId, route, body, replayed = (answer) => answer, sameBodyFor }: Write,
    write: () => unknown,
  ) {
    const named = typeof body.clientRequestId === 'string' && body.clientRequestId !== '';
    if (!named && !sameBodyFor) return write();
    const hash = bodyHash(body);
    const id = named ? body.clientRequestId : `body ${hash}`;
    const since = named || !sameBodyFor ? 0 : now() - sameBodyFor;
    const earlier = find.get(userId, route, id, since) as { hash: string; answer: string } | undefined;
    if (!earlier) {
      const answer = write();
      add.run(userId, route, id, hash, JSON.stringify(answer ?? null), now());
      return answer;
    }
    if (earlier.hash !== hash) throw requestConflict();
    return replayed(JSON.parse(earlier.answer));
  };
}
