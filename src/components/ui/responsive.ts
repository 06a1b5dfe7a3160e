/*
 * Turns a window's size into a size class, a scale for the interface, a gutter and the greatest
 * width of content. The first resolver is pure, and the hook feeds it the live window. The second
 * resolver takes that result together with the viewport's width and derives limits for reading
 * columns, dashboards and dialogs.
 */
import { useMemo } from 'react';
import { useWindowDimensions } from 'react-native';

export type SizeClass = 'phone' | 'tablet' | 'largeTablet';

export type ResponsiveLayout = {
  width: number;
  height: number;
  shortSide: number;
  longSide: number;
  fontScale: number;
  sizeClass: SizeClass;
  /** Large tablets included. */
  isTablet: boolean;
  isLargeTablet: boolean;
  isLandscape: boolean;
  uiScale: number;
  /** Space between the page's content and the window's sides. */
  gutter: number;
  contentMaxWidth: number;
};

/**
 * A `maxWidth` of null lets the content take the whole window.
 */
const metrics = {
  phone: { uiScale: 1, gutter: 16, maxWidth: null },
  tablet: { uiScale: 1.13, gutter: 24, maxWidth: { portrait: 860, landscape: 1120 } },
  largeTablet: { uiScale: 1.24, gutter: 32, maxWidth: { portrait: 980, landscape: 1360 } },
};

export function resolveResponsiveLayout(width: number, height: number, fontScale = 1): ResponsiveLayout {
  // The shorter side decides, so turning a device keeps its class: 844 × 390 is still a phone.
  const shortSide = Math.min(width, height);
  const sizeClass = shortSide < 600 ? 'phone' : shortSide < 840 ? 'tablet' : 'largeTablet';
  const isLandscape = width > height;
  const { uiScale, gutter, maxWidth } = metrics[sizeClass];
  return {
    width,
    height,
    shortSide,
    longSide: Math.max(width, height),
    fontScale,
    sizeClass,
    isTablet: sizeClass !== 'phone',
    isLargeTablet: sizeClass === 'largeTablet',
    isLandscape,
    uiScale,
    gutter,
    contentMaxWidth: maxWidth ? maxWidth[isLandscape ? 'landscape' : 'portrait'] : width,
  };
}

/** The layout of the window as it is now: it follows rotation, split screen and the system's font size. */
export function useResponsiveLayout(): ResponsiveLayout {
  const { width, height, fontScale } = useWindowDimensions();
  // The same object is returned until one of the three numbers changes, so it can serve as a
  // dependency of other hooks.
  return useMemo(() => resolveResponsiveLayout(width, height, fontScale), [width, height, fontScale]);
}

export type FeedbackResponsiveLayout = {
  readingMaxWidth: number;
  dashboardMaxWidth: number;
  dialogMaxWidth: number;
  weatherChoiceColumns: 1 | 2;
};

/** How wide reading columns, dashboards and dialogs may grow on the wider pages. */
export function resolveFeedbackResponsiveLayout({
  viewportWidth,
  gutter,
  contentMaxWidth,
  isTablet,
}: {
  viewportWidth: number;
  gutter: number;
  contentMaxWidth: number;
  isTablet: boolean;
}): FeedbackResponsiveLayout {
  // Stays at 0 when the gutters are wider than the window.
  const innerWidth = Math.max(0, viewportWidth - 2 * gutter);
  const dashboardMaxWidth = Math.min(contentMaxWidth, isTablet ? 1040 : viewportWidth);
  // The dashboard has gutters of its own. At 1120 × 700 it may be 1040 wide, which leaves
  // min(1072, 992) = 992 for the choices and so two columns.
  const choicesWidth = Math.min(innerWidth, dashboardMaxWidth - 2 * gutter);
  return {
    readingMaxWidth: Math.min(contentMaxWidth, isTablet ? 920 : viewportWidth),
    dashboardMaxWidth,
    dialogMaxWidth: isTablet ? Math.min(680, innerWidth) : viewportWidth,
    weatherChoiceColumns: isTablet && choicesWidth >= 680 ? 2 : 1,
  };
}
