/*
 * Checks the cycle arithmetic and the reminders built on it against fixed dates. Most cases start
 * from one enabled cycle that began on 1 August 2026 and override single fields; length, reminder
 * time and days of notice come from the defaults, which the expected values show to be 28 days,
 * 20:00 and 3 days. Times without an offset are read as local time on both sides of a comparison,
 * so those cases hold in any time zone.
 */
import { describe, expect, it, vi } from 'vitest';
import { type CycleCare, defaultWellbeingCarePreferences } from '@/contracts/wellbeingCare';
import { buildWellbeingNotificationPlan } from './careReminders';
import { estimateCycleCalendar, nextCycleCareOccurrence } from './cycle';

const { cycle: unset, partner } = defaultWellbeingCarePreferences();
const cycle = (given: Partial<CycleCare> = {}): CycleCare => ({
  ...unset,
  enabled: true,
  lastPeriodStart: '2026-08-01',
  ...given,
});
const at = (text: string) => Date.parse(text);

describe('the next care reminder', () => {
  // The reminder must lie strictly ahead: at 19:59 on 29 August that evening still counts, at
  // 20:00 the answer is already 26 September. In the row for 2029, 1096 days have passed, which is
  // 39 whole cycles (1092 days) and leads to 28 July; one more cycle gives 25 August.
  it.each<[string, string, Partial<CycleCare>, string | undefined]>([
    ['is at the estimated start', '2026-08-20T10:00', {}, '2026-08-29'],
    ['comes a cycle later once it has been', '2026-08-29T20:00', {}, '2026-09-26'],
    ['still comes that evening', '2026-08-29T19:59', {}, '2026-08-29'],
    ['comes after many cycles', '2029-08-01T10:00', {}, '2029-08-25'],
    ['waits for a start that lies ahead', '2026-07-01T10:00', {}, '2026-08-01'],
    ['needs a day that exists', '2026-08-20T10:00', { lastPeriodStart: '2026-02-30' }, undefined],
    ['needs a cycle', '2026-08-20T10:00', { cycleLengthDays: 0 }, undefined],
    ['needs a time', '2026-08-20T10:00', { reminderTime: '2' }, undefined],
    ['needs to be wished for', '2026-08-20T10:00', { enabled: false }, undefined],
  ])('%s', (_, now, given, predictedStart) => {
    const next = nextCycleCareOccurrence(cycle(given), at(now));
    expect(next?.predictedStart).toBe(predictedStart);
    if (next) expect(next.dayOfReminderAt).toBe(at(`${predictedStart}T20:00`));
  });

  it('keeps to the phone’s clock, wherever that is and when it changes', () => {
    vi.stubEnv('TZ', 'America/New_York');
    // The clocks go back between 10 October and 7 November. Adding 28 times 24 hours to 20:00
    // would end at 19:00, so days must be counted first and the time of day applied afterwards.
    const next = nextCycleCareOccurrence(cycle({ lastPeriodStart: '2026-10-10' }), at('2026-10-31T12:00:00-04:00'));
    expect(next).toEqual({
      predictedStart: '2026-11-07',
      dayOfReminderAt: at('2026-11-07T20:00:00-05:00'),
      advanceReminderAt: at('2026-11-04T20:00:00-05:00'),
    });
  });

  it('is announced, unless that moment has passed or is not wished for', () => {
    const plan = (given: Partial<CycleCare>, now: string) =>
      buildWellbeingNotificationPlan({ cycle: cycle(given), partner }, at(now)).map(({ id }) => id);
    const both = ['wellbeing-cycle-advance-v1', 'wellbeing-cycle-day-v1'];
    expect(plan({}, '2026-08-20T10:00')).toEqual(both);
    // The early reminder was due on 26 August at 20:00, so only the one for the day itself is
    // left.
    expect(plan({}, '2026-08-27T09:00')).toEqual(both.slice(1));
    expect(plan({ advanceDays: 0 }, '2026-08-20T10:00')).toEqual(both.slice(1));
  });

  it('tells a locked screen nothing, unless its owner wants that', () => {
    // Title and body are searched together, because a locked screen may show both.
    const told = (discreetMode: boolean) =>
      buildWellbeingNotificationPlan({ cycle: cycle({ discreetMode }), partner }, at('2026-08-20T10:00')).map(
        ({ title, body }) => `${title}${body}`.includes('生理期'),
      );
    expect([told(true), told(false)]).toEqual([
      [false, false],
      [true, true],
    ]);
  });

  it('asks about a partner every week', () => {
    const weekly = { enabled: true, weekday: 0, reminderTime: '07:30' };
    // The unset cycle adds no reminders, so the weekly one comes first; its trigger does not
    // depend on the current time.
    const [reminder] = buildWellbeingNotificationPlan({ cycle: unset, partner: weekly });
    expect(reminder.trigger).toEqual({ kind: 'weekly', weekday: 1, hour: 7, minute: 30 });
  });
});

describe('the estimate', () => {
  it('counts days from what was entered', () => {
    // 20 August is 19 days after the start and thus day 20. The next start on 29 August minus 14
    // days gives 15 August, and the window runs from five days before that to one day after.
    expect(estimateCycleCalendar(cycle(), new Date('2026-08-20T10:00'))).toEqual({
      today: '2026-08-20',
      cycleStart: '2026-08-01',
      nextPeriodStart: '2026-08-29',
      estimatedOvulationDate: '2026-08-15',
      fertileWindowStart: '2026-08-10',
      fertileWindowEnd: '2026-08-16',
      cycleDay: 20,
      cycleLengthDays: 28,
      periodLengthDays: 5,
      estimatedOvulationDay: 15,
      fertileWindowStartDay: 10,
      fertileWindowEndDay: 16,
      daysUntilNextPeriod: 9,
      phase: 'luteal',
      withinTypicalAdultRange: true,
      withinStandardDaysRange: true,
    });
  });

  // With 21 days the fertile window already opens on day 3, yet day 4 is still reported as period.
  // A length of 0.5 is raised to 1, so each day is day 1 of a new cycle. From 1 July to 20 August
  // 50 days pass: one cycle of 28 and 22 days more, hence day 23.
  it.each<[string, Partial<CycleCare>, string | undefined]>([
    ['2026-08-03', {}, 'period 3'],
    ['2026-08-07', {}, 'follicular 7'],
    ['2026-08-12', {}, 'fertile 12'],
    ['2026-08-15', {}, 'ovulation 15'],
    ['2026-08-29', {}, 'period 1'],
    ['2026-08-20', { lastPeriodStart: '2026-07-01' }, 'luteal 23'],
    ['2026-08-04', { cycleLengthDays: 21 }, 'period 4'],
    ['2026-08-20', { cycleLengthDays: 0.5 }, 'period 1'],
    ['2026-07-31', {}, undefined],
    ['2026-08-20', { lastPeriodStart: '2026-02-30' }, undefined],
    ['2026-08-20', { lastPeriodStart: null }, undefined],
  ])('says of %s with %j: %s', (today, given, expected) => {
    // Ten minutes after local midnight it is still the day before by UTC in zones ahead of it, so
    // this fails there if the day is taken from UTC.
    const estimate = estimateCycleCalendar(cycle(given), new Date(`${today}T00:10`));
    expect(estimate ? `${estimate.phase} ${estimate.cycleDay}` : undefined).toBe(expected);
  });
});
