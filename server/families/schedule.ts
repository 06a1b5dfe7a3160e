/*
 * Keeps a user's schedule books, their events and the exceptions to single dates, and works out
 * what takes place in a range of time. Books, events and exceptions are stored as JSON, with
 * columns beside it for the keys that queries need. New events from a form pass through
 * `readEvent` and `inTerm`; those from a calendar file come from `readCalendar` with the uid by
 * which a second import knows them. The reading routes share `occurrences`, and two of them take
 * their bounds from `range`.
 */
import type { ScheduleBook, SchedulePlan, WeeklyRecurrence } from '@/contracts/schedule';
import { cnDayKey } from '@/core/days';
import type { JsonRecord } from '@/core/text';
import { readText } from '../documents/readDocument';
import { badRequest, notFound } from '../errors';
import type { Family, OpenCall } from '../family';
import { flag, integer, optional, text, time } from '../input';
import { inSemester, readBook, readEvent, readException, readLinks } from '../schedule/input';
import { dayOf, occurrencesOf } from '../schedule/occurrences';
import { readCalendar } from '../schedule/readCalendar';
import { createSchedule } from '../schedule/store';
import { uidsOf, writeCalendar } from '../schedule/writeCalendar';

/**
 * Times are in milliseconds.
 */
const DAY = 24 * 60 * 60_000;
/**
 * Somewhat more than a year. It limits both the range that a request may ask for and how far
 * `inTerm` looks for a first date.
 */
const LONGEST_RANGE = 400 * DAY;

/** A weekly event in the semester of its book. One that would never take place is refused: nobody would find it again. */
function inTerm<T extends SchedulePlan>(event: T, book: ScheduleBook): T {
  const placed = inSemester(event, book);
  const { startAt, repeatMode, recurrence } = placed;
  // Only weekly events are tried out, without exceptions and over 400 days from their start. A
  // single date is enough to accept one.
  if (repeatMode !== 'weekly' || occurrencesOf(placed, [], startAt, startAt + LONGEST_RANGE).length > 0) return placed;
  // Two causes get their own words. If the last day lies before the start, the semester is over
  // and a new book is needed; otherwise the weekdays and weeks never meet within it.
  throw badRequest(
    recurrence.until !== undefined && recurrence.until < startAt
      ? `“${book.name}”的学期到 ${book.semesterEndDate} 就结束了，请先在“管理日程本”中新建这个学期的日程本。`
      : '按现在的星期和周次，这项安排在学期里一次也排不上，请核对后再保存。',
  );
}

/** The app sends the bytes of a file that is not in UTF-8, which it can't read itself. */
function calendarText(body: JsonRecord): string {
  // Either field holds a whole file, so the usual limit on the length of a text is lifted.
  const whole = { max: Number.POSITIVE_INFINITY };
  // The bytes win when both fields are sent. A Buffer is truthy even when it is empty, so
  // `content` is read only if no bytes came at all.
  const bytes = optional(body, 'contentBase64', () => Buffer.from(text(body, 'contentBase64', whole), 'base64'));
  return bytes ? readText(bytes) : text(body, 'content', whole);
}

/** What a form says of the days on which an event takes place. */
function daysOf({ startAt, repeatMode, recurrence }: SchedulePlan): string {
  // The three fields named here are left out of the comparison. Moving an event from nine to ten
  // on the same day gives the same text; another start day, repeat mode or any other difference in
  // the recurrence gives a different one.
  const { weekAnchorAt, until, intervalWeeks, ...days } = recurrence as WeeklyRecurrence;
  return JSON.stringify([repeatMode, dayOf(startAt), days]);
}

