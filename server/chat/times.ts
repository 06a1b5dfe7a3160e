/*
 * Reads the time out of a Chinese sentence and gives back the rest of its words. A span such as
 * "半小时后" is tried first and settles the matter alone. Otherwise clock, end, day and repetition are
 * cut out one after another, each leaving a mark in the text that later patterns rely on, so the
 * order of the steps matters. Days are counted as whole numbers on the local calendar and clocks
 * as milliseconds into the day; the two are joined, and ZONE taken off, only at the end. Last, a
 * vague or past hour is moved to a likelier one.
 */
import type { TaskRepeat } from '@/contracts/task';
import { DAY, dayOf, weekdayOf, ZONE } from '../schedule/occurrences';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;

/** When something shall be, as somebody has said it, on the calendar of UTC+8. */
export type SaidTime = {
  at: number;
  /** Of "三点到五点". */
  endAt?: number;
  /** False for "明天" and "周五晚上": `at` is then a usual hour of that time of day. */
  exact: boolean;
  repeat: TaskRepeat;
  /** The sentence without its times. */
  rest: string;
};

/**
 * The place of a character is its value.
 */
const DIGITS = '零一二三四五六七八九';

function numberOf(said: string): number {
  if (/^[\d.]+$/.test(said)) return Number(said);
  // "二十三" splits into 二 and 三 and gives 23. In "十五" nothing stands before 十, which then counts as
  // one ten: 15.
  const [tens, ones] = said.replace('两', '二').split('十');
  if (ones === undefined) return DIGITS.indexOf(tens);
  return (tens ? DIGITS.indexOf(tens) : 1) * 10 + (ones ? DIGITS.indexOf(ones) : 0);
}

// ── What people say ──────────────────────────────────────────────────────────────────────────────────────────────────

const N = '(?:\\d{1,2}|[二三四五六七八九]?十[一二三四五六七八九]?|[零一二两三四五六七八九])';
const PERIOD = '凌晨|清晨|早晨|早上|上午|中午|午后|下午|傍晚|晚上|夜里|半夜|早|晚';
/** "有一点累", "晚一点" and "第三点" are no times, "今晚一点" is. */
const CLOCK =
  `(?<![有这那第差快慢\\d]|(?<![今明每天一二三四五六日末])[早晚])(?<hour>${N})(?:[:：](?<digits>[0-5]\\d)|` +
  `[点时](?!意见|建议|要求|内容)(?:钟|整|(?<half>半)|(?<quarters>[一三])刻|(?<minute>${N})分?)?)`;
const WEEKDAY = '[一二三四五六日天]';
/**
 * After a month the day may go without 日 or 号. A day alone needs one of them, or plain numbers
 * would turn into dates.
 */
const DATE = `(?:(?<year>\\d{4}|明)年)?(?<month>${N})月(?<monthDay>${N})[日号]?|(?<monthAhead>下个?月|这个?月|本月)?(?<onlyDay>${N})[号日]`;
const DAY_WORDS: Record<string, number> = { 今: 0, 明: 1, 后: 2, 大后: 3 };

const AFTER = '(?:之后|以后|过后|后)';
/**
 * Hours and minutes are both optional, so the lookahead demands a number or 半 at the start;
 * otherwise a bare "之后" would count as a span.
 */
const DURATION =
  `(?=[\\d半一二两三四五六七八九十])(?:(?<hours>\\d+(?:\\.\\d+)?|${N})个?(?<plusHalf>半)?(?:小时|钟头)|(?<halfHour>半)个?(?:小时|钟头))?` +
  `(?:(?<minutes>\\d+|${N})分钟?|(?<quarter>[一三])刻钟)?`;
/** "过半小时" and "半小时后". */
const LATER = [new RegExp(`再?过${DURATION}${AFTER}?`), new RegExp(DURATION + AFTER)];
/**
 * The word for "after" is required: "三天" alone is a length, not a day.
 */
const DAYS_LATER = new RegExp(`(?:再?过)?(?<count>\\d+|${N})(?:个)?(?<unit>天|日|周|星期|礼拜|个?月)${AFTER}`);
const EVERY = /每(?:个)?(?:(?<daily>天|日|晚|早)|(?<weekly>周|星期|礼拜)|(?<monthly>月)|(?<yearly>年))/;
/**
 * 今, 明 and 后 need a fitting neighbour. The mark is one of them because the clock is taken first:
 * of "今晚七点" only 今 and the mark are left by then.
 */
