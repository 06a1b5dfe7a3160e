import { useState } from 'react';
import { api } from '@/api';
import { useVerificationCode } from '@/components/VerificationCodeField';
import { useBusyAction } from '@/core/react';
import { requestErrorText } from './requestErrorText';
import { looksLikeEmail, type ResetForm, resetProblem } from './signInRules';

type ResetDone = { email: string; password: string; notice: { title: string; message: string; tone: 'success' } };

const EMPTY = { email: '', password: '', repeated: '', error: null as string | null };

/** A new password for someone who can still read the mail of the account's address. */
export function useRecovery(onReset: (done: ResetDone) => void) {
  const [visible, setVisible] = useState(false);
  const [form, setForm] = useState(EMPTY);
  const code = useVerificationCode();
  const { busy, run } = useBusyAction();
  /** What was wrong before may be right after a change. */
  const edit = (part: Partial<typeof EMPTY>) => setForm((held) => ({ ...held, error: null, ...part }));

  function attempt(problem: string | null, send: () => Promise<void>) {
    if (busy) return;
    edit({ error: problem });
    if (problem) return;
    void run(() => send().catch((error) => edit({ error: requestErrorText(error) })));
  }

  return {
    visible,
    form,
    edit,
    code,
    busy,
    openRecovery(account: string) {
      setForm({ ...EMPTY, email: account.trim() });
      code.restart();
      setVisible(true);
    },
    close: () => setVisible(false),
    sendEmailResetCode() {
      if (busy || code.isWaiting()) return;
      const email = form.email.trim();
      attempt(looksLikeEmail(email) ? null : '请先填写注册时用的邮箱，再获取验证码。', async () => {
        const { maskedEmail, retryAfterSeconds } = await api.requestEmailCode(email, 'reset_password');
        code.sent(maskedEmail, retryAfterSeconds);
      });
    },
    submitEmailReset() {
      const { password, repeated } = form;
      const email = form.email.trim();
      const reset: ResetForm = { email, code: code.code, password, repeated };
      attempt(resetProblem(reset), async () => {
        const answer = await api.resetPasswordWithEmailCode(email, code.code, password);
        setVisible(false);
        onReset({ email, password, notice: resetNotice(answer.emailVerifiedByThisReset === true) });
      });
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
