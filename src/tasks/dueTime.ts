import type { TaskRepeat } from '@/contracts/task';
import { localDayKey } from '@/core/days';

export const REPEAT_OPTIONS: readonly { value: TaskRepeat; label: string }[] = [
  { value: 'none', label: '不重复' },
  { value: 'daily', label: '每天' },
  { value: 'weekly', label: '每周' },
  { value: 'monthly', label: '每月' },
  { value: 'yearly', label: '每年' },
];

/** Empty for a plan that comes only once. */
export const repeatLabel = (repeat: TaskRepeat): string =>
  repeat === 'none' ? '' : (REPEAT_OPTIONS.find(({ value }) => value === repeat)?.label ?? '');

const two = (value: number) => String(value).padStart(2, '0');
const timeText = (date: Date) => `${two(date.getHours())}:${two(date.getMinutes())}`;

/** How due times are written in forms: 2026-07-16 09:00, on the phone's own clock. */
export const fmtDueForInput = (date: Date): string => `${localDayKey(date.getTime())} ${timeText(date)}`;
export const formatDueFull = (ms: number | undefined): string => (ms ? fmtDueForInput(new Date(ms)) : '');
export const formatTimeOnly = (ms: number | undefined): string => (ms ? timeText(new Date(ms)) : '');

/** What the platform may read; it would make the year 2001 of a text that names none. */
const ISO = /^\d{4}-\d{2}-\d{2}T\d{2}:\d{2}/u;
const TYPED = /^(\d{4})-(\d{1,2})-(\d{1,2})(?:[ T](\d{1,2}):(\d{2}))?$/u;

/** A typed due time, or null. Days beyond their month run on into the next one, as on the phone's own calendar. */
export function parseDueInput(text: string): number | null {
  const typed = text.trim();
  const match = TYPED.exec(typed);
  if (match) {
    const [year, month, day, hour, minute] = match.slice(1).map((part) => Number(part ?? 0));
    return new Date(year, month - 1, day, hour, minute).getTime();
  }
  const ms = ISO.test(typed) ? Date.parse(typed) : Number.NaN;
  return Number.isNaN(ms) ? null : ms;
}
