import { NavigationContext } from '@react-navigation/native';
import { useContext, useEffect, useState } from 'react';
import { shouldRunForegroundPolling } from '@/core/polling';
import { appState } from '@/native/appState';
import { useReducedMotion } from '@/native/motion';

/** Whether the screen around has the focus. Outside a navigator, as under a gate, there is only one screen. */
function useScreenFocus(): boolean {
  const navigation = useContext(NavigationContext);
  const [focused, setFocused] = useState(() => navigation?.isFocused() ?? true);
  useEffect(() => {
    if (!navigation) return;
    setFocused(navigation.isFocused());
    const stops = [
      navigation.addListener('focus', () => setFocused(true)),
      navigation.addListener('blur', () => setFocused(false)),
    ];
    return () => {
      for (const stop of stops) stop();
    };
  }, [navigation]);
  return focused;
}

/** Whether an ornament may move: somebody looks at it and has not asked for less. */
export function useAmbientRotationActive(enabled: boolean): boolean {
  const isFocused = useScreenFocus();
  const reduced = useReducedMotion(false);
  const [state, setState] = useState(appState.current);
  useEffect(() => appState.subscribe(setState), []);
  return shouldRunForegroundPolling({ enabled: enabled && !reduced, isFocused, appState: state });
}
