import type { Ref } from 'react';
import { Text, type TextInput } from 'react-native';
import { EmailCodeHelp } from '@/components/CodeHelp';
import { useAppTheme } from '@/components/ui';
import { VerificationCodeField } from '@/components/VerificationCodeField';
import { signInStyles } from './signInStyles';
import type { SignIn } from './useSignIn';

type Props = {
  signIn: SignIn;
  /** The code was entered with the keyboard's own key. */
  onDone(): void;
  ref?: Ref<TextInput>;
};

/** The code that proves the address in the field above. */
export function EmailCodeRow({ signIn: { form, busy, account }, onDone, ref }: Props) {
  useAppTheme();
  const { emailCode, sendEmailCode } = account;
  const registering = form.mode === 'register';
  const { sentTo } = emailCode;
  const hint = registering
    ? [`已发到 ${sentTo}，10 分钟内有效；60 秒后可重发`, '验证邮箱后，忘记密码也能自己找回。']
    : [
        `验证码已发送到 ${sentTo}，10 分钟内有效；未注册邮箱验证后会继续创建账号`,
        '不用密码；已注册直接登录，未注册验证后继续创建账号',
      ];
  return (
    <>
      <VerificationCodeField
        ref={ref}
        label="邮箱"
        accessibilityLabel="邮箱验证码"
        placeholder="邮件里的 6 位数字"
        entry={emailCode}
        busy={busy}
        onSend={sendEmailCode}
        idleLabel={sentTo ? '重新发送' : '获取验证码'}
        accessibilityIdleLabel={registering ? undefined : '获取邮箱登录验证码'}
        returnKeyType={registering ? 'next' : 'go'}
        submitBehavior="submit"
        onSubmitEditing={onDone}
      />
      <Text style={signInStyles.hint}>{hint[sentTo ? 0 : 1]}</Text>
      {sentTo ? <EmailCodeHelp sentTo={sentTo} canChangeAddress={registering} /> : null}
    </>
  );
}
