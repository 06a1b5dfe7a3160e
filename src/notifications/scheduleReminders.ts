/*
 * Keeps the phone's reminders in step with the coming lessons and shifts. A sync first makes the
 * phone ready, then loads occurrences, weather and preferences, turns them into a sorted list and
 * hands the whole list to replaceReminders, along with a check whether the same account is still
 * signed in. Two variables in the closure, the run under way and the last finished one, decide
 * whether a call starts a run, joins one or does nothing.
 */
import { api } from '@/api';
import type { ReminderPrefs } from '@/contracts/reminders';
import type { ScheduleOccurrence } from '@/contracts/schedule';
import type { AccountBinding, AccountEpoch } from '@/core/account';
import { isRecord } from '@/core/text';
import { reminderAccount } from './reminderAccount';
import { ensureAndroidChannel, getNotificationPermissionGranted } from './reminderChannel';
import { fetchReminderPrefs, lastReminderPrefs } from './reminderPrefs';
import { LATEST_MS, type Reminder, type ReminderSets, replaceReminders } from './reminderSets';
import { scheduleReminderText, type WeatherContext } from './scheduleReminderText';
import { shiftOutOfQuietHours } from './timing';

const MINUTE = 60_000;
const PAUSE_MS = 15 * MINUTE;
const LOOK_BACK_MS = MINUTE;
const LOOK_AHEAD_MS = 45 * 24 * 60 * MINUTE;
const SOONEST_MS = 5000;
const MOST_REMINDERS = 64;

/** The next reminders of these lessons, shifts and other arrangements, the earliest first. */
export function planScheduleReminders(
  occurrences: readonly ScheduleOccurrence[],
  prefs: ReminderPrefs,
  weather: WeatherContext | null,
  now: number,
): Reminder[] {
  return occurrences
    .flatMap((occurrence) => {
      const { occurrenceId, startAt, reminders } = occurrence;
      // The shift comes before the checks, because it can push a reminder up to the start. With a
      // start at 08:00 and quiet hours until then, 07:50 becomes 08:00 and is dropped.
      const times = reminders.map((minutes) => shiftOutOfQuietHours(startAt - minutes * MINUTE, prefs));
      return reminders.flatMap((minutes, at) => {
        const triggerAt = times[at];
        // Quiet hours can move several to the same moment.
        const wanted = now + SOONEST_MS < triggerAt && triggerAt < startAt && times.indexOf(triggerAt) === at;
        // The id carries the chosen minutes, not the moment, so a reminder keeps its id when the
        // quiet hours move it.
        return wanted ? [{ id: `schedule-${occurrenceId}:${minutes}`, triggerAt, occurrence }] : [];
      });
    })
    .sort((a, b) => a.triggerAt - b.triggerAt)
    .slice(0, MOST_REMINDERS)
    .map(({ id, triggerAt, occurrence }) => ({
      id,
      ...scheduleReminderText(occurrence, triggerAt, weather),
      data: { type: 'schedule', eventId: occurrence.eventId, occurrenceStartAt: occurrence.startAt },
      trigger: { kind: 'at', time: triggerAt },
    }));
}

type Ports = Pick<ReminderSets, 'replaceReminders'> & {
  account: AccountEpoch;
  /** Makes the phone ready and tells whether it shows notifications. */
  prepare(): Promise<boolean>;
  occurrences(token: string, from: number, to: number): Promise<ScheduleOccurrence[]>;
  weather(token: string): Promise<WeatherContext | null>;
  prefs(token: string): Promise<ReminderPrefs>;
  now(): number;
};

/**
 * A forced call may turn outdated to true while the run is going; replan reads it only at the end.
 */
type Run = { signedIn: AccountBinding; outdated: boolean; over: Promise<void> };

