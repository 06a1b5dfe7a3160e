import { useState } from 'react';

/** What a sheet goes on to show while it slides away, and how often it has been opened. */
export function useLast<T>(value: T | null): { last: T | null; count: number } {
  const [kept, setKept] = useState({ value, last: value, count: value === null ? 0 : 1 });
  if (kept.value === value) return kept;
  const next = { value, last: value ?? kept.last, count: kept.count + (value === null ? 0 : 1) };
  setKept(next);
  return next;
}
