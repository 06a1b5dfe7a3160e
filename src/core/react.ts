import { useCallback, useEffect, useInsertionEffect, useRef, useState } from 'react';

/** A function that keeps its identity and always runs the newest body. Call it from events, not while drawing. */
export function useStableCallback<A extends unknown[], T>(fn: (...args: A) => T): (...args: A) => T {
  const latest = useRef(fn);
  useInsertionEffect(() => {
    latest.current = fn;
  });
  return useCallback((...args: A) => latest.current(...args), []);
}

export type BusyAction = {
  busy: boolean;
  /** Runs the action unless one is running: two taps can come before a redraw. */
  run<T>(action: () => Promise<T>): Promise<T | undefined>;
};

export function useBusyAction(): BusyAction {
  const running = useRef(false);
  const [busy, setBusy] = useState(false);
  const run = useCallback(async <T>(action: () => Promise<T>) => {
    if (running.current) return undefined;
    running.current = true;
    setBusy(true);
    try {
      return await action();
    } finally {
      running.current = false;
      setBusy(false);
    }
  }, []);
  return { busy, run };
}

/** Acts once per distinct request id that a route hands to its screen. */
export function useRouteRequest<I extends string | number>(id: I | null | undefined, act: (id: I) => void) {
  const handled = useRef<I | null>(null);
  const latest = useStableCallback(act);
  useEffect(() => {
    if (id === null || id === undefined || id === handled.current) return;
    handled.current = id;
    latest(id);
  }, [id, latest]);
}
