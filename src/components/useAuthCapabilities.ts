import { useEffect, useState } from 'react';
import { api } from '@/api';
import { type KnownCapabilities, readAuthCapabilities } from '@/contracts/account';
import { useGeneration } from '@/core/generation';
import { useStableCallback } from '@/core/react';

export type AuthCapabilitiesState = KnownCapabilities & { status: 'loading' | 'ready' | 'error' };

type Asking = {
  wanted?: boolean;
  /** An answer that says nothing of codes by SMS counts as none. */
  whole?: boolean;
  answered?(capabilities: KnownCapabilities): void;
};

/** Which ways to sign in and to prove a contact this server has: none until it has answered. */
export function useAuthCapabilities({ wanted = true, whole = false, answered }: Asking = {}) {
  const [known, setKnown] = useState<AuthCapabilitiesState>(() => ({ status: 'loading', ...readAuthCapabilities({}) }));
  const rounds = useGeneration(wanted);
  const load = useStableCallback(async () => {
    const isCurrent = rounds.next();
    setKnown((held) => ({ ...held, status: 'loading' }));
    const answer = await api.getAuthCapabilities().catch(() => null);
    if (!isCurrent()) return;
    if (!answer || (whole && !answer.phoneSms)) {
      setKnown((held) => ({ ...held, status: 'error' }));
      return;
    }
    const capabilities = readAuthCapabilities(answer);
    setKnown({ status: 'ready', ...capabilities });
    answered?.(capabilities);
  });
  useEffect(() => {
    if (wanted) void load();
  }, [load, wanted]);
  return { capabilities: known, loadAuthCapabilities: load };
}
