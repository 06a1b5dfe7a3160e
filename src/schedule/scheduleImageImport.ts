/*
 * Finds arrangements in recognised text, line by line, and returns them for a preview with the
 * warnings they raised. A line counts only if it holds a time span; its title and its date come
 * from that line or, failing that, from lines near it. A date that is not written is reckoned from
 * the base time, and one that does not exist drops the arrangement. Times are local and given in
 * milliseconds. Nothing is kept between calls, and the patterns have no global flag, so using them
 * again and again is no trouble.
 */
import { takeUnits } from '@/core/text';

export type ScheduleImageImportCandidate = {
  title: string;
  startAt: number;
  endAt: number;
  location: null;
  sourceText: string;
};
export type ScheduleImageImportPreview = {
  candidates: ScheduleImageImportCandidate[];
  rawText: string;
  warnings: string[];
};

const MOST_CANDIDATES = 30;
const MOST_WARNINGS = 20;
/**
 * The place of each sign is the number that getDay gives: 日 is 0 and 六 is 6.
 */
const DAYS = '日一二三四五六';

/**
 * Two groups, hour and minute. Hours end at 23, so 24:00 is no time.
 */
const TIME = '([01]?\\d|2[0-3])[:：]([0-5]\\d)';
/**
 * Yields four groups: start hour and minute, end hour and minute. The span must stand between
 * blanks or line ends; otherwise the 4:00 within 24:00 would pass for a time. For the same reason
 * 第1节08:00-08:45 is not read.
 */
const TIME_SPAN = new RegExp(`(?:^|\\s)${TIME}\\s*[-—–~～至到]\\s*${TIME}(?=\\s|$)`, 'u');
const FULL_DATE = /(20\d{2})[年./-](\d{1,2})[月./-](\d{1,2})日?/u;
const MONTH_DAY = /(\d{1,2})月(\d{1,2})日?/u;
const WEEKDAY = /(?:周|星期)([一二三四五六日天])/u;
/**
 * Matches a whole text only, so 上午 alone is a heading but 上午查房 can be a title.
 */
const HEADER_WORD =
  /^(?:第?\s*\d+\s*(?:[-—–~～至到]\s*\d+\s*)?节|上午|下午|晚上|(?:星期|周)[一二三四五六日天]|课程表|课表|时间)$/u;

/**
 * Turns what was read from a picture of a timetable into arrangements to check. Nothing is certain in such a text, so
 * whatever had to be guessed is said in a warning.
 */
export function buildScheduleImageImportPreview(text: string, baseAt = Date.now()): ScheduleImageImportPreview {
  // NFKC turns full-width digits, colons and waves into their plain forms before any pattern sees
  // them. Empty lines go, so that the neighbours searched for a title are lines with text.
  const lines = text
    .normalize('NFKC')
    .replaceAll('\0', '')
    .split(/\r?\n/u)
    .map((line) => line.trim())
    .filter((line) => line !== '');
  const candidates = new Map<string, ScheduleImageImportCandidate>();
  const warnings = new Set<string>();

  lines.forEach((line, index) => {
    const span = TIME_SPAN.exec(line);
    if (!span) return;
    const title = nearestTitle(lines, index);
    if (!title) {
      warnings.add(`识别到时间“${span[0].trim()}”，但没有可靠识别出课程或班次名称。`);
      return;
    }
    // A date on the line itself goes before any heading above it.
    const header = hasDate(line) ? line : precedingDateHeader(lines, index);
    const day = dateForText(header, baseAt);
    if (!day) {
      warnings.add(`“${title}”的日期无法成立，请核对原图后手动填写。`);
      return;
    }
    const doubt = dateWarning(header, title, baseAt);
    if (doubt) warnings.add(doubt);

    // The first entry is the whole match; the four groups follow it.
    const [startHour, startMinute, endHour, endMinute] = span.slice(1).map(Number);
    const at = (days: number, hour: number, minute: number) =>
      new Date(day.getFullYear(), day.getMonth(), day.getDate() + days, hour, minute).getTime();
    const startAt = at(0, startHour, startMinute);
    const sameDay = at(0, endHour, endMinute);
    // An end that is not after the start belongs to the next day: 20:00-08:00 on 10 March ends on
    // 11 March at 08:00. Equal times also run to the next day.
    const endAt = sameDay > startAt ? sameDay : at(1, endHour, endMinute);
    const sourceText = takeUnits(header && header !== line ? `${header} ${line}` : line, 240);
    // The same title at the same times is one arrangement, however often it was read; the first
    // source text stays.
    const key = JSON.stringify([title, startAt, endAt]);
    if (!candidates.has(key)) candidates.set(key, { title, startAt, endAt, location: null, sourceText });
  });

  if (candidates.size === 0) {
    warnings.add('没有找到同时包含名称和明确起止时间的安排，请手动新建，避免错写日程。');
  }
  return {
    candidates: [...candidates.values()].slice(0, MOST_CANDIDATES),
    rawText: takeUnits(text.trim(), 2_000),
    warnings: [...warnings].slice(0, MOST_WARNINGS),
  };
}

