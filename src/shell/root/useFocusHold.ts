import { CommonActions, type NavigationState } from '@react-navigation/native';
import { useCallback, useEffect, useRef, useState } from 'react';
import { api } from '@/api';
import { useFocusSessionLock } from '@/focus/FocusSessionLockProvider';
import { activeFocusRootState, type RootState, resolveRestorableFocusSession } from '@/focus/focusRestore';
import { useForegroundTask } from '@/native/useForegroundTask';
import { navigationRef } from '@/navigation/navigationRef';

const FOCUS_ROUTE = '专注陪学';

export function resetRoot(state: RootState) {
  navigationRef.dispatch(CommonActions.reset(state as NavigationState));
}

/** A running focus session holds the screen: it is found again after a start, and every other route leads back to it. */
export function useFocusHold(token: string | null) {
  const { activeSessionId, setActiveSessionId } = useFocusSessionLock();
  const held = useRef(activeSessionId);
  held.current = activeSessionId;
  const returning = useRef(false);
  // Stays as it is when a signed-in account gets a new token, as after a change of password: its open page stays too.
  const [settled, setSettled] = useState(false);

  const holdFocusRoute = useCallback((sessionId: string) => {
    if (!navigationRef.isReady()) return false;
    if (navigationRef.getCurrentRoute()?.name !== FOCUS_ROUTE) {
      resetRoot(activeFocusRootState(navigationRef.getRootState(), sessionId));
    }
    return true;
  }, []);

  useEffect(() => {
    if (token) return;
    setActiveSessionId(null);
    setSettled(false);
  }, [setActiveSessionId, token]);

  useForegroundTask(async (isCurrent) => {
    if (!token) return;
    const before = held.current;
    try {
      const { activeSession } = await api.getFocusStats(token);
      // The focus screen may have begun or ended a session meanwhile; it knows better than this older answer.
      if (isCurrent() && held.current === before) {
        const sessionId = resolveRestorableFocusSession(activeSession)?.session.sessionId ?? null;
        setActiveSessionId(sessionId);
        if (sessionId) holdFocusRoute(sessionId);
      }
    } catch {
      // The session that is held stays held.
    }
    if (isCurrent()) setSettled(true);
  }, token);

  /** Brings the user back when the new route is another one. */
  const keepOnFocusRoute = useCallback(
    (routeName: string | undefined) => {
      const sessionId = held.current;
      if (!sessionId || routeName === FOCUS_ROUTE || returning.current) return;
      returning.current = true;
      setTimeout(() => {
        returning.current = false;
        if (held.current === sessionId) holdFocusRoute(sessionId);
      });
    },
    [holdFocusRoute],
  );

  return { ready: !token || settled, activeSessionId, holdFocusRoute, keepOnFocusRoute };
}
