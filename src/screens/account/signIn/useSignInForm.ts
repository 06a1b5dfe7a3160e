import { useCallback, useEffect, useRef, useState } from 'react';
import { useAttempt } from '@/components/useAttempt';
import { useAuthCapabilities } from '@/components/useAuthCapabilities';
import type { VerificationCode } from '@/components/VerificationCodeField';
import { useAuth } from '@/session/authContext';
import { readSavedAccount } from './loginPrefs';
import { EMPTY_FORM, type SignInForm } from './signInForm';

const SESSION_ENDED = {
  expired: '登录状态已失效，请重新登录。你的记录都还在。',
  account_deleted: '这个账号已经注销，它在这台设备上的记录也已清除。',
};

/** What the ways in share: the form, one request at a time, and what this server can do. */
export function useSignInForm() {
  const { sessionEnded } = useAuth();
  const [form, setForm] = useState(sessionEnded ? { ...EMPTY_FORM, error: SESSION_ENDED[sessionEnded] } : EMPTY_FORM);
  const touched = useRef(false);
  const update = useCallback((part: Partial<SignInForm>) => setForm((held) => ({ ...held, ...part })), []);
  const { busy, prove, attempt } = useAttempt((error) => update({ error }));
  const { capabilities, loadAuthCapabilities } = useAuthCapabilities({
    whole: true,
    answered({ sms, emailCode }) {
      if (touched.current) return;
      if (sms) update({ method: 'phone' });
      else if (emailCode) update({ method: 'email_code' });
    },
  });

  useEffect(() => {
    let mounted = true;
    void readSavedAccount().then((saved) => {
      if (saved && mounted && !touched.current) update({ account: saved });
    });
    return () => {
      mounted = false;
    };
  }, [update]);

  /** From the first touch on, nothing changes by itself any more. */
  const touch = useCallback(() => {
    touched.current = true;
  }, []);
  /** Another answer: what was wrong before may be right now. */
  const edit = (part: Partial<SignInForm>) => {
    touch();
    update({ error: null, ...part });
  };

  return {
    form,
    busy,
    prove,
    attempt,
    capabilities,
    loadAuthCapabilities,
    touch,
    edit,
    /** Changes how the form looks, not what it says. */
    look(part: Partial<Pick<SignInForm, 'adviceStage' | 'passwordShown'>>) {
      touch();
      update(part);
    },
    /** For what comes from elsewhere than the user. */
    update,
    /** A code whose typing takes the error line away. */
    typed: (code: VerificationCode): VerificationCode => ({
      ...code,
      type(text) {
        edit({});
        code.type(text);
      },
    }),
  };
}

export type SharedForm = ReturnType<typeof useSignInForm>;
