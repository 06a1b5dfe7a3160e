/*
 * Stores what is remembered about each user, along with candidates that wait for a decision.
 * `offer` files a candidate unless its text is known, waiting or ignored; `confirm` turns it into
 * a memory through `add`, and `ignore` keeps only a hash of its text so that it isn't offered
 * again. Methods that change an entry by id first look it up among the user's own, because the
 * statements themselves match on the id alone. Expired memories stay in the table but are left out
 * of each list, and so count as not found.
 */
import type { MemoryCandidate, MemoryItem, MemoryKind } from '@/contracts/memory';
import { sha256Hex } from '@/core/sha256';
import { pairsOf } from '../chat/search';
import type { Db } from '../database';
import { notFound } from '../errors';
import { newId } from '../sessions';
import { kindOfMemory } from './notice';

export const memoryTables = `CREATE TABLE memories (
    id TEXT PRIMARY KEY,
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    content TEXT NOT NULL,
    kind TEXT NOT NULL,
    pinned INTEGER NOT NULL DEFAULT 0,
    created_at INTEGER NOT NULL,
    updated_at INTEGER NOT NULL,
    expires_at INTEGER
  );
  CREATE INDEX memories_by_user ON memories (user_id, created_at);
  CREATE TABLE memory_candidates (
    id TEXT PRIMARY KEY,
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    content TEXT NOT NULL,
    kind TEXT NOT NULL,
    confidence REAL NOT NULL,
    created_at INTEGER NOT NULL
  );
  CREATE INDEX memory_candidates_by_user ON memory_candidates (user_id, created_at);
  CREATE TABLE ignored_memories (
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    hash TEXT NOT NULL,
    PRIMARY KEY (user_id, hash)
  ) WITHOUT ROWID;`;

export const LONGEST_MEMORY = 500;
const DAY = 24 * 60 * 60_000;
/** What is only of late is forgotten by itself. */
const TEMPORARY_MS = 30 * DAY;

type Row = {
  id: string;
  content: string;
  kind: MemoryKind;
  pinned: number;
  createdAt: number;
  updatedAt: number;
  expiresAt: number | null;
};

/**
 * SQLite holds pinned as 0 or 1 and a missing expiry as null; the contract wants a boolean and
 * undefined.
 */
const itemOf = ({ pinned, expiresAt, ...row }: Row): MemoryItem => ({
  ...row,
  pinned: pinned === 1,
  expiresAt: expiresAt ?? undefined,
});

