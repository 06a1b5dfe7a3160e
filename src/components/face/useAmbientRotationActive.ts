import { NavigationContext } from '@react-navigation/native';
import { useCallback, useContext, useSyncExternalStore } from 'react';
import { shouldRunForegroundPolling } from '@/core/polling';
import { useReducedMotion } from '@/native/motion';
import { useAppState } from '@/native/useAppState';

/** Whether the screen around has the focus. Outside a navigator, as under a gate, there is only one screen. */
function useScreenFocus(): boolean {
  const navigation = useContext(NavigationContext);
  const subscribe = useCallback(
    (changed: () => void) => {
      const stops = [navigation?.addListener('focus', changed), navigation?.addListener('blur', changed)];
      return () => {
        for (const stop of stops) stop?.();
      };
    },
    [navigation],
  );
  const isFocused = () => navigation?.isFocused() ?? true;
  return useSyncExternalStore(subscribe, isFocused, isFocused);
}

/** Whether an ornament may move: somebody looks at it and has not asked for less. */
export function useAmbientRotationActive(enabled: boolean): boolean {
  const isFocused = useScreenFocus();
  const reduced = useReducedMotion(false);
  const appState = useAppState();
  return shouldRunForegroundPolling({ enabled: enabled && !reduced, isFocused, appState });
}
