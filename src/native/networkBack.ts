import { useCallback, useEffect, useState } from 'react';
import { createEmitter } from '@/core/signals';

/** Sent when the network seems to be back: the app's server answers again, or the browser says so. */
export const networkBack = createEmitter<void>();

// The phone has no such event.
globalThis.window?.addEventListener?.('online', () => networkBack.emit());

/** Counts the tries of something that is fetched while it is drawn. What failed is tried again with the network. */
export function useNetworkRetry() {
  const [{ attempt, failed }, setState] = useState({ attempt: 0, failed: false });
  useEffect(() => {
    if (!failed) return;
    return networkBack.subscribe(() => setState((held) => ({ attempt: held.attempt + 1, failed: false })));
  }, [failed]);
  const fail = useCallback(() => setState((held) => ({ ...held, failed: true })), []);
  return { attempt, fail };
}
