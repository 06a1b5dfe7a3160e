/*
 * Checks the layout rules at window sizes on and around their limits, as plain functions without
 * drawing anything.
 */
import { expect, test } from 'vitest';
import { resolveFeedbackResponsiveLayout, resolveResponsiveLayout } from './responsive';

// Only the fields named in a row are compared. The rows with 599, 600 and 840 hold the limits of
// the size classes, and the square window counts as portrait.
test.each([
  [390, 844, { sizeClass: 'phone', isTablet: false, isLandscape: false, uiScale: 1, gutter: 16, contentMaxWidth: 390 }],
  [599, 900, { sizeClass: 'phone', contentMaxWidth: 599 }],
  [844, 390, { sizeClass: 'phone', isLandscape: true, contentMaxWidth: 844 }],
  [600, 600, { sizeClass: 'tablet', isLandscape: false }],
  [800, 1280, { sizeClass: 'tablet', uiScale: 1.13, gutter: 24, contentMaxWidth: 860 }],
  [1280, 800, { sizeClass: 'tablet', isLandscape: true, contentMaxWidth: 1120 }],
  [840, 900, { sizeClass: 'largeTablet', isTablet: true, isLargeTablet: true, contentMaxWidth: 980 }],
  [1400, 900, { sizeClass: 'largeTablet', uiScale: 1.24, gutter: 32, contentMaxWidth: 1360 }],
])('a window of %i × %i', (width, height, expected) => {
  expect(resolveResponsiveLayout(width, height)).toMatchObject(expected);
});

// Expected are the widths for reading, dashboard and dialog, then the columns. At 700 × 1000 the
// gutters leave 700 - 2 × 24 = 652, which narrows the dialog and is too little for two columns.
test.each([
  [390, 844, [390, 390, 390, 1]],
  [900, 1200, [920, 980, 680, 2]],
  [1120, 700, [920, 1040, 680, 2]],
  [700, 1000, [860, 860, 652, 1]],
])('columns of a window of %i × %i', (width, height, expected) => {
  const wide = resolveFeedbackResponsiveLayout({ viewportWidth: width, ...resolveResponsiveLayout(width, height) });
  expect([wide.readingMaxWidth, wide.dashboardMaxWidth, wide.dialogMaxWidth, wide.weatherChoiceColumns]).toEqual(
    expected,
  );
});
