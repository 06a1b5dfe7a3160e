import type { NotificationTrigger } from './notifications.types';

/** When a trigger set at `since` next fires after `now`; null when it never does again. */
export function nextFireTime(trigger: NotificationTrigger, since: number, now: number): number | null {
  if (trigger.kind === 'now') return null;
  if (trigger.kind === 'after' || trigger.kind === 'at') {
    const time = trigger.kind === 'at' ? trigger.time : since + trigger.seconds * 1000;
    return time > now ? time : null;
  }
  const next = new Date(now);
  next.setHours(trigger.hour, trigger.minute, 0, 0);
  const wanted = (date: Date) => trigger.kind === 'daily' || date.getDay() === trigger.weekday - 1;
  while (next.getTime() <= now || !wanted(next)) next.setDate(next.getDate() + 1);
  return next.getTime();
}
