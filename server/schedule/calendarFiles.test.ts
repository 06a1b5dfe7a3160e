/*
 * Checks that calendar files survive a round trip, that entries written by other calendars land on
 * the right times or raise a warning, and that broken or huge files do no harm to the reading. All
 * tests but the last compare the lessons that `timesOf` unfolds from the rules, so two rules count
 * as equal when they yield the same times. `file` wraps lines into a calendar with one entry,
 * which some tests take apart again to join several. The last test goes through a server whose
 * clock stands at NOW.
 */
import { expect, test } from 'vitest';
import type { ScheduleBook, SchedulePlan } from '@/contracts/schedule';
import { startTestServer } from '../testing';
import { readEvent, readException } from './input';
import { occurrencesOf } from './occurrences';
import { readCalendar } from './readCalendar';
import { type FiledEvent, writeCalendar } from './writeCalendar';

const at = (text: string) => Date.parse(`${text}+08:00`);
const NOW = at('2026-09-01T12:00');
/**
 * Wider than the semester on both sides. It also cuts rules without an end: every other week from
 * 28 December stops at 25 January, since 8 February lies outside.
 */
const TERM = [at('2026-09-01T00:00'), at('2027-02-01T00:00')] as const;

const book: ScheduleBook = {
  id: 'b',
  kind: 'course',
  name: '大三',
  color: '#2f8a68',
  semesterStartDate: '2026-09-07',
  semesterEndDate: '2027-01-17',
  archived: false,
};

type Timed = { event: SchedulePlan & { title: string }; exceptions: ReturnType<typeof readException>[] };
/**
 * Gives one sorted line for each lesson that takes place, with its start in UTC+8, its minutes and
 * its title, so the order of the entries does not matter. Cancelled lessons drop out, and moved
 * ones show their new time.
 */
const timesOf = (list: readonly Timed[]) =>
  list
    .flatMap(({ event, exceptions }) => {
      const known = exceptions.map((each, index) => ({ id: String(index), ...each }) as never);
      return occurrencesOf(event, known, ...TERM).flatMap(({ startAt, endAt, exception }) => {
        const { action, title } = (exception ?? {}) as { action?: string; title?: string };
        // Eight hours are added first, so that the UTC text of the date shows the wall time of
        // UTC+8.
        const day = new Date(startAt + 8 * 3600_000).toISOString().slice(0, 16);
        return action === 'cancel' ? [] : [`${day} ${(endAt - startAt) / 60_000} ${title || event.title}`];
      });
    })
    .sort();

const weekly = {
  weekAnchorAt: at('2026-09-07T00:00'),
  weekdays: [1, 3],
  weekParity: 'all',
  weekNumbers: [] as number[],
};
/**
 * `rule` changes single fields of the weekly recurrence, while `more` is spread last and replaces
 * whole fields: a rotation passed there drops the weekly recurrence with its `until`.
 */
const lesson = (title: string, rule: object, more: object = {}) =>
  readEvent({
    kind: 'course',
    color: book.color,
    title,
    // Before eight in the morning the day in UTC is another one.
    startAt: at('2026-09-07T07:30'),
    endAt: at('2026-09-07T09:00'),
    repeatMode: 'weekly',
    recurrence: { ...weekly, intervalWeeks: 1, until: at('2027-01-17T23:59:59'), ...rule },
    reminders: [20],
    ...more,
  });