const ON_DAY = new RegExp(
  `(?<near>大后|[今明后])(?:天|日|(?=[早晚\\0]))|(?<next>下下|下|这|本)?个?(?:周|星期|礼拜)(?<weekday>${WEEKDAY}|末)|${DATE}`,
);
const EVERY_DAY_OF = new RegExp(`每个?(?:${ON_DAY.source})`);
const AT_TIME = new RegExp(`(?<period>${PERIOD})?的?(?:${CLOCK})`);
/**
 * Anchored at the start, as takeNext hands over only what follows the mark.
 */
const UNTIL = new RegExp(`^(?:到|至|[-~—–])(?<period>${PERIOD})?(?:${CLOCK})`);
const LOOSE_PERIOD = /凌晨|清晨|早晨|早上|上午|中午|午后|下午|傍晚|晚上|夜里|半夜|(?<=[今明每\0])[早晚]/;

/** The hour that is meant when only the time of day was said. */
const USUAL_HOUR: [RegExp, number][] = [
  [/凌晨|半夜/, 0],
  [/清晨|早/, 8],
  [/上午/, 9],
  [/中午/, 12],
  [/下午|午后/, 15],
  [/傍晚/, 18],
  [/晚|夜/, 20],
];

// ── What they mean ───────────────────────────────────────────────────────────────────────────────────────────────────

type Groups = Record<string, string | undefined>;

/** Milliseconds into the day; more than a day for "今晚十二点" and what comes after it. */
function clockOf({ hour = '', digits, half, quarters, minute }: Groups, period = ''): number | null {
  const said = numberOf(hour);
  const minutes = half
    ? 30
    : quarters
      ? numberOf(quarters) * 15
      : digits
        ? Number(digits)
        : minute
          ? numberOf(minute)
          : 0;
  // 24 is let through and means the midnight at the end of the day.
  if (said > 24 || minutes > 59) return null;
  return hourIn(said, period) * HOUR + minutes * MINUTE;
}

function hourIn(hour: number, period: string): number {
  // From 13 on the hour is plain, whatever time of day was said with it.
  if (hour > 12) return hour;
  if (/下午|午后|傍晚/.test(period)) return hour === 12 ? 12 : hour + 12;
  if (/中午/.test(period)) return hour < 4 ? hour + 12 : hour;
  // Small hours of an evening belong to the next day: 晚上 with 12 gives 24 and with 1 gives 25,
  // while 7 gives 19.
  if (/晚|夜/.test(period)) return hour === 12 || hour < 5 ? (hour % 12) + 24 : hour + 12;
  return /凌晨/.test(period) ? hour % 12 : hour;
}

const dayNumber = (year: number, month: number, day: number): number | null => {
  // Date.UTC rolls over instead of failing: 30 February becomes a day in March, whose number
  // differs, hence null. A month past December rolls into the next year, which dateOf makes use
  // of.
  const date = new Date(Date.UTC(year, month, day));
  return date.getUTCDate() === day ? date.getTime() / DAY : null;
};

/** A day that is over is meant for the next time it comes. */
function dateOf(groups: Groups, today: number): number | null {
  // A day number times DAY is midnight in UTC with the local date on it, so ZONE has no place
  // here.
  const date = new Date(today * DAY);
  const [year, month] = [date.getUTCFullYear(), date.getUTCMonth()];
  if (groups.month) {
    const said = groups.year === '明' ? year + 1 : Number(groups.year ?? year);
    const [inMonth, on] = [numberOf(groups.month) - 1, numberOf(groups.monthDay ?? '')];
    if (inMonth < 0 || inMonth > 11) return null;
    const day = dayNumber(said, inMonth, on);
    // In March "1月5日" means next January. A year that was said is kept, even when the day is over.
    return day !== null && day < today && !groups.year ? dayNumber(said + 1, inMonth, on) : day;
  }
  const on = numberOf(groups.onlyDay ?? '');
  if (groups.monthAhead) return dayNumber(year, month + (groups.monthAhead.startsWith('下') ? 1 : 0), on);
  const day = dayNumber(year, month, on);
  // On the 20th "5号" is the fifth of next month.
  return day !== null && day < today ? dayNumber(year, month + 1, on) : day;
}

