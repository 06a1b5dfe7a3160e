/*
 * Covers the ways into an account: codes by email or SMS, login, registration, password reset and
 * consents. Only `signConsents` carries a session token; the other requests come before there is
 * one. Login with a code may answer with `RegistrationNeeded` instead of a session, and
 * registration then continues with a registration token through `registerWithVerifiedEmail` or
 * `registerWithVerifiedPhone`. Callers must tell the two answers apart before they use a session.
 */
import type {
  AuthCapabilities,
  AuthSessionResponse,
  CodeSent,
  ConsentChoices,
  PhoneCodeSent,
  RegistrationNeeded,
  RegistrationProfile,
} from '@/contracts/account';
import { call, whenSet } from '../call';

/**
 * Renames the choices to the fields of the request. A choice not given stays undefined and does
 * not become false: `{ adult: true }` yields `consentAdult` true and `consentThirdPartyAi`
 * undefined.
 */
const signed = ({ thirdPartyAi, adult }: ConsentChoices = {}) => ({
  consentThirdPartyAi: thirdPartyAi,
  consentAdult: adult,
});

export const signIn = {
  getAuthCapabilities: () => call<AuthCapabilities>('GET', '/auth/capabilities'),
  // The purpose is 'register' unless given, so a code wanted for anything else needs its purpose
  // named.
  requestEmailCode: (email: string, purpose = 'register') =>
    call<CodeSent>('POST', '/auth/email-code', null, { email, purpose }),
  login: (email: string, password: string) =>
    call<AuthSessionResponse>('POST', '/auth/login', null, { email, password }),
  loginWithEmailCode: (email: string, code: string) =>
    call<AuthSessionResponse | RegistrationNeeded>('POST', '/auth/email-login', null, { email, code }),
  requestPhoneSmsCode: (phone: string) => call<PhoneCodeSent>('POST', '/auth/sms/request', null, { phone }),
  verifyPhoneSmsCode: (phone: string, code: string) =>
    call<AuthSessionResponse | RegistrationNeeded>('POST', '/auth/sms/verify', null, { phone, code }),
  // The declared answer holds no session, so a reset does not by itself sign the user in here.
  resetPasswordWithEmailCode: (email: string, code: string, newPassword: string) =>
    call<{ emailVerifiedByThisReset?: boolean }>('POST', '/auth/password/reset-with-email', null, {
      email,
      code,
      newPassword,
    }),
  // `consents` stands before required parameters and so must be passed, if only as undefined. Year
  // and month are neighbours of the same type, and the compiler will not notice them swapped.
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
  // The profile's fields lie flat beside the token in the body. Unlike in `register`, they are
  // sent under the names they already have, without going through `signed`.
  registerWithVerifiedEmail: (registrationToken: string, profile: RegistrationProfile) =>
    call<AuthSessionResponse>('POST', '/auth/email-register', null, { registrationToken, ...profile }),
  registerWithVerifiedPhone: (registrationToken: string, profile: RegistrationProfile) =>
    call<AuthSessionResponse>('POST', '/auth/sms/register', null, { registrationToken, ...profile }),
  /** What an account that is signed in has yet to agree to. */
  signConsents: (token: string, consents: ConsentChoices) =>
    call<{ pendingConsents?: unknown[] }>('POST', '/auth/consents/sign', token, signed(consents)),
};
