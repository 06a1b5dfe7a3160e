import type { MasteryEvidenceEvent } from '@/contracts/learning/mastery';
import type { PracticeAnswerSyncInput } from '@/contracts/practiceAnswer';
import type { Db } from '../database';

export const evidenceTables = `CREATE TABLE learning_evidence (
    id INTEGER PRIMARY KEY,
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    type TEXT NOT NULL,
    outcome TEXT NOT NULL,
    source_kind TEXT NOT NULL,
    item_id TEXT NOT NULL,
    exam_type TEXT,
    subject TEXT,
    confidence TEXT,
    recommendation_id TEXT,
    phase TEXT,
    occurred_at INTEGER NOT NULL,
    request_id TEXT,
    request_hash TEXT,
    reply TEXT,
    UNIQUE (user_id, request_id)
  );
  CREATE INDEX learning_evidence_by_time ON learning_evidence (user_id, occurred_at);
  CREATE INDEX learning_evidence_by_item ON learning_evidence (user_id, item_id);`;

/** The day of a row in UTC+8. */
export const EVIDENCE_DAY = "strftime('%Y-%m-%d', occurred_at / 1000 + 8 * 3600, 'unixepoch')";

export type Evidence = Pick<MasteryEvidenceEvent, 'type' | 'outcome' | 'sourceKind'> & {
  itemId: string;
  examType?: string;
  subject?: string;
  confidence?: PracticeAnswerSyncInput['answerConfidence'];
  recommendationId?: string;
  phase?: PracticeAnswerSyncInput['learningPhase'];
  /** When it was done, if that was earlier than now. */
  at?: number;
  /** For writes that may be repeated after weeks, when their receipt is long gone. */
  request?: { id: string; hash: string; reply: unknown };
};

/**
 * What somebody has done to learn, one row for each answer, review and practice. Statistics, streaks, mastery and plans
 * are counted from these rows, so nothing that the user deletes elsewhere takes one away.
 */
export function createEvidence(db: Db, now: () => number) {
  const insert = db.prepare(
    `INSERT INTO learning_evidence (user_id, type, outcome, source_kind, item_id, exam_type, subject, confidence,
       recommendation_id, phase, occurred_at, request_id, request_hash, reply)
     VALUES (@userId, @type, @outcome, @sourceKind, @itemId, @examType, @subject, @confidence,
       @recommendationId, @phase, @at, @requestId, @requestHash, @reply)`,
  );
  const byRequest = db.prepare(
    'SELECT request_hash AS hash, reply FROM learning_evidence WHERE user_id = ? AND request_id = ?',
  );
  const answered = db
    .prepare(`SELECT 1 FROM learning_evidence WHERE user_id = ? AND item_id = ? AND source_kind = 'exam_answer'`)
    .pluck();
  const answers = db
    .prepare(
      `SELECT outcome FROM learning_evidence WHERE user_id = ? AND source_kind = 'exam_answer'
       ORDER BY occurred_at DESC, id DESC`,
    )
    .pluck();

  return {
    add(userId: string, { request, ...evidence }: Evidence) {
      insert.run({
        examType: null,
        subject: null,
        confidence: null,
        recommendationId: null,
        phase: null,
        at: now(),
        ...evidence,
        userId,
        requestId: request?.id ?? null,
        requestHash: request?.hash ?? null,
        reply: request ? JSON.stringify(request.reply) : null,
      });
    },
    /** What a request was answered when it came first. */
    replyTo(userId: string, requestId: string): { hash: string; reply: unknown } | undefined {
      const row = byRequest.get(userId, requestId) as { hash: string; reply: string } | undefined;
      return row && { hash: row.hash, reply: JSON.parse(row.reply) };
    },
    hasAnswered: (userId: string, questionId: string) => answered.get(userId, questionId) !== undefined,
    /** How many questions in a row were answered rightly. */
    rightInARow(userId: string): number {
      let count = 0;
      for (const outcome of answers.iterate(userId)) {
        if (outcome !== 'correct') break;
        count++;
      }
      return count;
    },
  };
}
