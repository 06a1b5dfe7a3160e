import type { FocusStatsActiveSession } from '@/contracts/focus';

const MINUTE = 60_000;
/** How long past its planned end a session is still worth reopening. */
const RESTORE_GRACE_MS = 2 * MINUTE;
const FOCUS_ROUTE = '专注陪学';

export type RestorableFocusSession = { session: FocusStatsActiveSession; endAtLocal: number };

export function resolveRestorableFocusSession(
  session: FocusStatsActiveSession | null | undefined,
  now = Date.now(),
): RestorableFocusSession | null {
  if (!session?.sessionId || typeof session.plannedMinutes !== 'number' || !(session.plannedMinutes > 0)) return null;
  const plannedEnd = session.startedAt + MINUTE * session.plannedMinutes;
  if (plannedEnd <= session.serverNow - RESTORE_GRACE_MS) return null;
  return { session, endAtLocal: now + (plannedEnd - session.serverNow) };
}

type Route = { name: string; params?: object };
/** As much of the navigator's root state as the focus lock reads; everything else is carried along. */
export type RootState = { index?: number; routes: Route[] };

/** The stack that shows the focus screen over the tabs the user came from. */
export function activeFocusRootState<S extends RootState>(state: S | null | undefined, sessionId: string): RootState {
  const tabs = state?.routes.findLast((route) => route.name === 'Tabs');
  return {
    ...state,
    index: 1,
    routes: [tabs ?? { name: 'Tabs', params: { screen: '学习' } }, { name: FOCUS_ROUTE, params: { sessionId } }],
  };
}

/** Once a session is over, going back from the tabs must not lead to its screen: the state without it, or null. */
export function settledFocusTabsReset<S extends RootState>(
  state: S | null | undefined,
  heldSessionId: string | null,
): RootState | null {
  const index = state?.index ?? 0;
  if (!state || heldSessionId || index < 1) return null;
  const top = state.routes[index];
  if (top?.name !== 'Tabs' || !state.routes.slice(0, index).some((route) => route.name === FOCUS_ROUTE)) return null;
  return { ...state, index: 0, routes: [top] };
}
