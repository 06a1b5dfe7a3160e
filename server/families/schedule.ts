import { cnDayKey } from '@/core/days';
import type { JsonRecord } from '@/core/text';
import { badRequest, notFound } from '../errors';
import type { Family, OpenCall } from '../family';
import { flag, integer, text, time } from '../input';
import {
  readBook,
  readEvent,
  readException,
  readLinks,
  type ScheduleBook,
  type ScheduleEvent,
} from '../schedule/input';
import { type Exception, occurrencesOf } from '../schedule/occurrences';
import { newId } from '../sessions';

const DAY = 24 * 60 * 60_000;
const LONGEST_RANGE = 400 * DAY;
const MOST_OCCURRENCES = 5_000;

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
  ],
  routes(route, { db, now }) {
    const books = db.prepare('SELECT id, book FROM schedule_books WHERE user_id = ? ORDER BY rowid');
    const events = db.prepare(
      'SELECT id, book_id AS bookId, event FROM schedule_events WHERE user_id = ? ORDER BY rowid',
    );
    const exceptions = db.prepare('SELECT id, exception FROM schedule_exceptions WHERE event_id = ?');

    const booksOf = (userId: string) =>
      (books.all(userId) as { id: string; book: string }[]).map(
        ({ id, book }): ScheduleBook => ({ id, ...JSON.parse(book) }),
      );
    const eventsOf = (userId: string, bookId?: string) =>
      (events.all(userId) as { id: string; bookId: string; event: string }[])
        .filter((row) => !bookId || row.bookId === bookId)
        .map(({ event, ...ids }) => ({ ...ids, ...(JSON.parse(event) as ScheduleEvent) }));
    const exceptionsOf = (eventId: string) =>
      (exceptions.all(eventId) as { id: string; exception: string }[]).map(
        ({ id, exception }): Exception & JsonRecord => ({ id, ...JSON.parse(exception) }),
      );

    const ownBook = (userId: string, id: string) => {
      const book = booksOf(userId).find((each) => each.id === id);
      if (!book) throw notFound('这个日程本');
      return book;
    };
    const ownEvent = (userId: string, id: string) => {
      const event = eventsOf(userId).find((each) => each.id === id);
      if (!event) throw notFound('这项日程');
      return event;
    };

    function occurrences(userId: string, from: number, to: number, bookId?: string, includeCancelled = false) {
      const bookNames = new Map(booksOf(userId).map(({ id, name }) => [id, name]));
      let count = 0;
      return eventsOf(userId, bookId)
        .flatMap((event) => {
          const found = occurrencesOf(event, exceptionsOf(event.id), from, to);
          count += found.length;
          if (count > MOST_OCCURRENCES) throw badRequest('这段时间里的日程太多了，请选短一些的时间范围。');
          return found.map(({ exception, ...times }) => {
            const { repeatMode: _, recurrence: __, id: eventId, ...shown } = event;
            const changed = exception?.action === 'override' ? (exception as JsonRecord) : {};
            return {
              ...shown,
              occurrenceId: `${eventId}-${times.originalStartAt}`,
              eventId,
              bookName: bookNames.get(event.bookId) ?? '',
              title: (changed.title as string) || event.title,
              location: changed.location ?? event.location,
              note: changed.note ?? event.note,
              ...times,
              allDay: false,
              isCancelled: exception?.action === 'cancel',
              isException: exception?.action === 'override',
              exceptionId: exception?.id,
            };
          });
        })
        .filter(({ isCancelled }) => includeCancelled || !isCancelled)
        .sort((a, b) => a.startAt - b.startAt);
    }
    function range({ query }: OpenCall) {
      const asked = { from: Number(query.from), to: Number(query.to) };
      const [from, to] = [time(asked, 'from'), time(asked, 'to')];
      if (to < from || to - from > LONGEST_RANGE) throw badRequest('请选择一年以内的时间范围。');
      return [from, to] as const;
    }

    route('GET', '/schedule/bootstrap', ({ userId }) => ({ books: booksOf(userId) }));
    route('POST', '/schedule/books', ({ userId, body }) => {
      const id = newId('b');
      db.prepare('INSERT INTO schedule_books VALUES (?, ?, ?)').run(id, userId, JSON.stringify(readBook(body)));
      return { book: ownBook(userId, id) };
    });
    route('PATCH', '/schedule/books/:id', ({ userId, params, body }) => {
      const { id, ...book } = ownBook(userId, params.id);
      const changed = { ...book, archived: flag(body, 'archived') };
      db.prepare('UPDATE schedule_books SET book = ? WHERE id = ?').run(JSON.stringify(changed), id);
      return { book: ownBook(userId, id) };
    });

    route('GET', '/schedule/events', ({ userId, query }) => ({ events: eventsOf(userId, query.bookId) }));
    route('POST', '/schedule/events', ({ userId, body }) => {
      const bookId = ownBook(userId, text(body, 'bookId')).id;
      const id = newId('e');
      const event = JSON.stringify(readEvent(body));
      db.prepare('INSERT INTO schedule_events VALUES (?, ?, ?, ?)').run(id, userId, bookId, event);
      return { event: ownEvent(userId, id) };
    });
    route('PATCH', '/schedule/events/:id', ({ userId, params, body }) => {
      const { id, bookId, ...event } = ownEvent(userId, params.id);
      // Links are added one at a time and stay when the rest of the event is edited.
      const links = { ...event.links, ...readLinks(body) };
      const book = body.bookId === undefined ? bookId : ownBook(userId, text(body, 'bookId')).id;
      const changed = { ...readEvent({ ...event, ...body }), links };
      db.prepare('UPDATE schedule_events SET book_id = ?, event = ? WHERE id = ?').run(
        book,
        JSON.stringify(changed),
        id,
      );
      return { event: ownEvent(userId, id) };
    });
    route('DELETE', '/schedule/events/:id', ({ userId, params }) => {
      db.prepare('DELETE FROM schedule_events WHERE id = ?').run(ownEvent(userId, params.id).id);
      return { deleted: true };
    });

    route('POST', '/schedule/events/:id/exceptions', ({ userId, params, body }) => {
      const event = ownEvent(userId, params.id);
      const exception = readException(body);
      const values = [newId('x'), event.id, exception.originalStartAt, JSON.stringify(exception)];
      db.prepare('INSERT OR REPLACE INTO schedule_exceptions VALUES (?, ?, ?, ?)').run(...values);
      return { exceptionId: values[0] };
    });
    route('DELETE', '/schedule/exceptions/:id', ({ userId, params }) => {
      const { changes } = db
        .prepare(
          `DELETE FROM schedule_exceptions
           WHERE id = ? AND event_id IN (SELECT id FROM schedule_events WHERE user_id = ?)`,
        )
        .run(params.id, userId);
      if (changes === 0) throw notFound('这次调整');
      return { deleted: true };
    });

    route('GET', '/schedule/occurrences', (call) => ({
      occurrences: occurrences(call.userId, ...range(call), call.query.bookId),
    }));
    route('GET', '/schedule/agenda', (call) => {
      const all = occurrences(call.userId, ...range(call), call.query.bookId, call.query.includeCancelled === '1');
      const byDay: Record<string, typeof all> = {};
      for (const each of all) {
        byDay[cnDayKey(each.startAt)] ??= [];
        byDay[cnDayKey(each.startAt)].push(each);
      }
      return { occurrences: all, byDay, stats: { total: all.length } };
    });
    route('GET', '/schedule/next', ({ userId, query }) => {
      const days = integer({ days: Number(query.withinDays ?? 30) }, 'days', 1, 365);
      const coming = occurrences(userId, now(), now() + days * DAY).find(({ startAt }) => startAt >= now());
      return { next: coming ?? null };
    });
  },
} satisfies Family;
