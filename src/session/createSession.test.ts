/*
 * Exercises the session end to end with the real token store and account erasure, over in-memory
 * stores and a mocked api. Each test builds its own setup, drives the session through `restore`,
 * sign-ins and sign-outs, and then checks the published state together with what stayed in the
 * vault and the store. Sessions made by the same setup share those stores, so a second one plays a
 * later launch or another window. Work that the session starts without returning a promise is
 * awaited with `vi.waitFor`.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { AccountAnswer } from '@/contracts/account';
import { createMemoryStore } from '@/core/storage';
import type { SecureStore } from '@/native/secureStore.types';
import { createAccountErasure } from './accountErasure';
import { createSession, type SessionPorts } from './createSession';
import { createTokenStore, STAY_LOGGED_IN_KEY } from './tokenStore';

/**
 * The consent and authorization fields are left out on purpose to keep it short: `hydrate` reads a
 * missing one as an empty list or as false.
 */
const ann = { id: 'ann', displayName: 'Ann', emailVerified: true } as AccountAnswer;
const signedInAnn = { token: 't-ann', user: ann };

function setUp({ secrets = {}, entries = {} }: { secrets?: Record<string, string>; entries?: Record<string, string> }) {
  const vault = createMemoryStore(secrets);
  const secure: SecureStore = { available: async () => true, get: vault.get, set: vault.set, remove: vault.remove };
  const store = createMemoryStore(entries);
  const erased: string[] = [];
  // An object, not a plain boolean, so that a test can switch it after `setUp` and the `erase`
  // closure sees the change.
  const failing = { erase: false };
  const data = [
    {
      name: 'notes',
      // These keys are removed before `erase` runs. When `erase` throws, `notes.ann` is already
      // gone, but the account still counts as unfinished.
      keys: (id: string) => [`notes.${id}`],
      async erase(id: string) {
        if (failing.erase) throw new Error('disk full');
        erased.push(id);
      },
    },
  ];
  const api = {
    getMe: vi.fn(async () => ann),
    signOut: vi.fn(async () => undefined),
    login: vi.fn(async () => signedInAnn),
    register: vi.fn(async () => signedInAnn),
    signConsents: vi.fn(async () => ({ pendingConsents: [] })),
    changePassword: vi.fn(async () => ({ token: 't-new' })),
    confirmSequentialEmailChange: vi.fn(async () => ({ token: 't-new', email: 'new@b.cn' })),
  };
  const activated: (string | null)[] = [];
  const left: (string | null)[] = [];
  // Read at the moment `leave` is called, so a test can swap in a promise that stays open.
  const leaving = { done: Promise.resolve() };
  const start = () =>
    createSession({
      api: api as unknown as SessionPorts['api'],
      tokens: createTokenStore({ secure, store }),
      erasure: createAccountErasure({ secure, store, data }),
      activateStores: (id) => activated.push(id),
      leave(id) {
        left.push(id);
        return leaving.done;
      },
      // Goes into the same list as the activations, which makes the order between the two
      // testable.
      cleanUp: async (id) => void activated.push(`cleaned up after ${id}`),
      prepare: async () => undefined,
    });
  const session = start();
  // Operations are bound to the token published at the moment of the call. Call it again after
  // each sign-in or token change, unless the test wants the outdated ones.
  const now = () => session.operations(session.state.get().token);
  return { vault, store, api, session, now, start, erased, failing, activated, left, leaving };
}

