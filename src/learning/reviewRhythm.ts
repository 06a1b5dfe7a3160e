/*
 * Turns counts per review stage into the columns of a bar chart, one for each rung of
 * `INTERVAL_HOURS`. Stages and counts come in as unknown values, so `whole` makes integers of them
 * before they are summed by rung. The heights are then scaled to the largest sum.
 */
import { INTERVAL_HOURS } from './reviewLadder';

export const RHYTHM_BAR_MAX_HEIGHT = 68;
export const RHYTHM_BAR_MIN_HEIGHT = 6;
export const RHYTHM_LONG_INTERVAL_HOURS = 360;

export type ReviewStageCount = { stage: unknown; count: unknown };
export type ReviewRhythmColumn = {
  stage: number;
  label: string;
  count: number;
  barHeight: number;
  longInterval: boolean;
  accessibilityLabel: string;
};
export type ReviewRhythmChart = { columns: ReviewRhythmColumn[]; total: number; maxCount: number };

const whole = (value: unknown) => {
  // Other types, such as true or null, read as 0 instead of being converted; fractions are cut, so
  // 3.7 becomes 3.
  const read = typeof value === 'number' || (typeof value === 'string' && value.trim()) ? Number(value) : Number.NaN;
  return Number.isFinite(read) ? Math.trunc(read) : 0;
};
export const toCount = (value: unknown) => Math.max(0, whole(value));
export const stageLabel = (hours: number) => (hours % 24 === 0 ? `${hours / 24}天` : `${hours}小时`);

/** How many things stand on each rung of the ladder, as bars. */
export function buildReviewRhythmChart(stages: readonly ReviewStageCount[] | null | undefined): ReviewRhythmChart {
  const counts = INTERVAL_HOURS.map(() => 0);
  for (const { stage, count } of stages ?? []) {
    // A stage off the ladder goes to its nearest end, 9 to rung 6 and -2 to rung 0, and an
    // unreadable one to rung 0.
    counts[Math.min(counts.length - 1, Math.max(0, whole(stage)))] += toCount(count);
  }
  const maxCount = Math.max(...counts);
  const columns = counts.map((count, stage) => {
    const label = stageLabel(INTERVAL_HOURS[stage]);
    // Without any counts this is 0 / 0 and so NaN, but then each height takes the branch for 0
    // below.
    const share = (RHYTHM_BAR_MAX_HEIGHT - RHYTHM_BAR_MIN_HEIGHT) * (count / maxCount);
    return {
      stage,
      label,
      count,
      barHeight: count === 0 ? 0 : Math.round(RHYTHM_BAR_MIN_HEIGHT + share),
      longInterval: INTERVAL_HOURS[stage] >= RHYTHM_LONG_INTERVAL_HOURS,
      accessibilityLabel: `间隔${label}这一档，${count} 项`,
    };
  });
  return { columns, total: counts.reduce((sum, count) => sum + count, 0), maxCount };
}
