import { Button, ErrorLine } from '@/components/ui';
import type { SignIn } from './useSignIn';

/** The one thing to do next, with what kept it from working right above it. */
export function MainAction({ signIn }: { signIn: SignIn }) {
  const [label, act] = nextStep(signIn);
  // Going on to the second step sends nothing and waits for nothing.
  const loading = signIn.busy && act !== signIn.password.goToStep2;
  return (
    <>
      <ErrorLine text={signIn.form.error} />
      <Button label={label} size="lg" full loading={loading} onPress={act} />
    </>
  );
}

function nextStep({ form, ...signIn }: SignIn): [string, () => void] {
  const { mode, method, otpStep, registerStep } = form;
  if (otpStep === 'consent') return ['创建账号', signIn.registration.submitOtpRegistration];
  if (method === 'phone') return ['验证并继续', signIn.phone.verifyPhoneCode];
  if (mode === 'register')
    return registerStep === 1 ? ['继续', signIn.password.goToStep2] : ['创建账号', signIn.handleSubmit];
  return [method === 'email_code' ? '验证并继续' : '登录', signIn.handleSubmit];
}
