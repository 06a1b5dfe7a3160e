import { api } from '@/api';
import { demand } from '@/components/useAttempt';
import { useVerificationCode } from '@/components/VerificationCodeField';
import { adviseEmail, suggestionFromError } from '@/utils/emailAdvice';
import type { SharedForm } from './useSignInForm';

/** The account that was typed, for the two ways that start from it, and the code sent to its address. */
export function useAccountField({ form, edit, update, attempt, typed, capabilities }: SharedForm) {
  const { mode, method, account } = form;
  /** A code that was sent for signing in creates no account by password, nor the other way round. */
  const loginCode = useVerificationCode();
  const registrationCode = useVerificationCode();
  const code = mode === 'register' ? registrationCode : loginCode;

  function change(text: string, adviceStage: typeof form.adviceStage) {
    edit({ account: text, adviceStage, suggestion: null });
    for (const sent of [loginCode, registrationCode]) sent.aimAt(null);
  }

  function checkedEmail({ suggest = true } = {}): string {
    const { ok, email, message, suggestion } = adviseEmail(account, capabilities.domainCorrections);
    update({ adviceStage: 'settled', ...(suggest && { suggestion }) });
    demand(ok, message ?? '');
    return email;
  }

  /** The server may know which address was meant. */
  function takeSuggestion(error: unknown) {
    const suggestion = suggestionFromError(error);
    if (suggestion) update({ suggestion });
  }

  return {
    emailCode: typed(code),
    typeAccount: (text: string) => change(text, 'typing'),
    /** Takes a completed or corrected address. */
    chooseAccount: (email: string) => change(email, 'settled'),
    checkedEmail,
    takeSuggestion,
    sendEmailCode() {
      if (code.isWaiting()) return;
      const purpose = mode === 'login' && method === 'email_code' ? 'login' : 'register';
      attempt(checkedEmail, (email) => code.request(email, () => api.requestEmailCode(email, purpose)), takeSuggestion);
    },
  };
}

export type AccountField = ReturnType<typeof useAccountField>;
