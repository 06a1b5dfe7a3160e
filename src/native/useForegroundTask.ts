import { useEffect } from 'react';
import { useStableCallback } from '@/core/react';
import { appState } from './appState';

/** Runs the work now and again each time the app comes back to the front, for as long as it is wanted. */
export function useForegroundTask(work: (isCurrent: () => boolean) => void, wanted: unknown = true) {
  const run = useStableCallback(work);
  useEffect(() => {
    if (!wanted) return;
    let current = true;
    const isCurrent = () => current;
    run(isCurrent);
    const unsubscribe = appState.subscribe((state) => state === 'active' && run(isCurrent));
    return () => {
      current = false;
      unsubscribe();
    };
  }, [run, wanted]);
}
