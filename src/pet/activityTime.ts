/**
 * Turns the end of an activity into a countdown, as numbers, as display text and as words for a
 * screen reader. Both texts take their parts from the same calculation, so they agree.
 */
const two = (value: number) => String(value).padStart(2, '0');

/** What is left of an activity, in whole seconds that have begun. */
export function activityRemainingParts(endsAtMs: number | null | undefined, nowMs: number) {
  // Rounded up, so 1 ms left still counts as a second and 0 appears only at the end; a past end
  // stays at 0.
  const totalSeconds = endsAtMs ? Math.max(0, Math.ceil((endsAtMs - nowMs) / 1000)) : 0;
  return {
    totalSeconds,
    hours: Math.floor(totalSeconds / 3600),
    minutes: Math.floor((totalSeconds % 3600) / 60),
    seconds: totalSeconds % 60,
  };
}

export function formatActivityRemaining(endsAtMs: number | null | undefined, nowMs: number, compact = false): string {
  if (!endsAtMs) return '';
  const { hours, minutes, seconds } = activityRemainingParts(endsAtMs, nowMs);
  if (hours === 0) return `${minutes}:${two(seconds)}`;
  // For 3661 seconds this gives 1时01分 or 1:01:01.
  return compact ? `${hours}时${two(minutes)}分` : `${hours}:${two(minutes)}:${two(seconds)}`;
}

export function formatActivityRemainingAccessibility(endsAtMs: number | null | undefined, nowMs: number): string {
  if (!endsAtMs) return '没有倒计时';
  const { hours, minutes, seconds } = activityRemainingParts(endsAtMs, nowMs);
  // Empty hours and minutes drop out, but seconds stay even at 0.
  return ['剩余', hours > 0 && `${hours} 小时`, minutes > 0 && `${minutes} 分钟`, `${seconds} 秒`]
    .filter(Boolean)
    .join(' ');
}
