/*
 * Pins the hint for more text to its one-unit slack: of 300 units to scroll, offset 299 hides it
 * and 298 shows it, while an offset that is NaN counts as 0.
 */
import { expect, test } from 'vitest';
import { guideScrollState } from './guideScrollState';

test.each([
  ['nothing measured yet', [0, 900, 0], false],
  ['one unit too tall', [500, 501, 0], false],
  ['two units too tall', [500, 502, 0], true],
  ['scrolled to within one unit of the end', [500, 800, 299], false],
  ['scrolled almost to the end', [500, 800, 298], true],
  ['pulled beyond the end', [500, 800, 340], false],
  ['a measure that is no number', [500, 800, Number.NaN], true],
])('%s', (_, [viewportHeight, contentHeight, offsetY], more) => {
  expect(guideScrollState({ viewportHeight, contentHeight, offsetY }).showMoreAffordance).toBe(more);
});
