/*
 * Follows one picture's view state through its steps: a state is made, events change it, and a
 * projection at a given moment says what to draw. Every moment is passed in as a number, so no
 * timer has to be faked or waited for.
 */
import { expect, it } from 'vitest';
import { findAssetGroup } from './assetGroups';
import { initialRemoteAssetViewState, nextRemoteAssetViewState, projectRemoteAssetDisplay } from './assetView';

const group = findAssetGroup('companion-backgrounds');
if (!group) throw new Error('no such group');
const show = (state: ReturnType<typeof initialRemoteAssetViewState>, nowMs: number) => {
  // Placeholder, tint and aspect ratio are left out, since they pass through from the group
  // unchanged.
  const { uri, fadeMs, revealNotBeforeMs, showSpinner, settledOnPlaceholder } = projectRemoteAssetDisplay({
    state,
    group,
    nowMs,
  });
  return [uri, fadeMs, revealNotBeforeMs, showSpinner, settledOnPlaceholder];
};

it('draws art that is there at once, and swaps it without a fade', () => {
  const cached = initialRemoteAssetViewState({ cachedUri: 'a', nowMs: 1000 });
  expect(show(cached, 9000)).toEqual(['a', 0, 0, false, false]);
  // toBe asks for the same object, not an equal one, because an unchanged state must not cause
  // another drawing.
  expect(nextRemoteAssetViewState(cached, { type: 'arrived', uri: 'a', nowMs: 2000 })).toBe(cached);
  expect(nextRemoteAssetViewState(cached, { type: 'gave_up', nowMs: 2000 })).toBe(cached);
  const swapped = nextRemoteAssetViewState(cached, { type: 'arrived', uri: 'b', nowMs: 2000 });
  expect(show(swapped, 2000)).toEqual(['b', 0, 0, false, false]);
});

it('shows a spinner only when the wait lasts, and fades in what comes, even after giving up', () => {
  const loading = initialRemoteAssetViewState({ cachedUri: null, nowMs: 1000 });
  // The wait began at 1000, so 1399 is 399 ms in, one short of the spinner's 400. The reveal time
  // is 1000 + 120 = 1120.
  expect(show(loading, 1399)).toEqual([null, 140, 1120, false, false]);
  expect(show(loading, 1400)).toEqual([null, 140, 1120, true, false]);

  const settled = nextRemoteAssetViewState(loading, { type: 'gave_up', nowMs: 1500 });
  expect(show(settled, 1500)).toEqual([null, 0, 0, false, true]);
  expect(nextRemoteAssetViewState(settled, { type: 'gave_up', nowMs: 1600 })).toBe(settled);
  for (const waiting of [loading, settled]) {
    // Arriving at 1050 does not move the reveal: both states still remember that the placeholder
    // appeared at 1000.
    const arrived = nextRemoteAssetViewState(waiting, { type: 'arrived', uri: 'a', nowMs: 1050 });
    expect(show(arrived, 1600)).toEqual(['a', 140, 1120, false, false]);
  }
});
