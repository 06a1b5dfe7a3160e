/*
 * Drives the dot animator with a fake runtime in which an animation step is nothing but its length
 * in milliseconds, so the tests can compare periods and count running loops without a clock or a
 * screen.
 */
import { expect, it } from 'vitest';
import {
  createAnimatedTypingDotsAnimator,
  type DotLoop,
  resolveTypingIndicatorAccessibilityLabel,
  resolveTypingIndicatorPresentation,
  startTypingDotsEffect,
} from './typingIndicator';

/** Steps are the milliseconds that they take. */
function watched(dotCount: number) {
  const periods: number[] = [];
  let running = 0;
  const values = Array.from({ length: dotCount }, () => ({
    at: 0.5,
    stopAnimation() {},
    setValue(value: number) {
      this.at = value;
    },
  }));
  const runtime = {
    change: (_value: unknown, _to: number, ms: number) => ms,
    delay: (ms: number) => ms,
    // A sequence lasts as long as its steps together, so the number that reaches `loop` is the
    // period of one dot.
    sequence: (steps: number[]) => steps.reduce((sum, ms) => sum + ms, 0),
    loop(ms: number): DotLoop {
      periods.push(ms);
      return { start: () => (running += 1), stop: () => (running -= 1) };
    },
  };
  const animator = createAnimatedTypingDotsAnimator({ runtime, values, dotCount });
  return { animator, periods, values, running: () => running };
}

it('keeps all dots on one beat, starts them once and leaves them at rest', () => {
  const { animator, periods, values, running } = watched(3);
  animator.start();
  animator.start();
  // Dot 0 takes 0 + 420 + 420 + 320 = 1160 and dot 1 takes 160 + 840 + 160, the same. The second
  // start adds no loops.
  expect([periods, running(), animator.liveLoopCount()]).toEqual([[1160, 1160, 1160], 3, 3]);
  animator.stop();
  // A repeated stop must not push the running count below 0.
  animator.stop();
  expect([values.map(({ at }) => at), running(), animator.isRunning()]).toEqual([[0, 0, 0], 0, false]);
});

it('moves nothing when less movement is asked for', () => {
  const presentation = resolveTypingIndicatorPresentation({ awaitingReply: true, reducedMotion: true });
  const { animator } = watched(3);
  expect(startTypingDotsEffect({ presentation, createAnimator: () => animator })).toBeUndefined();
  expect([presentation.dotCount, animator.isRunning()]).toEqual([3, false]);
  expect(['  ', ' 团子 '].map(resolveTypingIndicatorAccessibilityLabel)).toEqual(['珀珀正在回复', '团子正在回复']);
});
