import type { ReminderPrefs } from '@/contracts/reminders';
import type { Task } from '@/contracts/task';
import type { AccountEpoch } from '@/core/account';
import { localDayKey, shiftLocalCalendarMonth } from '@/core/days';
import { purgeOldReminders } from './oldReminders';
import { reminderAccount } from './reminderAccount';
import { ensureAndroidChannel, getNotificationPermissionGranted } from './reminderChannel';
import { lastReminderPrefs } from './reminderPrefs';
import { LATEST_MS, type Reminder, type ReminderSets, replaceReminders } from './reminderSets';
import { taskNotificationData } from './routing';
import { getPostDueReminderOffsets, getReminderSchedule, shiftOutOfQuietHours } from './timing';

const PERSIST_EVERY_MS = 2 * 60 * 60_000;
const PERSIST_TIMES = 12;
const DAYS_AHEAD = 14;
const MOST_STAGES = 2;
const TIMES_AHEAD = 4;
const WEEK_MS = 7 * 24 * 60 * 60_000;
/** A phone takes 500 alarms of an app, and drops the ones above that. */
const MOST_REMINDERS = 300;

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
  if (localDayKey(next.getTime()) >= localDayKey(time.getTime())) {
    return [{ id: `task-${id}-daily`, ...texts, trigger: { kind: 'daily', hour, minute } }];
  }
  return Array.from({ length: DAYS_AHEAD }, (_, days) => {
    const day = new Date(time);
    day.setDate(day.getDate() + days);
    return { id: `task-${id}-${days}`, ...texts, trigger: { kind: 'at', time: day.getTime() } };
  });
}

/** The next times of a plan that repeats: they come whether or not the last one was ticked off. */
function nextTimes(repeat: Task['repeat'], dueAt: number, now: number): number[] {
  if (repeat === 'none') return [];
  const due = new Date(dueAt);
  const after = (rounds: number) =>
    repeat === 'weekly'
      ? new Date(dueAt).setDate(due.getDate() + 7 * rounds)
      : shiftLocalCalendarMonth(due, repeat === 'monthly' ? rounds : 12 * rounds).getTime();
  let rounds = 1;
  while (after(rounds) <= now) rounds++;
  return Array.from({ length: TIMES_AHEAD }, (_, more) => after(rounds + more));
}

function remindersOf(task: Task, prefs: ReminderPrefs, now: number): Reminder[] {
  const { id, description, dueAt, createdAt, remindedCount, repeat } = task;
  if (task.done || !dueAt || !remindsHere(task)) return [];
  const data = taskNotificationData(id);
  if (repeat === 'daily') return dailyReminders(task, dueAt, prefs, now);

  const reminders: Reminder[] = [];
  const taken = new Set<number>();
  function remind(suffix: string, time: number, title: string, body: string) {
    if (time <= now || taken.has(time)) return;
    taken.add(time);
    reminders.push({ id: `task-${id}-${suffix}`, title, body, data, trigger: { kind: 'at', time } });
  }
  // A lead of a week would be the time before, when the plan may just have been done.
  const span = Math.min(dueAt - createdAt, repeat === 'weekly' ? WEEK_MS : Number.POSITIVE_INFINITY);
  getReminderSchedule(span).forEach((lead, stage) => {
    const time = lead > 0 ? shiftOutOfQuietHours(dueAt - lead, prefs) : dueAt;
    const late = lead > 0 && time >= dueAt;
    if (stage >= remindedCount && !late) remind(String(stage), time, '计划提醒', description);
  });
  nextTimes(repeat, dueAt, now).forEach((time, at) => {
    remind(String(MOST_STAGES + at), time, '计划提醒', description);
  });
  postDueTimes(task, dueAt, prefs, now).forEach((time, at) => {
    const body = `${description}（没做完我会一直提醒你，做完或删掉就不催了）`;
    remind(`post${at}`, shiftOutOfQuietHours(time, prefs), '计划还没完成哦', body);
  });
  return reminders;
}

const comesAt = ({ trigger }: Reminder) => (trigger.kind === 'at' ? trigger.time : 0);

/** What the phone is to remind of for these plans from now on, the next first. */
export const planTaskReminders = (tasks: readonly Task[], prefs: ReminderPrefs, now: number): Reminder[] =>
  tasks
    .flatMap((task) => remindersOf(task, prefs, now))
    .sort((a, b) => comesAt(a) - comesAt(b))
    .slice(0, MOST_REMINDERS);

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
      await replaceReminders('task', permitted ? planTaskReminders(tasks, quiet, now() - LATEST_MS) : [], {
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
