/*
 * Puts a moment into Chinese words as they are said on the calendar of UTC+8. Moments are epoch
 * milliseconds; ZONE is added first, so that the UTC getters read the local hour and date.
 */
import type { TaskRepeat } from '@/contracts/task';
import { dayOf, weekdayOf, ZONE } from '../schedule/occurrences';

const two = (value: number) => String(value).padStart(2, '0');
const DAYS_FROM_NOW = ['今天', '明天', '后天'];

/** 15:00 */
export function clockText(at: number): string {
  const date = new Date(at + ZONE);
  return `${two(date.getUTCHours())}:${two(date.getUTCMinutes())}`;
}

/** 1月5日 周二 */
export function longDate(at: number): string {
  const date = new Date(at + ZONE);
  return `${date.getUTCMonth() + 1}月${date.getUTCDate()}日 周${'日一二三四五六'[weekdayOf(dayOf(at))]}`;
}

/** 每周三 19:00 */
export function saidRepeat(at: number, repeat: Exclude<TaskRepeat, 'none'>): string {
  // Takes the text of longDate apart again, so its space and its 月 must stay: "1月5日 周二" gives "1",
  // "5日" and "周二".
  const [date, weekday] = longDate(at).split(' ');
  const [month, day] = date.split('月');
  return `${{ daily: '每天', weekly: `每${weekday}`, monthly: `每月${day}`, yearly: `每年${month}月${day}` }[repeat]} ${clockText(at)}`;
}

/** 明天, 1月5日 周二 */
export const saidDay = (at: number, now: number) => DAYS_FROM_NOW[dayOf(at) - dayOf(now)] ?? longDate(at);

/** 明天 15:00 */
export const saidMoment = (at: number, now: number) => `${saidDay(at, now)} ${clockText(at)}`;
