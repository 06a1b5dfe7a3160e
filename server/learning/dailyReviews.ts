/*
 * Counts a user's due wrong questions, due memory cards and weak tree nodes, and offers each count
 * as a daily task of its own category. All of it runs in one transaction, so an error leaves none
 * of the offers changed.
 */
import type { Db } from '../database';
import { createTasks } from '../tasks';
import { createReviews, dueIn } from './reviews';
import { createTrees } from './trees';

/** Puts what waits for a review today into somebody's plans, and keeps it up to date there. */
export function createDailyReviews(db: Db, now: () => number) {
  const reviews = createReviews(db, now);
  const trees = createTrees(db, now);
  const tasks = createTasks(db, now);
  return db.transaction((userId: string) => {
    // An offer is made at 0 as well, with null in place of a description.
    const offer = (category: string, count: number, description: string) =>
      tasks.offerDaily(userId, category, count > 0 ? { category, description } : null);
    const waiting = reviews.waiting(userId);
    const wrong = dueIn(waiting, 'wrong_question');
    const cards = dueIn(waiting, 'memory_card');
    const nodes = trees.weakNodes(userId).length;
    offer('wrong_question_review', wrong, `今日错题复习：${wrong} 道`);
    offer('memory_cards_ready', cards, `今天到期的记忆卡：${cards} 张`);
    offer('study_review', nodes, `知识树待巩固：${nodes} 个`);
  });
}
