/*
 * Checks that odd server counts are cleaned, put on the right rung and scaled to bar heights.
 */
import { expect, it } from 'vitest';
import { buildReviewRhythmChart } from './reviewRhythm';

it('sorts whatever the server counts onto the seven rungs', () => {
  const { columns, total, maxCount } = buildReviewRhythmChart([
    { stage: 9, count: 3.7 },
    { stage: -2, count: '2' },
    { stage: 'x', count: -1 },
    { stage: 2.9, count: 4 },
    { stage: 2, count: 6 },
  ]);
  // Rung 2 gets 4 + 6 = 10 and sets the scale; the bar for 3 is 6 + 62 × 0.3 = 24.6, rounded to
  // 25.
  expect(columns.map(({ label, count, barHeight }) => `${label} ${count} ${barHeight}`)).toEqual([
    '1小时 2 18',
    '1天 0 0',
    '2天 10 68',
    '4天 0 0',
    '7天 0 0',
    '15天 0 0',
    '30天 3 25',
  ]);
  expect([total, maxCount]).toEqual([15, 10]);
  expect(buildReviewRhythmChart(undefined)).toMatchObject({ total: 0, maxCount: 0 });
});