function dayOfWords(groups: Groups, today: number): number | null {
  if (groups.near) return today + DAY_WORDS[groups.near];
  if (!groups.weekday) return dateOf(groups, today);
  const weekday = groups.weekday === '末' ? 6 : '日一二三四五六'.indexOf(groups.weekday.replace('天', '日'));
  // Weeks begin on Monday, so Sunday moves from 0 to 6 and closes the week.
  const sinceMonday = (day: number) => (day + 6) % 7;
  // On a Wednesday "周五" is today - 2 + 4, two days on, and "下周一" is today - 2 + 0 + 7, five days
  // on.
  const thisWeek = today - sinceMonday(weekdayOf(today)) + sinceMonday(weekday);
  const weeks = { 下: 1, 下下: 2 }[groups.next ?? ''];
  if (weeks) return thisWeek + weeks * 7;
  // A weekday that is over moves on by a week; today's own weekday stays today.
  return thisWeek < today ? thisWeek + 7 : thisWeek;
}

/** Takes what is found out of a sentence. */
function taker(text: string) {
  let rest = text;
  return {
    take(pattern: RegExp): Groups | null {
      const found = pattern.exec(rest);
      if (!found?.[0]) return null;
      // The mark keeps the words on both sides from joining into a new one, and shows later
      // patterns where something stood.
      rest = `${rest.slice(0, found.index)}\0${rest.slice(found.index + found[0].length)}`;
      return { all: found[0], ...found.groups };
    },
    /** Looks only where the last thing was taken. */
    takeNext(pattern: RegExp): Groups | null {
      // This is the last mark in the text, not the latest one made, so it has to be called while
      // the clock's is the only one.
      const place = rest.lastIndexOf('\0');
      const found = place < 0 ? null : pattern.exec(rest.slice(place + 1));
      if (!found?.[0]) return null;
      rest = rest.slice(0, place + 1) + rest.slice(place + 1 + found[0].length);
      return { all: found[0], ...found.groups };
    },
    // A 的 that hung on a time goes with it: "明天的组会" leaves "组会".
    rest: () => rest.replace(/\0的?/g, ''),
  };
}

function minutesLater(groups: Groups | null): number {
  if (!groups) return 0;
  const { hours, plusHalf, halfHour, minutes, quarter } = groups;
  // "一个半小时" has hours and plusHalf: 1 + 0.5, or 90 minutes.
  const inHours = (hours ? numberOf(hours) : 0) + (plusHalf || halfHour ? 0.5 : 0);
  return inHours * 60 + (minutes ? numberOf(minutes) : 0) + (quarter ? numberOf(quarter) * 15 : 0);
}

const LATER_DAYS: Record<string, number> = { 天: 1, 日: 1, 周: 7, 星期: 7, 礼拜: 7 };

function daysLater(groups: Groups, today: number): number | null {
  const { count = '', unit = '' } = groups;
  // Weeks are plain sevens, but months differ in length and go by the calendar below.
  if (!unit.endsWith('月')) return today + numberOf(count) * LATER_DAYS[unit];
  const date = new Date(today * DAY);
  const month = date.getUTCMonth() + numberOf(count);
  // Day 0 of the following month is the last day of this one. One month after 31 January is thus
  // the end of February, not a day that does not exist.
  const last = new Date(Date.UTC(date.getUTCFullYear(), month + 1, 0)).getUTCDate();
  return dayNumber(date.getUTCFullYear(), month, Math.min(date.getUTCDate(), last));
}

/** Digits and colons only: the rest of the sentence keeps its own marks. */
const inUsualWidth = (text: string) => text.replace(/[０-９：]/g, (sign) => sign.normalize('NFKC'));

