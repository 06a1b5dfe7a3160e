import type { api as Api } from '@/api';
import type {
  AuthSessionResponse,
  RegistrationDetails,
  RegistrationNeeded,
  RegistrationProfile,
  SessionUser,
} from '@/contracts/account';
import { createStore } from '@/core/signals';
import type { AccountErasure } from './accountErasure';
import type { AuthOperations, SessionState } from './authContext';
import type { TokenStore } from './tokenStore';

const CHANGED = '登录状态已变化，请在当前账号重试';
const SIGNED_OUT = '请先登录';

const NOBODY: SessionState = {
  token: null,
  accountId: null,
  user: null,
  loading: false,
  pendingConsents: [],
  aiAuthorized: false,
  publicContentContributionAuthorized: false,
  birthYearMissing: false,
  needsOnboarding: false,
  sessionEnded: null,
};

export type SessionPorts = {
  api: typeof Api;
  tokens: TokenStore;
  erasure: AccountErasure;
  /** Called whenever the account is set or cleared. */
  activateStores(accountId: string | null): void;
  /** Ends at once what must not outlast the sign-out. Resolves when that is done, and never fails. */
  leave(accountId: string | null, options: { accountDeleted: boolean }): Promise<void>;
  /** The rest of what a sign-out takes off the device. Never fails. */
  cleanUp(accountId: string | null, options: { accountDeleted: boolean }): Promise<void>;
  /** Finishes what an earlier run has left, before the session is restored. */
  prepare(): Promise<void>;
};

const travelling = ({ consents, ...details }: RegistrationDetails): RegistrationProfile => ({
  ...details,
  consentThirdPartyAi: consents.thirdPartyAi,
  consentAdult: consents.adult,
});

type LogoutOptions = { accountDeleted?: boolean; sessionEnded?: SessionState['sessionEnded'] };

const unfinished = (error: unknown) => console.warn('session cleanup could not finish', error);

/** An identity stands for one stretch of one session: even the same token, adopted again, gets a new one. */
type Identity = { readonly token: string | null };

/**
 * Who is signed in. Every wait is a moment in which that can change, so each operation notes the identity before it and
 * tests it after: a late answer never reaches another session.
 */
