/*
 * Sends a code by SMS and submits it, which ends either in a sign-in or, when the answer asks for
 * it, in a registration. The number stays in the shared form as typed and is normalized afresh for
 * each use, so requesting the code and verifying it work from the same spelling.
 */
import { demand } from '@/components/useAttempt';
import { isWholeCode, useVerificationCode } from '@/components/VerificationCodeField';
import { normalizeMainlandPhoneInput } from '@/contracts/mainlandPhone';
import { useAuth } from '@/session/authContext';
import { persistStayLoggedIn } from './loginPrefs';
import { useCodeRegistration } from './useCodeRegistration';
import type { SharedForm } from './useSignInForm';

/** In with a mainland mobile number and a code by SMS. */
export function usePhoneSignIn(shared: SharedForm) {
  const { form, edit, attempt, typed } = shared;
  const { requestPhoneSmsCode, verifyPhoneSmsCode, registerWithPhone } = useAuth();
  const code = useVerificationCode();
  const { askConsents, ...registration } = useCodeRegistration(shared, { code, register: registerWithPhone });

  return {
    ...registration,
    smsCode: typed(code),
    typePhone(text: string) {
      edit({ phone: text });
      code.aimAt(normalizeMainlandPhoneInput(text));
    },
    sendPhoneCode() {
      // Checked before `attempt`, so a press during the wait starts no request and shows no error.
      if (code.isWaiting()) return;
      attempt(
        () => {
          const phone = normalizeMainlandPhoneInput(form.phone);
          demand(phone, '请输入有效的中国大陆手机号');
          return phone;
        },
        (phone) => code.request(phone, () => requestPhoneSmsCode(phone)),
      );
    },
    verifyPhoneCode() {
      attempt(
        () => {
          const phone = normalizeMainlandPhoneInput(form.phone);
          demand(phone && isWholeCode(code.code), '请填写手机号和 6 位验证码');
          return phone;
        },
        async (phone) => {
          const answer = await verifyPhoneSmsCode(phone, code.code);
          // With `needsRegistration` the sign-in isn't finished: the token goes on to the question
          // of consents, and the preference is stored only on the other branch.
          if (answer.needsRegistration) askConsents(answer.registrationToken, answer.maskedPhone || phone);
          else await persistStayLoggedIn(form.stayLoggedIn);
        },
      );
    },
  };
}
