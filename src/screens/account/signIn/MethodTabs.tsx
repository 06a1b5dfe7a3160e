import { type TabChoice, Tabs } from '@/components/ui';
import type { SignInForm } from './signInForm';
import type { SignIn } from './useSignIn';

/** The ways in that this server has. */
export function MethodTabs({ signIn: { form, capabilities, chooseMethod } }: { signIn: SignIn }) {
  const registering = form.mode === 'register';
  const choices: TabChoice<SignInForm['method']>[] = [
    { value: 'phone', label: '手机号', available: capabilities.sms },
    { value: 'email_code', label: '邮箱', available: capabilities.emailCode },
    { value: 'password', label: registering ? '邮箱注册' : '密码' },
  ];
  const offered = choices.filter(({ value }) => !registering || value !== 'email_code');
  return <Tabs choices={offered} chosen={form.method} onChoose={chooseMethod} />;
}
