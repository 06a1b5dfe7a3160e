/*
 * Judges how well a user knows each subject from the evidence rows in the database; nothing is
 * stored. One query sums up the rows per subject, and `masteryOf` turns each sum into score,
 * status, confidence and progress. `of` gives a lookup for ranking, `states` the full records for
 * the subjects of one program. Evidence is matched to nodes by subject name, not by node id.
 */
import type { MasteryState } from '@/contracts/learning/mastery';
import type { Db } from '../database';
import type { KnowledgeNode } from './programs';

export const MASTERY_MODEL = 'evidence-rules-1';

type Row = {
  subject: string;
  count: number;
  first: number;
  last: number;
  positive: number;
  negative: number;
  neutral: number;
  recent: number;
  recentPoints: number;
  questionAnswers: number;
  memoryReviews: number;
  knowledgePractices: number;
};

/** How well a subject is known, by what was answered, recalled and practised in it. Without evidence there is no score. */
export type Mastery = Pick<MasteryState, 'status' | 'score' | 'confidence' | 'evidenceCount' | 'stale'> & {
  lastEvidenceAt: number | null;
  /** From 0 to 100: the score, as far as there is evidence for it. */
  progress: number;
};

const DAY = 24 * 60 * 60_000;
/** The score is that of the latest results, so that it can rise and fall. */
const RECENT = 30;
const STALE_AFTER = 21 * DAY;
/** Fewer results call nobody weak. */
const FEWEST_TO_JUDGE = 3;
/**
 * Full progress and the status `stable` need this many results; full confidence needs twice as
 * many.
 */
const ENOUGH = 10;

const NONE: Mastery = {
  status: 'no_evidence',
  score: null,
  confidence: 0,
  evidenceCount: 0,
  stale: false,
  lastEvidenceAt: null,
  progress: 0,
};

/**
 * Two wrong answers out of two are still `learning`, a third makes it `weak`. A score of 100 from
 * nine results is `learning` too; from ten on, 80 is enough for `stable`.
 */
function statusOf(score: number, count: number): Mastery['status'] {
  if (count >= FEWEST_TO_JUDGE && score < 60) return 'weak';
  return count >= ENOUGH && score >= 80 ? 'stable' : 'learning';
}

/**
 * In SQLite a comparison yields 1 or 0, so this can be summed and multiplied in the query.
 */
const RIGHT = "outcome IN ('correct', 'remembered', 'consolidated')";

export function createMastery(db: Db, now: () => number) {
  // `place` numbers a subject's results from the newest, which is 1, by id rather than by time. A
  // right result among the latest earns one point, a fuzzy one half a point, and older ones none,
  // though they still count as evidence.
  const bySubject = db.prepare(
    `SELECT subject, count(*) AS count, min(occurred_at) AS first, max(occurred_at) AS last,
       sum(${RIGHT}) AS positive, sum(outcome = 'fuzzy') AS neutral,
       sum(NOT ${RIGHT} AND outcome <> 'fuzzy') AS negative,
       sum(place <= ${RECENT}) AS recent,
       sum((place <= ${RECENT}) * (${RIGHT} + 0.5 * (outcome = 'fuzzy'))) AS recentPoints,
       sum(type = 'question_answered') AS questionAnswers, sum(type = 'memory_reviewed') AS memoryReviews,
       sum(type = 'knowledge_node_practiced') AS knowledgePractices
     FROM (SELECT *, row_number() OVER (PARTITION BY subject ORDER BY id DESC) AS place
       FROM learning_evidence WHERE user_id = ? AND subject IS NOT NULL)
     GROUP BY subject`,
  );
  const latest = db
    .prepare('SELECT id FROM learning_evidence WHERE user_id = ? AND subject = ? ORDER BY id DESC LIMIT 3')
    .pluck();

  const rowsOf = (userId: string) => bySubject.all(userId) as Row[];

  // A row exists only for a subject with evidence, so `recent` is at least 1 and the division
  // holds. With 5 results, 3 right and 2 fuzzy, the points are 4, the score 80, the confidence
  // 0.25 and the progress 40.
  function masteryOf(row: Row): Mastery {
    const { count: evidenceCount, last } = row;
    const score = Math.round((100 * row.recentPoints) / row.recent);
    return {
      status: statusOf(score, evidenceCount),
      score,
      confidence: Math.min(1, evidenceCount / (2 * ENOUGH)),
      evidenceCount,
      stale: now() - last > STALE_AFTER,
      lastEvidenceAt: last,
      progress: Math.round(score * Math.min(1, evidenceCount / ENOUGH)),
    };
  }

  return {
    /** Looks up how well each subject is known. */
    of(userId: string): (node: KnowledgeNode) => Mastery {
      // Reads everything once, so the returned function can be called for many nodes without
      // another query. It does not see evidence added later.
      const known = new Map(rowsOf(userId).map((row) => [row.subject, masteryOf(row)]));
      return ({ name }) => known.get(name) ?? NONE;
    },
    /** The subjects there is evidence for. */
    states(userId: string, programId: string, domainId: string, nodes: readonly KnowledgeNode[]): MasteryState[] {
      return rowsOf(userId).flatMap((row) => {
        const node = nodes.find(({ name }) => name === row.subject);
        // Evidence in a subject outside the given nodes is left out.
        if (!node) return [];
        const { status, score, confidence, evidenceCount, stale } = masteryOf(row);
        const { positive, negative, neutral, questionAnswers, memoryReviews, knowledgePractices } = row;
        return {
          knowledgeNodeId: node.id,
          domainId,
          programId,
          status,
          score,
          confidence,
          evidenceCount,
          firstEvidenceAt: row.first,
          lastEvidenceAt: row.last,
          stale,
          modelVersion: MASTERY_MODEL,
          evidence: {
            positive,
            negative,
            neutral,
            questionAnswers,
            memoryReviews,
            knowledgePractices,
            medicalNoteReviews: 0,
          },
        };
      });
    },
    latestEvents: (userId: string, { name }: KnowledgeNode) => latest.all(userId, name).map(String),
  };
}
