/*
 * Resets a forgotten password with a code sent by e-mail. The form lives here, apart from the
 * sign-in form, and starts over whenever `openRecovery` runs. `sendEmailResetCode` requests the
 * code; `submitEmailReset` then sends address, code and new password together, hides the form and
 * hands the result to `onReset`.
 */
import { useState } from 'react';
import { api } from '@/api';
import { demand, useAttempt } from '@/components/useAttempt';
import { isWholeCode, useVerificationCode } from '@/components/VerificationCodeField';

type ResetDone = { email: string; password: string; notice: { title: string; message: string; tone: 'success' } };

const looksLikeEmail = (text: string) => /^[^\s@]+@[^\s@]+\.[^\s@]+$/u.test(text);

const EMPTY = { email: '', password: '', repeated: '', error: null as string | null };

/** A new password for someone who can still read the mail of the account's address. */
export function useRecovery(onReset: (done: ResetDone) => void) {
  const [visible, setVisible] = useState(false);
  const [form, setForm] = useState(EMPTY);
  const code = useVerificationCode();
  /** What was wrong before may be right after a change. */
  const edit = (part: Partial<typeof EMPTY>) => setForm((held) => ({ ...held, error: null, ...part }));

  // `edit` clears the error before it spreads its argument, so the message passed here survives.
  const { busy, attempt } = useAttempt((error) => edit({ error }));

  function checkedEmail(problem: string): string {
    const email = form.email.trim();
    demand(looksLikeEmail(email), problem);
    return email;
  }

  return {
    visible,
    form,
    edit,
    code,
    busy,
    openRecovery(account: string) {
      // Starting from `EMPTY` also drops a password typed at an earlier opening, as `close` only
      // hides the form.
      setForm({ ...EMPTY, email: account.trim() });
      code.restart();
      setVisible(true);
    },
    close: () => setVisible(false),
    sendEmailResetCode() {
      if (code.isWaiting()) return;
      attempt(
        () => checkedEmail('请先填写注册时用的邮箱，再获取验证码。'),
        (email) => code.request(email, () => api.requestEmailCode(email, 'reset_password')),
      );
    },
    submitEmailReset() {
      const { password, repeated } = form;
      attempt(
        () => {
          const email = checkedEmail('请填写注册时用的邮箱。');
          demand(isWholeCode(code.code), '请填写发到邮箱里的 6 位验证码。');
          demand(password.length >= 8, '新密码至少需要 8 位。');
          demand(password === repeated, '两次输入的新密码不一致。');
          return email;
        },
        async (email) => {
          const answer = await api.resetPasswordWithEmailCode(email, code.code, password);
          setVisible(false);
          // Only an explicit true adds the paragraph about the verified address; a missing field
          // leaves it out.
          onReset({ email, password, notice: resetNotice(answer.emailVerifiedByThisReset === true) });
        },
      );
    },
  };
}

export type Recovery = ReturnType<typeof useRecovery>;

function resetNotice(emailVerified: boolean): ResetDone['notice'] {
  const paragraphs = [
    '现在可以用新密码登录了。为了安全，其他设备上的登录状态已经全部退出，需要重新登录。',
    ...(emailVerified
      ? [
          '另外，你刚才收到了发到这个邮箱的验证码，说明它确实是你的——这个邮箱已经记为已验证，不用再单独去设置页验一次了。',
        ]
      : []),
    '以后忘记密码都走这条路就行。',
  ];
  return { title: '密码已重置', message: paragraphs.join('\n\n'), tone: 'success' };
}
