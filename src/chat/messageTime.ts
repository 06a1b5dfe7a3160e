import { localDayKey, shiftDayKey, timeLabel } from '@/core/days';

/** A longer pause between two messages is marked with the time. */
export const TIME_GAP_MS = 300_000;

/** 今天 09:05, 昨天 23:59, 2026-03-04 08:00 */
export function formatTime(ms: number): string {
  const day = localDayKey(ms);
  const today = localDayKey();
  const name = day === today ? '今天' : day === shiftDayKey(today, -1) ? '昨天' : day;
  return `${name} ${timeLabel(ms)}`;
}
