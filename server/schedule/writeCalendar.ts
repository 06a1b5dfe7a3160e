import ICAL from 'ical.js';
import type { ScheduleEvent, SchedulePlan } from '@/contracts/schedule';
import { blankControls } from '@/core/text';
import { DAY, dayOf, type Exception, occurrencesOf, startOnDayOf, weekdayOf, ZONE } from './occurrences';

/** In the order of the calendar's own weekday numbers. */
export const WEEKDAYS = ['SU', 'MO', 'TU', 'WE', 'TH', 'FR', 'SA'];
const ZONE_NAME = 'Asia/Shanghai';
/** Long enough for every week that a person can choose by its number. */
const LONGEST_TERM = 61 * 7 * DAY;

export type FiledEvent = ScheduleEvent & {
  /** What the event is called in calendar files, once and for all. */
  uid: string;
  exceptions: Exception[];
};

type Rule = { freq: 'DAILY' | 'WEEKLY'; interval: number; byday?: string[]; until?: number };
/** What one entry of a calendar file can say: a first time, how it repeats, and the times that are left out. */
type Series = { uid: string; startAt: number; rule?: Rule; skipped: number[] };

/** A rotation takes one entry for each of its working days, since a rule of calendar files knows no cycles. */
function seriesOf(event: FiledEvent): Series[] {
  const { uid, startAt, repeatMode, recurrence } = event;
  if (repeatMode === 'none') return [{ uid, startAt, skipped: [] }];
  if (repeatMode === 'rotation') {
    const interval = recurrence.cycleLengthDays;
    return recurrence.activeCycleDays
      .filter((day) => day < interval)
      .map((day) => ({
        uid: day === 0 ? uid : `${uid}-${day}`,
        startAt: startAt + day * DAY,
        rule: { freq: 'DAILY', interval },
        skipped: [],
      }));
  }
  const starts = occurrencesOf(event, [], startAt, startAt + LONGEST_TERM).map((each) => each.startAt);
  if (starts.length === 0) return [];
  const { weekdays, weekNumbers, weekParity, intervalWeeks, until } = recurrence;
  const rule = { freq: 'WEEKLY', byday: weekdays.map((day) => WEEKDAYS[day]) } as const;
  if (weekNumbers.length === 0) {
    const interval = weekParity === 'all' ? intervalWeeks : 2;
    return [{ uid, startAt: starts[0], rule: { ...rule, interval, until }, skipped: [] }];
  }
  // Chosen weeks are every week from the first to the last, without the others.
  const last = starts[starts.length - 1];
  const skipped = [];
  for (let at = starts[0]; at < last; at += DAY) {
    if (weekdays.includes(weekdayOf(dayOf(at))) && !starts.includes(at)) skipped.push(at);
  }
  return [{ uid, startAt: starts[0], rule: { ...rule, interval: 1, until: last }, skipped }];
}

/** The names under which an event stands in a calendar file. */
export const uidsOf = (event: SchedulePlan & { uid: string }) => [
  event.uid,
  ...(event.repeatMode === 'rotation' ? event.recurrence.activeCycleDays.map((day) => `${event.uid}-${day}`) : []),
];

function addTime(entry: ICAL.Component, name: string, at: number) {
  const time = ICAL.Time.fromJSDate(new Date(at + ZONE), true);
  // The property names its zone itself.
  time.zone = ICAL.Timezone.localTimezone;
  entry.addPropertyWithValue(name, time).setParameter('tzid', ZONE_NAME);
}

function describe({ note, teacher, department, position, shiftType }: Partial<ScheduleEvent>) {
  const named = { 教师: teacher, 科室: department, 岗位: position, 班次: shiftType };
  const lines = Object.entries(named).flatMap(([name, value]) => (value ? [`${name}：${value}`] : []));
  return [...(note ? [note] : []), ...lines].join('\n');
}

/** A lone carriage return or another control character could begin a line of its own for somebody who reads the file. */
const safe = (text: string) => blankControls(text.replace(/\r\n?/g, '\n'));

