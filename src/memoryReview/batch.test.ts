/*
 * Checks how a batch ends when items are left out one by one, and how the next review is worded
 * across a change of day and year.
 */
import { expect, it } from 'vitest';
import { answered, formatNextReview, isDone, newBatch, withoutItem } from './batch';

it('ends once everything that was not skipped is graded', () => {
  const item = (id: string) => ({ id, subject: '', question: '', options: [] });
  // Begins at b with a already graded. Without b, c moves to index 1; without c, the index has to
  // fall back to 0.
  const batch = answered({ ...newBatch(['a', 'b', 'c'].map(item)), index: 1 }, 'a', { resolution: 'fuzzy' });
  const one = withoutItem(batch, 'b');
  expect([one.index, one.items[one.index].id, isDone(one)]).toEqual([1, 'c', false]);
  const none = withoutItem(one, 'c');
  expect([none.index, isDone(none)]).toEqual([0, true]);
  expect(withoutItem(none, 'a')).toMatchObject({ items: [], index: 0 });
});

it('says when a question comes back', () => {
  // Month 11 is December, so day 32 rolls over to 1 January. Local times keep the expected texts
  // the same in any time zone.
  const at = (day: number, hour: number, minute = 0) => new Date(2026, 11, day, hour, minute).getTime();
  const now = at(30, 22);
  const text = (when: number | string) => formatNextReview(when, 'learning', now);
  expect(text(at(30, 23))).toBe('下次复习已安排在 今天 23:00');
  expect(text(at(31, 9, 5))).toBe('下次复习已安排在 明天 09:05');
  expect(text(new Date(at(32, 0)).toISOString())).toBe('下次复习已安排在 1月1日 00:00');
  expect(text('soon')).toBe('已安排下次复习');
  expect(formatNextReview(at(31, 9), 'mastered', now)).toBe('已进入低频巩固，约 30 天后再复查');
});