/** Null when the sentence names no time that can be understood. */
export function readTime(sentence: string, now: number): SaidTime | null {
  const words = taker(inUsualWidth(sentence));
  for (const later of LATER) {
    const minutes = minutesLater(later.exec(inUsualWidth(sentence))?.groups ?? null);
    // "过三天后" matches at 过 with no hours or minutes in it. Nothing has been taken yet, so the
    // sentence goes on whole to DAYS_LATER.
    if (minutes === 0) continue;
    words.take(later);
    return { at: now + minutes * MINUTE, exact: true, repeat: 'none', rest: words.rest() };
  }

  const today = dayOf(now);
  const every = EVERY.exec(sentence)?.groups;
  const repeat = every?.daily
    ? 'daily'
    : every?.weekly
      ? 'weekly'
      : every?.monthly
        ? 'monthly'
        : every?.yearly
          ? 'yearly'
          : 'none';
  const time = words.take(AT_TIME);
  // Must follow the clock directly, before the days leave marks of their own.
  const end = time && words.takeNext(UNTIL);
  // Before the named days: "10日后" is ten days on, but ON_DAY would see the tenth of the month in
  // it.
  const shift = words.take(DAYS_LATER);
  // "每周三" is taken whole.
  const named = shift ? null : (words.take(EVERY_DAY_OF) ?? words.take(ON_DAY));
  const day = shift ? daysLater(shift, today) : named ? dayOfWords(named, today) : null;
  // A day that was said but does not exist, like "2月30日", must not quietly become today.
  if ((shift || named) && day === null) return null;

  // Searched in the untouched sentence, so that in "明天下午开会，三点" the distant 下午 still makes 15:00 of
  // the clock.
  const period = LOOSE_PERIOD.exec(sentence)?.[0] ?? '';
  const clock = time && clockOf(time, time.period ?? period);
  if (!time) words.take(LOOSE_PERIOD);
  words.take(EVERY);
  if (day === null && clock === null && !period && repeat === 'none') return null;

  // A clock of more than 24 hours runs over into the next day by itself: "今晚十二点" is tomorrow's
  // midnight.
  const momentOf = (on: number, ms: number) => on * DAY - ZONE + ms;
  const rest = words.rest();
  if (clock === null) {
    const usual = (USUAL_HOUR.find(([said]) => said.test(period))?.[1] ?? 9) * HOUR;
    const at = momentOf(day ?? today, usual);
    return { at: at > now ? at : soon(now, day ?? today, repeat, at), exact: false, repeat, rest };
  }
  const said = time?.period ?? period;
  const at = sensible(momentOf(day ?? today, clock), now, { dayWasSaid: day !== null, halfWasSaid: said !== '' });
  return { at, endAt: endOf(at, end, said), exact: true, repeat, rest };
}

/** "三点" is rarely at night, and what is over today is meant for the evening or for tomorrow. */
function sensible(at: number, now: number, { dayWasSaid, halfWasSaid }: { dayWasSaid: boolean; halfWasSaid: boolean }) {
  const hour = Math.floor(((at + ZONE) % DAY) / HOUR);
  // "三点" becomes 15:00. Hour 0 is left alone, as are hours said with a time of day.
  const likely = !halfWasSaid && hour > 0 && hour < 6 ? at + 12 * HOUR : at;
  if (likely > now) return likely;
  const inTheEvening = likely + 12 * HOUR;
  // "八点", said at 10:00, is 20:00 today.
  if (!halfWasSaid && hour < 12 && inTheEvening > now && dayOf(inTheEvening) === dayOf(now)) return inTheEvening;
  // "下午三点", said at 16:00, is tomorrow's. With "今天" in front it stays in the past, so a caller
  // that needs a coming time has to check.
  return dayWasSaid ? likely : likely + DAY;
}

/** The usual hour is over: later today, or the next time it comes. */
function soon(now: number, day: number, repeat: TaskRepeat, at: number): number {
  if (repeat !== 'none') return at + DAY;
  // "今天" said at 10:00 has its usual 9:00 behind it and gets 20:00; said at 21:00 it gets 22:00.
  const evening = day * DAY - ZONE + 20 * HOUR;
  return evening > now ? evening : now + HOUR;
}

function endOf(at: number, end: Groups | null, period: string): number | undefined {
  // The end takes over the start's time of day: in "下午三点到五点" both are in the afternoon.
  const clock = end && clockOf(end, end.period ?? period);
  if (clock === null) return undefined;
  let endAt = dayOf(at) * DAY - ZONE + clock;
  // "三点到五点" starts at 15:00 by likelihood, while its end is still 5:00; half a day more makes it
  // 17:00. The end thus comes after the start.
  while (endAt <= at) endAt += 12 * HOUR;
  return endAt;
}
