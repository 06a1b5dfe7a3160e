/*
 * Keeps each user's settings for reminders, wellbeing care and the study companion, and offers a
 * bedtime notice at night. Every kind of setting has its own stored preference with a default for
 * users who have saved nothing. A write first reads and checks the whole body, then replaces the
 * value, and the answer is read back from the store.
 */
import { DEFAULT_REMINDER_PREFS, type ReminderPrefs } from '@/contracts/reminders';
import {
  defaultWellbeingCarePreferences,
  WELLBEING_CARE_CONTRACT_VERSION,
  WELLBEING_CARE_ROUTE,
  type WellbeingCarePreferences,
} from '@/contracts/wellbeingCare';
import { cnDayKey, isCalendarDay } from '@/core/days';
import type { JsonRecord } from '@/core/text';
import { badRequest } from '../errors';
import type { Family } from '../family';
import { choice, flag, integer, record, text } from '../input';
import { createPreference, preferenceTables } from '../preferences';
import { createTasks } from '../tasks';

/**
 * The hour may have one digit: 7:30 and 23:59 pass, 24:00 and 7:5 do not.
 */
const CLOCK = /^([01]?\d|2[0-3]):[0-5]\d$/;
const NIGHT_ENDS_AT = 5;

/**
 * With quiet hours on, both times must be valid or the request fails. With them off, an unusable
 * time is replaced by the one already held, so a half-filled form neither fails nor overwrites a
 * good time.
 */
function readReminders(body: JsonRecord, held: ReminderPrefs): ReminderPrefs {
  const quietEnabled = flag(body, 'quietEnabled');
  // Quiet hours that are off may be half filled in: their last times wait for the day they are on again.
  const time = (key: 'quietStart' | 'quietEnd') =>
    quietEnabled || CLOCK.test(String(body[key])) ? text(body, key, { pattern: CLOCK }) : held[key];
  return {
    quietEnabled,
    quietStart: time('quietStart'),
    quietEnd: time('quietEnd'),
    intensity: choice(body, 'intensity', ['single', 'gentle', 'persist']),
  };
}

/**
 * An explicit null means that no day is set. A missing key is not the same: it goes on to the text
 * check.
 */
function readDay(body: JsonRecord, key: string): string | null {
  if (body[key] === null) return null;
  const day = text(body, key);
  if (!isCalendarDay(day)) throw badRequest('请填写真实存在的日期。');
  return day;
}

const readCycle = (cycle: JsonRecord) => ({
  enabled: flag(cycle, 'enabled'),
  lastPeriodStart: readDay(cycle, 'lastPeriodStart'),
  cycleLengthDays: integer(cycle, 'cycleLengthDays', 21, 45),
  periodLengthDays: integer(cycle, 'periodLengthDays', 1, 10),
  advanceDays: integer(cycle, 'advanceDays', 0, 7),
  reminderTime: text(cycle, 'reminderTime', { pattern: CLOCK }),
  discreetMode: flag(cycle, 'discreetMode'),
});
const readPartner = (partner: JsonRecord) => ({
  enabled: flag(partner, 'enabled'),
  weekday: integer(partner, 'weekday', 0, 6),
  reminderTime: text(partner, 'reminderTime', { pattern: CLOCK }),
});

/** When and how the pet may remind and care. */
export default {
  name: 'care',
  migrations: [preferenceTables],
  routes(route, { db, now }) {
    const reminders = createPreference<ReminderPrefs>(db, now, 'reminders', () => DEFAULT_REMINDER_PREFS);
    route('GET', '/reminder/prefs', ({ userId }) => reminders.read(userId).value);
    route('PUT', '/reminder/prefs', ({ userId, body }) => {
      reminders.write(userId, readReminders(body, reminders.read(userId).value));
      return reminders.read(userId).value;
    });

    // Only the two groups of settings are stored. The contract version is added when answering,
    // and the time of the last change comes from the preference store.
    const wellbeing = createPreference(db, now, 'wellbeing', () => {
      const { cycle, partner } = defaultWellbeingCarePreferences();
      return { cycle, partner };
    });
    const wellbeingAnswer = (userId: string): WellbeingCarePreferences => {
      const { value, updatedAt } = wellbeing.read(userId);
      return { contractVersion: WELLBEING_CARE_CONTRACT_VERSION, ...value, updatedAt };
    };
    route('GET', WELLBEING_CARE_ROUTE, ({ userId }) => wellbeingAnswer(userId));
    route('PUT', WELLBEING_CARE_ROUTE, ({ userId, body }) => {
      // Both groups are read before anything is written, so a bad field in one leaves the other
      // unchanged as well.
      wellbeing.write(userId, { cycle: readCycle(record(body.cycle)), partner: readPartner(record(body.partner)) });
      return wellbeingAnswer(userId);
    });

    const companion = createPreference(db, now, 'study companion', () => ({ enabled: true }));
    const tasks = createTasks(db, now);
    route('GET', '/exam/companion/settings', ({ userId }) => companion.read(userId).value);
    route('POST', '/exam/companion/settings', ({ userId, body }) => {
      companion.write(userId, { enabled: flag(body, 'enabled') });
      return companion.read(userId).value;
    });
    // Of the companion's reminders, the one that needs no exam record: it is late, go to sleep.
    route('POST', '/exam/companion/sync', ({ userId }) => {
      // Shifting by eight hours and reading the UTC hour gives the clock of UTC+8 whatever the
      // server's time zone. 17:30 UTC becomes 01:30, so the hour is 1.
      const hour = new Date(now() + 8 * 60 * 60_000).getUTCHours();
      const { enabled } = companion.read(userId).value;
      // Hours 0 to 4 count as night; from 5:00 on nothing is offered.
      if (enabled && hour < NIGHT_ENDS_AT) {
        const description = '🌙 已经过零点了，今天就学到这里吧，珀珀陪你一起休息。';
        // The key holds the day, so repeated syncs in one night ask for the same notice and not
        // for a new one each time.
        tasks.offerOnce(userId, `rest ${cnDayKey(now())}`, { description, category: 'rest_notice' });
      }
      return { enabled };
    });
  },
} satisfies Family;