beforeEach(() => {
  for (const level of ['warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => undefined);
});

describe('a saved session', () => {
  it('comes back, also from the open store of earlier versions', async () => {
    const { session, vault, store, activated, left } = setUp({
      entries: { 'zounpet.token': 't-ann', 'zounpet.needsOnboarding': '1' },
    });
    await session.restore();
    expect(session.state.get()).toMatchObject({ token: 't-ann', user: ann, loading: false, needsOnboarding: true });
    expect([await vault.get('zounpet.token'), await store.get('zounpet.token')]).toEqual(['t-ann', null]);
    // One entry, because no account id was saved beside the token: only the loaded record
    // activates the stores.
    expect(activated).toEqual(['ann']);
    expect(left).toEqual([]);
  });

  it('is dropped when the user chose not to stay, with what the phone does for it', async () => {
    const { session, vault, left } = setUp({
      secrets: { 'zounpet.token': 't-ann' },
      entries: { [STAY_LOGGED_IN_KEY]: 'false', 'zounpet.needsOnboarding': '1' },
    });
    await session.restore();
    expect(session.state.get()).toMatchObject({ token: null, loading: false, needsOnboarding: false });
    expect(await vault.get('zounpet.token')).toBeNull();
    // No token was adopted, so the identity is still the one `restore` began with, and `leave`
    // runs with null for whoever was here last.
    expect(left).toEqual([null]);
  });

  it('knows whose it is while the server is away, and has the record when it is back', async () => {
    const { session, start, api, activated } = setUp({ secrets: { 'zounpet.token': 't-ann' } });
    // The first start after an update finds the token alone.
    await session.restore();
    // Emptied in place, since the port keeps pushing into this same array. The first start has
    // saved the account id that the next one relies on.
    activated.length = 0;
    api.getMe.mockRejectedValueOnce(new Error('offline'));
    const next = start();
    await next.restore();
    expect(next.state.get()).toMatchObject({ token: 't-ann', accountId: 'ann', user: null });
    expect(activated).toEqual(['ann']);
    await next.operations('t-ann').refreshSession();
    expect(next.state.get().user).toBe(ann);
  });

  it('outlasts a window that is still in the one before it', async () => {
    const { session, now, start, api, vault } = setUp({ secrets: { 'zounpet.token': 't-ann' } });
    const other = start();
    await Promise.all([session.restore(), other.restore()]);
    await now().logout();
    api.login.mockResolvedValueOnce({ ...signedInAnn, token: 't-next' });
    await now().login('a@b.cn', 'secret');
    // The other window still holds `t-ann` as its live token, so it accepts the refusal and signs
    // itself out. The vault already holds `t-next`, which must survive that.
    other.refused('t-ann');
    await vi.waitFor(() => expect(other.state.get()).toMatchObject({ token: null, sessionEnded: 'expired' }));
    expect(await vault.get('zounpet.token')).toBe('t-next');
  });

  it('ends on the server too, whether or not the server answers', async () => {
    const { session, now, api, vault } = setUp({});
    await now().login('a@b.cn', 'secret');
    // A promise that never settles: if `logout` waited for the server, this test would hang.
    api.signOut.mockReturnValueOnce(new Promise(() => {}));
    await now().logout();
    expect(api.signOut).toHaveBeenCalledWith('t-ann');
    expect(session.state.get()).toMatchObject({ token: null, accountId: null });
    expect(await vault.keys()).toEqual([]);
  });
});

describe('late answers', () => {
  it('never sign anybody in after a sign-out', async () => {
    const { session, api, now, vault } = setUp({});
    await session.restore();
    let answer = (_: typeof signedInAnn) => {};
    api.login.mockReturnValueOnce(
      new Promise((resolve) => {
        answer = resolve;
      }),
    );
    // The identity is noted synchronously in this call, before `logout` replaces it. The token is
    // null both before and after, so only the new identity object reveals the change.
    const signingIn = now().login('a@b.cn', 'secret');
    await now().logout();
    answer(signedInAnn);
    await expect(signingIn).rejects.toThrow('登录状态已变化，请在当前账号重试');
    expect(session.state.get().token).toBeNull();
    expect(await vault.get('zounpet.token')).toBeNull();
  });

  it('leave nothing to clean up after somebody who has signed in again', async () => {
    const { now, activated, leaving } = setUp({});
    await now().login('a@b.cn', 'secret');
    // A share picture is still being drawn.
    leaving.done = new Promise(() => {});
    // Not awaited, because it cannot finish while `leaving.done` stays open.
    void now().logout();
    await vi.waitFor(() => expect(activated).toContain(null));
    await now().login('a@b.cn', 'secret');
    // The clean-up begins right after the stores are cleared, ahead of the new sign-in. That
    // sign-in activates twice: once with its own answer and once with the record loaded after it.
    expect(activated.slice(activated.indexOf(null))).toEqual([null, 'cleaned up after ann', 'ann', 'ann']);
  });

  it('of a replaced token change nothing and sign nobody out', async () => {
    const { session, now, vault } = setUp({});
    await now().login('a@b.cn', 'secret');
    const old = now();
    await old.changeLoginPassword('123456', 'new-secret');
    // `old` is bound to `t-ann` while `t-new` is live, so it refuses before anything is sent.
    await expect(old.signConsents({ adult: true })).rejects.toThrow('登录状态已变化');
    session.refused('t-ann');
    expect(session.state.get().token).toBe('t-new');
    expect(await vault.get('zounpet.token')).toBe('t-new');
    session.refused('t-new');
    await vi.waitFor(() => expect(session.state.get()).toMatchObject({ token: null, sessionEnded: 'expired' }));
    // A new sign-in clears `expired`, and a sign-out by choice leaves no reason behind.
    await now().login('a@b.cn', 'secret');
    await now().logout();
    expect(session.state.get()).toMatchObject({ token: null, sessionEnded: null });
  });
});

it('calls a changed address changed, also when the account cannot be read again', async () => {
  const { session, api, now } = setUp({});
  await now().login('a@b.cn', 'secret');
  // Set after the login, whose own `getMe` would otherwise use up the rejection.
  api.getMe.mockRejectedValueOnce(new Error('offline'));
  expect(await now().changeAccountEmailSequential('new@b.cn', '123456', 'proof')).toEqual({ email: 'new@b.cn' });
  expect(session.state.get()).toMatchObject({ token: 't-new', user: { id: 'ann', email: 'new@b.cn' } });
});

it('begins a new account with its own choices and its first steps', async () => {
  const { session, now, store } = setUp({});
  await now().register('a@b.cn', 'secret', 'Ann', true, { thirdPartyAi: true }, 2001, 5);
  expect(session.state.get()).toMatchObject({ aiAuthorized: true, needsOnboarding: true, pendingConsents: [] });
  expect(await store.get('zounpet.needsOnboarding')).toBe('1');
  // The state changes at once, but the stored mark is removed in the background, hence the wait.
  now().completeOnboarding();
  await vi.waitFor(async () => expect(await store.get('zounpet.needsOnboarding')).toBeNull());
});

it('forgets an account that was deleted elsewhere, once however often it is told', async () => {
  const { session, now, erased } = setUp({});
  await now().login('a@b.cn', 'secret');
  const { logout } = now();
  session.accountDeleted('t-ann');
  // Both calls carry `t-ann` and share one sign-out, so the erasure runs once and the reason given
  // by the first call stays.
  await logout({ accountDeleted: true });
  expect(erased).toEqual(['ann']);
  expect(session.state.get()).toMatchObject({ token: null, sessionEnded: 'account_deleted' });
});

it('finishes at the next start what could not be erased at once, for each deleted account', async () => {
  const entries = { 'notes.ann': 'private', 'notes.bob': 'private', 'notes.cai': 'hers' };
  const { now, start, store, api, erased, failing } = setUp({ entries });
  failing.erase = true;
  await now().login('a@b.cn', 'secret');
  await now().logout({ accountDeleted: true });
  const bob = { ...ann, id: 'bob' };
  api.login.mockResolvedValueOnce({ token: 't-bob', user: bob });
  // Without this the record loaded after the login would be Ann's and would replace Bob.
  api.getMe.mockResolvedValueOnce(bob);
  await now().login('b@b.cn', 'secret');
  // The marker has room for one account and still names Ann, so Bob's id goes to the fallback key
  // in the secure store.
  await now().logout({ accountDeleted: true });
  expect(erased).toEqual([]);
  failing.erase = false;
  const next = start();
  await next.restore();
  // Sorted because the fallback account is finished first, which gives Bob before Ann.
  expect(erased.sort()).toEqual(['ann', 'bob']);
  // The marker is gone as well, and the notes of an account nobody deleted are untouched.
  expect(await store.keys()).toEqual(['notes.cai']);
  expect(next.state.get()).toMatchObject({ token: null, loading: false });
});

it('signs nobody in while it cannot tell whose data had to go', async () => {
  const { session, vault } = setUp({
    secrets: { 'zounpet.token': 't-ann' },
    entries: { 'norvane.bookkeeping.local-account-erasure.v1': 'torn' },
  });
  // `torn` is not JSON, so the marker names no account. The restore then drops the saved token
  // instead of signing in somebody whose data may have been due for erasure.
  await session.restore();
  expect(session.state.get()).toMatchObject({ token: null, loading: false });
  expect(await vault.get('zounpet.token')).toBeNull();
});
