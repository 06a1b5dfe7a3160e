/*
 * Checks the route lists against the routes that exist, and the frame and top padding that follow
 * from them.
 */
import { expect, it } from 'vitest';
import {
  PHASE_ONE_ATMOSPHERIC_DOCK_ROUTES,
  PHASE_ONE_FULLSCREEN_TOOL_ROUTES,
  PHASE_ONE_IMMERSIVE_PAGE_ROUTES,
  PHASE_ONE_PAGE_OWNED_STANDARD_ROUTES,
  PHASE_ONE_STANDARD_PAGE_ROUTES,
  pageChromeForRoute,
  routeTopInset,
} from './pageChrome';
import { STACK_ROUTES, TAB_ROUTES } from './routes';

it('names only routes that exist', () => {
  const known: readonly string[] = [...STACK_ROUTES, ...TAB_ROUTES];
  const named = [
    PHASE_ONE_STANDARD_PAGE_ROUTES,
    PHASE_ONE_ATMOSPHERIC_DOCK_ROUTES,
    PHASE_ONE_IMMERSIVE_PAGE_ROUTES,
    PHASE_ONE_PAGE_OWNED_STANDARD_ROUTES,
    PHASE_ONE_FULLSCREEN_TOOL_ROUTES,
  ].flat();
  // Comparing the leftovers with an empty list makes a failure print the unknown names.
  expect(named.filter((name) => !known.includes(name))).toEqual([]);
});

// The kind of frame does not settle the padding: two standard pages have 0 because they pad
// themselves. An unknown route gets the standard frame and the full 30.
it.each([
  [' 足迹 ', 'immersive', 0],
  ['聊天', 'standard', 30],
  ['记账', 'standard', 0],
  ['资料学习包', 'fullscreenTool', 0],
  ['给你的一封信', 'standard', 0],
  ['没有这一页', 'standard', 30],
])('frames %s as %s with a top padding of %i', (route, shell, inset) => {
  expect(pageChromeForRoute(route).shell).toBe(shell);
  expect(routeTopInset(route.trim(), 30)).toBe(inset);
});
