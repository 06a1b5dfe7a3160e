import { isRecord } from '@/core/text';

/** How often a missed plan is reminded of again. */
export type ReminderIntensity = 'single' | 'gentle' | 'persist';

export type ReminderPrefs = {
  quietEnabled: boolean;
  /** On the phone's own clock, HH:MM or H:MM. A reminder between the two moves to the end. */
  quietStart: string;
  quietEnd: string;
  intensity: ReminderIntensity;
};

/** Stands in for the account's own record until that is known. */
export const DEFAULT_REMINDER_PREFS: ReminderPrefs = {
  quietEnabled: true,
  quietStart: '22:00',
  quietEnd: '08:00',
  intensity: 'single',
};

const INTENSITIES: readonly unknown[] = ['single', 'gentle', 'persist'] satisfies ReminderIntensity[];

/** Reminders are planned from it before anybody has seen it, so whatever is not understood counts as absent. */
export function readReminderPrefs(value: unknown): ReminderPrefs | null {
  if (!isRecord(value)) return null;
  const { quietEnabled, quietStart, quietEnd, intensity } = value;
  if (typeof quietEnabled !== 'boolean' || typeof quietStart !== 'string' || typeof quietEnd !== 'string') return null;
  return INTENSITIES.includes(intensity)
    ? { quietEnabled, quietStart, quietEnd, intensity: intensity as ReminderIntensity }
    : null;
}
