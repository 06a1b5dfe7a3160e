import { useEffect, useState } from 'react';
import { useServerData } from '@/components/useServerData';
import type { PracticeScope } from '@/contracts/practice';
import { useLast } from '@/core/react';

const SETTLED_MS = 220;

type Question<T> = {
  ask(token: string, scope: Partial<PracticeScope>): Promise<T>;
  accepted?(answer: T): void;
};

export type ScopeAnswer<T> = {
  /** "idle" while there is no scope to ask about. */
  status: 'idle' | 'loading' | 'ready' | 'error';
  /** The last answer, also while the next one is on its way: nothing flickers between two choices. */
  value: T | null;
  reload(): void;
};

/** What the server knows about a scope, asked for once its choices have settled. */
export function useScopeAnswer<T>(
  scope: Partial<PracticeScope> | null,
  { ask, accepted }: Question<T>,
): ScopeAnswer<T> {
  const wanted = scope && JSON.stringify(scope);
  const [asked, setAsked] = useState(wanted);
  useEffect(() => {
    const timer = setTimeout(() => setAsked(wanted), SETTLED_MS);
    return () => clearTimeout(timer);
  }, [wanted]);
  const page = useServerData({
    key: asked,
    ask: (token) => ask(token, JSON.parse(asked ?? '{}')),
    accepted,
    failed: '',
  });
  const status = () => {
    if (wanted === null) return 'idle';
    if (wanted !== asked) return 'loading';
    if (page.error !== null) return 'error';
    return page.data ? 'ready' : 'loading';
  };
  return { status: status(), value: useLast(page.data).last, reload: () => void page.reload() };
}
