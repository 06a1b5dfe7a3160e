/*
 * Checks the way from the schedule form to the body that is sent, and back from an event to the
 * form. The cases start from complete forms made by formFor and change only what they are about.
 * They cover how typed text is read, which limits a book sets, what is reported as a problem, and
 * how weekdays move between the phone's zone and the server's.
 */
import { expect, test, vi } from 'vitest';
import type { ScheduleBook, ScheduleEvent } from '@/contracts/schedule';
import { eventBody, formFor, formOfEvent, parseNumberList, problemOf, type ScheduleForm } from './scheduleForm';

const book: ScheduleBook = {
  id: 'b1',
  kind: 'course',
  name: '我的课程表',
  color: '#123456',
  semesterStartDate: '2026-02-23',
  semesterEndDate: '2026-07-05',
  archived: false,
};
/**
 * Thursday 5 March 2026 at 09:00, since months count from 0 here. That is where weekday 4 in the
 * course test comes from.
 */
const at = new Date(2026, 2, 5, 9).getTime();
const course = { ...formFor('course', [book], at), title: ' 病理学 ' };
const shift = { ...formFor('shift', [book], at), title: '夜班' };

// The offset is taken off each number, so "1 2" with offset 1 gives 0 and 1, while "0" would fall
// below zero and is dropped. Duplicates, negatives, fractions and words disappear, and the rest is
// sorted.
test.each([
  ['5,1，3、3', 0, [1, 3, 5]],
  ['', 0, []],
  ['2,x,-1,1.5', 0, [2]],
  ['1 2', 1, [0, 1]],
  ['0', 1, []],
])('reads the numbers in "%s" from %i up', (text, offset, numbers) => {
  expect(parseNumberList(text, offset)).toEqual(numbers);
});

test('a course repeats within the semester of its book', () => {
  // The semester's last day counts in full, up to 23:59:59. Weeks are numbered from the semester's
  // first day, not from the first lesson.
  expect(eventBody(course, book, '#000000')).toMatchObject({
    title: '病理学',
    endAt: at + 90 * 60_000,
    color: '#123456',
    recurrence: {
      weekAnchorAt: new Date(2026, 1, 23).getTime(),
      until: new Date(2026, 6, 5, 23, 59, 59).getTime(),
      weekdays: [4],
      weekNumbers: [],
    },
    links: { focusSubject: '病理学' },
  });
  // Without a book there is no semester, so weeks count from the start itself and the repetition
  // has no end.
  const free = eventBody({ ...course, kind: 'custom' }, undefined, '#000000');
  expect(free).toMatchObject({ color: '#000000', recurrence: { weekAnchorAt: at }, links: {} });
  expect(free.recurrence).not.toHaveProperty('until');
});

test.each([
  ['', 1],
  ['0', 1],
  ['99', 60],
  ['2.5', 3],
])('a cycle of "%s" days has %i', (cycleLengthDays, length) => {
  const body = eventBody({ ...shift, repeatMode: 'rotation', cycleLengthDays }, book, '#000000');
  expect(body.recurrence).toEqual({ cycleLengthDays: length, activeCycleDays: [0, 1] });
});

// The first row is the valid form: no problem at all gives undefined. Each other row breaks one
// thing.
test.each<[string | undefined, Partial<ScheduleForm>]>([
  [undefined, {}],
  ['还没有日程本', { bookId: '' }],
  ['还差一个标题', { title: ' ' }],
  ['结束时间不正确', { startAt: at + 2 * 24 * 60 * 60_000 }],
  ['还没有选星期', { repeatMode: 'weekly', weekdays: [] }],
  ['上班日不在周期里', { repeatMode: 'rotation', activeCycleDays: '1,5' }],
  ['上班日不在周期里', { repeatMode: 'rotation', activeCycleDays: '' }],
])('%s', (title, change) => {
  expect(problemOf({ ...shift, ...change })?.title).toBe(title);
});

test.each([
  ['Asia/Shanghai', 20, [1, 3]],
  // Already Tuesday where the server counts.
  ['America/New_York', 20, [2, 4]],
  ['America/New_York', 9, [1, 3]],
  // Still Sunday there.
  ['Pacific/Auckland', 2, [0, 2]],
])('in %s a lesson at %i on Mondays and Wednesdays is sent for the days of the server', (zone, hour, weekdays) => {
  vi.stubEnv('TZ', zone);
  // Built after the zone is set, so it is Monday 2 March at that hour on the phone. 20:00 in New
  // York is already 09:00 on Tuesday in Shanghai, so both weekdays move on by one.
  const startAt = new Date(2026, 2, 2, hour).getTime();
  const form = { ...formFor('course', [book], startAt), title: '病理学', weekdays: [1, 3] };
  const body = eventBody(form, undefined, '#000000');
  expect(body.recurrence).toMatchObject({ weekdays });
  // The way back has to undo the shift, or the weekdays would wander each time an event is opened
  // and saved.
  expect(formOfEvent({ id: 'e', ...body } as unknown as ScheduleEvent)).toEqual(form);
});
