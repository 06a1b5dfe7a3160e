import { useMemo, useRef, useState } from 'react';

type Table<T> = Readonly<Record<string, T>>;

export type KeyedStates<T> = {
  /** For drawing. */
  table: Table<T>;
  /** As it is now: two taps can come before a redraw. */
  get(key: string): T | undefined;
  /** Undefined forgets it. */
  set(key: string, value: T | undefined): void;
  keepOnly(keys: Iterable<string>): void;
  clear(): void;
};

/** What a page knows of things that have a name: of each card, each question, each reply. */
export function useKeyedStates<T>(): KeyedStates<T> {
  const [table, setTable] = useState<Table<T>>({});
  const now = useRef(table);
  const changes = useMemo(() => {
    function become(next: Table<T>) {
      now.current = next;
      setTable(next);
    }
    return {
      get: (key: string) => (Object.hasOwn(now.current, key) ? now.current[key] : undefined),
      set(key: string, value: T | undefined) {
        const { [key]: _, ...rest } = now.current;
        become(value === undefined ? rest : { ...rest, [key]: value });
      },
      keepOnly(keys: Iterable<string>) {
        const kept = new Set(keys);
        become(Object.fromEntries(Object.entries(now.current).filter(([key]) => kept.has(key))));
      },
      clear: () => become({}),
    };
  }, []);
  return { table, ...changes };
}
