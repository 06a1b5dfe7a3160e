/*
 * Gathers what the pet can say about one user's studies. createFacts prepares its queries once,
 * and the function it returns runs them for a user at the time of the call, with the daily figures
 * counted from midnight in China. Zero and absence both end up as null, so a reader of Facts can
 * skip a value with one check but cannot tell the two apart. openPlans stands outside so that the
 * plan lookup filters and orders plans in the same way.
 */
import type { Task } from '@/contracts/task';
import { cnDayKey } from '@/core/days';
import type { Db } from '../database';
import { createPets } from '../pet/record';
import { createTasks } from '../tasks';

const DAY = 24 * 60 * 60_000;
/** How far back mistakes count for the subject that needs care. */
const LATELY = 14 * DAY;

/** Open plans, the next one first; those without a time follow. */
export const openPlans = (tasks: readonly Task[]) =>
  tasks
    .filter(({ done, category }) => !done && category !== 'holiday' && !category?.startsWith('admin_'))
    .sort((a, b) => (a.dueAt ?? Number.POSITIVE_INFINITY) - (b.dueAt ?? Number.POSITIVE_INFINITY) || 0);

/** What the pet can tell of somebody's records. A value that would say nothing is null. */
export function createFacts(db: Db, now: () => number) {
  const tasks = createTasks(db, now);
  const pets = createPets(db, now);
  // A sum over no rows is NULL in SQLite, so coalesce is needed for right to be a number on a day
  // without answers.
  const answered = db.prepare(
    `SELECT count(*) AS answers, coalesce(sum(outcome = 'correct'), 0) AS right FROM learning_evidence
     WHERE user_id = ? AND source_kind = 'exam_answer' AND occurred_at >= ?`,
  );
  const number = (sql: string) => {
    const query = db.prepare(sql).pluck();
    return (...values: unknown[]) => (query.get(...values) as number | null) ?? 0;
  };
  // The division stands inside the sum: with whole seconds stored, two sessions of 90 seconds make
  // 2 minutes, not 3.
  const focused = number(
    `SELECT sum(actual_seconds / 60) FROM focus_sessions
     WHERE user_id = ? AND result_kind = 'completed' AND settled_at >= ?`,
  );
  const words = number(
    `SELECT count(DISTINCT item_id) FROM learning_evidence
     WHERE user_id = @userId AND source_kind = 'memory_card_review' AND occurred_at >= @since
       AND item_id IN (SELECT item_id FROM review_items WHERE user_id = @userId AND kind = 'word_card')`,
  );
  const done = number('SELECT count(*) FROM tasks WHERE user_id = ? AND done = 1 AND done_at >= ?');
  const due = number(
    `SELECT count(*) FROM review_items
     WHERE user_id = ? AND kind = 'wrong_question' AND lifecycle = 'active' AND due_at <= ?`,
  );
  // Eight hours are added before the date is cut off, so an answer at 17:00 UTC on 1 January
  // counts for 2 January, as it does in China.
  const studyDays = number(
    `SELECT count(DISTINCT strftime('%Y-%m-%d', occurred_at / 1000 + 8 * 3600, 'unixepoch'))
     FROM learning_evidence WHERE user_id = ?`,
  );
  const weakest = db
    .prepare(
      `SELECT subject FROM learning_evidence
       WHERE user_id = ? AND outcome = 'incorrect' AND subject IS NOT NULL AND occurred_at >= ?
       GROUP BY subject ORDER BY count(*) DESC, max(occurred_at) DESC LIMIT 1`,
    )
    .pluck();

  return function factsOf(userId: string) {
    const midnight = Date.parse(`${cnDayKey(now())}T00:00:00+08:00`);
    // Without answers the accuracy below is 0 / 0, and NaN turns into null. An accuracy of 0 turns
    // into null too, so whoever shows it has to look at answers first.
    const { answers, right } = answered.get(userId, midnight) as { answers: number; right: number };
    const plans = openPlans(tasks.list(userId));
    return {
      pet: pets.change(userId).name,
      answers: answers || null,
      accuracy: Math.round((right / answers) * 100) || null,
      focusMinutes: focused(userId, midnight) || null,
      words: words({ userId, since: midnight }) || null,
      plansDone: done(userId, midnight) || null,
      plansLeft: plans.length || null,
      plan: plans[0]?.description ?? null,
      due: due(userId, now()) || null,
      subject: (weakest.get(userId, now() - LATELY) as string | undefined) ?? null,
      studyDays: studyDays(userId) || null,
    };
  };
}
export type Facts = ReturnType<ReturnType<typeof createFacts>>;
