import type { ReminderPrefs } from '@/contracts/reminders';
import type { Task } from '@/contracts/task';
import type { AccountEpoch } from '@/core/account';
import { localDayKey } from '@/core/days';
import { purgeOldReminders } from './oldReminders';
import { reminderAccount } from './reminderAccount';
import { ensureAndroidChannel, getNotificationPermissionGranted } from './reminderChannel';
import { lastReminderPrefs } from './reminderPrefs';
import { type Reminder, type ReminderSets, replaceReminders } from './reminderSets';
import { taskNotificationData } from './routing';
import { getPostDueReminderOffsets, getReminderSchedule, shiftOutOfQuietHours } from './timing';

const PERSIST_EVERY_MS = 2 * 60 * 60_000;
const PERSIST_TIMES = 12;
const DAYS_AHEAD = 14;

/** Old records don't say how they remind; of those, people's own plans and holidays stay silent. */
const remindsHere = ({ reminderDelivery, category }: Task) =>
  reminderDelivery ? reminderDelivery === 'app_notification' : category !== 'manual_task' && category !== 'holiday';

/** When a missed plan is reminded of. Without an end the next times count from now: each sync plans as many again. */
function postDueTimes({ category, important }: Task, dueAt: number, prefs: ReminderPrefs, now: number): number[] {
  if (category !== 'manual_task') return [];
  const intensity = important ? 'persist' : prefs.intensity;
  if (intensity !== 'persist') return getPostDueReminderOffsets(intensity).map((offset) => dueAt + offset);
  const first = Math.max(1, Math.ceil((now - dueAt) / PERSIST_EVERY_MS));
  return Array.from({ length: PERSIST_TIMES }, (_, at) => dueAt + (first + at) * PERSIST_EVERY_MS);
}

/**
 * The phone repeats a daily reminder by itself, but begins at once. So the days of a plan that begins later, or is done
 * for today, are named one by one until its time has come.
 */
function dailyReminders({ id, description }: Task, dueAt: number, prefs: ReminderPrefs, now: number): Reminder[] {
  const time = new Date(shiftOutOfQuietHours(dueAt, prefs));
  const [hour, minute] = [time.getHours(), time.getMinutes()];
  const texts = { title: '每日提醒', body: description, data: taskNotificationData(id) };
  const next = new Date(now);
  next.setHours(hour, minute, 0, 0);
  if (next.getTime() <= now) next.setDate(next.getDate() + 1);
  if (localDayKey(next.getTime()) >= localDayKey(dueAt)) {
    return [{ id: `task-${id}-daily`, ...texts, trigger: { kind: 'daily', hour, minute } }];
  }
  return Array.from({ length: DAYS_AHEAD }, (_, days) => {
    const day = new Date(time);
    day.setDate(day.getDate() + days);
    return { id: `task-${id}-${days}`, ...texts, trigger: { kind: 'at', time: day.getTime() } };
  });
}

function remindersOf(task: Task, prefs: ReminderPrefs, now: number): Reminder[] {
  const { id, description, dueAt, createdAt, remindedCount } = task;
  if (task.done || !dueAt || !remindsHere(task)) return [];
  const data = taskNotificationData(id);
  if (task.repeat === 'daily') return dailyReminders(task, dueAt, prefs, now);

  const reminders: Reminder[] = [];
  const taken = new Set<number>();
  function remind(suffix: string, time: number, title: string, body: string) {
    if (time <= now || taken.has(time)) return;
    taken.add(time);
    reminders.push({ id: `task-${id}-${suffix}`, title, body, data, trigger: { kind: 'at', time } });
  }
  getReminderSchedule(dueAt - createdAt).forEach((lead, stage) => {
    const time = lead > 0 ? shiftOutOfQuietHours(dueAt - lead, prefs) : dueAt;
    const late = lead > 0 && time >= dueAt;
    if (stage >= remindedCount && !late) remind(String(stage), time, '计划提醒', description);
  });
  postDueTimes(task, dueAt, prefs, now).forEach((time, at) => {
    const body = `${description}（没做完我会一直提醒你，做完或删掉就不催了）`;
    remind(`post${at}`, shiftOutOfQuietHours(time, prefs), '计划还没完成哦', body);
  });
  return reminders;
}

/** Everything that the phone is to remind of for these plans, from now on. */
export const planTaskReminders = (tasks: readonly Task[], prefs: ReminderPrefs, now: number): Reminder[] =>
  tasks.flatMap((task) => remindersOf(task, prefs, now));

type Ports = Pick<ReminderSets, 'replaceReminders'> & {
  account: AccountEpoch;
  /** Makes the phone ready and tells whether it shows notifications. */
  prepare(): Promise<boolean>;
  lastPrefs(): Promise<ReminderPrefs>;
  now(): number;
};

export function createTaskReminders({ replaceReminders, account, prepare, lastPrefs, now }: Ports) {
  let latest = 0;
  let startedFor = account.bindTo(null);

  /**
   * Ends the syncs that run and gives the number for the next one. Taken before the tasks are asked for, it keeps a list
   * from being planned that is no longer the newest, or belongs to somebody who has signed out.
   */
  function beginTaskReminderSyncVersion(): number {
    startedFor = account.bindTo(account.current());
    return ++latest;
  }

  return {
    beginTaskReminderSyncVersion,

    /** Brings the phone in line with the account's whole list. Without `prefs` the last known ones hold. */
    async syncTaskReminders(
      tasks: readonly Task[],
      prefs?: ReminderPrefs,
      version = beginTaskReminderSyncVersion(),
    ): Promise<void> {
      const isCurrent = () => version === latest && startedFor.isCurrent();
      const permitted = await prepare();
      const quiet = prefs ?? (await lastPrefs());
      await replaceReminders('task', permitted ? planTaskReminders(tasks, quiet, now()) : [], {
        isCurrent,
        failed: ({ title, body }, error) => console.warn('schedule notification failed', title, body, error),
      });
    },
  };
}

export const { beginTaskReminderSyncVersion, syncTaskReminders } = createTaskReminders({
  replaceReminders,
  account: reminderAccount,
  async prepare() {
    await ensureAndroidChannel();
    await purgeOldReminders();
    return getNotificationPermissionGranted();
  },
  lastPrefs: lastReminderPrefs,
  now: Date.now,
});
