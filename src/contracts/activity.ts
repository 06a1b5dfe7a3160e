/** Messages in the journal that are new to the user, and plans not done yet. */
export type ActivityCounts = { unreadCount: number; pendingPlanCount: number };
export type ActivityAnswer = ActivityCounts & { serverTime: number };
