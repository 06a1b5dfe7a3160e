/*
 * Derives the state from the page's visibility, so `inactive` never occurs here.
 */
import type { AppStateSource } from './appState.types';

const current: AppStateSource['current'] = () =>
  typeof document !== 'undefined' && document.visibilityState === 'hidden' ? 'background' : 'active';

export const appState: AppStateSource = {
  current,
  subscribe(listener) {
    // The event carries no state, so it is read again.
    const changed = () => listener(current());
    document.addEventListener('visibilitychange', changed);
    return () => document.removeEventListener('visibilitychange', changed);
  },
};
