import { useEffect } from 'react';
import { useStableCallback } from '@/core/react';
import { backHandler } from '@/native/backHandler';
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

  /** One step back in a registration; false where there is none. The back key does what the link on the page does. */
  const goBack = useStableCallback(() => {
    const step = stepBefore(form);
    if (step && !shared.busy) edit(step);
    return step !== null;
  });
  useEffect(() => backHandler.subscribe(goBack), [goBack]);

  return {
    ...shared,
    account,
    phone,
    password,
    /** The way that proved an address or number without an account. */
    registration: method === 'email_code' ? email : phone,
    handleSubmit,
    goBack,
    chooseMethod: (next: SignInForm['method']) => edit({ method: next, otpStep: 'verify' }),
    switchMode: () => edit({ mode: mode === 'login' ? 'register' : 'login', registerStep: 1 }),
  };
}

export type SignIn = ReturnType<typeof useSignIn>;

function stepBefore({ mode, method, otpStep, registerStep }: SignInForm): Partial<SignInForm> | null {
  if (otpStep === 'consent') return { otpStep: 'verify' };
  if (mode === 'login' || method !== 'password') return null;
  return registerStep === 2 ? { registerStep: 1 } : { mode: 'login' };
}
