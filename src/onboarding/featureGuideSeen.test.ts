/*
 * Checks that having read the guide is remembered per account, both through the store and, when
 * writing fails, through memory alone.
 */
import { expect, test } from 'vitest';
import { createMemoryStore } from '@/core/storage';
import { createFeatureGuideMarks } from './featureGuideSeen';

test('the guide is read once per account, also after a restart', async () => {
  const store = createMemoryStore();
  await createFeatureGuideMarks(store).mark('lin');
  const restarted = createFeatureGuideMarks(store);
  expect([await restarted.isSeen('lin'), await restarted.isSeen('zhou')]).toEqual([true, false]);
});

test('a device that keeps nothing still does not show the guide twice in one run', async () => {
  const full = { ...createMemoryStore(), set: () => Promise.reject(new Error('disk full')) };
  const marks = createFeatureGuideMarks(full);
  // The failure reaches the caller, yet the account counts as having read the guide, because
  // memory is marked before the store is written.
  await expect(marks.mark('lin')).rejects.toThrow('disk full');
  expect(await marks.isSeen('lin')).toBe(true);
});
