/*
 * Keeps one round of memory review as plain values: the items, the current index and the responses
 * by item id. Each change returns a new batch, so a caller must keep the result. No function here
 * moves the index forward; leaving out an item can only keep or lower it.
 */
import type { MemoryReviewItem } from '@/contracts/memoryReview';
import type { RecallAssessment } from '@/contracts/recall';
import { localDayKey, shiftDayKey, shortDateLabel, timeLabel } from '@/core/days';

export type MemoryReviewResolution = RecallAssessment | 'mastered' | 'archived' | 'deleted';

export const REVIEW_RESOLUTION_LABELS: Readonly<Record<MemoryReviewResolution, string>> = {
  remembered: '记住了',
  fuzzy: '有点模糊',
  forgotten: '没记住',
  mastered: '彻底掌握',
  archived: '已移出复习',
  deleted: '已移到最近删除',
};

export type MemoryReviewCardResponse = {
  /** The option that was picked. */
  selectedAnswer: number | null;
  revealed: boolean;
  /**
   * Its presence is what makes an item count as graded.
   */
  resolution?: MemoryReviewResolution;
  scheduleText?: string;
};

const UNANSWERED: MemoryReviewCardResponse = { selectedAnswer: null, revealed: false };

export type ReviewBatch = {
  items: readonly MemoryReviewItem[];
  index: number;
  responses: Readonly<Record<string, MemoryReviewCardResponse>>;
};

export const newBatch = (items: readonly MemoryReviewItem[] = []): ReviewBatch => ({ items, index: 0, responses: {} });

/**
 * Accepts undefined because an empty batch has no item at its index.
 */
export const responseOf = ({ responses }: ReviewBatch, item: MemoryReviewItem | undefined) =>
  (item && responses[item.id]) ?? UNANSWERED;

export function answered(batch: ReviewBatch, id: string, fields: Partial<MemoryReviewCardResponse>): ReviewBatch {
  // Earlier fields are kept, so a picked answer survives when the resolution is added later.
  const held = batch.responses[id] ?? UNANSWERED;
  return { ...batch, responses: { ...batch.responses, [id]: { ...held, ...fields } } };
}

/** Nothing is left to grade. */
export const isDone = ({ items, responses }: ReviewBatch) => items.every(({ id }) => responses[id]?.resolution);

/** Leaves one out of this batch. The next one takes its place. */
export function withoutItem({ items, index, responses }: ReviewBatch, id: string): ReviewBatch {
  const left = items.filter((item) => item.id !== id);
  // If the current item was the last, the index steps back: with one of two items left, index 1
  // becomes 0. The outer Math.max turns the -1 of an empty batch into 0. The response stays
  // behind, but isDone goes by the items only.
  return { items: left, index: Math.max(0, Math.min(index, left.length - 1)), responses };
}

export function formatNextReview(nextReviewAt: number | string, status: string, now = Date.now()): string {
  if (status === 'mastered') return '已进入低频巩固，约 30 天后再复查';
  const at = new Date(nextReviewAt);
  // Text that Date cannot read gives NaN, from which no day or time could be named.
  if (Number.isNaN(at.getTime())) return '已安排下次复习';
  const day = localDayKey(at.getTime());
  const today = localDayKey(now);
  // Calendar days are compared, not hours: at 22:00, a review at 09:05 the next morning is already
  // "明天", though only about eleven hours away.
  const dayText = day === today ? '今天' : day === shiftDayKey(today, 1) ? '明天' : shortDateLabel(at.getTime());
  return `下次复习已安排在 ${dayText} ${timeLabel(at.getTime())}`;
}
