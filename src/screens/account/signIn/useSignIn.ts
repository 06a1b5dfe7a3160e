import { useCallback, useEffect, useRef, useState } from 'react';
import { api } from '@/api';
import { ApiError } from '@/api/errors';
import { isWholeCode, useVerificationCode, type VerificationCode } from '@/components/VerificationCodeField';
import type { RegistrationDetails } from '@/contracts/account';
import { normalizeMainlandPhoneInput } from '@/contracts/mainlandPhone';
import { useBusyAction } from '@/core/react';
import { useAuth } from '@/session/authContext';
import { adviseEmail, canonicalEmail, suggestionFromError } from '@/utils/emailAdvice';
import { persistLoginPrefs, persistStayLoggedIn, readSavedAccount } from './loginPrefs';
import { requestErrorText } from './requestErrorText';
import { EMPTY_FORM, type SignInForm } from './signInForm';
import {
  accountProblem,
  codeRegistrationProblem,
  concernsFirstStep,
  consentProblem,
  endsRegistrationTicket,
  loginProblem,
  usesUpCode,
} from './signInRules';
import { useSignInCapabilities } from './useSignInCapabilities';

/** A proved address or number that has no account yet. */
type RegistrationTicket = { token: string; target: string };

const codeOf = (error: unknown) => (error instanceof ApiError ? error.code : undefined);

