import { demand } from '@/components/useAttempt';
import { isWholeCode } from '@/components/VerificationCodeField';
import { useAuth } from '@/session/authContext';
import { persistLoginPrefs } from './loginPrefs';
import type { AccountField } from './useAccountField';
import { useCodeRegistration } from './useCodeRegistration';
import type { SharedForm } from './useSignInForm';

/** In with an address and a code by e-mail. */
export function useEmailCodeSignIn(shared: SharedForm, { emailCode, checkedEmail }: AccountField) {
  const { form, attempt } = shared;
  const { loginWithEmailCode, registerWithEmail } = useAuth();
  const { askConsents, ...registration } = useCodeRegistration(shared, {
    code: emailCode,
    register: registerWithEmail,
  });
  return {
    ...registration,
    verifyEmailCode() {
      attempt(
        () => {
          const email = checkedEmail({ suggest: false });
          demand(isWholeCode(emailCode.code), '请填写邮件里的 6 位验证码');
          return email;
        },
        async (email) => {
          const answer = await loginWithEmailCode(email, emailCode.code);
          if (answer.needsRegistration) askConsents(answer.registrationToken, answer.maskedEmail || email);
          else await persistLoginPrefs(form.stayLoggedIn, email);
        },
      );
    },
  };
}
