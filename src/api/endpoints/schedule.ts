/*
 * Manages schedule books, their events and the exceptions to events, and reads them back as
 * events, as occurrences in a range or as an agenda. All requests but the export go through
 * `call`; the export uses `requestText`, because its answer is text. Bodies of writes are typed
 * only as `object`, so the compiler checks none of their fields.
 */
import type {
  ScheduleAgenda,
  ScheduleBook,
  ScheduleEvent,
  ScheduleIcsImportResult,
  ScheduleOccurrence,
} from '@/contracts/schedule';
import type { HolidayDay } from '@/contracts/task';
import { call, form, seg, whenSet } from '../call';
import { requestText } from '../transfers';

export const schedule = {
  getHolidays: (token: string, year: number) =>
    call<{ days: ({ date: string } & HolidayDay)[] }>('GET', `/calendar/holidays?year=${seg(year)}`, token),
  getScheduleBootstrap: (token: string) => call<{ books: ScheduleBook[] }>('GET', '/schedule/bootstrap', token),
  createScheduleBook: (token: string, book: object) =>
    call<{ book: ScheduleBook }>('POST', '/schedule/books', token, book),
  updateScheduleBook: (token: string, bookId: string, changes: object) =>
    call('PATCH', `/schedule/books/${seg(bookId)}`, token, changes),
  createScheduleEvent: (token: string, event: object) => call('POST', '/schedule/events', token, event),
  updateScheduleEvent: (token: string, eventId: string, changes: object) =>
    call('PATCH', `/schedule/events/${seg(eventId)}`, token, changes),
  deleteScheduleEvent: (token: string, eventId: string) => call('DELETE', `/schedule/events/${seg(eventId)}`, token),
  // Posted under the event's id with no exception id in the path. `deleteScheduleException` needs
  // the exception's own id instead, not that of the event.
  upsertScheduleException: (token: string, eventId: string, exception: object) =>
    call('POST', `/schedule/events/${seg(eventId)}/exceptions`, token, exception),
  deleteScheduleException: (token: string, exceptionId: string) =>
    call('DELETE', `/schedule/exceptions/${seg(exceptionId)}`, token),
  // Looks 30 days ahead unless told otherwise, which gives `/schedule/next?withinDays=30`. `next`
  // is null when there is no occurrence to report.
  getNextScheduleOccurrence: (token: string, withinDays = 30) =>
    call<{ next: ScheduleOccurrence | null }>('GET', `/schedule/next?withinDays=${seg(withinDays)}`, token),
  importScheduleIcs: (token: string, payload: object) =>
    call<ScheduleIcsImportResult>('POST', '/schedule/import.ics', token, payload),
  // A missing or empty `bookId` drops the query together with its question mark, so the path is
  // then just `/schedule/events`.
  getScheduleEvents: (token: string, bookId?: string) =>
    call<{ events: ScheduleEvent[] }>('GET', `/schedule/events${bookId ? `?bookId=${seg(bookId)}` : ''}`, token),
  // `from` and `to` are passed on as given; their order is not checked here.
  getScheduleOccurrences: (token: string, from: number, to: number, bookId?: string) =>
    call<{ occurrences: ScheduleOccurrence[] }>(
      'GET',
      `/schedule/occurrences?${form({ from, to, bookId: whenSet(bookId) })}`,
      token,
    ),
  // `includeCancelled` becomes 1 when true and undefined when false, never 0, so the flag works by
  // being there and not by its value.
  getScheduleAgenda: (token: string, from: number, to: number, bookId?: string, includeCancelled = false) =>
    call<ScheduleAgenda>(
      'GET',
      `/schedule/agenda?${form({ from, to, bookId: whenSet(bookId), includeCancelled: includeCancelled ? 1 : undefined })}`,
      token,
    ),
  /** The text of a calendar file. */
  exportScheduleIcs: (token: string, bookId?: string) =>
    requestText(`/schedule/export.ics${bookId ? `?bookId=${seg(bookId)}` : ''}`, token),
};