/** The line without its first date, weekday and time. */
function cleanTitle(line: string): string {
  // The full date must go first: the month pattern would cut 3月10日 out of 2026年3月10日 and leave the
  // year in the title.
  const rest = [FULL_DATE, MONTH_DAY, WEEKDAY, TIME_SPAN].reduce((held, pattern) => held.replace(pattern, ' '), line);
  return takeUnits(rest.replace(/\s+/gu, ' ').trim(), 80);
}

const hasDate = (line: string) => [FULL_DATE, MONTH_DAY, WEEKDAY].some((pattern) => pattern.test(line));

function nearestTitle(lines: readonly string[], index: number): string | null {
  const own = cleanTitle(lines[index]);
  if (own && !HEADER_WORD.test(own)) return own;
  // Above goes before below, and one line away before two. Past either end of the list the text is
  // empty, which the length check turns down.
  for (const step of [-1, 1, -2, 2]) {
    const title = cleanTitle(lines[index + step] ?? '');
    if (title.length >= 2 && !HEADER_WORD.test(title) && !TIME_SPAN.test(title)) return title;
  }
  return null;
}

/** The date that stands above a line, for it and its neighbours; a date that belongs to something else is none. */
function precedingDateHeader(lines: readonly string[], index: number): string | null {
  // Only the nearest dated line above is looked at. If it has a time of its own, its date is not
  // passed on, and the search goes no further up. After 周五 08:00-09:40 药理学, a following line
  // without a date therefore falls on the base day.
  const header = lines.slice(0, index).findLast(hasDate);
  if (!header || TIME_SPAN.test(header)) return null;
  // What remains beside the date must be nothing, a label such as 日期: or a heading word. With
  // other words there, the date is taken to be about those.
  const rest = cleanTitle(header).replace(/^\s*(?:日期|时间)\s*[:：]?\s*/u, '');
  return rest === '' || HEADER_WORD.test(rest) ? header : null;
}

/** Null for a date that doesn't exist. */
function dateForText(header: string | null, baseAt: number): Date | null {
  const base = new Date(baseAt);
  const full = FULL_DATE.exec(header ?? '');
  if (full) return realDate(Number(full[1]), Number(full[2]), Number(full[3]));
  const monthDay = MONTH_DAY.exec(header ?? '');
  if (monthDay) return realDate(base.getFullYear(), Number(monthDay[1]), Number(monthDay[2]));
  const weekday = WEEKDAY.exec(header ?? '')?.[1];
  // Days from the base day on, 0 to 6. From a Wednesday, Friday is (5 - 3 + 7) % 7 = 2 and Monday
  // is 5; Wednesday itself is 0, the same day. Without a weekday the base day stands.
  const ahead = weekday ? (DAYS.indexOf(weekday.replace('天', '日')) - base.getDay() + 7) % 7 : 0;
  return new Date(base.getFullYear(), base.getMonth(), base.getDate() + ahead);
}

function realDate(year: number, month: number, day: number): Date | null {
  // Date rolls impossible days over instead of failing: 30 February 2026 becomes 2 March. The
  // month then differs from the one asked for, which gives it away.
  const date = new Date(year, month - 1, day);
  return date.getMonth() === month - 1 && date.getDate() === day ? date : null;
}

/**
 * Tries the patterns in the same order as dateForText, so the warning fits the way the day was
 * found. The last two texts don't name the title, so the set of warnings holds them once for many
 * arrangements.
 */
function dateWarning(header: string | null, title: string, baseAt: number): string | null {
  if (!header) return `“${title}”没有明确日期，暂按当前选择的日期预览，请核对后再保存。`;
  if (FULL_DATE.test(header)) return null;
  if (MONTH_DAY.test(header)) return `日期未注明年份，暂按 ${new Date(baseAt).getFullYear()} 年预览，请核对。`;
  return '图片只注明周几，暂按当前选择的日期起七天内定位，请核对具体日期。';
}