export function createSession(ports: SessionPorts) {
  const { api, tokens, erasure } = ports;
  const state = createStore<SessionState>({ ...NOBODY, loading: true });
  const publish = (change: Partial<SessionState>) => state.set((held) => ({ ...held, ...change }));
  let live: Identity = { token: null };

  function adoptToken(token: string | null) {
    live = { token };
    publish({ token, sessionEnded: null });
  }

  /** The record may still be missing: what the device keeps for the account works all the same. */
  function adoptAccount(accountId: string | null, user: SessionUser | null) {
    ports.activateStores(accountId);
    publish({ accountId, user });
  }
  const adoptUser = (user: SessionUser) => adoptAccount(user.id, user);

  /** Waits for an answer that only counts while nothing about the session has changed. */
  async function guarded<T>(answer: Promise<T>): Promise<T> {
    const asked = live;
    const result = await answer;
    if (live !== asked) throw new Error(CHANGED);
    return result;
  }

  async function hydrate(token: string) {
    const asked = live;
    if (asked.token !== token) return;
    const account = await api.getMe(token);
    if (live !== asked) return;
    adoptUser(account);
    publish({
      pendingConsents: account.pendingConsents ?? [],
      aiAuthorized: account.aiAuthorized === true,
      publicContentContributionAuthorized: account.publicContentContributionAuthorized === true,
      birthYearMissing: account.birthYearMissing === true,
    });
  }

  async function persist(token: string, newAccount = false) {
    const asked = live;
    const isCurrent = () => live === asked;
    await tokens.write(token, state.get().accountId, { isCurrent, newAccount });
    if (!isCurrent()) throw new Error(CHANGED);
  }

  async function acceptExisting({ token, user }: AuthSessionResponse) {
    adoptToken(token);
    adoptUser(user);
    await persist(token);
    // The record of the sign-in stays when the fuller one cannot be had.
    await hydrate(token).catch(() => undefined);
  }

  async function acceptNew({ token, user }: AuthSessionResponse, aiAuthorized: boolean) {
    publish({ ...NOBODY, aiAuthorized, needsOnboarding: true });
    adoptToken(token);
    adoptUser(user);
    await persist(token, true);
  }

  async function acceptOrRegister(answer: AuthSessionResponse | RegistrationNeeded) {
    if (answer.needsRegistration) return answer;
    await acceptExisting(answer);
    return { needsRegistration: false } as const;
  }

  /** Goes on where an earlier run had to stop. True when there was something: then nobody is signed in. */
  async function eraseDeletedAccounts(): Promise<boolean> {
    const { accounts, unreadable } = await erasure.pending();
    if (accounts.length === 0 && !unreadable) return false;
    await tokens.forget({ token: null, accountDeleted: true });
    for (const accountId of accounts) {
      await erasure
        .finish(accountId)
        .catch((error: unknown) => console.warn('bookkeeping local account erasure will retry on next start', error));
    }
    return true;
  }

  async function restore() {
    const started = live;
    try {
      await ports.prepare();
      if (await eraseDeletedAccounts()) return;
      const { token, accountId, needsOnboarding } = await tokens.read();
      if (live !== started) return;
      publish({ needsOnboarding });
      if (!token) return;
      adoptToken(token);
      const restored = live;
      if (accountId) adoptAccount(accountId, null);
      await hydrate(token).catch((error: unknown) => console.error('failed to hydrate user from saved token', error));
      // Earlier versions kept the token alone.
      if (live === restored && state.get().accountId !== accountId) await persist(token);
    } catch (error) {
      console.warn('saved session could not be restored', error);
    } finally {
      // Whoever was here last may have gone without a sign-out: the app died in it, or was not to keep them signed in.
      if (live === started) void ports.leave(null, { accountDeleted: false });
      publish({ loading: false });
    }
  }

  async function logout({ accountDeleted = false, sessionEnded = null }: LogoutOptions = {}) {
    // From here on every operation that is under way belongs to the past.
    const leaving: Identity = { token: null };
    live = leaving;
    const { token, accountId } = state.get();
    if (accountDeleted) {
      if (!accountId) throw new Error('bookkeeping_local_erasure_user_unavailable');
      // First of all, since the account is gone for good: from here on the erasure is finished, whatever happens.
      await erasure.begin(accountId);
    }
    const left = ports.leave(accountId, { accountDeleted });
    await tokens.forget({ token, accountDeleted });
    // Nobody waits for it: a server that is away ends the session when it was not used for long.
    if (token && !accountDeleted && !sessionEnded) api.signOut(token).catch(() => undefined);
    if (live !== leaving) return;
    adoptToken(null);
    adoptAccount(null, null);
    publish({ ...NOBODY, sessionEnded });
    // Begun before anything is waited for: whoever signs in again at once must not be cleaned up after.
    await Promise.all([left, ports.cleanUp(accountId, { accountDeleted })]);
    if (!accountId || !accountDeleted) return;
    await erasure
      .finish(accountId)
      .catch((error: unknown) => console.warn('bookkeeping local account erasure remains pending', error));
  }

  const deletions = new Map<string, Promise<void>>();
  /** Told by the answer to the deletion and by whatever else is asked after it, but done once. */
  function leaveDeletedAccount(token: string, sessionEnded: SessionState['sessionEnded'] = null): Promise<void> {
    const leaving = deletions.get(token) ?? logout({ accountDeleted: true, sessionEnded });
    deletions.set(token, leaving);
    return leaving;
  }

  /** The operations of one published session. They refuse to act once that session is over. */
  function operations(token: string | null): AuthOperations {
    const check = () => {
      if (live.token !== token) throw new Error(CHANGED);
    };
    const signedIn = () => {
      if (!token) throw new Error(SIGNED_OUT);
      return token;
    };
    /** Sends with the session's token and takes the answer only while that session lasts. */
    async function act<T>(send: (token: string) => Promise<T>): Promise<T> {
      const bound = signedIn();
      check();
      return guarded(send(bound));
    }

    return {
      completeOnboarding() {
        publish({ needsOnboarding: false });
        const asked = live;
        tokens
          .finishOnboarding(() => live === asked)
          .catch((error: unknown) => console.warn('onboarding completion marker remains pending', error));
      },
      async login(email, password) {
        await acceptExisting(await guarded(api.login(email, password)));
      },
      async register(email, password, displayName, agreed, consents, birthYear, birthMonth, emailCode) {
        const answer = api.register(email, password, displayName, agreed, consents, birthYear, birthMonth, emailCode);
        await acceptNew(await guarded(answer), consents.thirdPartyAi === true);
      },
      async loginWithEmailCode(email, code) {
        const answer = await acceptOrRegister(await guarded(api.loginWithEmailCode(email, code)));
        return answer.needsRegistration ? { ...answer, maskedEmail: answer.maskedEmail ?? '' } : answer;
      },
      async verifyPhoneSmsCode(phone, code) {
        const answer = await acceptOrRegister(await guarded(api.verifyPhoneSmsCode(phone, code)));
        return answer.needsRegistration ? { ...answer, maskedPhone: answer.maskedPhone ?? '' } : answer;
      },
      async registerWithEmail(registrationToken, details) {
        const answer = await guarded(api.registerWithVerifiedEmail(registrationToken, travelling(details)));
        await acceptNew(answer, details.consents.thirdPartyAi === true);
      },
      async registerWithPhone(registrationToken, details) {
        const answer = await guarded(api.registerWithVerifiedPhone(registrationToken, travelling(details)));
        await acceptNew(answer, details.consents.thirdPartyAi === true);
      },
      requestPhoneSmsCode: (phone) => api.requestPhoneSmsCode(phone),
      requestPhoneBindCode: async (phone) => api.requestPhoneBindCode(signedIn(), phone),
      async bindPhone(phone, code) {
        adoptUser((await act((bound) => api.bindPhone(bound, phone, code))).user);
      },
      async updateAvatar(avatarUrl) {
        if (token) adoptUser(await act((bound) => api.updateAvatar(bound, avatarUrl)));
      },
      async submitBirthYear(year, month) {
        if (!token) return;
        await act((bound) => api.submitBirthYear(bound, year, month));
        publish({ birthYearMissing: false });
      },
      async signConsents(consents) {
        if (!token) return;
        const { pendingConsents = [] } = await act((bound) => api.signConsents(bound, consents));
        publish({ pendingConsents, ...(consents.thirdPartyAi === true && { aiAuthorized: true }) });
      },
      async setAiAuthorization(authorized) {
        if (!token) return false;
        const { aiAuthorized } = await act((bound) => api.setAiConsent(bound, authorized));
        publish({ aiAuthorized });
        return aiAuthorized;
      },
      async setPublicContentContributionAuthorization(authorized) {
        if (!token) return false;
        const answer = await act((bound) => api.setPublicContentContributionConsent(bound, authorized));
        publish({ publicContentContributionAuthorized: answer.publicContentContributionAuthorized });
        return answer.publicContentContributionAuthorized;
      },
      async refreshSession() {
        if (token) await hydrate(token);
      },
      requestLoginPasswordChangeCode: async () => api.requestPasswordChangeCode(signedIn()),
      async changeLoginPassword(code, newPassword) {
        const answer = await act((bound) => api.changePassword(bound, code, newPassword));
        adoptToken(answer.token);
        await persist(answer.token);
        // The account has a password now and a proven address.
        await hydrate(answer.token).catch(() => undefined);
        return { emailVerifiedByThisChange: answer.emailVerifiedByThisChange === true };
      },
      async changeAccountEmailSequential(email, newCode, currentProof) {
        const answer = await act((bound) => api.confirmSequentialEmailChange(bound, email, newCode, currentProof));
        const { user } = state.get();
        adoptToken(answer.token);
        if (user) adoptUser({ ...user, email: answer.email });
        await persist(answer.token);
        // The address is changed, whether or not the fuller record can be had.
        await hydrate(answer.token).catch(() => undefined);
        return { email: answer.email };
      },
      logout: ({ accountDeleted } = {}) =>
        accountDeleted && token ? leaveDeletedAccount(token) : logout({ accountDeleted }),
    };
  }

  return {
    state,
    operations,
    restore,
    /** A refused token signs out only while it is still the one in use. */
    refused(token: string) {
      if (token && live.token === token) logout({ sessionEnded: 'expired' }).catch(unfinished);
    },
    /** The account is gone, deleted on another device or here with an answer that never came. */
    accountDeleted(token: string) {
      if (!token || live.token !== token) return;
      const sessionEnded = 'account_deleted';
      leaveDeletedAccount(token, sessionEnded)
        .catch((error: unknown) => {
          unfinished(error);
          return logout({ sessionEnded });
        })
        .catch(unfinished);
    },
  };
}
