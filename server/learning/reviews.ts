import type { RecallAssessment } from '@/contracts/recall';
import { firstRung, grade, type ReviewProgress } from '@/learning/reviewLadder';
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
    `INSERT INTO review_items (user_id, kind, item_id, stage, due_at, streak, status, created_at)
     VALUES (@userId, @kind, @itemId, @stage, @dueAt, @streak, @status, @at)
     ON CONFLICT DO UPDATE SET stage = excluded.stage, due_at = excluded.due_at, streak = excluded.streak,
       status = excluded.status, version = version + 1`,
  );
  return {
    /** Moves an item by what the user says of their memory; the first time it joins the reviews. `graded` when it moved. */
    assess(userId: string, kind: ReviewKind, itemId: string, assessment: RecallAssessment) {
      const known = find.get(userId, kind, itemId) as ReviewProgress | undefined;
      const item = known ?? { ...firstRung(now()), dueAt: now() };
      const next = grade(item, assessment, now());
      const graded = next !== item;
      if (graded) put.run({ ...next, userId, kind, itemId, at: now() });
      return { dueAt: next.dueAt, graded };
    },
    /** A question answered wrongly waits in the wrong book and comes back in an hour. */
    missed(userId: string, questionId: string, examType: string) {
      const progress: ReviewProgress = firstRung(now());
      miss.run({ ...progress, userId, questionId, examType, at: now() });
    },
    /** Answered rightly it leaves the book; its reviews go on. */
    solved(userId: string, questionId: string) {
      solve.run(userId, questionId);
    },
  };
}