export function createScheduleReminders({ account, replaceReminders, prepare, now, ...ask }: Ports) {
  let running: Run | null = null;
  let last: { signedIn: AccountBinding; endedAt: number } | null = null;

  async function plan(token: string, known: ReminderPrefs | undefined): Promise<Reminder[]> {
    const asked = now();
    const occurrences = await ask.occurrences(token, asked - LOOK_BACK_MS, asked + LOOK_AHEAD_MS);
    // A failure of the weather only leaves it out of the text. A failure of the occurrences or the
    // preferences ends the run before the phone's reminders are touched.
    const [weather, prefs] = await Promise.all([ask.weather(token).catch(() => null), known ?? ask.prefs(token)]);
    // The planner compares a trigger with the start, not the start with the clock, so lessons that
    // have begun must be taken out here.
    const ahead = occurrences.filter(({ startAt }) => startAt > asked);
    // Planning from LATEST_MS earlier keeps a reminder whose moment has only just passed in the
    // list, so it is not dropped while the phone may still be about to show it.
    return planScheduleReminders(ahead, prefs, weather, asked - LATEST_MS);
  }

  async function replan(token: string, run: Run, known: ReminderPrefs | undefined) {
    const permitted = await prepare();
    // Without permission nothing is fetched, and the empty list stands for no reminders at all.
    const wanted = permitted ? await plan(token, known) : [];
    await replaceReminders('schedule', wanted, {
      isCurrent: run.signedIn.isCurrent,
      failed: ({ body }, error) => console.warn('schedule reminder fallback failed', body, error),
    });
    // Once the user lets the phone show them, nobody should wait for the next round.
    last = run.outdated || !permitted ? null : { signedIn: run.signedIn, endedAt: now() };
  }

  return {
    /**
     * Brings the phone in line with the schedule, at most every 15 minutes unless forced. Who asks meanwhile gets the run
     * that is under way; a change that this may have missed is then seen to at the next occasion. Who has just asked for
     * the preferences hands them on.
     */
    async syncScheduleReminders(
      token: string,
      { force = false, prefs }: { force?: boolean; prefs?: ReminderPrefs } = {},
    ): Promise<void> {
      // The pause counts only for the account it was earned under, so the first call after a
      // change of account is not held back.
      if (!force && last?.signedIn.isCurrent() && now() - last.endedAt < PAUSE_MS) return;
      if (running?.signedIn.isCurrent()) {
        running.outdated ||= force;
        return running.over;
      }
      const run: Run = { signedIn: account.bindTo(account.current()), outdated: false, over: Promise.resolve() };
      running = run;
      run.over = replan(token, run, prefs).finally(() => {
        // After a change of account a newer run may have taken this place, and the older one must
        // not clear it.
        if (running === run) running = null;
      });
      return run.over;
    },
  };
}

/** Only where the user lets the weather of a place be asked for. */
async function loadWeatherContext(token: string): Promise<WeatherContext | null> {
  const answer = await api.getWeatherPreferences(token);
  const prefs = isRecord(answer) && isRecord(answer.preferences) ? answer.preferences : {};
  const { enabled, networkWeatherAuthorized, primaryCity } = prefs;
  if (!enabled || !networkWeatherAuthorized || typeof primaryCity !== 'string' || !primaryCity) return null;
  const weather = await api.getWeatherForecast(token, primaryCity);
  if (!isRecord(weather) || !isRecord(weather.snapshot) || !isRecord(weather.forecast)) return null;
  const { hourly24, daily7 } = weather.forecast;
  // A missing list becomes an empty one, while a missing snapshot or forecast gives up the weather
  // altogether.
  const listOf = (value: unknown) => (Array.isArray(value) ? value : []);
  return { snapshot: weather.snapshot, hourly24: listOf(hourly24), daily7: listOf(daily7) };
}

export const { syncScheduleReminders } = createScheduleReminders({
  account: reminderAccount,
  replaceReminders,
  async prepare() {
    await ensureAndroidChannel();
    return getNotificationPermissionGranted();
  },
  occurrences: async (token, from, to) => (await api.getScheduleOccurrences(token, from, to)).occurrences,
  weather: loadWeatherContext,
  // The last known preferences step in where the fetch yields nothing; a fetch that throws ends
  // the run.
  prefs: async (token) => (await fetchReminderPrefs(token)) ?? lastReminderPrefs(),
  now: Date.now,
});
