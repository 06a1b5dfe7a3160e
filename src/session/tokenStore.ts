import { createKeyedQueue } from '@/core/queue';
import type { KeyValueStore } from '@/core/storage';
import type { SecureStore } from '@/native/secureStore.types';

const TOKEN_KEY = 'zounpet.token';
/** Whose token it is. Never there without it. */
const ACCOUNT_KEY = 'zounpet.sessionAccount';
const ONBOARDING_KEY = 'zounpet.needsOnboarding';
export const STAY_LOGGED_IN_KEY = 'zounpet.stayLoggedIn';
/** The address or name that signed in last, for the next time. */
export const SAVED_ACCOUNT_KEY = 'zounpet.savedEmail';

type SavedSession = { token: string | null; accountId: string | null; needsOnboarding: boolean };

const NOTHING: SavedSession = { token: null, accountId: null, needsOnboarding: false };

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
    async read(): Promise<SavedSession> {
      const token = (await secure.get(TOKEN_KEY)) || (await adoptLegacyToken());
      if (token && (await store.get(STAY_LOGGED_IN_KEY)) === 'false') {
        await secure.remove(ACCOUNT_KEY);
        await secure.remove(TOKEN_KEY);
        return NOTHING;
      }
      const needsOnboarding = (await store.get(ONBOARDING_KEY)) === '1';
      if (!token) return { ...NOTHING, needsOnboarding };
      return { token, accountId: await secure.get(ACCOUNT_KEY), needsOnboarding };
    },
    /** `isCurrent` is asked before each write: the session can end while the job waits. */
    write: (
      token: string,
      accountId: string | null,
      { isCurrent, newAccount }: { isCurrent(): boolean; newAccount: boolean },
    ) =>
      inOrder(async () => {
        if (newAccount && isCurrent()) await store.set(ONBOARDING_KEY, '1');
        if (!isCurrent()) return;
        // In this order a stop half way leaves a token of nobody in particular, never one of somebody else.
        await secure.remove(ACCOUNT_KEY);
        await secure.set(TOKEN_KEY, token);
        if (accountId && isCurrent()) await secure.set(ACCOUNT_KEY, accountId);
      }),
    finishOnboarding: (isCurrent: () => boolean) =>
      inOrder(async () => {
        if (isCurrent()) await store.remove(ONBOARDING_KEY);
      }),
    /**
     * Forgets the session of that token: another window may have begun a new one since. A deleted account is not offered
     * for the next sign-in either.
     */
    forget: ({ token, accountDeleted }: { token: string | null; accountDeleted: boolean }) =>
      inOrder(async () => {
        const kept = await secure.get(TOKEN_KEY).catch(() => null);
        if (token && kept && kept !== token) return;
        await Promise.all([
          secure.remove(TOKEN_KEY),
          secure.remove(ACCOUNT_KEY),
          store.remove(TOKEN_KEY),
          store.remove(ONBOARDING_KEY),
          accountDeleted && store.remove(SAVED_ACCOUNT_KEY),
        ]);
      }),
  };
}

export type TokenStore = ReturnType<typeof createTokenStore>;
