import type {
  AccountAnswer,
  AuthCapabilities,
  AuthSessionResponse,
  CodeSent,
  ConsentChoices,
  PhoneCodeSent,
  RegistrationNeeded,
  RegistrationProfile,
  SessionUser,
} from '@/contracts/account';
import { call, whenSet } from '../call';

const signed = ({ thirdPartyAi, adult }: ConsentChoices = {}) => ({
  consentThirdPartyAi: thirdPartyAi,
  consentAdult: adult,
});

export const account = {
  getAuthCapabilities: () => call<AuthCapabilities>('GET', '/auth/capabilities'),
  requestEmailCode: (email: string, purpose = 'register') =>
    call<CodeSent>('POST', '/auth/email-code', null, { email, purpose }),
  verifyAccountEmail: (token: string, code: string) =>
    call<{ alreadyVerified?: boolean }>('POST', '/auth/email/verify', token, { code }),
  bindAccountEmail: (token: string, email: string, code: string) =>
    call<{ email: string }>('POST', '/auth/email/bind', token, { email, code }),
  requestCurrentEmailChangeCode: (token: string) =>
    call<{ maskedCurrentEmail: string; retryAfterSeconds: number }>(
      'POST',
      '/auth/email/change/current/request',
      token,
      {},
    ),
  confirmCurrentEmailChangeCode: (token: string, currentCode: string) =>
    call('POST', '/auth/email/change/current/confirm', token, { currentCode }),
  requestNewEmailChangeCode: (token: string, email: string, currentProof: string) =>
    call('POST', '/auth/email/change/new/request', token, { email, currentProof }),
  confirmSequentialEmailChange: (token: string, email: string, newCode: string, currentProof: string) =>
    call<{ token: string; email: string }>('POST', '/auth/email/change/new/confirm', token, {
      email,
      newCode,
      currentProof,
    }),
  requestEmailChangeManualReview: (token: string, email: string, reason: string) =>
    call<{ message: string }>('POST', '/auth/email/change/manual-review', token, { email, reason }),
  submitBirthYear: (token: string, birthYear: number, birthMonth: number) =>
    call('POST', '/me/birth-year', token, { birthYear, birthMonth }),
  login: (email: string, password: string) =>
    call<AuthSessionResponse>('POST', '/auth/login', null, { email, password }),
  loginWithEmailCode: (email: string, code: string) =>
    call<AuthSessionResponse | RegistrationNeeded>('POST', '/auth/email-login', null, { email, code }),
  requestPhoneSmsCode: (phone: string) => call<PhoneCodeSent>('POST', '/auth/sms/request', null, { phone }),
  verifyPhoneSmsCode: (phone: string, code: string) =>
    call<AuthSessionResponse | RegistrationNeeded>('POST', '/auth/sms/verify', null, { phone, code }),
  requestPhoneBindCode: (token: string, phone: string) =>
    call<PhoneCodeSent>('POST', '/auth/phone/request-bind', token, { phone }),
  bindPhone: (token: string, phone: string, code: string) =>
    call<{ user: SessionUser }>('POST', '/auth/phone/bind', token, { phone, code }),
  requestCurrentPhoneRebindCode: (token: string) =>
    call<PhoneCodeSent>('POST', '/auth/phone/rebind/request-current', token, {}),
  verifyCurrentPhoneForRebind: (token: string, code: string) =>
    call('POST', '/auth/phone/rebind/verify-current', token, { code }),
  requestNewPhoneRebindCode: (token: string, rebindToken: string, phone: string) =>
    call<PhoneCodeSent>('POST', '/auth/phone/rebind/request-new', token, { rebindToken, phone }),
  confirmPhoneRebind: (token: string, rebindToken: string, phone: string, code: string) =>
    call('POST', '/auth/phone/rebind/confirm', token, { rebindToken, phone, code }),
  requestPhoneRebindManualReview: (token: string, phone: string, reason: string) =>
    call<{ message: string }>('POST', '/auth/phone/rebind/manual-review', token, { phone, reason }),
  requestDeleteAccountSmsCode: (token: string) =>
    call<PhoneCodeSent>('POST', '/auth/delete-account/sms/request', token, {}),
  requestPasswordChangeCode: (token: string) => call<CodeSent>('POST', '/auth/password/change/request-code', token, {}),
  changePassword: (token: string, code: string, newPassword: string) =>
    call<{ token: string; emailVerifiedByThisChange?: boolean }>('POST', '/auth/password/change', token, {
      code,
      newPassword,
    }),
  resetPasswordWithEmailCode: (email: string, code: string, newPassword: string) =>
    call<{ emailVerifiedByThisReset?: boolean }>('POST', '/auth/password/reset-with-email', null, {
      email,
      code,
      newPassword,
    }),
  updateAvatar: (token: string, avatarUrl: string) => call<SessionUser>('POST', '/auth/avatar', token, { avatarUrl }),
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

  register: (
    email: string,
    password: string,
    displayName: string,
    agreedToTerms: boolean,
    consents: ConsentChoices | undefined,
    birthYear: number,
    birthMonth: number,
    emailCode?: string,
  ) =>
    call<AuthSessionResponse>('POST', '/auth/register', null, {
      email,
      password,
      displayName,
      agreedToTerms,
      birthYear,
      birthMonth,
      ...signed(consents),
      emailCode: whenSet(emailCode),
    }),
  registerWithVerifiedEmail: (registrationToken: string, profile: RegistrationProfile) =>
    call<AuthSessionResponse>('POST', '/auth/email-register', null, { registrationToken, ...profile }),
  registerWithVerifiedPhone: (registrationToken: string, profile: RegistrationProfile) =>
    call<AuthSessionResponse>('POST', '/auth/sms/register', null, { registrationToken, ...profile }),
  signConsents: (token: string, consents: ConsentChoices) =>
    call<{ pendingConsents?: unknown[] }>('POST', '/auth/consents/sign', token, signed(consents)),
};
