import type { ReminderDelivery, Task, TaskRepeat } from '@/contracts/task';
import type { Db } from './database';
import { newId } from './sessions';

export const taskTables = `CREATE TABLE tasks (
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
  ) WITHOUT ROWID;`;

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
};

export type NewTask = Pick<Task, 'description'> &
  Partial<Pick<Task, 'dueAt' | 'repeat' | 'category' | 'important' | 'reminderDelivery' | 'link' | 'popup'>>;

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

/** The next due time after now, on the calendar of UTC+8. The 31st becomes the last day of a shorter month. */
export function nextDue(dueAt: number, repeat: TaskRepeat, now: number): number {
  const offset = 8 * 60 * 60_000;
  const first = new Date(dueAt + offset);
  const [year, month, day] = [first.getUTCFullYear(), first.getUTCMonth(), first.getUTCDate()];
  const time = (dueAt + offset) % (24 * 60 * 60_000);
  const daysLater = (days: number) => Date.UTC(year, month, day + days);
  const monthsLater = (months: number) =>
    Date.UTC(year, month + months, Math.min(day, new Date(Date.UTC(year, month + months + 1, 0)).getUTCDate()));
  const step: Record<TaskRepeat, (times: number) => number> = {
    none: () => first.getTime() - time,
    daily: (times) => daysLater(times),
    weekly: (times) => daysLater(times * 7),
    monthly: (times) => monthsLater(times),
    yearly: (times) => monthsLater(times * 12),
  };
  let times = 1;
  const due = () => step[repeat](times) + time - offset;
  if (repeat !== 'none') while (due() <= now) times++;
  return due();
}

/** The one list of an account: its own plans and what the server adds for it. */
export function createTasks(db: Db, now: () => number) {
  const rows = db.prepare('SELECT * FROM tasks WHERE user_id = ? ORDER BY created_at DESC, rowid DESC');
  const one = db.prepare('SELECT * FROM tasks WHERE user_id = ? AND id = ?');
  const insert = db.prepare(
    `INSERT INTO tasks (id, user_id, description, due_at, repeat, category, important, reminder_delivery, link, popup,
       created_at)
     VALUES (@id, @userId, @description, @dueAt, @repeat, @category, @important, @reminderDelivery, @link, @popup, @at)`,
  );
  const offer = db.prepare('INSERT OR IGNORE INTO offered_tasks VALUES (?, ?)');

  function add(userId: string, task: NewTask) {
    insert.run({
      id: newId('t'),
      userId,
      description: task.description,
      dueAt: task.dueAt ?? null,
      repeat: task.repeat ?? 'none',
      category: task.category ?? null,
      important: Number(task.important ?? false),
      reminderDelivery: task.reminderDelivery ?? null,
      link: task.link ?? null,
      popup: Number(task.popup ?? false),
      at: now(),
    });
  }

  return {
    add,
    list: (userId: string) => (rows.all(userId) as Row[]).map(toTask),
    find(userId: string, id: string): Task | undefined {
      const row = one.get(userId, id) as Row | undefined;
      return row && toTask(row);
    },
    /** Something the server adds by itself: once per key, also when the person has deleted it since. */
    offerOnce(userId: string, key: string, task: NewTask) {
      if (offer.run(userId, key).changes > 0) add(userId, task);
    },
  };
}
