/*
 * Lets a signed-in account prove a phone number or an e-mail address with a code. `checkedContact`
 * validates the contact for the chosen method, and both sending the code and submitting it go
 * through that check first. The returned `send` and `submit` refuse to start while a request is
 * running, then call the inner functions of the same name. With e-mail, a submit has two parts,
 * proving the address and refreshing the session, and a retry can resume at the second.
 */
import { useRef, useState } from 'react';
import { api } from '@/api';
import { useServerAvailabilityExperience } from '@/components/serverAvailability';
import { demand, requestErrorText, useAttempt } from '@/components/useAttempt';
import { useAuthCapabilities } from '@/components/useAuthCapabilities';
import { isWholeCode, useVerificationCode } from '@/components/VerificationCodeField';
import { normalizeMainlandPhoneInput } from '@/contracts/mainlandPhone';
import { useForegroundTask } from '@/native/useForegroundTask';
import { useAuth } from '@/session/authContext';
import { adviseEmail, canonicalEmail } from '@/utils/emailAdvice';

export type ContactMethod = 'phone' | 'email';

/** Everything that the gate for a missing contact holds and does. `onVerified` runs once the account has one. */
export function useRecoveryContact({
  onStart,
  onFailed,
  onVerified,
}: {
  onStart(): void;
  onFailed(): void;
  onVerified(method: ContactMethod): void;
}) {
  const { token, user, refreshSession, requestPhoneBindCode, bindPhone } = useAuth();
  const accountEmail = user?.email?.trim() ?? '';
  const [method, setMethod] = useState<ContactMethod>('phone');
  const { capabilities, loadAuthCapabilities } = useAuthCapabilities({
    answered: ({ sms, emailCode }) => {
      // Phone is the starting choice and stays it unless e-mail is the only way offered.
      if (!sms && emailCode) setMethod('email');
    },
  });
  const { recoverySequence } = useServerAvailabilityExperience();
  useForegroundTask(() => {
    if (capabilities.status === 'error') void loadAuthCapabilities();
  }, `recovery ${recoverySequence}`);
  const [phone, setPhone] = useState('');
  const [email, setEmail] = useState('');
  const [suggestion, setSuggestion] = useState<string | null>(null);
  const [error, setError] = useState<string | null>(null);
  const code = useVerificationCode();
  const sending = useAttempt(setError);
  const submitting = useAttempt(setError);
  // Sending and submitting have separate attempts, but either one blocks the other and a change of
  // method.
  const busy = sending.busy || submitting.busy;
  /** The server has taken the e-mail code: it is used up, and only the account record is still missing. */
  const emailProved = useRef(false);

  // An account that already has an address only verifies it, so `canBindEmail` matters only when
  // there is none.
  const emailReady = capabilities.emailCode && (accountEmail !== '' || capabilities.canBindEmail);
  const ready = method === 'phone' ? capabilities.sms : emailReady;

  function checkedPhone(): string {
    const digits = normalizeMainlandPhoneInput(phone);
    demand(digits, '请填写正确的中国大陆手机号。');
    return digits;
  }

  function checkedEmail(): string {
    const advice = adviseEmail(accountEmail || email, capabilities.domainCorrections);
    // An address from the account can't be edited here, so neither a suggestion nor the advice's
    // own message is shown for it.
    setSuggestion(accountEmail ? null : advice.suggestion);
    demand(advice.ok, (accountEmail ? null : advice.message) ?? '请填写正确的邮箱地址。');
    return advice.email;
  }

  const checkedContact = () => (method === 'phone' ? checkedPhone() : checkedEmail());

  const send = () =>
    sending.attempt(
      checkedContact,
      (target) =>
        code.request(target, () =>
          method === 'phone' ? requestPhoneBindCode(target) : api.requestEmailCode(target, 'bind_email'),
        ),
      (failure) => setError(requestErrorText(failure, '验证码没有发出，请稍后重试。')),
    );

  async function proveEmail(session: string, address: string) {
    if (accountEmail) await api.verifyAccountEmail(session, code.code);
    else await api.bindAccountEmail(session, address, code.code);
    // Reached only when the call above succeeded, so a refused code leaves the flag false.
    emailProved.current = true;
  }

  function submit(session: string) {
    // A function, since the flag can turn true during the attempt and the failure handler must see
    // the new value.
    const proved = () => method === 'email' && emailProved.current;
    submitting.attempt(
      () => {
        const source = method === 'phone' ? '短信' : '邮件';
        demand(proved() || isWholeCode(code.code), `请填写${source}里的 6 位验证码。`);
        return checkedContact();
      },
      async (target) => {
        onStart();
        if (method === 'phone') await bindPhone(target, code.code);
        else {
          // After a refresh that failed, the next submit skips the used code and only refreshes
          // the session.
          if (!proved()) await proveEmail(session, target);
          await refreshSession();
        }
        onVerified(method);
      },
      (failure) => {
        onFailed();
        const fallback = proved() ? '邮箱已经验证好了，再点一次就能继续。' : '验证码不正确或已过期，请重新获取。';
        setError(requestErrorText(failure, fallback));
      },
    );
  }

  function typeEmail(text: string) {
    setEmail(text);
    code.aimAt(canonicalEmail(text));
    setSuggestion(null);
    setError(null);
  }

  return {
    accountEmail,
    method,
    capabilities,
    ready,
    phone,
    email: accountEmail || email,
    suggestion,
    error,
    code,
    busy,
    submitting: submitting.busy,
    choose(next: ContactMethod) {
      if (busy || next === method) return;
      setMethod(next);
      code.forget();
      setSuggestion(null);
      setError(null);
    },
    typePhone(text: string) {
      setPhone(text);
      code.aimAt(normalizeMainlandPhoneInput(text));
      setError(null);
    },
    typeEmail,
    takeSuggestion() {
      if (suggestion) typeEmail(suggestion);
    },
    typeCode(text: string) {
      code.type(text);
      setError(null);
    },
    send() {
      // Inside this method `send` is the constant above, not the method itself.
      if (!busy && ready && !code.isWaiting()) send();
    },
    submit() {
      // Without a token there is no session to prove the contact for, so nothing happens.
      if (!busy && token) submit(token);
    },
  };
}
