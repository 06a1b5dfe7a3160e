import { useState } from 'react';
import { errorCodeOf } from '@/api/errors';
import type { VerificationCode } from '@/components/VerificationCodeField';
import type { RegistrationDetails } from '@/contracts/account';
import { persistStayLoggedIn } from './loginPrefs';
import { checkedCodeRegistration, endsRegistrationTicket } from './signInRules';
import type { SharedForm } from './useSignInForm';

type Way = {
  /** What proved the address or number. */
  code: VerificationCode;
  register(registrationToken: string, details: RegistrationDetails): Promise<void>;
};

/** The step to an account for an address or number that was proved and has none yet. */
export function useCodeRegistration({ form, attempt, update }: SharedForm, { code, register }: Way) {
  const [proved, setProved] = useState({ registrationToken: '', target: '' });
  return {
    provedTarget: proved.target,
    askConsents(registrationToken: string, target: string) {
      setProved({ registrationToken, target });
      update({ otpStep: 'consent' });
    },
    submitOtpRegistration() {
      attempt(
        () => checkedCodeRegistration(form),
        async (details) => {
          await register(proved.registrationToken, details);
          await persistStayLoggedIn(form.stayLoggedIn);
        },
        (error) => {
          if (!endsRegistrationTicket(errorCodeOf(error))) return;
          code.clearCode();
          update({ otpStep: 'verify' });
        },
      );
    },
  };
}
