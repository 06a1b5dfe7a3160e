import {
  type Dispatch,
  type SetStateAction,
  useCallback,
  useEffect,
  useInsertionEffect,
  useRef,
  useState,
} from 'react';

/** A function that keeps its identity and always runs the newest body. Call it from events, not while drawing. */
export function useStableCallback<A extends unknown[], T>(fn: (...args: A) => T): (...args: A) => T {
  const latest = useRef(fn);
  useInsertionEffect(() => {
    latest.current = fn;
  });
  return useCallback((...args: A) => latest.current(...args), []);
}

export type Fields<T> = T & { [Key in keyof T & string as `set${Capitalize<Key>}`]: Dispatch<SetStateAction<T[Key]>> };

/** One `useState` for many values: `const { title, setTitle, day, setDay } = useFields({ title: '', day: 1 })`. */
export function useFields<T extends object>(initial: T): Fields<T> {
  const [values, setValues] = useState(initial);
  const [setters] = useState(() => {
    const setterOf = (key: keyof T) => (next: unknown) =>
      setValues((held) => {
        const value = typeof next === 'function' ? next(held[key]) : next;
        return Object.is(value, held[key]) ? held : { ...held, [key]: value };
      });
    const keys = Object.keys(initial) as (keyof T & string)[];
    return Object.fromEntries(keys.map((key) => [`set${key[0].toUpperCase()}${key.slice(1)}`, setterOf(key)]));
  });
  return { ...values, ...setters } as Fields<T>;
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

/** What a sheet goes on to show while it slides away, and how often it has been opened. */
export function useLast<T>(value: T | null): { last: T | null; count: number } {
  const [kept, setKept] = useState({ value, last: value, count: value === null ? 0 : 1 });
  if (kept.value === value) return kept;
  const next = { value, last: value ?? kept.last, count: kept.count + (value === null ? 0 : 1) };
  setKept(next);
  return next;
}
