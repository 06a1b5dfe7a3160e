import { createKeyedQueue } from '@/core/queue';
import { type NotificationRequest, type Notifications, notifications } from '@/native/notifications';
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

type ReplaceOptions = {
  /** Asked before each step: false ends the run. */
  isCurrent(): boolean;
  failed(reminder: Reminder, error: unknown): void;
};

type Phone = Pick<Notifications, 'scheduled' | 'schedule' | 'cancel' | 'presented' | 'dismiss'>;

/** The earliest that the phone takes: a moment that has just passed would never come. */
const SOONEST_MS = 1000;

const contentOf = ({ title, body, data = {}, trigger }: Omit<Reminder, 'id'>) =>
  JSON.stringify([title, body, Object.entries(data).sort(), trigger]);

export function createReminderSets(phone: Phone, now: () => number) {
  // One run at a time for each set, so that what ends a session comes after what it ends.
  const queue = createKeyedQueue();
  const quietly = (work: Promise<void>) => work.catch(() => undefined);
  const listed = <T>(list: Promise<T[]>) => list.catch((): T[] => []);

  function schedule(reminder: Reminder) {
    const { trigger } = reminder;
    const soon = trigger.kind === 'at' ? { ...trigger, time: Math.max(trigger.time, now() + SOONEST_MS) } : trigger;
    return phone.schedule({ ...reminder, trigger: soon, channelId: REMINDER_CHANNEL_ID });
  }

  return {
    /** Makes `wanted` all that the set holds. What is on the phone already is left alone. */
    replaceReminders: (set: ReminderSet, wanted: readonly Reminder[], { isCurrent, failed }: ReplaceOptions) =>
      queue(set, async () => {
        if (!isCurrent()) return;
        const there = (await listed(phone.scheduled())).filter(({ id }) => SETS[set].test(id));
        const ids = new Set(wanted.map(({ id }) => id));
        for (const { id } of there) {
          if (!isCurrent()) return;
          if (!ids.has(id)) await quietly(phone.cancel(id));
        }
        const held = new Map(there.map((reminder) => [reminder.id, contentOf(reminder as Reminder)]));
        const looked = now();
        for (const reminder of wanted) {
          if (!isCurrent()) return;
          if (held.get(reminder.id) === contentOf(reminder)) continue;
          // It came while the phone was asked what it holds, and must not come twice.
          if (reminder.trigger.kind === 'at' && reminder.trigger.time <= looked) continue;
          await schedule(reminder).catch((error: unknown) => failed(reminder, error));
        }
      }),

    /** Takes every set off the phone, also what is on display. */
    withdrawReminders: () =>
      Promise.all(
        Object.entries(SETS).map(([set, ids]) =>
          queue(set, async () => {
            for (const { id } of await listed(phone.scheduled())) if (ids.test(id)) await quietly(phone.cancel(id));
            for (const { id } of await listed(phone.presented())) if (ids.test(id)) await quietly(phone.dismiss(id));
          }),
        ),
      ),
  };
}

export type ReminderSets = ReturnType<typeof createReminderSets>;

export const { replaceReminders, withdrawReminders } = createReminderSets(notifications, Date.now);
