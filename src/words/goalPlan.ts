/*
 * Works out from word counts, a daily pace and an optional target day how a wordbook will
 * progress. The input is first turned into whole, bounded numbers, and the later arithmetic rests
 * on that: the pace is at least 5, so it can be divided by. A base plan leaves the deadline fields
 * null. The branches after it fill in what they can know, asking first whether the book is
 * finished, then whether there is a deadline and whether it has passed.
 */
import type { WordbookGoal } from '@/contracts/words';
import { dayKeyDifference, isCalendarDay, shiftDayKey } from '@/core/days';

export const MIN_DAILY_NEW_WORDS = 5;
export const MAX_DAILY_NEW_WORDS = 100;
export const DEFAULT_DAILY_NEW_WORDS = 20;

/** A number of things, whatever was sent in its place. */
export const finiteCount = (value: unknown): number =>
  typeof value === 'number' && Number.isFinite(value) ? Math.max(0, Math.floor(value)) : 0;

export function clampDailyNewWords(value: unknown): number {
  // Null becomes 0 and so ends at the minimum of 5, while undefined, a string or NaN gives the
  // default of 20.
  const words = value === null ? 0 : value;
  if (typeof words !== 'number' || !Number.isFinite(words)) return DEFAULT_DAILY_NEW_WORDS;
  return Math.min(MAX_DAILY_NEW_WORDS, Math.max(MIN_DAILY_NEW_WORDS, Math.floor(words)));
}

export const resolveDailyNewWords = (goal: Pick<WordbookGoal, 'dailyNewWords'> | null): number =>
  goal ? clampDailyNewWords(goal.dailyNewWords) : DEFAULT_DAILY_NEW_WORDS;

type WordbookGoalPlanInput = {
  plannedWordCount: number;
  startedWordCount: number;
  readyWordCount: number;
  dailyNewWords: number | null | undefined;
  targetDate: string | null;
  todayKey: string;
};

export type WordbookGoalPlan = {
  status: 'completed' | 'no_deadline' | 'deadline_passed' | 'on_track' | 'behind' | 'unreachable';
  plannedWordCount: number;
  startedWordCount: number;
  /** Words that can be learned already. */
  readyWordCount: number;
  readyPercent: number;
  remainingWordCount: number;
  dailyNewWords: number;
  daysNeeded: number;
  /** Today is the first day of the plan, this its last. */
  projectedFinishDate: string | null;
  /** Today and the target day are both counted. */
  daysUntilTarget: number | null;
  /** New words a day that would end the wordbook on the target day. */
  requiredDailyWords: number | null;
  /** Further words that can be begun until then. */
  reachableWordCount: number | null;
  projectedCoveragePercent: number | null;
};

/**
 * Rounds down, so 199 of 200 gives 99 and not 100. An empty whole gives 0 instead of NaN.
 */
const percentOf = (part: number, whole: number) => (whole === 0 ? 0 : Math.floor((part / whole) * 100));

/** How long the rest of a wordbook takes, and whether the target day can be met. */
export function planWordbookGoal(input: WordbookGoalPlanInput): WordbookGoalPlan {
  const { todayKey, targetDate } = input;
  const planned = finiteCount(input.plannedWordCount);
  // Held to the planned count, so that the remainder cannot fall below zero.
  const started = Math.min(planned, finiteCount(input.startedWordCount));
  const ready = Math.min(planned, finiteCount(input.readyWordCount));
  const daily = clampDailyNewWords(input.dailyNewWords);
  const remaining = planned - started;
  // 45 words at 20 a day need 3 days. Today is the first of them, so the finish lies 2 days ahead.
  const daysNeeded = Math.ceil(remaining / daily);
  const plan = {
    plannedWordCount: planned,
    startedWordCount: started,
    readyWordCount: ready,
    readyPercent: percentOf(ready, planned),
    remainingWordCount: remaining,
    dailyNewWords: daily,
    daysNeeded,
    projectedFinishDate: remaining === 0 ? null : shiftDayKey(todayKey, daysNeeded - 1),
    daysUntilTarget: null,
    requiredDailyWords: null,
    reachableWordCount: null,
    projectedCoveragePercent: null,
  };
  const hasDeadline = targetDate !== null && isCalendarDay(targetDate) && isCalendarDay(todayKey);
  // A target of today leaves 1 day, one of yesterday 0. An invalid day key counts as no deadline.
  const daysLeft = hasDeadline ? dayKeyDifference(todayKey, targetDate) + 1 : null;
  // Comes before the deadline checks, so a finished wordbook is completed even after its day. One
  // without planned words ends here too.
  if (remaining === 0) {
    return {
      ...plan,
      status: 'completed',
      daysUntilTarget: daysLeft === null ? null : Math.max(0, daysLeft),
      reachableWordCount: 0,
      projectedCoveragePercent: daysLeft === null ? null : 100,
    };
  }
  if (daysLeft === null) return { ...plan, status: 'no_deadline' };
  if (daysLeft <= 0) {
    return { ...plan, status: 'deadline_passed', projectedCoveragePercent: percentOf(started, planned) };
  }
  // With 300 words left, 10 days and 20 a day, 200 can be reached and 30 a day are required:
  // behind. With 2 days it would be 150 a day, above the maximum, and so unreachable.
  const reachable = Math.min(remaining, daysLeft * daily);
  const required = Math.ceil(remaining / daysLeft);
  return {
    ...plan,
    status: daysNeeded <= daysLeft ? 'on_track' : required <= MAX_DAILY_NEW_WORDS ? 'behind' : 'unreachable',
    daysUntilTarget: daysLeft,
    requiredDailyWords: required,
    reachableWordCount: reachable,
    projectedCoveragePercent: percentOf(started + reachable, planned),
  };
}