/** Everything that the sign-in screen holds and does, apart from the forgotten password. */
export function useSignIn() {
  const auth = useAuth();
  const [form, setForm] = useState(EMPTY_FORM);
  const { capabilities, load } = useSignInCapabilities();
  const { domainCorrections } = capabilities;
  const loginCode = useVerificationCode();
  const registrationCode = useVerificationCode();
  const smsCode = useVerificationCode();
  const smsSentFor = useRef<string | null>(null);
  const [ticket, setTicket] = useState<RegistrationTicket | null>(null);
  const { busy, run } = useBusyAction();
  const touched = useRef(false);
  const { mode, method, account, password, stayLoggedIn } = form;
  /** A code that was sent for signing in creates no account by password, nor the other way round. */
  const emailCode = mode === 'register' ? registrationCode : loginCode;
  /** What the server knows the account by. */
  const identifier = account.includes('@') ? canonicalEmail(account) : account.trim();

  const update = useCallback((part: Partial<SignInForm>) => setForm((held) => ({ ...held, ...part })), []);
  /** From the first touch on, nothing changes by itself any more. */
  const touch = useCallback(() => {
    touched.current = true;
  }, []);
  /** Changes how the form looks, not what it says. */
  const present = (part: Partial<Pick<SignInForm, 'adviceStage' | 'passwordShown'>>) => {
    touch();
    update(part);
  };
  /** Another answer: what was wrong before may be right now. */
  const edit = (part: Partial<SignInForm>) => {
    touch();
    update({ error: null, ...part });
  };

  useEffect(() => {
    let mounted = true;
    void readSavedAccount().then((saved) => {
      if (saved && mounted && !touched.current) update({ account: saved });
    });
    void load().then((answer) => {
      if (!answer || touched.current) return;
      if (answer.sms) update({ method: 'phone' });
      else if (answer.emailCode) update({ method: 'email_code' });
    });
    return () => {
      mounted = false;
    };
  }, [load, update]);

  /** Tells what is missing, or sends. `refused` may change more than the error line. */
  function attempt(
    problem: string | null,
    send: () => Promise<void>,
    refused?: (error: unknown) => Partial<SignInForm>,
  ) {
    if (busy) return;
    update({ error: problem });
    if (problem) return;
    void run(() => send().catch((error) => update({ error: requestErrorText(error), ...refused?.(error) })));
  }

  function checkEmail() {
    const advice = adviseEmail(account, domainCorrections);
    update({ adviceStage: 'settled' });
    return advice;
  }

  /** For an address; a user name needs no advice. */
  function checkAccount() {
    if (!account.includes('@')) return null;
    const advice = checkEmail();
    update({ suggestion: advice.suggestion });
    return advice;
  }

  const details = (): RegistrationDetails => ({
    displayName: form.nickname.trim(),
    agreedToTerms: form.agreedToTerms,
    consents: { thirdPartyAi: form.thirdPartyAi, adult: form.adult },
    // Checked before anything is sent.
    birthYear: form.birthYear as number,
    birthMonth: form.birthMonth as number,
  });

  function forgetSentEmailCodes() {
    for (const code of [loginCode, registrationCode]) if (code.sentTo) code.forget();
  }

  /** A code whose typing takes the error line away. */
  const typed = (code: VerificationCode): VerificationCode => ({
    ...code,
    type(text) {
      edit({});
      code.type(text);
    },
  });

  function typeAccount(text: string) {
    edit({ account: text, adviceStage: 'typing', suggestion: null });
    forgetSentEmailCodes();
  }

  /** Takes a completed or corrected address. */
  function chooseAccount(email: string) {
    edit({ account: email, adviceStage: 'settled', suggestion: null });
    forgetSentEmailCodes();
  }

  function typePhone(text: string) {
    edit({ phone: text });
    if (!smsSentFor.current || normalizeMainlandPhoneInput(text) === smsSentFor.current) return;
    smsSentFor.current = null;
    smsCode.forget();
  }

  function sendEmailCode() {
    if (busy || emailCode.isWaiting()) return;
    const advice = checkEmail();
    update({ suggestion: advice.suggestion });
    const purpose = mode === 'login' && method === 'email_code' ? 'login' : 'register';
    attempt(
      advice.message,
      async () => {
        const { maskedEmail, retryAfterSeconds } = await api.requestEmailCode(advice.email, purpose);
        emailCode.sent(maskedEmail, retryAfterSeconds);
      },
      withSuggestion,
    );
  }

  function sendPhoneCode() {
    if (busy || smsCode.isWaiting()) return;
    const phone = normalizeMainlandPhoneInput(form.phone);
    attempt(phone ? null : '请输入有效的中国大陆手机号', async () => {
      const { maskedPhone, retryAfterSeconds } = await auth.requestPhoneSmsCode(phone as string);
      smsSentFor.current = phone;
      smsCode.sent(maskedPhone, retryAfterSeconds);
    });
  }

  function askConsents(token: string | undefined, target: string) {
    setTicket({ token: token ?? '', target });
    update({ otpStep: 'consent' });
  }

  function verifyPhoneCode() {
    const phone = normalizeMainlandPhoneInput(form.phone);
    attempt(phone && isWholeCode(smsCode.code) ? null : '请填写手机号和 6 位验证码', async () => {
      const answer = await auth.verifyPhoneSmsCode(phone as string, smsCode.code);
      if (answer.needsRegistration) askConsents(answer.registrationToken, answer.maskedPhone || (phone as string));
      else await persistStayLoggedIn(stayLoggedIn);
    });
  }

  function verifyEmailCode() {
    const advice = checkEmail();
    const codeProblem = isWholeCode(emailCode.code) ? null : '请填写邮件里的 6 位验证码';
    attempt(advice.message ?? codeProblem, async () => {
      const answer = await auth.loginWithEmailCode(advice.email, emailCode.code);
      if (answer.needsRegistration) askConsents(answer.registrationToken, answer.maskedEmail || advice.email);
      else await persistLoginPrefs(stayLoggedIn, advice.email);
    });
  }

  /** Creates the account of a proved address or number. */
  function submitOtpRegistration() {
    const byEmail = method === 'email_code';
    attempt(
      codeRegistrationProblem(form),
      async () => {
        const register = byEmail ? auth.registerWithEmail : auth.registerWithPhone;
        await register(ticket?.token ?? '', details());
        await persistStayLoggedIn(stayLoggedIn);
      },
      (error) => {
        if (!endsRegistrationTicket(codeOf(error))) return {};
        (byEmail ? emailCode : smsCode).clearCode();
        return { otpStep: 'verify' };
      },
    );
  }

  function login() {
    attempt(loginProblem(form), async () => {
      await auth.login(identifier, password);
      await persistLoginPrefs(stayLoggedIn, identifier);
    });
  }

  const firstStepProblem = () => {
    const codeMissing = capabilities.emailCodeRequired && !isWholeCode(emailCode.code);
    return accountProblem(form, { advice: checkAccount(), codeMissing });
  };

  function goToStep2() {
    const problem = firstStepProblem();
    update(problem ? { error: problem } : { error: null, registerStep: 2 });
  }

  function register() {
    const { displayName, agreedToTerms, consents, birthYear, birthMonth } = details();
    attempt(
      firstStepProblem() ?? consentProblem(form),
      async () => {
        const code = emailCode.code || undefined;
        await auth.register(identifier, password, displayName, agreedToTerms, consents, birthYear, birthMonth, code);
        await persistLoginPrefs(stayLoggedIn, identifier);
      },
      (error) => {
        const code = codeOf(error);
        if (usesUpCode(code)) emailCode.clearCode();
        return { ...(concernsFirstStep(code) && { registerStep: 1 }), ...withSuggestion(error) };
      },
    );
  }

  function handleSubmit() {
    if (mode === 'register') register();
    else if (method === 'email_code') verifyEmailCode();
    else login();
  }

  return {
    form,
    edit,
    present,
    touch,
    busy,
    capabilities,
    loadAuthCapabilities: load,
    emailCode: typed(emailCode),
    smsCode: typed(smsCode),
    provedTarget: ticket?.target ?? '',
    typeAccount,
    chooseAccount,
    typePhone,
    sendEmailCode,
    sendPhoneCode,
    verifyPhoneCode,
    submitOtpRegistration,
    goToStep2,
    handleSubmit,
    chooseMethod: (next: SignInForm['method']) => edit({ method: next, otpStep: 'verify' }),
    switchMode: () => edit({ mode: mode === 'login' ? 'register' : 'login', registerStep: 1 }),
  };
}

export type SignIn = ReturnType<typeof useSignIn>;

/** The server may know which address was meant. */
function withSuggestion(error: unknown): Partial<SignInForm> {
  const suggestion = suggestionFromError(error);
  return suggestion ? { suggestion } : {};
}
