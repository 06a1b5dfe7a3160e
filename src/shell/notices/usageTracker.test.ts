/*
 * Steers the tracker with fake timers and an app state that the test changes by hand. No clock is
 * passed in, so the tracker reads Date.now, which moves with the fake timers.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { AppStateValue } from '@/native/appState.types';
import { startUsageTracker, type UsageHeartbeat } from './usageTracker';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

function setUp(answer: UsageHeartbeat = {}) {
  const beat = vi.fn(async () => answer);
  const hours: number[] = [];
  const notices: string[] = [];
  // Keeps the callback that the tracker subscribes, so that become() can play a switch between
  // front and background.
  let listener: (state: AppStateValue) => void = () => {};
  const stop = startUsageTracker({
    beat,
    onDurationReminder: (count) => hours.push(count),
    onDependencyNotice: () => notices.push('dependency'),
    appState: {
      current: () => 'active',
      subscribe: (next) => {
        listener = next;
        return () => undefined;
      },
    },
  });
  return { beat, hours, notices, stop, become: (state: AppStateValue) => listener(state) };
}

const HOUR = 3_600_000;

it('reminds after two hours in front, once, and never counts the background', async () => {
  const { hours, stop, become } = setUp();
  await vi.advanceTimersByTimeAsync(HOUR);
  become('background');
  await vi.advanceTimersByTimeAsync(5 * HOUR);
  become('active');
  // One hour before the pause and 59 minutes after it make 1:59 in front, one tick short of the
  // reminder; the five hours between add nothing.
  await vi.advanceTimersByTimeAsync(HOUR - 60_000);
  expect(hours).toEqual([]);
  await vi.advanceTimersByTimeAsync(HOUR / 2);
  expect(hours).toEqual([2]);
  stop();
});

it('passes on what the server notices and beats once for a quick return', async () => {
  const { beat, notices, stop, become } = setUp({ dependencyNotice: true });
  await vi.advanceTimersByTimeAsync(1000);
  // The return comes one second after the first activation, inside the gap of five seconds, and
  // the next regular ping is still far off.
  become('background');
  become('active');
  await vi.advanceTimersByTimeAsync(1000);
  expect(beat).toHaveBeenCalledTimes(1);
  expect(notices).toEqual(['dependency']);
  stop();
});
