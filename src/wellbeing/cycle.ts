/*
 * Derives the next reminder and a calendar estimate from the last period start and the cycle
 * length. Days are handled as YYYY-MM-DD text: whole cycles are counted between two such days and
 * added back as days, and only then is a day joined with a time of day to give a moment. Nothing
 * is stored, so the same input and time give the same answer. The two calculations treat a start
 * in the future and a length below one differently.
 */
import type { CycleCare } from '@/contracts/wellbeingCare';
import { dayKeyDifference, isCalendarDay, isTimeOfDay, localDayKey, shiftDayKey } from '@/core/days';

const DAY = 24 * 60 * 60_000;
const OVULATION_BEFORE_PERIOD = 14;

/** Midnight UTC of a day: there every day is as long as any other, so that days can be counted. */
const countable = (day: string) => Date.parse(`${day}T00:00:00Z`);
/**
 * Also steps back with a negative number: 2026-08-29 and -14 give 2026-08-15.
 */
const dayAfter = (day: string, days: number) => new Date(countable(day) + days * DAY).toISOString().slice(0, 10);

/**
 * Without a zone suffix the text is read as local time, so a reminder keeps its hour when the
 * clocks change.
 */
const timeOn = (day: string, time: string) => new Date(`${day}T${time}`).getTime();

export type CycleCareOccurrence = {
  /** The estimated first day of the next period, YYYY-MM-DD. */
  predictedStart: string;
  dayOfReminderAt: number;
  /**
   * Can already lie in the past; whoever uses it has to compare it with the present. With no days
   * of notice it equals dayOfReminderAt.
   */
  advanceReminderAt: number;
};

/** The next moment to remind at. Null without one: the care is off, or what was entered names no day or no cycle. */
export function nextCycleCareOccurrence(cycle: CycleCare, now: number): CycleCareOccurrence | null {
  const { enabled, lastPeriodStart, reminderTime, advanceDays } = cycle;
  const length = Math.trunc(cycle.cycleLengthDays);
  if (!enabled || !lastPeriodStart || !isCalendarDay(lastPeriodStart)) return null;
  // Written as a negation so that NaN is turned away as well.
  if (!isTimeOfDay(reminderTime) || !(length >= 1)) return null;
  // A start that lies ahead gives a negative count; the floor of 0 makes that start itself the
  // next one.
  const cyclesOver = Math.max(0, Math.floor(dayKeyDifference(lastPeriodStart, localDayKey(now)) / length));
  const current = dayAfter(lastPeriodStart, cyclesOver * length);
  // On the day a cycle starts, that day still counts until the reminder time is reached; after
  // that the next cycle does.
  const predictedStart = timeOn(current, reminderTime) > now ? current : dayAfter(current, length);
  return {
    predictedStart,
    dayOfReminderAt: timeOn(predictedStart, reminderTime),
    advanceReminderAt: timeOn(shiftDayKey(predictedStart, -advanceDays), reminderTime),
  };
}

export type CyclePhase = 'period' | 'follicular' | 'fertile' | 'ovulation' | 'luteal';

/** Where somebody stands in their cycle by the calendar alone. Days are YYYY-MM-DD, cycle days count from 1. */
export type CycleCalendarEstimate = {
  today: string;
  cycleStart: string;
  nextPeriodStart: string;
  estimatedOvulationDate: string;
  fertileWindowStart: string;
  fertileWindowEnd: string;
  cycleDay: number;
  cycleLengthDays: number;
  periodLengthDays: number;
  estimatedOvulationDay: number;
  fertileWindowStartDay: number;
  fertileWindowEndDay: number;
  daysUntilNextPeriod: number;
  phase: CyclePhase;
  withinTypicalAdultRange: boolean;
  withinStandardDaysRange: boolean;
};

export function estimateCycleCalendar(cycle: CycleCare, now = new Date()): CycleCalendarEstimate | null {
  const { enabled, lastPeriodStart } = cycle;
  const today = localDayKey(now.getTime());
  // Day keys in this form sort like dates, so comparing them as text is enough. A start after
  // today gives no estimate, and the count of cycles below cannot be negative.
  if (!enabled || !lastPeriodStart || !isCalendarDay(lastPeriodStart) || today < lastPeriodStart) return null;

  // A length below one becomes 1 here, whereas nextCycleCareOccurrence returns null for it.
  const length = Math.max(1, Math.trunc(cycle.cycleLengthDays));
  // Keeps day numbers inside the cycle. With 10 days the estimated ovulation falls four days
  // before cycleStart, which would be day -3 and is given as day 1; the date itself is left as
  // calculated.
  const within = (day: number) => Math.min(length, Math.max(1, day));
  const cycleStart = dayAfter(lastPeriodStart, Math.floor(dayKeyDifference(lastPeriodStart, today) / length) * length);
  const nextPeriodStart = dayAfter(cycleStart, length);
  const estimatedOvulationDate = dayAfter(nextPeriodStart, -OVULATION_BEFORE_PERIOD);
  const fertileWindowStart = dayAfter(estimatedOvulationDate, -5);
  const fertileWindowEnd = dayAfter(estimatedOvulationDate, 1);
  // The extra 1 makes cycleStart itself day 1.
  const cycleDayOf = (day: string) => within(dayKeyDifference(cycleStart, day) + 1);

  const days = {
    cycleDay: cycleDayOf(today),
    periodLengthDays: within(Math.trunc(cycle.periodLengthDays)),
    estimatedOvulationDay: cycleDayOf(estimatedOvulationDate),
    fertileWindowStartDay: cycleDayOf(fertileWindowStart),
    fertileWindowEndDay: cycleDayOf(fertileWindowEnd),
  };
  return {
    today,
    cycleStart,
    nextPeriodStart,
    estimatedOvulationDate,
    fertileWindowStart,
    fertileWindowEnd,
    cycleLengthDays: length,
    ...days,
    daysUntilNextPeriod: dayKeyDifference(today, nextPeriodStart),
    phase: phaseOf(days),
    withinTypicalAdultRange: length >= 21 && length <= 35,
    withinStandardDaysRange: length >= 26 && length <= 32,
  };
}

type Days = Pick<
  CycleCalendarEstimate,
  'cycleDay' | 'periodLengthDays' | 'estimatedOvulationDay' | 'fertileWindowStartDay' | 'fertileWindowEndDay'
>;

/**
 * The order of the tests settles overlaps. The period comes first because in a short cycle it can
 * reach into the fertile window, and ovulation comes before fertile because its day lies inside
 * that window. With a window from day 10 to 16 and ovulation on day 15, day 7 is follicular, day
 * 12 fertile and day 20 luteal.
 */
function phaseOf({ cycleDay, ...days }: Days): CyclePhase {
  if (cycleDay <= days.periodLengthDays) return 'period';
  if (cycleDay === days.estimatedOvulationDay) return 'ovulation';
  if (cycleDay < days.fertileWindowStartDay) return 'follicular';
  return cycleDay <= days.fertileWindowEndDay ? 'fertile' : 'luteal';
}
