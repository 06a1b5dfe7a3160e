/*
 * Fixes the edges of restoring a focus session and the navigator states around it. Times are plain
 * numbers passed in, so no test depends on the real clock.
 */
import { expect, it } from 'vitest';
import { activeFocusRootState, resolveRestorableFocusSession, settledFocusTabsReset } from './focusRestore';

/**
 * The session ends at 1,500,000 ms and the server clock stands 119,999 ms later, one short of the
 * two minutes; adding 1 reaches the limit and gives null.
 */
const session = { sessionId: 's1', startedAt: 0, plannedMinutes: 25, serverNow: 25 * 60_000 + 119_999 };

it('restores a planned session until two minutes after its end, by the server clock', () => {
  expect(resolveRestorableFocusSession(session, 1_000_000)?.endAtLocal).toBe(1_000_000 - 119_999);
  expect(resolveRestorableFocusSession({ ...session, serverNow: session.serverNow + 1 })).toBeNull();
  expect(resolveRestorableFocusSession({ ...session, plannedMinutes: 0 })).toBeNull();
  expect(resolveRestorableFocusSession({ ...session, sessionId: '' })).toBeNull();
});

it('holds the focus screen over the newest tabs and drops it once the session is over', () => {
  const tabs = { name: 'Tabs', params: { screen: '聊天' } };
  const held = activeFocusRootState({ index: 2, routes: [{ name: 'Tabs' }, tabs, { name: '设置' }] }, 's1');
  expect(held).toEqual({ index: 1, routes: [tabs, { name: '专注陪学', params: { sessionId: 's1' } }] });
  expect(activeFocusRootState(null, 's1').routes[0]).toEqual({ name: 'Tabs', params: { screen: '学习' } });
  const stale = { index: 2, routes: [...held.routes, tabs] };
  expect(settledFocusTabsReset(stale, 's1')).toBeNull();
  expect(settledFocusTabsReset(stale, null)).toEqual({ index: 0, routes: [tabs] });
  // Here the focus screen itself is on top, not the tabs, so nothing is reset.
  expect(settledFocusTabsReset(held, null)).toBeNull();
});
