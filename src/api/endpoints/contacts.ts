/*
 * Verifies, binds and changes the account's email address and phone number. Changing either is a
 * chain: a code for the current contact yields a proof, which is needed to request a code for the
 * new contact and again to confirm it. The proof is returned to the caller, who must carry it
 * between the steps because nothing is kept here. A manual review can be requested for both kinds
 * instead.
 */
import type { PhoneCodeSent, SessionUser } from '@/contracts/account';
import { call } from '../call';

export const contacts = {
  verifyAccountEmail: (token: string, code: string) =>
    call<{ alreadyVerified?: boolean }>('POST', '/auth/email/verify', token, { code }),
  bindAccountEmail: (token: string, email: string, code: string) =>
    call<{ email: string }>('POST', '/auth/email/bind', token, { email, code }),
  // First step of the email change; the address comes back masked, together with a wait in
  // seconds.
  requestCurrentEmailChangeCode: (token: string) =>
    call<{ maskedCurrentEmail: string; retryAfterSeconds: number }>(
      'POST',
      '/auth/email/change/current/request',
      token,
      {},
    ),
  // Trades the code for `currentProof`, which both following steps require.
  confirmCurrentEmailChangeCode: (token: string, currentCode: string) =>
    call<{ currentProof: string }>('POST', '/auth/email/change/current/confirm', token, { currentCode }),
  requestNewEmailChangeCode: (token: string, email: string, currentProof: string) =>
    call<{ maskedNewEmail: string; retryAfterSeconds: number }>('POST', '/auth/email/change/new/request', token, {
      email,
      currentProof,
    }),
  // Last step: it takes the address again, with the new code and the earlier proof. The answer
  // carries a token that the caller has to pick up.
  confirmSequentialEmailChange: (token: string, email: string, newCode: string, currentProof: string) =>
    call<{ token: string; email: string }>('POST', '/auth/email/change/new/confirm', token, {
      email,
      newCode,
      currentProof,
    }),
  // Needs no code or proof, only the wanted address and a reason.
  requestEmailChangeManualReview: (token: string, email: string, reason: string) =>
    call<{ message: string }>('POST', '/auth/email/change/manual-review', token, { email, reason }),
  requestPhoneBindCode: (token: string, phone: string) =>
    call<PhoneCodeSent>('POST', '/auth/phone/request-bind', token, { phone }),
  bindPhone: (token: string, phone: string, code: string) =>
    call<{ user: SessionUser }>('POST', '/auth/phone/bind', token, { phone, code }),
  requestCurrentPhoneRebindCode: (token: string) =>
    call<PhoneCodeSent>('POST', '/auth/phone/rebind/request-current', token, {}),
  // The phone's counterpart to `currentProof`: the `rebindToken` returned here goes into the next
  // two calls.
  verifyCurrentPhoneForRebind: (token: string, code: string) =>
    call<{ rebindToken: string }>('POST', '/auth/phone/rebind/verify-current', token, { code }),
  requestNewPhoneRebindCode: (token: string, rebindToken: string, phone: string) =>
    call<PhoneCodeSent>('POST', '/auth/phone/rebind/request-new', token, { rebindToken, phone }),
  // The phone number must be given again, along with the code and the rebind token. Unlike the
  // email change, no answer type is declared.
  confirmPhoneRebind: (token: string, rebindToken: string, phone: string, code: string) =>
    call('POST', '/auth/phone/rebind/confirm', token, { rebindToken, phone, code }),
  requestPhoneRebindManualReview: (token: string, phone: string, reason: string) =>
    call<{ message: string }>('POST', '/auth/phone/rebind/manual-review', token, { phone, reason }),
};