test('what was exported is the same after an import elsewhere', () => {
  const cancel = readException({ originalStartAt: at('2026-09-14T07:30'), action: 'cancel' });
  const move = readException({
    originalStartAt: at('2026-09-16T07:30'),
    action: 'override',
    overrideStartAt: at('2026-09-18T14:00'),
    overrideEndAt: at('2026-09-18T15:00'),
    overrideTitle: '补课',
    overrideLocation: '',
    overrideNote: '',
  });
  const rotation = { repeatMode: 'rotation', recurrence: { cycleLengthDays: 4, activeCycleDays: [0, 1] } };
  // The first title holds what the format must escape. Its line break is the hardest part: written
  // as it is, the text after it would open another entry.
  const kept: Timed[] = [
    { event: lesson('病理, 生理; \\解剖\r\nBEGIN:VEVENT', {}), exceptions: [cancel, move] },
    { event: lesson('单周', { weekParity: 'odd' }), exceptions: [] },
    { event: lesson('双周', { weekParity: 'even', until: undefined }), exceptions: [] },
    { event: lesson('指定周', { weekNumbers: [2, 3, 7, 18] }), exceptions: [] },
    { event: lesson('夜班', {}, rotation), exceptions: [cancel] },
    { event: lesson('讲座', {}, { repeatMode: 'none' }), exceptions: [] },
  ];
  const filed = kept.map(
    ({ event, exceptions }, index) =>
      ({ ...event, id: '', bookId: 'b', uid: `e${index}`, exceptions }) as unknown as FiledEvent,
  );
  const { found, warnings } = readCalendar(writeCalendar(filed, NOW), book);
  expect(warnings).toEqual([]);
  // A line break in a title may come back as \n instead of \r\n; either becomes one space.
  const plain = (times: string[]) => times.map((time) => time.replace(/\s+/g, ' '));
  expect(plain(timesOf(found))).toEqual(plain(timesOf(kept)));
  // The compared lines say nothing of reminders, so these are checked apart.
  expect(found[0].event.reminders).toEqual([20]);
});

const file = (...lines: string[]) =>
  [
    'BEGIN:VCALENDAR',
    'VERSION:2.0',
    'BEGIN:VEVENT',
    'UID:1',
    'SUMMARY:课',
    ...lines,
    'END:VEVENT',
    'END:VCALENDAR',
  ].join('\r\n');
const SHANGHAI = 'DTSTART;TZID=Asia/Shanghai:20261228T080000';

