import type { RecallAssessment } from '@/contracts/recall';

/** How long an item rests on each rung before it comes back. Wrong questions, words and cards all climb this ladder. */
export const INTERVAL_HOURS: readonly number[] = [1, 24, 48, 96, 168, 360, 720];

export type ReviewProgress = {
  /** The rung, from 0. */
  stage: number;
  dueAt: number;
  /** How often it was remembered in a row. */
  streak: number;
  /** Mastered items only come back now and then. */
  status: 'learning' | 'mastered';
};

const HOUR_MS = 60 * 60_000;
const TOP = INTERVAL_HOURS.length - 1;
const MASTERED_STREAK = 3;
const FUZZY_HOURS = 48;
const FORGOTTEN_HOURS = 12;

const inHours = (now: number, hours: number) => now + hours * HOUR_MS;

/** Where something stands that was just found missing, such as a question answered wrongly. */
export const firstRung = (now: number): ReviewProgress => ({
  stage: 0,
  dueAt: inHours(now, INTERVAL_HOURS[0]),
  streak: 0,
  status: 'learning',
});

/** Where something stands that was remembered often enough, or that the user is sure of. */
export const mastered = (now: number, streak = MASTERED_STREAK): ReviewProgress => ({
  stage: TOP,
  dueAt: inHours(now, INTERVAL_HOURS[TOP]),
  streak,
  status: 'mastered',
});

function remembered({ stage, streak }: ReviewProgress, now: number): ReviewProgress {
  if (streak + 1 >= MASTERED_STREAK) return mastered(now, streak + 1);
  const next = Math.min(stage + 1, TOP);
  return { stage: next, dueAt: inHours(now, INTERVAL_HOURS[next]), streak: streak + 1, status: 'learning' };
}

/**
 * Where an item goes after a review. Before it is due nothing can push it further away, so a grade that arrives twice
 * counts once; the very same record comes back when nothing changes.
 */
export function grade<Item extends ReviewProgress>(item: Item, assessment: RecallAssessment, now: number): Item {
  const due = now >= item.dueAt;
  if (assessment === 'remembered') return due ? { ...item, ...remembered(item, now) } : item;
  const fuzzy = assessment === 'fuzzy';
  const stage = fuzzy ? item.stage : 0;
  const back = inHours(now, fuzzy ? FUZZY_HOURS : FORGOTTEN_HOURS);
  const dueAt = due ? back : Math.min(item.dueAt, back);
  const unchanged = stage === item.stage && dueAt === item.dueAt && item.streak === 0 && item.status === 'learning';
  return unchanged ? item : { ...item, stage, dueAt, streak: 0, status: 'learning' };
}
