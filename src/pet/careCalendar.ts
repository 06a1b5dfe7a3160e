import { cnDayKey } from '@/core/days';

const DAY = 24 * 60 * 60 * 1000;
/** What the first, second, … day together in a week adds to the bond. */
export const WEEKLY_DAY_POINTS: readonly number[] = Object.freeze([5, 4, 3, 2, 1, 1, 1]);

/** The day to which care counts, wherever the phone is. */
export const chinaCareDayKey = cnDayKey;

/** The care week, named by its Monday. */
export function chinaCareWeekKey(ms = Date.now()): string {
  const sinceMonday = (new Date(chinaCareDayKey(ms)).getUTCDay() + 6) % 7;
  return chinaCareDayKey(ms - sinceMonday * DAY);
}

const wholeCount = (value: unknown) => Math.max(0, Math.floor(Number(value) || 0));

function dayPoints(table: unknown): number[] {
  const points = Array.isArray(table) ? table.map(wholeCount).filter(Number.isFinite) : [];
  return points.length > 0 ? points : [...WEEKLY_DAY_POINTS];
}

const sum = (points: readonly number[]) => points.reduce((total, value) => total + value, 0);

export type AffectionDayProgress = {
  activeDays: number;
  weekDays: number;
  weeklyDayPoints: number[];
  weeklyMaxPoints: number;
  weekPointsEarned: number;
  weekPointsRemaining: number;
  /** What the next counted day brings; 0 once the week is full. */
  nextDayPoints: number;
  countedToday: boolean;
  ruleText: string;
};

/** How far the bond has grown this week. What the pet record says of an earlier week no longer counts. */
export function resolveAffectionDayProgress({
  activeDays,
  weekDays,
  weekStart,
  weeklyDayPoints,
  activityDate,
  now = Date.now(),
}: {
  activeDays?: unknown;
  weekDays?: unknown;
  weekStart?: string | null;
  weeklyDayPoints?: unknown;
  activityDate?: string | null;
  now?: number;
}): AffectionDayProgress {
  const points = dayPoints(weeklyDayPoints);
  const thisWeek = weekStart === undefined || weekStart === chinaCareWeekKey(now);
  const counted = thisWeek ? Math.min(wholeCount(weekDays), points.length) : 0;
  const most = sum(points);
  const earned = sum(points.slice(0, counted));
  const steps = points.map((value) => `+${value}`).join('、');
  return {
    activeDays: wholeCount(activeDays),
    weekDays: counted,
    weeklyDayPoints: points,
    weeklyMaxPoints: most,
    weekPointsEarned: earned,
    weekPointsRemaining: most - earned,
    nextDayPoints: points[counted] ?? 0,
    countedToday: activityDate === chinaCareDayKey(now),
    ruleText: `一周内每天首次有效互动依次获得 ${steps} 点；每周一重新计算，最多 +${most} 点。`,
  };
}