/** What the pet knows about each user, and what it has noticed and not yet been told to remember. */
export function createMemories(db: Db, now: () => number) {
  const COLUMNS = `id, content, kind, pinned, created_at AS createdAt, updated_at AS updatedAt, expires_at AS expiresAt`;
  // Comparing a null expiry gives null, which coalesce turns into 1, so memories without an expiry
  // stay. At the exact moment of expiry a memory is already gone. The rowid orders those made in
  // the same millisecond.
  const rows = db.prepare(
    `SELECT ${COLUMNS} FROM memories WHERE user_id = ? AND coalesce(expires_at > ?, 1)
     ORDER BY created_at DESC, rowid DESC`,
  );
  // The values go in by position, so their order must match the columns of the table. The 0 means
  // not pinned.
  const put = db.prepare('INSERT INTO memories VALUES (@id, @userId, @content, @kind, 0, @at, @at, @expiresAt)');
  const touch = db.prepare('UPDATE memories SET updated_at = ? WHERE id = ?');
  const rewrite = db.prepare(
    'UPDATE memories SET content = @content, kind = @kind, expires_at = @expiresAt, updated_at = @at WHERE id = @id',
  );
  const pin = db.prepare('UPDATE memories SET pinned = ? WHERE id = ?');
  const drop = db.prepare('DELETE FROM memories WHERE id = ?');
  const waiting = db.prepare(
    `SELECT id, content, kind, confidence FROM memory_candidates WHERE user_id = ? ORDER BY created_at DESC, rowid DESC`,
  );
  const putCandidate = db.prepare('INSERT INTO memory_candidates VALUES (?, ?, ?, ?, ?, ?)');
  const dropCandidate = db.prepare('DELETE FROM memory_candidates WHERE id = ?');
  const ignore = db.prepare('INSERT OR IGNORE INTO ignored_memories VALUES (?, ?)');
  const isIgnored = db.prepare('SELECT 1 FROM ignored_memories WHERE user_id = ? AND hash = ?').pluck();

  const list = (userId: string) => (rows.all(userId, now()) as Row[]).map(itemOf);
  const candidates = (userId: string) => waiting.all(userId) as MemoryCandidate[];
  const expiryOf = (kind: MemoryKind) => (kind === 'temporary' ? now() + TEMPORARY_MS : null);

  // Searches only the list it is given, so the id of another user's entry fails just like one that
  // doesn't exist.
  function own<T extends { id: string }>(found: T[], id: string, what: string): T {
    const item = found.find((each) => each.id === id);
    if (!item) throw notFound(what);
    return item;
  }
  const ownMemory = (userId: string, id: string) => own(list(userId), id, '这条记忆');
  const ownCandidate = (userId: string, id: string) => own(candidates(userId), id, '这条候选');

  function add(userId: string, content: string, kind = kindOfMemory(content)): MemoryItem {
    // Only the exact text counts as the same. A known memory just gets a new updatedAt and keeps
    // its kind, expiry and place in the list, whatever kind was passed. An expired one is not
    // found here, so its text is stored anew.
    const known = list(userId).find((each) => each.content === content);
    const id = known?.id ?? newId('k');
    if (known) touch.run(now(), id);
    else put.run({ id, userId, content, kind, at: now(), expiresAt: expiryOf(kind) });
    return ownMemory(userId, id);
  }

  return {
    list,
    candidates,
    add,
    rewrite(userId: string, id: string, content: string): MemoryItem {
      const { kind: former } = ownMemory(userId, id);
      // A specific kind survives a rewrite, while a general one is judged again by the new text.
      // The expiry is set afresh too, so a temporary memory gets another 30 days from now.
      const kind = former && former !== 'general' ? former : kindOfMemory(content);
      rewrite.run({ id, content, kind, expiresAt: expiryOf(kind), at: now() });
      return ownMemory(userId, id);
    },
    pin(userId: string, id: string, pinned: boolean): MemoryItem {
      // The lookup runs first, as an argument, and throws before anything is written. Pinning
      // leaves updatedAt alone.
      pin.run(Number(pinned), ownMemory(userId, id).id);
      return ownMemory(userId, id);
    },
    remove: (userId: string, id: string) => void drop.run(ownMemory(userId, id).id),

    /** Whatever is known already, waits already or was ignored before is not offered again. */
    offer(userId: string, { content, kind, confidence }: Omit<MemoryCandidate, 'id'>): MemoryCandidate | null {
      const known = [...list(userId), ...candidates(userId)].some((each) => each.content === content);
      // The hash is of the exact text, so the same thought in other words can be offered again.
      if (known || isIgnored.get(userId, sha256Hex(content))) return null;
      const id = newId('c');
      putCandidate.run(id, userId, content, kind, confidence, now());
      return { id, content, kind, confidence };
    },
    confirm(userId: string, candidateId: string): MemoryItem {
      const { id, content, kind } = ownCandidate(userId, candidateId);
      dropCandidate.run(id);
      // Passes on the kind the candidate was stored with, so it is not guessed again from the
      // text. If the text has become known meanwhile, the existing memory is returned.
      return add(userId, content, kind);
    },
    ignore(userId: string, candidateId: string) {
      const { id, content } = ownCandidate(userId, candidateId);
      dropCandidate.run(id);
      ignore.run(userId, sha256Hex(content));
    },

    /** The few that matter for what is asked: those that share words with it, the pinned ones first. */
    highlights(userId: string, query: string, limit: number): MemoryItem[] {
      const asked = pairsOf(query);
      // A pin weighs as much as one shared pair: a pinned memory sharing one pair scores 2, level
      // with an unpinned one sharing two. A pinned one that shares nothing still scores 1 and
      // passes the filter.
      const relevance = ({ content, pinned }: MemoryItem) =>
        [...pairsOf(content)].filter((pair) => asked.has(pair)).length + (pinned ? 1 : 0);
      // A query that yields no pairs lets everything through, pinned ones first. The sort is
      // stable, so equal scores stay newest first.
      return list(userId)
        .map((item) => ({ item, relevance: relevance(item) }))
        .filter((found) => asked.size === 0 || found.relevance > 0)
        .sort((a, b) => b.relevance - a.relevance)
        .slice(0, limit)
        .map(({ item }) => item);
    },
  };
}
