/*
 * Holds the arithmetic of focus sessions: time limits, the worth of an ended session, levels and
 * day streaks. The functions keep no state and take the moment as an argument, so the same input
 * gives the same result.
 */
import { cnDayKey } from '@/core/days';

const DAY = 24 * 60 * 60_000;
const GRACE_MS = 120_000;
const STOPWATCH_CAP_SECONDS = 14_400;
const COMPLETE_SECONDS = 300;

export type Timer = { timerKind: 'countdown' | 'stopwatch'; durationSeconds: number | null };
export type Outcome = 'finish' | 'give_up' | 'interrupt';
export type ResultKind = 'completed' | 'short_session' | 'given_up' | 'interrupted' | 'stale';

/** When a session may be finished, and when it is too late to count. */
export function boundaries(startedAt: number, { timerKind, durationSeconds }: Timer) {
  // A 1500-second countdown from 0 ends at 1,500,000 ms and stops counting after 1,620,000. A
  // stopwatch has no deadline, just the cap.
  const deadlineAt = timerKind === 'countdown' ? startedAt + 1000 * (durationSeconds ?? 0) : null;
  return { deadlineAt, hardCapAt: (deadlineAt ?? startedAt + STOPWATCH_CAP_SECONDS * 1000) + GRACE_MS };
}

const NOTHING = { coins: 0, exp: 0, momentumDelta: 0 };

/** What a session that ends now is worth. */
export function judge(startedAt: number, settledAt: number, timer: Timer, outcome: Outcome) {
  const stale = settledAt > boundaries(startedAt, timer).hardCapAt;
  const cap = timer.durationSeconds ?? STOPWATCH_CAP_SECONDS;
  // The grace time adds no focus time: a 1500-second countdown settled after 1560 seconds still
  // counts 1500.
  const actualSeconds = stale ? 0 : Math.min(cap, Math.floor((settledAt - startedAt) / 1000));
  const done = (resultKind: ResultKind, reward = NOTHING) => ({ resultKind, actualSeconds, reward });
  if (stale) return done('stale');
  if (outcome === 'interrupt') return done('interrupted');
  if (outcome === 'give_up') return done('given_up', { ...NOTHING, momentumDelta: -5 });
  if (actualSeconds < COMPLETE_SECONDS) return done('short_session');
  // For 2830 seconds: 47 minutes, 23 coins, 47 exp and 2 + 4 = 6 momentum.
  const minutes = Math.floor(actualSeconds / 60);
  const momentumDelta = Math.min(10, 2 + Math.floor(minutes / 10));
  return done('completed', { coins: Math.floor(minutes / 2), exp: minutes, momentumDelta });
}

const LEVELS = [
  [0, '静心新芽'],
  [60, '初入节奏'],
  [180, '渐入佳境'],
  [400, '稳定同行'],
  [800, '专注日常'],
  [1_500, '深潜者'],
  [2_600, '长夜灯火'],
  [4_200, '心流航行'],
  [6_500, '静水流深'],
  [10_000, '山海同频'],
] as const;

export function levelOf(minutes: number) {
  // Counts the thresholds reached, so `LEVELS` must ascend from 0. With 200 minutes that is level
  // 3, and the next begins at 400; the last level gives null.
  const level = LEVELS.filter(([from]) => minutes >= from).length;
  return { level, levelTitle: LEVELS[level - 1][1], nextLevelAtMinutes: LEVELS[level]?.[0] ?? null };
}

/** Days in a row, given the distinct days in ascending order. Today still counts as open. */
export function streaks(days: readonly string[], now: number) {
  let longestStreakDays = 0;
  let run = 0;
  let previous = '';
  for (const day of days) {
    // A repeated day would reset the run to 1.
    run = previous && Date.parse(day) - Date.parse(previous) === DAY ? run + 1 : 1;
    longestStreakDays = Math.max(longestStreakDays, run);
    previous = day;
  }
  const running = previous === cnDayKey(now) || previous === cnDayKey(now - DAY);
  return { currentStreakDays: running ? run : 0, longestStreakDays };
}
