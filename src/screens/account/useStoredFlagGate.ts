import { useEffect, useMemo, useState } from 'react';
import { useGeneration } from '@/core/generation';
import { onceUntilFailure } from '@/core/overlap';
import { keyValue } from '@/native/keyValue';

export type StoredFlagGate = {
  state: 'loading' | 'need' | 'granted';
  /** Opens the gate for this run. */
  open(): void;
  /** Remembers for later runs that the gate was opened. Never fails: at worst it is shown again at the next start. */
  save(): Promise<void>;
};

/** A gate that is passed once per installation; `value` under `key` says that it was. */
export function useStoredFlagGate(key: string, value: string): StoredFlagGate {
  const [state, setState] = useState<StoredFlagGate['state']>('loading');
  const reading = useGeneration(key);

  useEffect(() => {
    const isCurrent = reading.next();
    const settle = (stored: string | null) => {
      if (isCurrent()) setState(stored === value ? 'granted' : 'need');
    };
    keyValue.get(key).then(settle, () => settle(null));
  }, [key, value, reading]);

  return useMemo(() => {
    const write = onceUntilFailure(() => keyValue.set(key, value));
    return { state, open: () => setState('granted'), save: () => write().catch(() => {}) };
  }, [state, key, value]);
}
