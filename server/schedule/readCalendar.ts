import ICAL from 'ical.js';
import type { RotationRecurrence, ScheduleBook, SchedulePlan, WeeklyRecurrence } from '@/contracts/schedule';
import { oneLine, takeUnits } from '@/core/text';
import { badRequest } from '../errors';
import { componentsIn, fileClocks, UTC } from './fileClocks';
import { readEvent, readException, semesterOf } from './input';
import { DAY, dayOf, startOnDayOf, weekdayOf, weekOf } from './occurrences';
import { WEEKDAYS } from './writeCalendar';

const LONGEST_FILE = 2_000_000;
const MOST_ENTRIES = 1_000;
/** What weeks are counted to, and so how far a rule with an end can reach. */
const MOST_WEEKS = 60;
const MONDAY: number = ICAL.Time.MONDAY;
const END_OF_TIME = 2099;
const HALF_A_YEAR = 182 * DAY;

// Many programs write a whole day without saying that it is one.
ICAL.design.strict = false;

export type ImportedEvent = {
  uid: string;
  /** Names the series that one changed time was taken from, where the file has nothing else of it. */
  partOf?: string;
  event: ReturnType<typeof readEvent>;
  exceptions: ReturnType<typeof readException>[];
};

/**
 * The entries of a calendar file, each on its own: one that can't be read spoils no other. Split by hand, since the
 * parser gives up on the whole file.
 */
function entriesOf(content: string): string[] {
  if (!/BEGIN:VCALENDAR/iu.test(content)) throw badRequest('这不是有效的 .ics 日历文件。');
  return componentsIn(content, 'VEVENT').map((lines) => {
    // A line that begins nothing belongs to the text before it, whose writer forgot to fold it.
    return `BEGIN:VEVENT\n${lines.replace(/(?<!\n)\n+(?![A-Za-z\d-]+[:;]|[ \t\n]|$)/gu, '\\n')}END:VEVENT`;
  });
}

const isUtc = ({ zone }: ICAL.Time) => zone === ICAL.Timezone.utcTimezone;
/** What a clock shows at that time, written as if it were UTC. */
const shown = ({ year, month, day, hour, minute, second }: ICAL.Time) =>
  Date.UTC(year, month - 1, day, hour, minute, second);

