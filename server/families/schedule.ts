import type { ScheduleBook, ScheduleEvent, SchedulePlan } from '@/contracts/schedule';
import { cnDayKey } from '@/core/days';
import { badRequest, notFound } from '../errors';
import type { Family, OpenCall } from '../family';
import { flag, integer, optional, text, time } from '../input';
import { inSemester, readBook, readEvent, readException, readLinks } from '../schedule/input';
import { dayOf, type Exception, occurrencesOf } from '../schedule/occurrences';
import { readCalendar } from '../schedule/readCalendar';
import { type FiledEvent, uidsOf, writeCalendar } from '../schedule/writeCalendar';
import { newId } from '../sessions';

const DAY = 24 * 60 * 60_000;
const LONGEST_RANGE = 400 * DAY;
const MOST_OCCURRENCES = 5_000;

/** A weekly event in the semester of its book. One that would never take place is refused: nobody would find it again. */
function inTerm<T extends SchedulePlan>(event: T, book: ScheduleBook): T {
  const placed = inSemester(event, book);
  const { startAt, repeatMode, recurrence } = placed;
  if (repeatMode !== 'weekly' || occurrencesOf(placed, [], startAt, startAt + LONGEST_RANGE).length > 0) return placed;
  throw badRequest(
    recurrence.until !== undefined && recurrence.until < startAt
      ? `“${book.name}”的学期到 ${book.semesterEndDate} 就结束了，请先在“管理日程本”中新建这个学期的日程本。`
      : '按现在的星期和周次，这项安排在学期里一次也排不上，请核对后再保存。',
  );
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
    const books = db.prepare('SELECT id, book FROM schedule_books WHERE user_id = ? ORDER BY rowid');
    const events = db.prepare(
      'SELECT id, book_id AS bookId, event FROM schedule_events WHERE user_id = ? ORDER BY rowid',
    );
    const uids = db.prepare("SELECT id, coalesce(uid, id || '@norvane') AS uid FROM schedule_events WHERE user_id = ?");
    const addEvent = db.prepare(
      'INSERT INTO schedule_events (id, user_id, book_id, event, uid) VALUES (?, ?, ?, ?, ?)',
    );
    const addException = db.prepare('INSERT INTO schedule_exceptions VALUES (?, ?, ?, ?)');
    const dropException = db.prepare('DELETE FROM schedule_exceptions WHERE id = ?');
    const exceptions = db.prepare('SELECT id, exception FROM schedule_exceptions WHERE event_id = ?');

    const booksOf = (userId: string) =>
      (books.all(userId) as { id: string; book: string }[]).map(
        ({ id, book }): ScheduleBook => ({ id, ...JSON.parse(book) }),
      );
    const eventsOf = (userId: string, bookId?: string) =>
      (events.all(userId) as { id: string; bookId: string; event: string }[])
        .filter((row) => !bookId || row.bookId === bookId)
        .map(({ event, id, bookId }): ScheduleEvent => ({ ...JSON.parse(event), id, bookId }));
    const exceptionsOf = (eventId: string) =>
      (exceptions.all(eventId) as { id: string; exception: string }[]).map(
        ({ id, exception }): Exception => ({ id, ...JSON.parse(exception) }),
      );

    function filedEvents(userId: string, bookId?: string): FiledEvent[] {
      const names = new Map((uids.all(userId) as { id: string; uid: string }[]).map(({ id, uid }) => [id, uid]));
      return eventsOf(userId, bookId).map((event) => ({
        ...event,
        uid: names.get(event.id) as string,
        exceptions: exceptionsOf(event.id),
      }));
    }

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

    type Change = ReturnType<typeof readException>;
    function insertException(eventId: string, exception: Change): string {
      const id = newId('x');
      addException.run(id, eventId, exception.originalStartAt, JSON.stringify(exception));
      return id;
    }
    function keepException(eventId: string, exception: Change): string {
      for (const { id, originalStartAt } of exceptionsOf(eventId)) {
        if (dayOf(originalStartAt) === dayOf(exception.originalStartAt)) dropException.run(id);
      }
      return insertException(eventId, exception);
    }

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
            const changed = exception?.action === 'override' ? exception : undefined;
            return {
              ...shown,
              occurrenceId: `${eventId}-${times.originalStartAt}`,
              eventId,
              bookName: bookNames.get(event.bookId) ?? '',
              title: changed?.title || event.title,
              location: changed?.location ?? event.location,
              note: changed?.note ?? event.note,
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

    route('GET', '/schedule/bootstrap', ({ userId }) => ({
      books: booksOf(userId).filter(({ archived }) => !archived),
    }));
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
      const book = ownBook(userId, text(body, 'bookId'));
      const id = newId('e');
      addEvent.run(id, userId, book.id, JSON.stringify(inTerm(readEvent(body), book)), null);
      return { event: ownEvent(userId, id) };
    });
    route('PATCH', '/schedule/events/:id', ({ userId, params, body }) => {
      const { id, bookId, ...event } = ownEvent(userId, params.id);
      // Links are added one at a time and stay when the rest of the event is edited.
      const links = { ...event.links, ...readLinks(body) };
      const book = ownBook(userId, body.bookId === undefined ? bookId : text(body, 'bookId'));
      const changed = readEvent({ ...event, ...body });
      const kept = { ...(body.recurrence === undefined ? changed : inTerm(changed, book)), links };
      db.prepare('UPDATE schedule_events SET book_id = ?, event = ? WHERE id = ?').run(
        book.id,
        JSON.stringify(kept),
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
      return { exceptionId: keepException(event.id, exception) };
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

    route('GET', '/schedule/export.ics', ({ userId, query, reply }) => {
      reply.type('text/calendar; charset=utf-8');
      return writeCalendar(filedEvents(userId, query.bookId), now());
    });
    route('POST', '/schedule/import.ics', ({ userId, body }) => {
      const open = booksOf(userId).filter(({ archived }) => !archived);
      const bookId = optional(body, 'bookId', () => text(body, 'bookId'));
      const book = bookId ? ownBook(userId, bookId) : (open.find(({ kind }) => kind === 'custom') ?? open[0]);
      if (!book) throw badRequest('请先创建一个日程本，再导入日历文件。');
      const { found, doubles, warnings } = readCalendar(text(body, 'content', { max: Number.POSITIVE_INFINITY }), book);
      const known = new Set(filedEvents(userId).flatMap(uidsOf));
      const fresh = found.filter(({ uid, partOf = uid }) => !known.has(uid) && !known.has(partOf));
      for (const { uid, event, exceptions: changes } of fresh) {
        const id = newId('e');
        addEvent.run(id, userId, book.id, JSON.stringify(event), uid);
        // The last word on a day counts. A file can hold so many that they can't be compared one by one.
        const byDay = new Map(changes.map((change) => [dayOf(change.originalStartAt), change]));
        for (const change of byDay.values()) insertException(id, change);
      }
      return { imported: fresh.length, skipped: found.length - fresh.length + doubles, warnings };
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
