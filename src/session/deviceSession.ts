/*
 * Puts the session of this device together from its parts. The token store and the account erasure
 * get the same secure store and key-value store, so both work on the same saved entries; the
 * sign-out steps go in as plain functions for the session to call.
 */
import { api } from '@/api';
import { resumeChatSentImageCleanup } from '@/chat/sentImages';
import type { AccountData } from '@/core/account';
import { keyValue } from '@/native/keyValue';
import { secureStore } from '@/native/secureStore';
import { warmLocalPrefs } from '@/tasks/localPrefs';
import { createAccountErasure } from './accountErasure';
import { createSession } from './createSession';
import { activateAccountStores, cleanUpAfterSignOut, leaveAccount } from './signOutSteps';
import { createTokenStore } from './tokenStore';

/** The session of this device. `data` is what a deleted account must not leave behind. */
export const createDeviceSession = (data: readonly AccountData[]) =>
  createSession({
    api,
    tokens: createTokenStore({ secure: secureStore, store: keyValue }),
    erasure: createAccountErasure({ secure: secureStore, store: keyValue, data }),
    activateStores: activateAccountStores,
    leave: leaveAccount,
    cleanUp: cleanUpAfterSignOut,
    async prepare() {
      // The catch sits on this promise alone: a failed picture cleanup is logged and cannot reject
      // the Promise.all below, while a failure of warmLocalPrefs still does.
      const pictures = resumeChatSentImageCleanup().catch((error: unknown) =>
        console.warn('chat image cleanup remains pending', error),
      );
      await Promise.all([warmLocalPrefs(), pictures]);
    },
  });
