export type FocusStatsActiveSession = {
  sessionId?: string | null;
  /** Server clock, as are the times below. */
  startedAt: number;
  /** Nothing or zero for a stopwatch. */
  plannedMinutes?: number | null;
  serverNow: number;
};

export type FocusStatsResponse = { activeSession?: FocusStatsActiveSession | null };
