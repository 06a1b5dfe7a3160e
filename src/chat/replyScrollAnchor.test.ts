/*
 * Drives the scroll anchor without a screen: a fake list records the offsets it is told to scroll
 * to, and scheduled tasks wait until a test lets the next frame pass. The tests can thus place
 * each measurement before or after a layout and check how often the list moved, not only where it
 * ended.
 */
import { expect, it } from 'vitest';
import { createReplyScrollAnchor } from './replyScrollAnchor';

function open(viewportHeight: number | null = 500) {
  const scrolls: number[] = [];
  let tasks: (() => void)[] = [];
  const anchor = createReplyScrollAnchor({
    scrollToOffset: (offset) => scrolls.push(offset),
    schedule: (task) => tasks.push(task),
  });
  anchor.setViewportHeight(viewportHeight);
  // The queue is swapped out before it runs, so a task scheduled by another one waits for the
  // following frame.
  const nextFrame = () => {
    const due = tasks;
    tasks = [];
    for (const task of due) task();
  };
  return { anchor, scrolls, nextFrame };
}

// 800 in 500 gives 800 - 500 + 12 = 312, and cards of 120 and 60 make it 492. NaN and negative
// heights are ignored.
it.each([
  [300, [], 500, 0],
  [800, [], 500, 312],
  [800, [120, 60], 500, 492],
  // One that fits stays at the newest end, even if its cards don't.
  [400, [200], 500, 0],
  [800, [Number.NaN, -5], 500, 312],
  [800, [], null, 0],
])('a reply of %j with %j below it in %j scrolls to %j', (height, tail, viewport, offset) => {
  const { anchor, scrolls, nextFrame } = open(viewport);
  anchor.request('reply');
  anchor.measureReply('older', 900);
  anchor.measureReply('reply', height);
  for (const [row, tailHeight] of tail.entries()) anchor.measureTail('reply', `card-${row}`, tailHeight);
  nextFrame();
  nextFrame();
  expect(scrolls).toEqual([offset]);
});

it('shows the end while a reply takes long to lay out, and moves again only to the top of a tall one', () => {
  const { anchor, scrolls, nextFrame } = open();
  // The first frame of each round passes unmeasured and scrolls to 0. The flush for 300 would give
  // 0 again and is skipped; the one for 800 adds 312.
  for (const height of [300, 800]) {
    anchor.request('reply');
    nextFrame();
    anchor.measureReply('reply', height);
    nextFrame();
  }
  expect(scrolls).toEqual([0, 0, 312]);
});

it('leaves the list to whoever has touched it, and an old reply to a new one', () => {
  const { anchor, scrolls, nextFrame } = open();
  anchor.request('reply');
  anchor.measureReply('reply', 800);
  anchor.cancel();
  nextFrame();
  expect(scrolls).toEqual([]);

  anchor.request('first');
  anchor.measureReply('first', 900);
  anchor.request('second');
  anchor.measureReply('second', 800);
  nextFrame();
  expect(scrolls).toEqual([312]);
});
