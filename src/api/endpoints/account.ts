/*
 * Maps account operations, from signing out to deletion, to authenticated server calls. Each
 * method shapes its arguments into a body and returns the promise from `call`; no session state is
 * kept here, so the caller supplies the token each time.
 */
import type { AccountAnswer, CodeSent, PhoneCodeSent, SessionUser } from '@/contracts/account';
import { call } from '../call';

export const account = {
  /** Ends the token's session on the server. */
  signOut: (token: string) => call('POST', '/auth/sign-out', token, {}),
  submitBirthYear: (token: string, birthYear: number, birthMonth: number) =>
    call('POST', '/me/birth-year', token, { birthYear, birthMonth }),
  requestDeleteAccountSmsCode: (token: string) =>
    call<PhoneCodeSent>('POST', '/auth/delete-account/sms/request', token, {}),
  requestPasswordChangeCode: (token: string) => call<CodeSent>('POST', '/auth/password/change/request-code', token, {}),
  // The answer is typed with a token of its own, which the caller has to take from the result
  // because nothing here stores it.
  changePassword: (token: string, code: string, newPassword: string) =>
    call<{ token: string; emailVerifiedByThisChange?: boolean }>('POST', '/auth/password/change', token, {
      code,
      newPassword,
    }),
  // A null address is passed on as null, not left out.
  updateAvatar: (token: string, avatarUrl: string | null) =>
    call<SessionUser>('POST', '/auth/avatar', token, { avatarUrl }),
  getMe: (token: string) => call<AccountAnswer>('GET', '/auth/me', token),
  setAiConsent: (token: string, authorized: boolean) =>
    call<{ aiAuthorized: boolean }>('POST', '/auth/consents/ai', token, { authorized }),
  setPublicContentContributionConsent: (token: string, authorized: boolean) =>
    call<{ publicContentContributionAuthorized: boolean }>(
      'POST',
      '/auth/consents/public-content-contribution',
      token,
      { authorized },
    ),
  deleteAccount: (token: string, password?: string, smsCode?: string) =>
    call('POST', '/auth/delete-account', token, { password, smsCode }),
  // The `undefined` holds the place of the body, so that the options land in the fifth argument.
  exportMyData: (token: string) => call('GET', '/me/export', token, undefined, { hint: 60_000 }),
};
