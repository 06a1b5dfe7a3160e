import { type ReactNode, useEffect, useMemo, useState } from 'react';
import { api } from '@/api';
import { setUnauthorizedHandler } from '@/api/errors';
import { resumeChatSentImageCleanup } from '@/chat/sentImages';
import type { AccountData } from '@/core/account';
import { useStore } from '@/core/signals';
import { keyValue } from '@/native/keyValue';
import { secureStore } from '@/native/secureStore';
import { createAccountErasure } from './accountErasure';
import { AuthContext } from './authContext';
import { createSession, type Session } from './createSession';
import { activateAccountStores, dropUnsentWork, signOutSteps } from './signOutSteps';
import { createTokenStore } from './tokenStore';

const deviceSession = (data: readonly AccountData[]) =>
  createSession({
    api,
    tokens: createTokenStore({ secure: secureStore, store: keyValue }),
    erasure: createAccountErasure({ secure: secureStore, store: keyValue, data }),
    activateStores: activateAccountStores,
    dropUnsentWork,
    async cleanUp(accountId, options) {
      for (const { failure, run } of signOutSteps) {
        try {
          await run(accountId, options);
        } catch (error) {
          console.warn(failure, error);
        }
      }
    },
    prepare: () =>
      resumeChatSentImageCleanup().catch((error: unknown) => console.warn('chat image cleanup remains pending', error)),
  });

/** Gives the app its session. What is shown while it is restored, the root decides. */
export function AuthProvider({
  accountData,
  create = deviceSession,
  children,
}: {
  /** What a deleted account must not leave behind. */
  accountData: readonly AccountData[];
  create?: (data: readonly AccountData[]) => Session;
  children: ReactNode;
}) {
  const [session] = useState(() => create(accountData));
  const state = useStore(session.state);
  useEffect(() => {
    void session.restore();
    return setUnauthorizedHandler(session.refused);
  }, [session]);
  const operations = useMemo(() => session.operations(state.token), [session, state.token]);
  const value = useMemo(() => ({ ...state, ...operations }), [state, operations]);
  return <AuthContext value={value}>{children}</AuthContext>;
}
