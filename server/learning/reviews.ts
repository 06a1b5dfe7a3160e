import type { RecallAssessment } from '@/contracts/recall';
import { cnDayKey } from '@/core/days';
import { firstRung, grade, mastered, type ReviewProgress } from '@/learning/reviewLadder';
import type { Db } from '../database';

export type ReviewKind = 'wrong_question' | 'word_card' | 'memory_card' | 'knowledge_card';

/**
 * Everything that comes back to be reviewed. Archived items rest until they are restored; trashed ones are gone for good
 * after `purge_after`. `version` rises with every change, so that a list on a phone can tell that it is old.
 */
export const reviewTables = `CREATE TABLE review_items (
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    kind TEXT NOT NULL,
    item_id TEXT NOT NULL,
    stage INTEGER NOT NULL,
    due_at INTEGER NOT NULL,
    streak INTEGER NOT NULL,
    status TEXT NOT NULL,
    in_wrong_book INTEGER NOT NULL DEFAULT 0,
    exam_type TEXT,
    lifecycle TEXT NOT NULL DEFAULT 'active',
    purge_after INTEGER,
    version INTEGER NOT NULL DEFAULT 1,
    created_at INTEGER NOT NULL,
    PRIMARY KEY (user_id, kind, item_id)
  ) WITHOUT ROWID;
  CREATE INDEX review_items_by_time ON review_items (user_id, lifecycle, due_at);`;

/** A deck that is archived or deleted takes its cards along; they keep their own state. */
export const reviewDeckTables = `ALTER TABLE review_items ADD COLUMN deck_id TEXT;
  CREATE INDEX review_items_by_deck ON review_items (user_id, deck_id);
  CREATE TABLE put_away_decks (
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    deck_id TEXT NOT NULL,
    lifecycle TEXT NOT NULL,
    purge_after INTEGER,
    PRIMARY KEY (user_id, deck_id)
  ) WITHOUT ROWID;`;

export const DECK_IN_USE = `NOT EXISTS (SELECT 1 FROM put_away_decks AS away
  WHERE away.user_id = review_items.user_id AND away.deck_id = review_items.deck_id)`;
/** What comes back by itself. Every list and every count of reviews goes by it, so they agree. */
export const IN_REVIEW = `lifecycle = 'active' AND ${DECK_IN_USE}`;
/** How often a question was got wrong, in practice or in a review. */
export const WRONG_COUNT = `(SELECT count(*) FROM learning_evidence AS answers WHERE answers.user_id = review_items.user_id
  AND answers.item_id = review_items.item_id AND outcome IN ('incorrect', 'forgotten'))`;

const DAY = 24 * 60 * 60_000;
/** How long something deleted can be restored. */
export const TRASH_MS = 30 * DAY;

export type ItemAction = 'archive' | 'trash' | 'restore' | 'purge';
type Item = { kind: ReviewKind; id: string };
/** `at` when it was earlier than now. */
type Assessing = { deckId?: string; at?: number };

