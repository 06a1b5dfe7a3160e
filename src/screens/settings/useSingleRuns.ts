import { useState } from 'react';
import { createKeyedLocks } from '@/core/overlap';

// biome-ignore lint/suspicious/noExplicitAny: the actions keep their own types
type Actions = Record<string, (...args: any[]) => unknown>;

/**
 * The same actions, none of which begins again while it runs. They read busy flags of the last redraw, and two taps can
 * come before the next one.
 */
export function useSingleRuns<T extends Actions>(actions: T): T {
  const [locks] = useState(createKeyedLocks);
  const once = ([name, action]: [string, Actions[string]]) => [
    name,
    (...args: unknown[]) => locks.run(name, async () => action(...args)),
  ];
  return Object.fromEntries(Object.entries(actions).map(once)) as T;
}