function entryOf(uid: string, event: Pick<ScheduleEvent, 'startAt' | 'endAt' | 'title'> & Partial<ScheduleEvent>) {
  const entry = new ICAL.Component('vevent');
  const addText = (name: string, text: string | null | undefined) => {
    if (text) entry.addPropertyWithValue(name, safe(text));
  };
  addText('uid', uid);
  addTime(entry, 'dtstart', event.startAt);
  addTime(entry, 'dtend', event.endAt);
  addText('summary', event.title);
  addText('location', event.location);
  addText('description', describe(event));
  for (const minutes of event.reminders ?? []) {
    const alarm = new ICAL.Component('valarm');
    alarm.addPropertyWithValue('action', 'DISPLAY');
    alarm.addPropertyWithValue('description', safe(event.title));
    alarm.addPropertyWithValue('trigger', ICAL.Duration.fromSeconds(-minutes * 60));
    entry.addSubcomponent(alarm);
  }
  return entry;
}

function entriesOf(event: FiledEvent, series: Series): ICAL.Component[] {
  const length = event.endAt - event.startAt;
  const { rule, startAt } = series;
  const exceptions = event.exceptions.flatMap((exception) => {
    const originalStartAt = startOnDayOf(event, exception.originalStartAt);
    if (originalStartAt === null) return [];
    const isOther = rule?.freq === 'DAILY' && (originalStartAt - startAt) % (rule.interval * DAY) !== 0;
    return isOther ? [] : [{ ...exception, originalStartAt }];
  });
  const changed = exceptions.flatMap((exception) => {
    if (exception.action === 'cancel') return [];
    const { originalStartAt, overrideStartAt = originalStartAt, overrideEndAt, title, location, note } = exception;
    const times = { startAt: overrideStartAt, endAt: overrideEndAt ?? overrideStartAt + length };
    const entry = entryOf(series.uid, {
      ...event,
      ...times,
      title: title || event.title,
      location: location ?? event.location,
      note: note ?? event.note,
    });
    if (rule) addTime(entry, 'recurrence-id', originalStartAt);
    return [entry];
  });
  // What takes place once stands there as it was changed, or not at all.
  if (!rule && exceptions.length > 0) return changed;

  const main = entryOf(series.uid, { ...event, startAt, endAt: startAt + length });
  if (rule) {
    const until = rule.until === undefined ? undefined : ICAL.Time.fromJSDate(new Date(rule.until), true);
    main.addPropertyWithValue('rrule', ICAL.Recur.fromData({ ...rule, until }));
  }
  const cancelled = exceptions.filter(({ action }) => action === 'cancel').map((each) => each.originalStartAt);
  for (const at of [...series.skipped, ...cancelled]) addTime(main, 'exdate', at);
  return [main, ...changed];
}

function zone() {
  const timezone = new ICAL.Component('vtimezone');
  timezone.addPropertyWithValue('tzid', ZONE_NAME);
  const standard = new ICAL.Component('standard');
  standard.addPropertyWithValue('dtstart', ICAL.Time.fromDateTimeString('1970-01-01T00:00:00'));
  standard.addPropertyWithValue('tzoffsetfrom', ICAL.UtcOffset.fromString('+08:00'));
  standard.addPropertyWithValue('tzoffsetto', ICAL.UtcOffset.fromString('+08:00'));
  timezone.addSubcomponent(standard);
  return timezone;
}

/** The calendar file that other calendars read, and this one too. */
export function writeCalendar(events: readonly FiledEvent[], now: number): string {
  const calendar = new ICAL.Component('vcalendar');
  calendar.addPropertyWithValue('version', '2.0');
  calendar.addPropertyWithValue('prodid', '-//Norvane//Schedule//ZH');
  calendar.addSubcomponent(zone());
  for (const event of events) {
    for (const entry of seriesOf(event).flatMap((series) => entriesOf(event, series))) {
      entry.addPropertyWithValue('dtstamp', ICAL.Time.fromJSDate(new Date(now), true));
      calendar.addSubcomponent(entry);
    }
  }
  return `${calendar.toString()}\r\n`;
}
