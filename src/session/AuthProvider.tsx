import { type ReactNode, useEffect, useMemo, useState } from 'react';
import { setAccountDeletedHandler, setUnauthorizedHandler } from '@/api/errors';
import type { AccountData } from '@/core/account';
import { useStore } from '@/core/signals';
import { AuthContext } from './authContext';
import { createDeviceSession } from './deviceSession';

/** Gives the app its session. What is shown while it is restored, the root decides. */
export function AuthProvider({
  accountData,
  children,
}: {
  /** What a deleted account must not leave behind. */
  accountData: readonly AccountData[];
  children: ReactNode;
}) {
  const [session] = useState(() => createDeviceSession(accountData));
  const state = useStore(session.state);
  useEffect(() => {
    void session.restore();
    const stop = [setUnauthorizedHandler(session.refused), setAccountDeletedHandler(session.accountDeleted)];
    return () => {
      for (const each of stop) each();
    };
  }, [session]);
  const operations = useMemo(() => session.operations(state.token), [session, state.token]);
  const value = useMemo(() => ({ ...state, ...operations }), [state, operations]);
  return <AuthContext value={value}>{children}</AuthContext>;
}
