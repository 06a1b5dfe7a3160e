import { createKeyedQueue } from '@/core/queue';
import { nextFireTime } from '@/native/notificationSchedule';
import {
  type NotificationRequest,
  type Notifications,
  notifications,
  type ScheduledNotification,
} from '@/native/notifications';
import { REMINDER_CHANNEL_ID } from './reminderChannel';

/** What an account's plans, schedule and settings put on the phone, told apart by their ids. */
const SETS = {
  task: /^task-.+-(?:daily|\d+|post\d+|snooze|duefallback)$/u,
  schedule: /^schedule-/u,
  care: /^wellbeing-/u,
  announcement: /^announcement-/u,
};
export type ReminderSet = keyof typeof SETS;

/** Set by a moment, not by the seconds until then, so that the next look sees that it is there already. */
export type Reminder = Omit<NotificationRequest, 'channelId'> & { data: Record<string, string | number | boolean> };

/**
 * How late a phone may be with a reminder, to wake up less often. What is planned has to go back this far, or a look in
 * between would take off what is still to come.
 */
export const LATEST_MS = 60 * 60_000;
/** A reminder that is later than this is brought by the app itself. */
const LATE_MS = 10_000;

type ReplaceOptions = {
  /** Asked before each step: false ends the run. */
  isCurrent(): boolean;
  failed(reminder: Reminder, error: unknown): void;
};

type Phone = Pick<Notifications, 'scheduled' | 'schedule' | 'cancel' | 'presented' | 'dismiss'>;

/** The earliest that the phone takes: a moment that has just passed would never come. */
const SOONEST_MS = 1000;

const contentOf = ({ title, body, data, trigger }: Reminder) =>
  JSON.stringify([title, body, Object.entries(data).sort(), trigger]);

/** When it comes, if it comes once. */
const timeOf = (reminder?: Pick<ScheduledNotification, 'trigger'>) =>
  reminder?.trigger?.kind === 'at' ? reminder.trigger.time : Number.POSITIVE_INFINITY;

export function createReminderSets(phone: Phone, now: () => number) {
  // One run at a time, so that what ends a session comes after what it ends.
  const queue = createKeyedQueue();
  const inTurn = <T>(run: () => Promise<T>) => queue('reminders', run);
  const quietly = (work: Promise<void>) => work.catch(() => undefined);
  const ofSets = async <T extends { id: string }>(list: Promise<T[]>, sets: readonly RegExp[]) =>
    (await list.catch((): T[] => [])).filter(({ id }) => sets.some((ids) => ids.test(id)));
  const scheduled = (sets = Object.values(SETS)) => ofSets(phone.scheduled() as Promise<Reminder[]>, sets);
  // A phone on which the app was stopped by force still lists what it will never show. So only what this run of the app
  // has set counts as set.
  const setHere = new Map<string, string>();

  /** Setting a daily one anew would skip the one that the phone may be late with. */
  function isOnItsWay({ trigger }: Reminder) {
    const next = nextFireTime(trigger, 0, now() - LATEST_MS);
    return next !== null && next <= now();
  }

  function schedule(reminder: Reminder) {
    const { trigger } = reminder;
    const soon = trigger.kind === 'at' ? { ...trigger, time: Math.max(trigger.time, now() + SOONEST_MS) } : trigger;
    return phone.schedule({ ...reminder, trigger: soon, channelId: REMINDER_CHANNEL_ID });
  }

  return {
    /** Makes `wanted` all that the set holds. What is on the phone already is left alone. */
    replaceReminders: (set: ReminderSet, wanted: readonly Reminder[], { isCurrent, failed }: ReplaceOptions) =>
      inTurn(async () => {
        if (!isCurrent()) return;
        const there = new Map((await scheduled([SETS[set]])).map((held) => [held.id, held]));
        const looked = now();
        // What has passed has come, unless the phone is late with it.
        const toCome = wanted.filter(
          (reminder) => timeOf(reminder) > looked || timeOf(there.get(reminder.id)) <= looked + SOONEST_MS,
        );
        const ids = new Set(toCome.map(({ id }) => id));
        for (const id of there.keys()) {
          if (!isCurrent()) return;
          if (!ids.has(id)) await quietly(phone.cancel(id));
        }
        for (const reminder of toCome) {
          if (!isCurrent()) return;
          const held = there.get(reminder.id);
          const content = contentOf(reminder);
          if (held && timeOf(reminder) <= now()) continue;
          const isSet = setHere.get(reminder.id) === content || isOnItsWay(reminder);
          if (held && contentOf(held) === content && isSet) continue;
          await schedule(reminder).then(
            () => setHere.set(reminder.id, content),
            (error: unknown) => failed(reminder, error),
          );
        }
      }),

    /**
     * Brings what the phone is late with: while the app is open, nobody has to wait for it. What is still listed from
     * days ago was missed and stays so.
     */
    hurryReminders: () =>
      inTurn(async () => {
        for (const reminder of await scheduled()) {
          const late = now() - timeOf(reminder);
          if (late > LATE_MS && late <= LATEST_MS) await quietly(schedule(reminder));
        }
      }),

    /** Takes every set off the phone, also what is on display. */
    withdrawReminders: () =>
      inTurn(async () => {
        for (const { id } of await scheduled()) await quietly(phone.cancel(id));
        for (const { id } of await ofSets(phone.presented(), Object.values(SETS))) await quietly(phone.dismiss(id));
      }),
  };
}

export type ReminderSets = ReturnType<typeof createReminderSets>;

export const { replaceReminders, hurryReminders, withdrawReminders } = createReminderSets(notifications, Date.now);