// Each row gives the lines of an entry, the expected starts in UTC+8 and, where one is due, part
// of the warning. The ends of series are the subtle ones. 20270110T235959Z is 07:59:59 on 11
// January here, one second before that day's lesson, which is thus left out. A bare UNTIL=20270104
// is a day in New York: the lesson at 20:00 there still counts, though it is already 5 January,
// 09:00, here.
test.each<[string, string[], string[], string?]>([
  ['over the turn of the year', [SHANGHAI, 'RRULE:FREQ=WEEKLY;COUNT=3'], ['12-28 08:00', '01-04 08:00', '01-11 08:00']],
  [
    'without a holiday',
    [SHANGHAI, 'RRULE:FREQ=WEEKLY;UNTIL=20270111T000000Z;BYDAY=MO', 'EXDATE;TZID=Asia/Shanghai:20270104T080000'],
    ['12-28 08:00', '01-11 08:00'],
  ],
  ['until the evening before', [SHANGHAI, 'RRULE:FREQ=WEEKLY;UNTIL=20270110T235959Z'], ['12-28 08:00', '01-04 08:00']],
  [
    'until a day that is a later one here',
    ['DTSTART;TZID=America/New_York:20261228T200000', 'RRULE:FREQ=WEEKLY;UNTIL=20270104'],
    ['12-29 09:00', '01-05 09:00'],
  ],
  [
    'every other week, which begins on Sunday there',
    [SHANGHAI, 'RRULE:FREQ=WEEKLY;INTERVAL=2;WKST=SU;BYDAY=SU,MO'],
    ['12-28 08:00'],
    '只导入了第一次',
  ],
  ['every other week', [SHANGHAI, 'RRULE:FREQ=WEEKLY;INTERVAL=2'], ['12-28 08:00', '01-11 08:00', '01-25 08:00']],
  [
    'every third week from a Wednesday',
    ['DTSTART:20261230T080000', 'RRULE:FREQ=WEEKLY;INTERVAL=3;BYDAY=MO,WE'],
    ['12-30 08:00', '01-18 08:00', '01-20 08:00'],
  ],
  ['in another zone', ['DTSTART;TZID=America/New_York:20261228T200000'], ['12-29 09:00']],
  [
    'on Mondays of another zone',
    ['DTSTART:20261228T233000Z', 'RRULE:FREQ=WEEKLY;COUNT=2;BYDAY=MO'],
    ['12-29 07:30', '01-05 07:30'],
  ],
  [
    'on Tuesdays here, though it tells the time in UTC',
    ['DTSTART:20261228T233000Z', 'RRULE:FREQ=WEEKLY;COUNT=2;BYDAY=TU'],
    ['12-29 07:30', '01-05 07:30'],
  ],
  [
    'on working days',
    ['DTSTART:20261231T080000', 'RRULE:FREQ=DAILY;COUNT=3;BYDAY=MO,TU,WE,TH,FR'],
    ['12-31 08:00', '01-01 08:00', '01-04 08:00'],
  ],
  ['that was called off', [SHANGHAI, 'STATUS:CANCELLED'], [], '已经取消'],
  ['as the one changed time of a series', [SHANGHAI, 'RECURRENCE-ID:20261227T080000'], ['12-28 08:00']],
  ['in UTC', ['DTSTART:20261228T200000Z'], ['12-29 04:00']],
  ['on a whole day', ['DTSTART;VALUE=DATE:20261228'], ['12-28 00:00']],
  ['on a whole day, without saying so', ['DTSTART:20261228'], ['12-28 00:00']],
  ['with a line that is none', ['DESCRIPTION:王老师', '地点：A201', '', '带书', SHANGHAI], ['12-28 08:00']],
  [
    'at an hour that moves with the clocks there',
    ['DTSTART;TZID=Europe/Berlin:20261228T100000', 'RRULE:FREQ=WEEKLY;INTERVAL=4'],
    ['12-28 17:00', '01-25 17:00'],
    '会差一小时',
  ],
  ['in a zone nobody knows', ['DTSTART;TZID=Mars/Base:20261228T080000'], ['12-28 08:00'], '时区“Mars/Base”'],
  ['by a rule that is too much', [SHANGHAI, 'RRULE:FREQ=MONTHLY;BYDAY=-1MO'], ['12-28 08:00'], '只导入了第一次'],
  ['by no rule at all', [SHANGHAI, 'RRULE:FREQ=SOMETIMES'], [], '有 1 项安排无法识别'],
])('another calendar writes a lesson %s', (_, lines, times, warning) => {
  const { found, warnings } = readCalendar(file(...lines), book);
  // The year is cut off only after sorting, so January still follows December.
  expect(timesOf(found).map((time) => time.slice(5, 16).replace('T', ' '))).toEqual(times);
  // Without an expected warning this holds for any text; the count below is what rules out a
  // surprise.
  expect(warnings.join()).toContain(warning ?? '');
  expect(warnings).toHaveLength(warning ? 1 : 0);
});

const BERLIN = `BEGIN:VTIMEZONE
TZID:W. Europe Standard Time
BEGIN:STANDARD
DTSTART:16010101T030000
TZOFFSETFROM:+0200
TZOFFSETTO:+0100
RRULE:FREQ=YEARLY;BYDAY=-1SU;BYMONTH=10
END:STANDARD
BEGIN:DAYLIGHT
DTSTART:16010101T020000
TZOFFSETFROM:+0100
TZOFFSETTO:+0200
RRULE:FREQ=YEARLY;BYDAY=-1SU;BYMONTH=3
END:DAYLIGHT
END:VTIMEZONE`;

// The clocks go back on Sunday, 25 October 2026. Ten o'clock is 08:00 UTC on the 24th and 09:00
// UTC on the 26th, hence 16:00 and 17:00 here. With the other rule the description is refused, and
// the times are read as UTC+8.
test.each([
  ['', ['10-24 16:00', '10-26 17:00']],
  // Would keep the parser counting.
  ['FREQ=SECONDLY', ['10-24 10:00', '10-26 10:00']],
])('a file describes the clocks of its own zones', (rule, times) => {
  const lessons = ['24', '26'].map((day) => file(`DTSTART;TZID="W. Europe Standard Time":202610${day}T100000`));
  // Replaces just the first of the two rules, which is enough: one rule that is not yearly makes
  // `described` refuse the whole zone.
  const description = rule ? BERLIN.replace(/FREQ=.*/u, rule) : BERLIN;
  const entries = lessons.flatMap((lesson) => lesson.split('\r\n').slice(2, -1));
  const { found, warnings } = readCalendar(['BEGIN:VCALENDAR', description, ...entries].join('\r\n'), book);
  expect(timesOf(found).map((time) => time.slice(5, 16).replace('T', ' '))).toEqual(times);
  // Two lessons name the zone, but `clockOf` remembers it after the first, so it is reported once.
  expect(warnings).toHaveLength(rule ? 1 : 0);
});

