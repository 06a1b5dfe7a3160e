/*
 * Checks through a running server how a course is bound to the semester of its book: which
 * semesters and courses are refused, which lessons are listed, and what a new title leaves as it
 * was. The tests share one server and one account, so what one of them stores is still there for
 * the next. The last one signs up an account of its own, where its import is the only event.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { eventBody, formOfEvent } from '@/schedule/scheduleForm';
import { startTestServer } from '../testing';

/**
 * Reads a wall time in UTC+8, whatever zone the machine runs in: 08:00 becomes midnight UTC of the
 * same day.
 */
const at = (text: string) => Date.parse(`${text}+08:00`);
let server: Awaited<ReturnType<typeof startTestServer>>;
let token: string;

beforeAll(async () => {
  server = await startTestServer();
  ({ token } = await server.signUp());
});
afterAll(() => server.close());

const call = async (method: string, path: string, body?: object) => server.call(method, path, body, token);
const term = { kind: 'course', name: '大三', color: '#2f8a68' };

test.each([
  ['2026-02-30', '2026-07-05', '真实的日期'],
  ['2026-09-01', '2026-07-05', '学期开始之后'],
])('refuses a semester from %s to %s', async (semesterStartDate, semesterEndDate, reason) => {
  const answer = await call('POST', '/schedule/books', { ...term, semesterStartDate, semesterEndDate });
  expect(answer).toMatchObject({ status: 400, body: { error: expect.stringContaining(reason) } });
});

test('a course keeps to the semester of its book, also when the book was put away', async () => {
  // Over the turn of the year; the first week begins on a Monday, the semester on its Wednesday.
  const semester = { semesterStartDate: '2026-12-23', semesterEndDate: '2027-01-12' };
  const { book } = (await call('POST', '/schedule/books', { ...term, ...semester })).body;
  // As a phone sends it that knows no semester.
  const recurrence = { weekAnchorAt: at('2026-12-28T08:00'), weekdays: [1], weekParity: 'all', weekNumbers: [2, 4] };
  const event = {
    ...{ kind: 'course', color: book.color, bookId: book.id, title: '内科学', reminders: [], repeatMode: 'weekly' },
    ...{ startAt: at('2026-12-28T08:00'), endAt: at('2026-12-28T09:30') },
    recurrence: { ...recurrence, intervalWeeks: 1 },
  };
  const { id } = (await call('POST', '/schedule/events', event)).body.event;
  await call('PATCH', `/schedule/books/${book.id}`, { archived: true });
  // Empty only because the refused semesters above stored no book, and the test that leaves open
  // books behind runs later.
  expect((await call('GET', '/schedule/bootstrap')).body.books).toEqual([]);

  const starts = async () => {
    const path = `/schedule/occurrences?from=${at('2026-12-01T00:00')}&to=${at('2027-03-01T00:00')}`;
    return (await call('GET', path)).body.occurrences.map(({ startAt }: { startAt: number }) => startAt);
  };
  // Counted from the semester, 21 December opens week 1, so weeks 2 and 4 begin on 28 December and
  // 11 January. Counted from the anchor that was sent, they would begin on 4 and 18 January.
  expect(await starts()).toEqual([at('2026-12-28T08:00'), at('2027-01-11T08:00')]);
  // An empty list means every week. The rule has no end of its own; 18 January is missing because
  // the semester ends on the 12th.
  await call('PATCH', `/schedule/events/${id}`, { recurrence: { ...event.recurrence, weekNumbers: [] } });
  expect(await starts()).toEqual(['2026-12-28', '2027-01-04', '2027-01-11'].map((day) => at(`${day}T08:00`)));
});

// The semester has 19 weeks. Week 30 would begin on 29 March 2027, long after its end on 17
// January.
test.each([
  ['begins after the semester', '2027-03-01', [], '就结束了'],
  ['names weeks that the semester lacks', '2026-09-07', [30], '一次也排不上'],
])('a course that %s is refused, since nobody would find it again', async (_, day, weekNumbers, reason) => {
  const semester = { semesterStartDate: '2026-09-07', semesterEndDate: '2027-01-17' };
  const { book } = (await call('POST', '/schedule/books', { ...term, ...semester })).body;
  const answer = await call('POST', '/schedule/events', {
    ...{ kind: 'course', color: book.color, bookId: book.id, title: '内科学', reminders: [], repeatMode: 'weekly' },
    ...{ startAt: at(`${day}T08:00`), endAt: at(`${day}T09:30`) },
    recurrence: { weekAnchorAt: 0, weekdays: [1], weekParity: 'all', weekNumbers, intervalWeeks: 1 },
  });
  expect(answer).toMatchObject({ status: 400, body: { error: expect.stringContaining(reason) } });
});

test('a new title leaves an imported course on its days, though no form can say them', async () => {
  const { token: elsewhere } = await server.signUp();
  const { book } = (await server.call('POST', '/schedule/books', term, elsewhere)).body;
  // The count ends the series in the middle of a week: Monday, Wednesday, Monday. A rule rebuilt
  // from weekdays and whole weeks would add Wednesday, 16 September.
  const entry = ['SUMMARY:读书会', 'DTSTART:20260907T080000', 'RRULE:FREQ=WEEKLY;COUNT=3;BYDAY=MO,WE'];
  const content = ['BEGIN:VCALENDAR', 'BEGIN:VEVENT', ...entry, 'END:VEVENT', 'END:VCALENDAR'].join('\n');
  await server.call('POST', '/schedule/import.ics', { content }, elsewhere);
  const [event] = (await server.call('GET', '/schedule/events', undefined, elsewhere)).body.events;
  // Built by the form's own code, so the request carries all that a save there sends, not just the
  // title.
  const body = eventBody({ ...formOfEvent(event), title: '文献会' }, book, book.color);
  await server.call('PATCH', `/schedule/events/${event.id}`, body, elsewhere);
  const path = `/schedule/occurrences?from=${at('2026-09-01T00:00')}&to=${at('2026-12-01T00:00')}`;
  const { occurrences } = (await server.call('GET', path, undefined, elsewhere)).body;
  expect(occurrences.map(({ title, startAt }: { title: string; startAt: number }) => [title, startAt])).toEqual(
    ['2026-09-07', '2026-09-09', '2026-09-14'].map((day) => ['文献会', at(`${day}T08:00`)]),
  );
});
