/*
 * Keeps books, events and exceptions as JSON in database rows and expands events into dated
 * occurrences on request. Reads start from a user's rows, parse them and narrow them down in
 * memory, so the own… lookups and the occurrence list share booksOf and eventsOf. Nothing is
 * cached between calls; the prepared statements are the only shared state.
 */
import type { ScheduleBook, ScheduleEvent } from '@/contracts/schedule';
import type { Db } from '../database';
import { badRequest, notFound } from '../errors';
import { newId } from '../sessions';
import type { readBook, readEvent, readException } from './input';
import { dayOf, type Exception, occurrencesOf } from './occurrences';
import type { FiledEvent } from './writeCalendar';

const MOST_OCCURRENCES = 5_000;

type NewBook = ReturnType<typeof readBook>;
type NewEvent = ReturnType<typeof readEvent>;
type Change = ReturnType<typeof readException>;

/** The books, events and exceptions of every account. */
export function createSchedule(db: Db) {
  const books = db.prepare('SELECT id, book FROM schedule_books WHERE user_id = ? ORDER BY rowid');
  const events = db.prepare(
    'SELECT id, book_id AS bookId, event FROM schedule_events WHERE user_id = ? ORDER BY rowid',
  );
  // An event without a stored uid gets one made from its id, so its name in calendar files is the
  // same at each export.
  const uids = db.prepare("SELECT id, coalesce(uid, id || '@norvane') AS uid FROM schedule_events WHERE user_id = ?");
  const insertBook = db.prepare('INSERT INTO schedule_books VALUES (?, ?, ?)');
  const insertEvent = db.prepare(
    'INSERT INTO schedule_events (id, user_id, book_id, event, uid) VALUES (?, ?, ?, ?, ?)',
  );
  const insertException = db.prepare('INSERT INTO schedule_exceptions VALUES (?, ?, ?, ?)');
  const dropException = db.prepare('DELETE FROM schedule_exceptions WHERE id = ?');
  const exceptions = db.prepare('SELECT id, exception FROM schedule_exceptions WHERE event_id = ?');

  const booksOf = (userId: string) =>
    (books.all(userId) as { id: string; book: string }[]).map(
      ({ id, book }): ScheduleBook => ({ id, ...JSON.parse(book) }),
    );
  // Without a book id this gives the events of all the user's books. The row's id and book id are
  // spread last and so win over keys of the same name in the JSON.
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

  // Somebody else's book and one that doesn't exist end in the same error, since the search covers
  // the user's own books alone.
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

  // The event id is used as given, with no user to compare it to, so ownership has to be settled
  // before, for instance with ownEvent. Earlier exceptions for the same day stay.
  function addException(eventId: string, exception: Change): string {
    const id = newId('x');
    insertException.run(id, eventId, exception.originalStartAt, JSON.stringify(exception));
    return id;
  }
  // Leaves one exception for a day of UTC+8: a new one for 10:00 on 3 March replaces one made for
  // 08:00 that day, and gets a new id. Days are compared because occurrencesOf matches exceptions
  // by day as well.
  function keepException(eventId: string, exception: Change): string {
    for (const { id, originalStartAt } of exceptionsOf(eventId)) {
      if (dayOf(originalStartAt) === dayOf(exception.originalStartAt)) dropException.run(id);
    }
    return addException(eventId, exception);
  }

  function occurrences(userId: string, from: number, to: number, bookId?: string, includeCancelled = false) {
    const bookNames = new Map(booksOf(userId).map(({ id, name }) => [id, name]));
    let count = 0;
    return eventsOf(userId, bookId)
      .flatMap((event) => {
        const found = occurrencesOf(event, exceptionsOf(event.id), from, to);
        count += found.length;
        // The count runs across all events and includes cancelled occurrences, even if they are
        // filtered out later. Checking inside the loop stops before further events are expanded.
        if (count > MOST_OCCURRENCES) throw badRequest('这段时间里的日程太多了，请选短一些的时间范围。');
        // These times are spread after the event's fields, so each occurrence shows its own start
        // and end instead of the first ones. Its occurrenceId uses the original start and
        // therefore survives a move by an exception.
        return found.map(({ exception, ...times }) => {
          const { repeatMode: _, recurrence: __, id: eventId, ...shown } = event;
          // A cancellation carries no texts, so the event's own are shown for it.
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

  return {
    booksOf,
    eventsOf,
    ownBook,
    ownEvent,
    filedEvents,
    occurrences,
    addException,
    keepException,
    addBook(userId: string, book: NewBook): ScheduleBook {
      const id = newId('b');
      insertBook.run(id, userId, JSON.stringify(book));
      // Reading the book back returns it as stored: JSON drops undefined fields, so a semester
      // date that wasn't given is missing altogether.
      return ownBook(userId, id);
    },
    /** `uid` is what the event is called in the calendar file that it came from. */
    addEvent(userId: string, bookId: string, event: NewEvent, uid: string | null = null): string {
      const id = newId('e');
      insertEvent.run(id, userId, bookId, JSON.stringify(event), uid);
      return id;
    },
  };
}
