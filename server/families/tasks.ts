/*
 * Serves a user's plans, the calendar of public holidays and the festivals offered as plans.
 * Routes that work on one plan first look it up for this user through known and end in "not found"
 * without it. Bodies are read by small helpers shared between adding and changing, so both keep
 * the same limits. Opening the list and syncing holidays can themselves add plans before the list
 * is returned.
 */
import { cnDayKey } from '@/core/days';
import type { JsonRecord } from '@/core/text';
import { publicFestivals, publicHolidays } from '@/tasks/lunarCalendar';
import { notFound } from '../errors';
import type { Family } from '../family';
import { choice, flag, integer, LATEST, optional, text } from '../input';
import { createDailyReviews } from '../learning/dailyReviews';
import { createTasks, taskTables } from '../tasks';

const HOLIDAYS_AHEAD_DAYS = 14;
const DAY_MS = 24 * 60 * 60_000;
const REPEATS = ['none', 'daily', 'weekly', 'monthly', 'yearly'] as const;
const DELIVERIES = ['system_calendar', 'system_alarm', 'app_notification', 'none', 'needs_choice'] as const;

const readDescription = (body: JsonRecord) => text(body, 'description', { max: 2_000 });
/** Anniversaries may be older than the count of milliseconds. */
const EARLIEST = Date.UTC(1900, 0);
/**
 * Undefined when the field is left out; otherwise a whole number of milliseconds, which is
 * negative for dates before 1970.
 */
const readDueAt = (body: JsonRecord) => optional(body, 'dueAt', () => integer(body, 'dueAt', EARLIEST, LATEST));
const readDelivery = (body: JsonRecord) =>
  optional(body, 'reminderDelivery', () => choice(body, 'reminderDelivery', DELIVERIES));

/** Where the phone is. One that names no known place is at home. */
function readZone(body: JsonRecord): string | undefined {
  const timeZone = optional(body, 'timeZone', () => text(body, 'timeZone', { max: 64 }));
  try {
    // Intl throws on a zone it does not know, which the catch turns into undefined.
    // resolvedOptions gives back the name as Intl itself resolves it.
    return timeZone && new Intl.DateTimeFormat('en', { timeZone }).resolvedOptions().timeZone;
  } catch {
    return undefined;
  }
}

/** Plans. Every change answers with the whole list. */
export default {
  name: 'tasks',
  migrations: taskTables,
  routes(route, { db, now }) {
    const tasks = createTasks(db, now);
    const offerReviews = createDailyReviews(db, now);
    // The column name goes into the SQL as plain text, so it must be a literal from this code and
    // never come from a request. Value and ids are bound.
    const change = (userId: string, id: string, column: string, value: unknown) =>
      db.prepare(`UPDATE tasks SET ${column} = ? WHERE user_id = ? AND id = ?`).run(value, userId, id);

    function known(userId: string, id: string) {
      const task = tasks.find(userId, id);
      if (!task) throw notFound('这个计划');
      return task;
    }

    route('GET', '/tasks', ({ userId }) => {
      // Has to run before the list is read, so that reviews offered today are already in it.
      offerReviews(userId);
      return tasks.list(userId);
    });

    route('POST', '/tasks', ({ userId, body }) => {
      tasks.add(userId, {
        description: readDescription(body),
        dueAt: readDueAt(body),
        repeat: optional(body, 'repeat', () => choice(body, 'repeat', REPEATS)),
        category: optional(body, 'category', () => text(body, 'category', { max: 64, pattern: /^[a-z_]+$/ })),
        important: optional(body, 'important', () => flag(body, 'important')),
        reminderDelivery: readDelivery(body),
      });
      return tasks.list(userId);
    });

    route('POST', '/tasks/:id/toggle', ({ userId, params, body }) => {
      const { id } = known(userId, params.id);
      tasks.complete(userId, id, flag(body, 'done'), readZone(body));
      return tasks.list(userId);
    });

    route('PATCH', '/tasks/:id', ({ userId, params, body }) => {
      const { id } = known(userId, params.id);
      // Only fields present in the body are touched; undefined means "leave as it is".
      if (body.description !== undefined) change(userId, id, 'description', readDescription(body));
      // A field that is present but reads as undefined is stored as null, which clears the due
      // time.
      if (body.dueAt !== undefined) tasks.setDue(userId, id, readDueAt(body) ?? null);
      // SQLite has no booleans, so the flag is stored as 0 or 1.
      if (body.important !== undefined) change(userId, id, 'important', Number(flag(body, 'important')));
      if (body.reminderDelivery !== undefined) change(userId, id, 'reminder_delivery', readDelivery(body) ?? null);
      return tasks.list(userId);
    });

    route('DELETE', '/tasks/:id', ({ userId, params }) => {
      known(userId, params.id);
      db.prepare('DELETE FROM tasks WHERE user_id = ? AND id = ?').run(userId, params.id);
      return tasks.list(userId);
    });

    route('GET', '/learning/async-task/:id', ({ userId, params }) => {
      const target = tasks.target(userId, params.id);
      if (!target) throw notFound('这项内容');
      return target;
    });

    route('GET', '/calendar/holidays', ({ query }) => {
      // Query values are strings, so the year is converted and wrapped in an object for integer to
      // check. A missing year becomes NaN.
      const year = integer({ year: Number(query.year) }, 'year', 2000, 2099);
      return { year, days: Object.entries(publicHolidays(year)).map(([date, day]) => ({ date, ...day })) };
    });

    route('POST', '/tasks/sync-holidays', ({ userId }) => {
      const today = cnDayKey(now());
      const last = cnDayKey(now() + HOLIDAYS_AHEAD_DAYS * DAY_MS);
      // The window may cross New Year: from 25 December it reaches 8 January, and the festivals of
      // both years are needed. Within one year the set holds a single entry.
      const years = new Set([today, last].map((day) => Number(day.slice(0, 4))));
      for (const [date, { name }] of [...years].flatMap((year) => Object.entries(publicFestivals(year)))) {
        // Year-first day keys sort as text in calendar order, so plain comparison works. Today and
        // the last day both count.
        if (date < today || date > last) continue;
        // Nine in the morning in China, whatever zone the server runs in.
        const dueAt = Date.parse(`${date}T09:00:00+08:00`);
        // The key is made from the date alone, so every sync names the same festival day by the
        // same key.
        tasks.offerOnce(userId, `holiday ${date}`, { description: `🎉 ${name}`, dueAt, category: 'holiday' });
      }
      return tasks.list(userId);
    });
  },
} satisfies Family;
