/*
 * Checks the review ladder by whole courses of answers, each given the moment the item is due, and
 * by single answers given early or sent twice. `follow` feeds each graded item into the next call,
 * so stage, streak and status build on one another. Times count from a fixed UTC start, so the
 * real clock plays no part.
 */
import { describe, expect, it } from 'vitest';
import type { RecallAssessment } from '@/contracts/recall';
import { firstRung, grade, type ReviewProgress } from './reviewLadder';

const HOUR = 60 * 60_000;
const START = Date.UTC(2026, 2, 1);
const answers: Record<string, RecallAssessment> = { r: 'remembered', f: 'fuzzy', x: 'forgotten' };

/** Answers each time the item is due. Returns the hours until it comes back, after each answer. */
function follow(course: string) {
  let item: ReviewProgress = firstRung(START);
  const waits = [...course].map((answer) => {
    const now = item.dueAt;
    item = grade(item, answers[answer], now);
    return (item.dueAt - now) / HOUR;
  });
  return { waits, stage: item.stage, status: item.status };
}

describe('the ladder over months', () => {
  // In rrfrrfrr a fuzzy answer keeps the rung, waits 48 hours and sets the streak back to 0. The
  // last two answers reach rung 6 with a streak of only 2, hence still learning; rrr jumps there
  // from rung 2 with its third.
  it.each([
    ['rrr', [24, 48, 720], 6, 'mastered'],
    ['rrrrrr', [24, 48, 720, 720, 720, 720], 6, 'mastered'],
    ['rrfrrfrr', [24, 48, 48, 96, 168, 48, 360, 720], 6, 'learning'],
    ['rrfrrr', [24, 48, 48, 96, 168, 720], 6, 'mastered'],
    ['rrrxrrr', [24, 48, 720, 12, 24, 48, 720], 6, 'mastered'],
    ['rrrfr', [24, 48, 720, 48, 720], 6, 'learning'],
    ['xxff', [12, 12, 48, 48], 0, 'learning'],
  ])('%s', (course, waits, stage, status) => {
    expect(follow(course)).toEqual({ waits, stage, status });
  });
});

describe('before it is due', () => {
  const item: ReviewProgress = { stage: 3, dueAt: START + 96 * HOUR, streak: 2, status: 'learning' };

  // Fuzzy after 90 hours would mean hour 138, later than the 96 already set, so the due time stays
  // and only the streak falls.
  it.each([
    ['remembered', 0, { stage: 3, dueIn: 96, streak: 2 }],
    ['fuzzy', 0, { stage: 3, dueIn: 48, streak: 0 }],
    ['fuzzy', 90, { stage: 3, dueIn: 96, streak: 0 }],
    ['forgotten', 0, { stage: 0, dueIn: 12, streak: 0 }],
  ] as const)('%s after %i hours only brings it nearer', (assessment, hours, { dueIn, ...rest }) => {
    expect(grade(item, assessment, START + hours * HOUR)).toMatchObject({ ...rest, dueAt: START + dueIn * HOUR });
  });

  it.each(Object.values(answers))('%s, sent again after a lost answer, counts once', (assessment) => {
    const once = grade(item, assessment, item.dueAt);
    // `toBe` asks for the very same object, not just equal values.
    expect(grade(once, assessment, item.dueAt + 40_000)).toBe(once);
  });
});
