/*
 * Renders an element inside the safe area, session and exam lock providers. Session values are
 * layered: the defaults with `lin` as user, then the `session` given, then a later `change`, and
 * the last one wins.
 */
import { render } from '@testing-library/react';
import type { ReactElement } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import type { SessionUser } from '@/contracts/account';
import { ExamLockProvider } from '@/exam/ExamLockProvider';
import { AuthContext, type AuthContextValue } from '@/session/authContext';

export const lin: SessionUser = {
  id: 'lin',
  displayName: '林小满',
  email: null,
  emailVerified: false,
  phoneVerified: false,
  authProvider: 'password',
  role: 'user',
  isAdmin: false,
  identityMarkers: [],
};

const metrics = { frame: { x: 0, y: 0, width: 390, height: 844 }, insets: { top: 0, right: 0, bottom: 0, left: 0 } };

/** Draws a screen for a signed-in account. A test gives only the operations that its screen calls. */
export function renderInSession(element: ReactElement, session: Partial<AuthContextValue> = {}) {
  const drawn = (change: Partial<AuthContextValue>) => (
    <SafeAreaProvider initialMetrics={metrics}>
      <AuthContext value={{ token: 'token', user: lin, ...session, ...change } as AuthContextValue}>
        <ExamLockProvider>{element}</ExamLockProvider>
      </AuthContext>
    </SafeAreaProvider>
  );
  const view = render(drawn({}));
  // Each change starts from the original `session`, not from the change before, so a value set by
  // one call is gone at the next unless repeated.
  return { ...view, change: (change: Partial<AuthContextValue>) => view.rerender(drawn(change)) };
}
