import type { LearningTaskTarget, ReminderDelivery, Task, TaskRepeat } from '@/contracts/task';
import { cnDayKey } from '@/core/days';
import { ANNIVERSARY_PREFIX } from '@/tasks/task';
import type { Db } from './database';
import { newId } from './sessions';
import { momentOf, wallTime } from './zones';

export const taskTables = [
  `CREATE TABLE tasks (
    id TEXT PRIMARY KEY,
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    description TEXT NOT NULL,
    due_at INTEGER,
    repeat TEXT NOT NULL,
    category TEXT,
    important INTEGER NOT NULL DEFAULT 0,
    done INTEGER NOT NULL DEFAULT 0,
    reminder_delivery TEXT,
    link TEXT,
    popup INTEGER NOT NULL DEFAULT 0,
    image_url TEXT,
    image_alt TEXT,
    created_at INTEGER NOT NULL
  );
  CREATE INDEX tasks_by_user ON tasks (user_id, created_at);
  CREATE TABLE offered_tasks (
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    key TEXT NOT NULL,
    PRIMARY KEY (user_id, key)
  ) WITHOUT ROWID;`,
  // What a repeating plan was set for, once it has moved on; when a plan was done; what a finished job has made.
  `ALTER TABLE tasks ADD COLUMN first_due_at INTEGER;
  ALTER TABLE tasks ADD COLUMN done_at INTEGER;
  ALTER TABLE tasks ADD COLUMN target TEXT;
  UPDATE tasks SET done_at = unixepoch() * 1000 WHERE done = 1;`,
];

type Row = {
  id: string;
  description: string;
  due_at: number | null;
  repeat: TaskRepeat;
  category: string | null;
  important: number;
  done: number;
  reminder_delivery: ReminderDelivery | null;
  link: string | null;
  popup: number;
  image_url: string | null;
  image_alt: string | null;
  created_at: number;
  first_due_at: number | null;
};

type Repeating = Row & { due_at: number; repeat: Exclude<TaskRepeat, 'none'> };

export type NewTask = Pick<Task, 'description'> &
  Partial<Pick<Task, 'dueAt' | 'repeat' | 'category' | 'important' | 'reminderDelivery' | 'link' | 'popup'>> & {
    /** What it is about: what a finished job has made, for the screen that opens the task. */
    target?: TaskTarget;
  };
type TaskTarget =
  | LearningTaskTarget
  | { kind: 'memory_cards'; deckId: string }
  | { kind: 'knowledge_node'; treeId: string; nodeId: string };

function toTask(row: Row): Task {
  return {
    id: row.id,
    description: row.description,
    dueAt: row.due_at ?? undefined,
    repeat: row.repeat,
    category: row.category ?? undefined,
    important: row.important === 1,
    done: row.done === 1,
    reminderDelivery: row.reminder_delivery ?? undefined,
    link: row.link ?? undefined,
    popup: row.popup === 1 || undefined,
    imageUrl: row.image_url ?? undefined,
    imageAlt: row.image_alt ?? undefined,
    createdAt: row.created_at,
    // The phone reminds; the server delivers none itself.
    remindedCount: 0,
  };
}

const DAY_MS = 24 * 60 * 60_000;
export const HOME_ZONE = 'Asia/Shanghai';

/**
 * The next due time after both now and the present one, on the calendar where the phone is. It counts from the time that
 * the plan was first set for, so that the 31st, which is the last day of a shorter month, is the 31st again in a longer
 * one.
 */
export function nextDue(
  first: number,
  dueAt: number,
  repeat: Exclude<TaskRepeat, 'none'>,
  now: number,
  timeZone = HOME_ZONE,
): number {
  const start = wallTime(first, timeZone);
  const date = new Date(start);
  const [year, month, day] = [date.getUTCFullYear(), date.getUTCMonth(), date.getUTCDate()];
  const daysLater = (days: number) => Date.UTC(year, month, day + days);
  const monthsLater = (months: number) =>
    Date.UTC(year, month + months, Math.min(day, new Date(Date.UTC(year, month + months + 1, 0)).getUTCDate()));
  const step = {
    daily: (times: number) => daysLater(times),
    weekly: (times: number) => daysLater(times * 7),
    monthly: (times: number) => monthsLater(times),
    yearly: (times: number) => monthsLater(times * 12),
  }[repeat];
  const passed = wallTime(Math.max(dueAt, now), timeZone);
  const timeOfDay = start - daysLater(0);
  let times = 1;
  const due = () => step(times) + timeOfDay;
  while (due() <= passed) times++;
  return momentOf(due(), timeZone);
}

