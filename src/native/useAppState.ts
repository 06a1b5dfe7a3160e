import { useSyncExternalStore } from 'react';
import { appState } from './appState';

/** Whether the app is in front, as it changes. */
export const useAppState = () => useSyncExternalStore(appState.subscribe, appState.current, appState.current);
