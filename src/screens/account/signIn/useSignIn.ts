import type { SignInForm } from './signInForm';
import { useAccountField } from './useAccountField';
import { useEmailCodeSignIn } from './useEmailCodeSignIn';
import { usePasswordSignIn } from './usePasswordSignIn';
import { usePhoneSignIn } from './usePhoneSignIn';
import { useSignInForm } from './useSignInForm';

/** The sign-in screen: the form that all ways in share, and each way with what it does. */
export function useSignIn() {
  const shared = useSignInForm();
  const account = useAccountField(shared);
  const phone = usePhoneSignIn(shared);
  const email = useEmailCodeSignIn(shared, account);
  const password = usePasswordSignIn(shared, account);
  const { form, edit } = shared;
  const { mode, method } = form;

  function handleSubmit() {
    if (mode === 'register') password.register();
    else if (method === 'email_code') email.verifyEmailCode();
    else password.login();
  }

  return {
    ...shared,
    account,
    phone,
    password,
    /** The way that proved an address or number without an account. */
    registration: method === 'email_code' ? email : phone,
    handleSubmit,
    chooseMethod: (next: SignInForm['method']) => edit({ method: next, otpStep: 'verify' }),
    switchMode: () => edit({ mode: mode === 'login' ? 'register' : 'login', registerStep: 1 }),
  };
}

export type SignIn = ReturnType<typeof useSignIn>;
