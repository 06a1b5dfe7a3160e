/** Whether the coach knows enough of the user's goal to give advice, and why not. */
export const AI_COACH_CONTEXT_STATES = [
  'ready',
  'no_active_goal',
  'no_primary_goal',
  'unsupported_goal',
  'invalid_goal',
  'goal_expired',
  'no_candidates',
  'mastery_projection_stale',
] as const;
