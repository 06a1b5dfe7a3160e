import type { Db } from './database';
import { streaks } from './focus/rules';
import { EVIDENCE_DAY } from './learning/evidence';
import type { Pet } from './pet/care';

const ANSWERS = "FROM learning_evidence WHERE user_id = ? AND source_kind = 'exam_answer'";

/**
 * What outfits, games and achievements are earned with, under the names of `achievements.json`. The pet keeps its own
 * counts as things happen; these are counted from the records of other subjects and written beside them.
 */
export function createCounts(db: Db, now: () => number) {
  const latest = db.prepare('SELECT max(id) FROM learning_evidence WHERE user_id = ?').pluck();
  const answers = db.prepare(`SELECT count(*) FROM (SELECT DISTINCT item_id, ${EVIDENCE_DAY} ${ANSWERS})`).pluck();
  const days = db.prepare(`SELECT DISTINCT ${EVIDENCE_DAY} AS day ${ANSWERS} ORDER BY day`).pluck();

  return function bringIn(userId: string, pet: Pet) {
    const seen = (latest.get(userId) as number | null) ?? 0;
    if (pet.learnedUpTo === seen) return;
    const answered = days.all(userId) as string[];
    pet.learnedUpTo = seen;
    pet.counts.answers = answers.get(userId) as number;
    pet.counts.answerDays = answered.length;
    pet.counts.answerStreak = streaks(answered, now()).longestStreakDays;
  };
}