/** The one list of an account: its own plans and what the server adds for it. */
export function createTasks(db: Db, now: () => number) {
  const rows = db.prepare('SELECT * FROM tasks WHERE user_id = ? ORDER BY created_at DESC, rowid DESC');
  const one = db.prepare('SELECT * FROM tasks WHERE user_id = ? AND id = ?');
  const insert = db.prepare(
    `INSERT INTO tasks (id, user_id, description, due_at, repeat, category, important, reminder_delivery, link, popup,
       target, created_at)
     VALUES (@id, @userId, @description, @dueAt, @repeat, @category, @important, @reminderDelivery, @link, @popup,
       @target, @at)`,
  );
  const setDone = db.prepare('UPDATE tasks SET done = ?, done_at = ? WHERE user_id = ? AND id = ?');
  const moveOn = db.prepare('UPDATE tasks SET due_at = ?, first_due_at = ? WHERE user_id = ? AND id = ?');
  const pastAnniversaries = db.prepare(
    `SELECT * FROM tasks WHERE user_id = ? AND done = 0 AND repeat = 'yearly' AND due_at < ?
       AND description LIKE '${ANNIVERSARY_PREFIX}%'`,
  );
  const targetOf = db.prepare('SELECT target FROM tasks WHERE user_id = ? AND id = ?').pluck();
  const forgetLink = db.prepare('DELETE FROM tasks WHERE user_id = ? AND link = ?');
  const forgetTarget = db.prepare('DELETE FROM tasks WHERE user_id = ? AND done = 0 AND instr(target, ?) > 0');
  const openWith = db.prepare('SELECT 1 FROM tasks WHERE user_id = ? AND done = 0 AND target = ?').pluck();
  const offer = db.prepare('INSERT OR IGNORE INTO offered_tasks VALUES (?, ?)');
  const dropUndone = db.prepare('DELETE FROM tasks WHERE user_id = ? AND done = 0 AND id LIKE ? AND id <> ?');
  const describe = db.prepare(
    'UPDATE tasks SET description = @text WHERE id = @id AND done = 0 AND description <> @text',
  );

  function add(userId: string, task: NewTask, id = newId('t')): string {
    insert.run({
      id,
      userId,
      description: task.description,
      dueAt: task.dueAt ?? null,
      repeat: task.repeat ?? 'none',
      category: task.category ?? null,
      important: Number(task.important ?? false),
      reminderDelivery: task.reminderDelivery ?? null,
      link: task.link ?? null,
      popup: Number(task.popup ?? false),
      target: task.target ? JSON.stringify(task.target) : null,
      at: now(),
    });
    return id;
  }

  function moveOnFrom(row: Repeating, userId: string, zone?: string) {
    const first = row.first_due_at ?? row.due_at;
    moveOn.run(nextDue(first, row.due_at, row.repeat, now(), zone), first, userId, row.id);
  }

  return {
    /** Gives the id of the new task. */
    add,
    /** An anniversary is no duty: once its day has passed, which may be years ago, it is due on the next one. */
    list(userId: string): Task[] {
      for (const row of pastAnniversaries.all(userId, now() - DAY_MS)) moveOnFrom(row as Repeating, userId);
      return (rows.all(userId) as Row[]).map(toTask);
    },
    find(userId: string, id: string): Task | undefined {
      const row = one.get(userId, id) as Row | undefined;
      return row && toTask(row);
    },
    /** A repeating plan that is done moves on to its next time. */
    complete(userId: string, id: string, done: boolean, timeZone?: string) {
      const row = one.get(userId, id) as Row;
      if (!done || row.due_at === null || row.repeat === 'none') {
        setDone.run(Number(done), done ? now() : null, userId, id);
        return;
      }
      moveOnFrom(row as Repeating, userId, timeZone);
    },
    setDue: (userId: string, id: string, dueAt: number | null) => moveOn.run(dueAt, null, userId, id),
    target(userId: string, id: string): TaskTarget | null {
      const target = targetOf.get(userId, id) as string | null | undefined;
      return target ? JSON.parse(target) : null;
    },
    /** What a plan led to is gone. */
    forgetLink: (userId: string, link: string) => forgetLink.run(userId, link),
    /** The same for what it was about, by its id. */
    forgetTarget: (userId: string, id: string) => forgetTarget.run(userId, JSON.stringify(id)),
    isOpen: (userId: string, target: TaskTarget) => openWith.get(userId, JSON.stringify(target)) !== undefined,
    /** Something the server adds by itself: once per key, also when the person has deleted it since. */
    offerOnce(userId: string, key: string, task: NewTask) {
      if (offer.run(userId, key).changes > 0) add(userId, task);
    },
    /** The same once a day, for something that changes: its text follows, and null takes the undone task away. */
    offerDaily(userId: string, name: string, task: NewTask | null) {
      const key = `${name} ${cnDayKey(now())}`;
      const id = `${userId}-${key}`;
      dropUndone.run(userId, `${userId}-${name} %`, task ? id : '');
      if (!task) return;
      if (offer.run(userId, key).changes > 0) add(userId, task, id);
      else describe.run({ id, text: task.description });
    },
  };
}
