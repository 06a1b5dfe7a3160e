import { call } from '../call';

export const reminders = {
  getReminderPrefs: (token: string) => call('GET', '/reminder/prefs', token),
  setReminderPrefs: (token: string, prefs: object) => call('PUT', '/reminder/prefs', token, prefs),
};