export function createReviews(db: Db, now: () => number) {
  // Who has archived a question doesn't want to be asked again; a deleted one was a matter of its former mistakes.
  const miss = db.prepare(
    `INSERT INTO review_items (user_id, kind, item_id, stage, due_at, streak, status, in_wrong_book, exam_type, created_at)
     VALUES (@userId, 'wrong_question', @questionId, @stage, @dueAt, @streak, @status, 1, @examType, @at)
     ON CONFLICT DO UPDATE SET stage = excluded.stage, due_at = excluded.due_at, streak = excluded.streak,
       status = excluded.status, in_wrong_book = 1, exam_type = excluded.exam_type, version = version + 1,
       lifecycle = iif(lifecycle = 'archived', 'archived', 'active'), purge_after = NULL`,
  );
  const solve = db.prepare(
    `UPDATE review_items SET in_wrong_book = 0, version = version + 1
     WHERE user_id = ? AND kind = 'wrong_question' AND item_id = ? AND in_wrong_book = 1`,
  );
  const find = db.prepare(
    'SELECT stage, due_at AS dueAt, streak, status FROM review_items WHERE user_id = ? AND kind = ? AND item_id = ?',
  );
  const put = db.prepare(
    `INSERT INTO review_items (user_id, kind, item_id, stage, due_at, streak, status, deck_id, created_at)
     VALUES (@userId, @kind, @id, @stage, @dueAt, @streak, @status, @deckId, @at)
     ON CONFLICT DO UPDATE SET stage = excluded.stage, due_at = excluded.due_at, streak = excluded.streak,
       status = excluded.status, deck_id = coalesce(excluded.deck_id, deck_id), version = version + 1,
       in_wrong_book = iif(excluded.status = 'mastered', 0, in_wrong_book)`,
  );
  const defer = db.prepare(
    `UPDATE review_items SET due_at = @until, version = version + 1
     WHERE user_id = @userId AND kind = @kind AND item_id = @id AND due_at < @until`,
  );
  const move = db.prepare(
    `UPDATE review_items SET lifecycle = @lifecycle, purge_after = @purgeAfter, version = version + 1
     WHERE user_id = @userId AND kind = @kind AND item_id = @id AND lifecycle <> @lifecycle`,
  );
  const purge = db.prepare(
    `DELETE FROM review_items WHERE user_id = ? AND kind = ? AND item_id = ? AND lifecycle = 'recently_deleted'`,
  );
  const waiting = db.prepare(
    `SELECT kind, stage, status, count(*) AS count, sum(due_at <= ?) AS due FROM review_items
     WHERE user_id = ? AND ${IN_REVIEW} GROUP BY kind, stage, status`,
  );

  const progressOf = (userId: string, { kind, id }: Item) => find.get(userId, kind, id) as ReviewProgress | undefined;
  const keep = (userId: string, item: Item, progress: ReviewProgress, deckId?: string) =>
    put.run({ ...progress, ...item, userId, deckId: deckId ?? null, at: now() });
  const beginning = (at: number): ReviewProgress => ({ ...firstRung(at), dueAt: at });

  return {
    /** Moves an item by what the user says of their memory; the first time it joins the reviews. `graded` when it moved. */
    assess(userId: string, item: Item, assessment: RecallAssessment, { deckId, at = now() }: Assessing = {}) {
      const before = progressOf(userId, item) ?? beginning(at);
      const progress = grade(before, assessment, at);
      const graded = progress !== before;
      if (graded) keep(userId, item, progress, deckId);
      return { ...progress, graded };
    },
    /** The user is sure of it. `graded` when it was due, as this stands for a review then. */
    master(userId: string, item: Item) {
      const before = progressOf(userId, item);
      const due = before !== undefined && before.dueAt <= now();
      if (due || before?.status !== 'mastered') keep(userId, item, mastered(now()));
      return { graded: due };
    },
    isKnown: (userId: string, item: Item) => progressOf(userId, item) !== undefined,
    /** New content that waits from now on. */
    join: (userId: string, item: Item, deckId: string) => keep(userId, item, beginning(now()), deckId),
    /** A question answered wrongly waits in the wrong book and comes back in an hour. */
    missed(userId: string, questionId: string, examType: string) {
      const progress: ReviewProgress = firstRung(now());
      miss.run({ ...progress, userId, questionId, examType, at: now() });
    },
    /** Answered rightly it leaves the book; its reviews go on. */
    solved(userId: string, questionId: string) {
      solve.run(userId, questionId);
    },
    /** Until midnight in China; what comes later anyway stays. True when it moved. */
    defer(userId: string, item: Item): boolean {
      const until = Date.parse(`${cnDayKey(now() + DAY)}T00:00:00+08:00`);
      return defer.run({ ...item, userId, until }).changes > 0;
    },
    /** Archives, deletes or brings back, with the progress that it had. True when that changed something. */
    act(userId: string, { kind, id }: Item, action: ItemAction): boolean {
      if (action === 'purge') return purge.run(userId, kind, id).changes > 0;
      const lifecycle = { archive: 'archived', trash: 'recently_deleted', restore: 'active' }[action];
      const purgeAfter = action === 'trash' ? now() + TRASH_MS : null;
      return move.run({ userId, kind, id, lifecycle, purgeAfter }).changes > 0;
    },
    /** How many items wait on each rung, and how many of them are due. */
    waiting: (userId: string) =>
      waiting.all(now(), userId) as {
        kind: ReviewKind;
        stage: number;
        status: ReviewProgress['status'];
        count: number;
        due: number;
      }[],
  };
}

type Waiting = ReturnType<ReturnType<typeof createReviews>['waiting']>;
/** Sums up what waits, of one kind or of all. */
export const dueIn = (waiting: Waiting, kind?: ReviewKind) =>
  waiting.reduce((sum, row) => sum + (kind === undefined || row.kind === kind ? row.due : 0), 0);
