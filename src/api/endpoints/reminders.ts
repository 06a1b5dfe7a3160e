/*
 * Reads and replaces the reminder preferences; the PUT takes the whole object and answers with the
 * same type.
 */
import type { ReminderPrefs } from '@/contracts/reminders';
import { call } from '../call';

export const reminders = {
  getReminderPrefs: (token: string) => call<ReminderPrefs>('GET', '/reminder/prefs', token),
  setReminderPrefs: (token: string, prefs: ReminderPrefs) =>
    call<ReminderPrefs>('PUT', '/reminder/prefs', token, prefs),
};