// The three entries carry the same UID. The two on the 14th are alike and count as one double; the
// other two must get different uids.
test('lessons that share one name are all taken, each once', () => {
  const lessons = ['07', '14', '14'].map((day) => file(`DTSTART:202609${day}T080000`).split('\r\n').slice(2, -1));
  const { found, doubles } = readCalendar(['BEGIN:VCALENDAR', ...lessons.flat(), 'END:VCALENDAR'].join('\r\n'), book);
  expect([timesOf(found).length, new Set(found.map(({ uid }) => uid)).size, doubles]).toEqual([2, 2, 1]);
});

test('a file that was cut off or blown up holds up nobody', () => {
  const gap = file(`SUMMARY:课${'\n'.repeat(100_000)}`, SHANGHAI);
  // Puts 50,000 openings without an end before the entry; `$&` sets the matched line back in.
  // Slowness has no check of its own: the test then fails by the time limit of vitest.
  const { found } = readCalendar(gap.replace('BEGIN:VEVENT', `${'BEGIN:VTIMEZONE\n'.repeat(50_000)}$&`), book);
  expect(timesOf(found)).toHaveLength(1);
});

test('a server takes each entry of a file once, and no file that is too large', async () => {
  const server = await startTestServer({ now: () => NOW });
  try {
    const { token } = await server.signUp();
    await server.call('POST', '/schedule/books', { ...book, name: '大三' }, token);
    const load = async (content: string) =>
      (await server.call('POST', '/schedule/import.ics', { content }, token)).body;
    expect(await load(file(SHANGHAI, 'RRULE:FREQ=DAILY;INTERVAL=4'))).toEqual({
      imported: 1,
      skipped: 0,
      warnings: [],
    });
    const [event] = (await server.call('GET', '/schedule/events', undefined, token)).body.events;
    const rotation = { repeatMode: 'rotation', recurrence: { cycleLengthDays: 4, activeCycleDays: [1, 2] } };
    await server.call('POST', '/schedule/events', { ...event, ...rotation }, token);

    const headers = { Authorization: `Bearer ${token}` };
    const exported = await fetch(`${server.url}/schedule/export.ics`, { headers });
    expect(exported.headers.get('content-type')).toContain('text/calendar');
    // Two events come back as three skipped entries, so one event can fill more than one entry of
    // a file.
    expect(await load(await exported.text())).toEqual({ imported: 0, skipped: 3, warnings: [] });
    // In the national encoding 课 has these two bytes.
    const bytes = Buffer.from(file(SHANGHAI).replace('UID:1', 'UID:2').replace('课', '\xbf\xce'), 'latin1');
    // With latin1 each character became exactly one byte, and base64 carries these bytes through
    // JSON unchanged. The new UID keeps the entry apart from the one imported before.
    const national = { contentBase64: bytes.toString('base64') };
    expect((await server.call('POST', '/schedule/import.ics', national, token)).body.imported).toBe(1);
    expect((await server.call('GET', '/schedule/events', undefined, token)).body.events.at(-1).title).toBe('课');
    expect((await load('hello')).error).toContain('不是有效的');
    // With the one from `file` there are 1,002 openings and a single end, yet the file is refused
    // for their number, not as invalid.
    expect((await load(file('BEGIN:VEVENT\r\n'.repeat(1_001)))).error).toContain('最多导入');
  } finally {
    await server.close();
  }
});