/** Reads one file into events for a book, and says in plain words what it could not take over. */
export function readCalendar(file: string, book: ScheduleBook) {
  if (file.length > LONGEST_FILE) throw badRequest('这个日历文件太大了，请在原来的日历里分段导出后再导入。');
  const content = file.replace(/\r\n?/g, '\n');
  const entries = entriesOf(content);
  if (entries.length > MOST_ENTRIES) throw badRequest(`一次最多导入 ${MOST_ENTRIES} 项安排，请分段导出后再导入。`);

  const warnings = new Set<string>();

  const clockNamed = fileClocks(content, (zone) => warnings.add(`时区“${zone}”无法识别，其中的时间按北京时间导入。`));
  const clockOf = (property: ICAL.Property, time: ICAL.Time) =>
    isUtc(time) ? UTC : clockNamed(String(property.getParameter('tzid') ?? ''));
  const timesOf = (property: ICAL.Property) =>
    (property.getValues() as ICAL.Time[]).map((time) => clockOf(property, time).momentOf(shown(time)));
  const timesNamed = (entry: ICAL.Component, name: string) => entry.getAllProperties(name).flatMap(timesOf);

  function endOf(entry: ICAL.Component, startAt: number): number {
    const wholeDays = (entry.getFirstPropertyValue('dtstart') as ICAL.Time).isDate;
    const length = entry.getFirstPropertyValue('duration') as ICAL.Duration | null;
    const [endAt = startAt + (length ? length.toSeconds() * 1000 : wholeDays ? DAY : 0)] = timesNamed(entry, 'dtend');
    // Whole days end with the last minute of the last one.
    return wholeDays ? Math.max(startAt, endAt - 60_000) : endAt;
  }

  function detailsOf(entry: ICAL.Component) {
    const text = (name: string, most: number) =>
      takeUnits(String(entry.getFirstPropertyValue(name) ?? '').trim(), most);
    return {
      title: oneLine(text('summary', 200)) || '未命名日程',
      location: text('location', 2_000),
      note: text('description', 2_000),
    };
  }

  function readEntry(entry: ICAL.Component) {
    const [startAt] = timesNamed(entry, 'dtstart');
    const details = detailsOf(entry);
    const plan = { startAt, endAt: endOf(entry, startAt) };
    const skipped = timesNamed(entry, 'exdate');
    const repeats = entry.hasProperty('rrule') || entry.hasProperty('rdate');
    const rule = repeats ? readRule(entry, startAt, lastDayOf(entry, startAt), skipped, book) : null;
    if (repeats && !rule) warnings.add(`“${details.title}”的重复规则无法识别，只导入了第一次。`);
    if (rule && changesClocks(entry, startAt, rule)) {
      warnings.add(`“${details.title}”按别处的时间重复，那里换到夏令时或冬令时后会差一小时。`);
    }
    const event = readEvent({
      kind: book.kind,
      color: book.color,
      ...details,
      ...plan,
      ...(rule ?? { repeatMode: 'none', recurrence: weekly(startAt, book) }),
      reminders: remindersOf(entry),
    });
    const cancelled = skipped.filter((at) => startOnDayOf(event as SchedulePlan, at) !== null);
    return { event, exceptions: cancelled.map((at) => readException({ originalStartAt: at, action: 'cancel' })) };
  }

  function startOf(entry: ICAL.Component) {
    const start = entry.getFirstProperty('dtstart') as ICAL.Property;
    const first = start.getFirstValue() as ICAL.Time;
    return { first, clock: clockOf(start, first) };
  }

  function changesClocks(entry: ICAL.Component, startAt: number, { recurrence }: Repeat): boolean {
    const { until = Number.POSITIVE_INFINITY } = recurrence as WeeklyRecurrence;
    const { shownAt } = startOf(entry).clock;
    const later = Math.min(until, startAt + HALF_A_YEAR);
    return shownAt(later) - later !== shownAt(startAt) - startAt;
  }

  /** The last day on which the rule lets it begin, by the clocks of where it was written. */
  function lastDayOf(entry: ICAL.Component, startAt: number): number {
    const { until } = (entry.getFirstPropertyValue('rrule') ?? {}) as Partial<ICAL.Recur>;
    // Some programs write the end of time for no end.
    if (!until || until.year >= END_OF_TIME) return Number.POSITIVE_INFINITY;
    const { first, clock } = startOf(entry);
    const lastShown = isUtc(until) ? clock.shownAt(shown(until)) : shown(until);
    // A day without a time ends with its last minute.
    const more = until.isDate ? DAY - 1 : 0;
    return dayOf(startAt) + Math.floor((lastShown + more - shown(first)) / DAY);
  }

  function readChange(entry: ICAL.Component) {
    const [originalStartAt] = timesNamed(entry, 'recurrence-id');
    if (isCancelled(entry)) return readException({ originalStartAt, action: 'cancel' });
    const [overrideStartAt] = timesNamed(entry, 'dtstart');
    const { title, location, note } = detailsOf(entry);
    return readException({
      originalStartAt,
      action: 'override',
      overrideStartAt,
      overrideEndAt: endOf(entry, overrideStartAt),
      overrideTitle: title,
      overrideLocation: location,
      overrideNote: note,
    });
  }

  const nameOf = (entry: ICAL.Component) => `${detailsOf(entry).title} ${timesNamed(entry, 'dtstart')[0]}`;
  const isCancelled = (entry: ICAL.Component) => entry.getFirstPropertyValue('status') === 'CANCELLED';

  const found = new Map<string, ImportedEvent>();
  const changes: { uid: string; entry: ICAL.Component }[] = [];
  let doubles = 0;
  let unread = 0;
  function attempt(read: () => void) {
    try {
      read();
    } catch {
      unread++;
    }
  }

  function addEntry(uid: string, entry: ICAL.Component) {
    const event = readEntry(entry);
    const same = found.get(uid);
    // Some programs give all lessons of a course one name.
    const name = same && same.event.startAt !== event.event.startAt ? `${uid}-${event.event.startAt}` : uid;
    if (found.has(name)) doubles++;
    else found.set(name, { uid: name, ...event });
  }

  function addChange(uid: string, entry: ICAL.Component) {
    const series = found.get(uid);
    if (series) series.exceptions.push(readChange(entry));
    else if (!isCancelled(entry)) {
      const name = `${uid}-${timesNamed(entry, 'recurrence-id')[0]}`;
      found.set(name, { uid: name, partOf: uid, ...readEntry(entry) });
    }
  }

  for (const text of entries) {
    attempt(() => {
      const entry = new ICAL.Component(ICAL.parse(text));
      // Without a name of its own, an entry is known by what it says.
      const uid = takeUnits(String(entry.getFirstPropertyValue('uid') || nameOf(entry)), 500);
      if (entry.hasProperty('recurrence-id')) changes.push({ uid, entry });
      else if (isCancelled(entry)) warnings.add(`“${detailsOf(entry).title}”已经取消，没有导入。`);
      else addEntry(uid, entry);
    });
  }
  for (const { uid, entry } of changes) attempt(() => addChange(uid, entry));
  if (unread > 0) warnings.add(`有 ${unread} 项安排无法识别，没有导入。`);
  return { found: [...found.values()], doubles, warnings: [...warnings] };
}

function remindersOf(entry: ICAL.Component): number[] {
  const minutes = entry.getAllSubcomponents('valarm').flatMap((alarm) => {
    const trigger = alarm.getFirstPropertyValue('trigger');
    return trigger instanceof ICAL.Duration ? [Math.round(-trigger.toSeconds() / 60)] : [];
  });
  return [...new Set(minutes)].filter((each) => each > 0 && each <= 100_000).slice(0, 10);
}

