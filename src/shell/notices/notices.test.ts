/*
 * Checks the modal order and the same-day collapse as plain functions, then drives a whole notice
 * centre with an in-memory store, a mocked notify and fake timers. The setup loads the centre
 * before any tasks arrive, so each takeTasks call goes straight through its full pass. Delayed
 * announcements go out only when a test moves the clock forward.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { Task } from '@/contracts/task';
import { createMemoryStore } from '@/core/storage';
import { createNoticeCentre } from './noticeCentre';
import { collapseSameDayMaintenanceNotices, resolveProductModalPhase } from './noticeQueue';

const day = Date.parse('2026-03-05T08:00:00+08:00');
const notice = (id: string, change: Partial<Task> = {}): Task => ({
  id,
  description: `通知 ${id}`,
  category: 'system_notice',
  popup: true,
  repeat: 'none',
  done: false,
  createdAt: day,
  remindedCount: 0,
  ...change,
});

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

type Notify = (task: Task) => Promise<boolean>;

/**
 * With no entries the store is empty and both id lists begin in their first run.
 */
async function setUp(entries: Record<string, string> = {}, notify = vi.fn<Notify>(async () => true)) {
  const store = createMemoryStore(entries);
  const centre = createNoticeCentre({ store, notify });
  await centre.load();
  return { store, notify, centre, shown: () => centre.current.get().task?.id };
}

it('lets one thing speak at a time', () => {
  const all = { configReady: true, updateAvailable: true, featureGuidePending: true, normalNoticePending: true };
  expect(resolveProductModalPhase({ ...all, configReady: false })).toBe('config_loading');
  expect(resolveProductModalPhase(all)).toBe('update_available');
  expect(resolveProductModalPhase({ ...all, updateAvailable: false })).toBe('feature_guide');
});

it('keeps the last maintenance notice of each day', () => {
  // The first two lie one millisecond apart on the same day, so the later b stays; it is
  // recognised by its description despite the leading space. The third comes a day later and
  // stands alone.
  const tasks = [
    notice('maintenance-notice-1'),
    notice('b', { description: ' 服务器维护现已结束。', createdAt: day + 1 }),
    notice('maintenance-notice-2', { createdAt: day + 86_400_000 }),
    notice('other'),
  ];
  expect(collapseSameDayMaintenanceNotices(tasks)).toMatchObject({ suppressedIds: ['maintenance-notice-1'] });
});

describe('the notice centre', () => {
  it('begins a fresh install without old news and shows the rest newest first', async () => {
    const { centre, notify, shown, store } = await setUp();
    await centre.takeTasks([notice('old', { done: true }), notice('a'), notice('b', { createdAt: day + 1 })]);
    expect(shown()).toBe('b');
    // c is newer, but b is on screen and keeps its place, so a and c are the two that wait.
    await centre.takeTasks([notice('a'), notice('b', { createdAt: day + 1 }), notice('c', { createdAt: day + 2 })]);
    expect(centre.current.get()).toMatchObject({ task: { id: 'b' }, pending: 2 });
    expect(centre.dismiss(notice('a'))).toBe(false);
    expect(centre.dismiss(notice('b'))).toBe(true);
    expect(shown()).toBe('c');
    await vi.advanceTimersByTimeAsync(750);
    // a, b and c are announced once each, b even though its popup was dismissed before the timer
    // ran. The done notice was seeded as already announced.
    expect(notify.mock.calls.flat()).toHaveLength(3);
    expect(JSON.parse((await store.get('shownPopupIds')) ?? '')).toEqual(['old', 'b']);
  });

  it('announces a notice once, not at all after a real notification, and again when the phone refused', async () => {
    const notify = vi.fn<Notify>(async () => false);
    // A stored empty list is not a first run, so nothing is seeded here.
    const { centre } = await setUp({ shownPopupIds: '[]', shownNotificationIds: '[]' }, notify);
    const tasks = [notice('a'), notice('b')];
    await centre.takeTasks(tasks);
    await centre.markNotificationShown('b');
    await vi.advanceTimersByTimeAsync(750);
    // b had its timer cancelled when it was marked as shown. a was refused, so its id is forgotten
    // and the next list may schedule it again.
    expect(notify.mock.calls.map(([task]) => task.id)).toEqual(['a']);
    notify.mockResolvedValue(true);
    await centre.takeTasks(tasks);
    // The timer for a is still pending from the line before, so this second pass adds none.
    await centre.takeTasks(tasks);
    await vi.advanceTimersByTimeAsync(750);
    await centre.takeTasks(tasks);
    await vi.advanceTimersByTimeAsync(750);
    expect(notify).toHaveBeenCalledTimes(2);
  });

  it('survives damaged storage', async () => {
    // '{' does not parse and 7 is no array to filter; both errors are caught while loading, and
    // the lists start empty.
    const { centre, shown } = await setUp({ shownPopupIds: '{', shownNotificationIds: '7' });
    await centre.takeTasks([notice('a')]);
    expect(shown()).toBe('a');
  });
});
