/*
 * Feeds reports through the blur handoff reducer to pin down when `remountKey` rises, and checks
 * the dock's measurements for ordinary and odd insets.
 */
import { expect, it } from 'vitest';
import { resolveDockGeometry } from '@/navigation/dockGeometry';
import { initialDockBlurTargetHandoff, reduceDockBlurTargetHandoff } from './blurHandoff';

// Moving from home to chat changes the target, which is enough by itself, so the key stays 0.
it('rebuilds the blur only when the same page comes back', () => {
  const report = (state: ReturnType<typeof initialDockBlurTargetHandoff<string>>, target: string, active: boolean) =>
    reduceDockBlurTargetHandoff(state, { target, active });
  let state = report(initialDockBlurTargetHandoff<string>(), 'home', true);
  state = report(report(state, 'home', false), 'chat', true);
  expect(state).toMatchObject({ visibleTarget: 'chat', remountKey: 0 });
  // A late report that a page no longer shown went inactive must return the very same state
  // object, since `toBe` compares identity.
  expect(report(state, 'home', false)).toBe(state);
  state = report(report(state, 'chat', false), 'chat', true);
  expect(state).toMatchObject({ visibleTarget: 'chat', remountKey: 1 });
});

it.each([
  [false, 24, 90],
  [true, -5, 76],
  [false, Number.NaN, 66],
])('measures the dock', (isTablet, bottomInset, height) => {
  // The phone's 66 plus an inset of 24 gives 90. A negative or NaN inset counts as 0, leaving 76
  // on a tablet and 66 on a phone.
  expect(resolveDockGeometry({ isTablet, bottomInset })).toEqual({ height, bottomGap: 8, reservedBottom: height + 8 });
});