/** Courses, shifts and other arrangements, and when they take place. */
export default {
  name: 'schedule',
  migrations: [
    `CREATE TABLE schedule_books (
      id TEXT PRIMARY KEY,
      user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
      book TEXT NOT NULL
    );
    CREATE INDEX schedule_books_by_user ON schedule_books (user_id);
    CREATE TABLE schedule_events (
      id TEXT PRIMARY KEY,
      user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
      book_id TEXT NOT NULL REFERENCES schedule_books ON DELETE CASCADE,
      event TEXT NOT NULL
    );
    CREATE INDEX schedule_events_by_user ON schedule_events (user_id);
    CREATE TABLE schedule_exceptions (
      id TEXT PRIMARY KEY,
      event_id TEXT NOT NULL REFERENCES schedule_events ON DELETE CASCADE,
      original_start_at INTEGER NOT NULL,
      exception TEXT NOT NULL,
      UNIQUE (event_id, original_start_at)
    );`,
    // What an event that came from a calendar file is called there.
    'ALTER TABLE schedule_events ADD COLUMN uid TEXT;',
  ],
  routes(route, { db, now }) {
    const schedule = createSchedule(db);
    const { booksOf, eventsOf, ownBook, ownEvent, filedEvents, occurrences } = schedule;

    // A missing bound becomes NaN and is left to `time` to judge. Two equal bounds are accepted; a
    // reversed range or one over 400 days is not.
    function range({ query }: OpenCall) {
      const asked = { from: Number(query.from), to: Number(query.to) };
      const [from, to] = [time(asked, 'from'), time(asked, 'to')];
      if (to < from || to - from > LONGEST_RANGE) throw badRequest('请选择一年以内的时间范围。');
      return [from, to] as const;
    }

    route('GET', '/schedule/bootstrap', ({ userId }) => ({
      books: booksOf(userId).filter(({ archived }) => !archived),
    }));
    route('POST', '/schedule/books', ({ userId, body }) => {
      return { book: schedule.addBook(userId, readBook(body)) };
    });
    route('PATCH', '/schedule/books/:id', ({ userId, params, body }) => {
      // The id has its own column, so it is taken off before the rest goes back into the JSON. Of
      // the body, only `archived` counts.
      const { id, ...book } = ownBook(userId, params.id);
      const changed = { ...book, archived: flag(body, 'archived') };
      db.prepare('UPDATE schedule_books SET book = ? WHERE id = ?').run(JSON.stringify(changed), id);
      return { book: ownBook(userId, id) };
    });

    route('GET', '/schedule/events', ({ userId, query }) => ({ events: eventsOf(userId, query.bookId) }));
    route('POST', '/schedule/events', ({ userId, body }) => {
      const book = ownBook(userId, text(body, 'bookId'));
      // The event is fitted to its book before it is stored, so a refusal leaves nothing behind.
      // The answer is read back from the store.
      return { event: ownEvent(userId, schedule.addEvent(userId, book.id, inTerm(readEvent(body), book))) };
    });
    route('PATCH', '/schedule/events/:id', ({ userId, params, body }) => {
      // `id` and `bookId` are columns. Left in `event`, they would be merged into what `readEvent`
      // gets.
      const { id, bookId, ...event } = ownEvent(userId, params.id);
      // Links are added one at a time and stay when the rest of the event is edited.
      const links = { ...event.links, ...readLinks(body) };
      // A new book is looked up for this user in the same way as the old one, so an event can't be
      // moved by id alone.
      const book = ownBook(userId, body.bookId === undefined ? bookId : text(body, 'bookId'));
      // The body is laid over the stored event and the whole is read again, so an edit of one
      // field passes the same checks as a new event.
      const changed = readEvent({ ...event, ...body });
      // A calendar file can say more of when it takes place than a form, such as a last day in the middle of a week.
      const sameDays = book.id === bookId && daysOf(changed) === daysOf(event);
      // If the book and the days are the same, the stored recurrence is kept whole, including the
      // parts that `daysOf` ignores. Renaming an imported course that ends on a Wednesday keeps
      // that Wednesday; moving it to another weekday sends it through `inTerm`.
      const kept = sameDays ? { ...changed, recurrence: event.recurrence } : inTerm(changed, book);
      db.prepare('UPDATE schedule_events SET book_id = ?, event = ? WHERE id = ?').run(
        book.id,
        JSON.stringify({ ...kept, links }),
        id,
      );
      return { event: ownEvent(userId, id) };
    });
    route('DELETE', '/schedule/events/:id', ({ userId, params }) => {
      // The DELETE itself doesn't look at the user, so the id has to come from `ownEvent`.
      db.prepare('DELETE FROM schedule_events WHERE id = ?').run(ownEvent(userId, params.id).id);
      return { deleted: true };
    });

    route('POST', '/schedule/events/:id/exceptions', ({ userId, params, body }) => {
      const event = ownEvent(userId, params.id);
      const exception = readException(body);
      return { exceptionId: schedule.keepException(event.id, exception) };
    });
    route('DELETE', '/schedule/exceptions/:id', ({ userId, params }) => {
      // An exception has no user of its own, so its owner is found through the event. One that
      // doesn't exist and one of another user both change 0 rows and get the same answer.
      const { changes } = db
        .prepare(
          `DELETE FROM schedule_exceptions
           WHERE id = ? AND event_id IN (SELECT id FROM schedule_events WHERE user_id = ?)`,
        )
        .run(params.id, userId);
      if (changes === 0) throw notFound('这次调整');
      return { deleted: true };
    });

    route('GET', '/schedule/export.ics', ({ userId, query, reply }) => {
      reply.type('text/calendar; charset=utf-8');
      return writeCalendar(filedEvents(userId, query.bookId), now());
    });
    route('POST', '/schedule/import.ics', ({ userId, body }) => {
      const open = booksOf(userId).filter(({ archived }) => !archived);
      const bookId = optional(body, 'bookId', () => text(body, 'bookId'));
      // A book that is named wins. Otherwise the first open book of the kind 'custom' is taken,
      // and failing that the first open one.
      const book = bookId ? ownBook(userId, bookId) : (open.find(({ kind }) => kind === 'custom') ?? open[0]);
      if (!book) throw badRequest('请先创建一个日程本，再导入日历文件。');
      const { found, doubles, warnings } = readCalendar(calendarText(body), book);
      // Taken from all of the user's books, not just the one imported into, so the same file is
      // not added again to a second book.
      const known = new Set(filedEvents(userId).flatMap(uidsOf));
      // An entry without `partOf` is compared by its own uid twice. One that belongs to an entry
      // already known is skipped along with it.
      const fresh = found.filter(({ uid, partOf = uid }) => !known.has(uid) && !known.has(partOf));
      for (const { uid, event, exceptions: changes } of fresh) {
        const id = schedule.addEvent(userId, book.id, event, uid);
        // The last word on a day counts. A file can hold so many that they can't be compared one by one.
        const byDay = new Map(changes.map((change) => [dayOf(change.originalStartAt), change]));
        for (const change of byDay.values()) schedule.addException(id, change);
      }
      // Of 10 entries found, 3 of them known, and 2 doubles, 7 are imported and 10 - 7 + 2 = 5 are
      // skipped.
      return { imported: fresh.length, skipped: found.length - fresh.length + doubles, warnings };
    });

    route('GET', '/schedule/occurrences', (call) => ({
      occurrences: occurrences(call.userId, ...range(call), call.query.bookId),
    }));
    route('GET', '/schedule/agenda', (call) => {
      const all = occurrences(call.userId, ...range(call), call.query.bookId, call.query.includeCancelled === '1');
      // An occurrence stands under the day on which it starts, even if it runs past midnight. Days
      // without any have no key.
      const byDay: Record<string, typeof all> = {};
      for (const each of all) {
        byDay[cnDayKey(each.startAt)] ??= [];
        byDay[cnDayKey(each.startAt)].push(each);
      }
      return { occurrences: all, byDay, stats: { total: all.length } };
    });
    route('GET', '/schedule/next', ({ userId, query }) => {
      // The upper limit of 365 days keeps this search below the longest range as well.
      const days = integer({ days: Number(query.withinDays ?? 30) }, 'days', 1, 365);
      // What has already begun is not the next one, even if the range includes it. `find` takes
      // the first match, so this relies on the occurrences being in order of time.
      const coming = occurrences(userId, now(), now() + days * DAY).find(({ startAt }) => startAt >= now());
      return { next: coming ?? null };
    });
  },
} satisfies Family;