/** Weeks are counted as they will be when the event is edited: from the semester, where the book has one. */
function weekly(startAt: number, book: ScheduleBook): WeeklyRecurrence {
  const { weekAnchorAt = startAt } = semesterOf(book);
  return {
    weekAnchorAt: weekOf(dayOf(weekAnchorAt)) > weekOf(dayOf(startAt)) ? startAt : weekAnchorAt,
    weekdays: [weekdayOf(dayOf(startAt))],
    weekParity: 'all',
    weekNumbers: [],
    intervalWeeks: 1,
  };
}

type Repeat =
  { repeatMode: 'weekly'; recurrence: WeeklyRecurrence } | { repeatMode: 'rotation'; recurrence: RotationRecurrence };

/**
 * The rule in the forms that the schedule knows, or null. A rule with an end becomes a list of weeks, which people can
 * see and change; times that are left out take their week along where it is empty then.
 */
function readRule(
  entry: ICAL.Component,
  startAt: number,
  lastDay: number,
  skipped: number[],
  book: ScheduleBook,
): Repeat | null {
  const rules = entry.getAllProperties('rrule');
  if (rules.length !== 1 || entry.hasProperty('rdate')) return null;
  const { freq, interval, count, wkst, parts } = rules[0].getFirstValue() as ICAL.Recur;
  const { BYDAY: days, ...others } = parts as Record<string, string[] | undefined>;
  const base = weekly(startAt, book);
  const first = dayOf(startAt);
  const daily = freq === 'DAILY' && !days;
  // Every working day can be written as a daily rule too.
  const byWeek = freq === 'WEEKLY' || (freq === 'DAILY' && interval === 1);
  if ((!byWeek && !daily) || Object.keys(others).length > 0) return null;
  const named = days?.map((day) => WEEKDAYS.indexOf(day));
  if (named?.includes(-1)) return null;
  const weekdays = daily
    ? WEEKDAYS.map((_, day) => day)
    : (named && weekdaysHere(named, entry, first)) || base.weekdays;
  // Weeks begin on Monday here. Elsewhere a Sunday can belong to the week that follows.
  if (!daily && interval > 1 && wkst !== MONDAY && weekdays.includes(0) && weekdays.length > 1) return null;
  const weekNumber = (day: number) => weekOf(day) - weekOf(dayOf(base.weekAnchorAt)) + 1;

  if (!count && weekNumber(lastDay) > MOST_WEEKS) {
    const ends = Number.isFinite(lastDay);
    const end = ends ? { until: startAt + (lastDay - first) * DAY } : {};
    if (interval === 1) return { repeatMode: 'weekly', recurrence: { ...base, ...end, weekdays } };
    if (!daily && interval === 2) {
      const weekParity = weekNumber(first) % 2 === 1 ? 'odd' : 'even';
      return { repeatMode: 'weekly', recurrence: { ...base, ...end, weekdays, weekParity } };
    }
    const cycleLengthDays = daily ? interval : interval * 7;
    if (cycleLengthDays > 60 || ends) return null;
    const sinceMonday = (day: number) => (day + 6) % 7;
    const sinceFirst = weekdays.map((day) => sinceMonday(day) - sinceMonday(weekdayOf(first)));
    const activeCycleDays = daily ? [0] : sinceFirst.map((days) => (days + cycleLengthDays) % cycleLengthDays);
    return { repeatMode: 'rotation', recurrence: { cycleLengthDays, activeCycleDays } };
  }

  if (daily && interval > 1) return null;
  const left = new Set(skipped.map(dayOf));
  const weekNumbers = new Set<number>();
  let [times, last] = [0, first];
  for (let day = first; day <= lastDay && weekNumber(day) <= MOST_WEEKS && !(count && times === count); day++) {
    if (!weekdays.includes(weekdayOf(day)) || (weekOf(day) - weekOf(first)) % interval !== 0) continue;
    times++;
    last = day;
    if (!left.has(day)) weekNumbers.add(weekNumber(day));
  }
  // No weeks at all would mean every week.
  if ((count && times < count) || weekNumbers.size === 0) return null;
  const recurrence = { ...base, weekdays, weekNumbers: [...weekNumbers], until: startAt + (last - first) * DAY };
  return { repeatMode: 'weekly', recurrence };
}

/**
 * A rule names the weekdays of the place where it was written, where it can still be Monday when it is Tuesday here. A
 * rule that leaves out its own first day there, but not here, was written for here.
 */
function weekdaysHere(named: number[], entry: ICAL.Component, first: number): number[] {
  const { year, month, day } = entry.getFirstPropertyValue('dtstart') as ICAL.Time;
  const there = Date.UTC(year, month - 1, day) / DAY;
  if (!named.includes(weekdayOf(there)) && named.includes(weekdayOf(first))) return named;
  return named.map((weekday) => (weekday + first - there + 7) % 7);
}
