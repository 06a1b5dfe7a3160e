import { createKeyedQueue } from '@/core/queue';
import type { KeyValueStore } from '@/core/storage';
import type { SecureStore } from '@/native/secureStore.types';

const TOKEN_KEY = 'zounpet.token';
const ONBOARDING_KEY = 'zounpet.needsOnboarding';
export const STAY_LOGGED_IN_KEY = 'zounpet.stayLoggedIn';
/** The address or name that signed in last, for the next time. */
export const SAVED_ACCOUNT_KEY = 'zounpet.savedEmail';

export type TokenStorePorts = { secure: SecureStore; store: KeyValueStore };

/** What the device remembers of a session. Every change waits for the one before it, so the last wish wins. */
export function createTokenStore({ secure, store }: TokenStorePorts) {
  const queue = createKeyedQueue();
  const inOrder = <T>(job: () => Promise<T>) => queue('session', job);

  /** Earlier versions kept the token in the open; it moves to the secure store on first sight. */
  async function adoptLegacyToken() {
    const token = await store.get(TOKEN_KEY);
    if (!token) return null;
    await secure.set(TOKEN_KEY, token);
    await store.remove(TOKEN_KEY);
    return token;
  }

  return {
    /** What is left of the last session. Nothing is, if the user chose not to stay signed in. */
    async read(): Promise<{ token: string | null; needsOnboarding: boolean }> {
      const token = (await secure.get(TOKEN_KEY)) || (await adoptLegacyToken());
      if (token && (await store.get(STAY_LOGGED_IN_KEY)) === 'false') {
        await secure.remove(TOKEN_KEY);
        return { token: null, needsOnboarding: false };
      }
      return { token: token || null, needsOnboarding: (await store.get(ONBOARDING_KEY)) === '1' };
    },
    /** `isCurrent` is asked before each write: the session can end while the job waits. */
    write: (token: string, { isCurrent, newAccount }: { isCurrent(): boolean; newAccount: boolean }) =>
      inOrder(async () => {
        if (newAccount && isCurrent()) await store.set(ONBOARDING_KEY, '1');
        if (isCurrent()) await secure.set(TOKEN_KEY, token);
      }),
    finishOnboarding: (isCurrent: () => boolean) =>
      inOrder(async () => {
        if (isCurrent()) await store.remove(ONBOARDING_KEY);
      }),
    /** A deleted account is not offered for the next sign-in either. */
    forget: ({ accountDeleted }: { accountDeleted: boolean }) =>
      inOrder(() =>
        Promise.all([
          secure.remove(TOKEN_KEY),
          store.remove(TOKEN_KEY),
          store.remove(ONBOARDING_KEY),
          accountDeleted && store.remove(SAVED_ACCOUNT_KEY),
        ]),
      ),
  };
}

export type TokenStore = ReturnType<typeof createTokenStore>;
