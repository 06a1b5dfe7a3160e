import type { Family } from '../family';

/** What waits for somebody: plans to do. Messages of the journal join when the journal is here. */
export default {
  name: 'activity',
  routes(route, { db, now }) {
    const openPlans = db
      .prepare(
        `SELECT count(*) FROM tasks
         WHERE user_id = ? AND done = 0 AND ifnull(category, 'manual_task') IN ('manual_task', 'soft_plan')`,
      )
      .pluck();
    route('GET', '/footprints/activity', ({ userId }) => ({
      items: [],
      nextCursor: null,
      serverTime: now(),
      unreadCount: 0,
      pendingPlanCount: openPlans.get(userId),
    }));
  },
} satisfies Family;
