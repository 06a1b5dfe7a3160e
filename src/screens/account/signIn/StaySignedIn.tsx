import { CheckRow } from '@/components/ui';
import type { SignIn } from './useSignIn';

export function StaySignedIn({ signIn: { form, edit } }: { signIn: SignIn }) {
  return (
    <CheckRow label="保持登录状态" checked={form.stayLoggedIn} onChange={(stayLoggedIn) => edit({ stayLoggedIn })} />
  );
}
