/*
 * Tells from React Native's `AppState` whether the app is in front, now and at each change.
 */
import { AppState } from 'react-native';
import type { AppStateSource, AppStateValue } from './appState.types';

/**
 * Null and states such as `unknown` count as active.
 */
const known = (state: string | null): AppStateValue =>
  state === 'background' || state === 'inactive' ? state : 'active';

export const appState: AppStateSource = {
  current: () => known(AppState.currentState),
  subscribe(listener) {
    const subscription = AppState.addEventListener('change', (state) => listener(known(state)));
    return () => subscription.remove();
  },
};
