/*
 * Checks page turns, page indexes and picture offsets with worked numbers, odd input such as NaN
 * included.
 */
import { expect, it } from 'vitest';
import {
  clampFootprintImageViewerOffset,
  footprintImageViewerPageStep,
  normalizeFootprintImageViewerIndex,
} from './imageViewer';

it('turns the page for a swipe that is long and level enough', () => {
  // A sideways distance of 53 falls one short of the 54 needed, and 60 by 60 is too steep.
  const steps = [
    [-60, 10],
    [-53, 0],
    [-60, 60],
    [80, 0],
    [Number.NaN, 0],
  ].map(([dx, dy]) => footprintImageViewerPageStep(dx, dy));
  expect(steps).toEqual([1, 0, 0, -1, 0]);
  const pages = [5, -1, Number.NaN, 1.9].map((index) => normalizeFootprintImageViewerIndex(index, 3));
  expect(pages).toEqual([2, 0, 0, 1]);
});

it('never moves the edge of a picture into the window', () => {
  const window = { viewportWidth: 400, viewportHeight: 800 };
  // Scale 10 is held at 4, so x may reach 400 * 3 / 2 = 600.
  const far = (scale: number) => clampFootprintImageViewerOffset({ x: 9999, y: -9999, scale, ...window });
  expect([far(2), far(1), far(10)]).toEqual([
    { x: 200, y: -400 },
    { x: 0, y: 0 },
    { x: 600, y: -1200 },
  ]);
});
