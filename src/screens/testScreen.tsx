/*
 * Gives tests the surroundings that screens, pieces and hooks expect: a session, the theme, the
 * locks and, where needed, a navigator. `renderInSession` wraps an element in the providers alone.
 * `renderScreen` builds on it and adds a stack with the screen on top, while `onScreen` offers the
 * same nesting as a wrapper for hooks. The session lives in a store outside the tree, so a test
 * can change it while the element stays mounted.
 */
import { NavigationContainer, useNavigation, useRoute } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, render } from '@testing-library/react';
import type { ComponentType, ReactElement, ReactNode } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { DockPreferenceProvider } from '@/components/dock/DockPreferenceProvider';
import { AppAlertHost, AppThemeProvider } from '@/components/ui';
import type { SessionUser } from '@/contracts/account';
import { createStore, useStore } from '@/core/signals';
import { ExamLockProvider } from '@/exam/ExamLockProvider';
import { FocusSessionLockProvider } from '@/focus/FocusSessionLockProvider';
import { DockVisibilityProvider } from '@/navigation/DockVisibilityProvider';
import { navigationRef } from '@/navigation/navigationRef';
import { type RouteParams, STACK_ROUTES } from '@/navigation/routes';
import { PetReactionProvider } from '@/pet/PetReactionProvider';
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

/** A test gives only the operations that its screen calls. */
type Session = Partial<AuthContextValue>;

/**
 * With metrics given from the start, `SafeAreaProvider` draws its children at once; otherwise it
 * would wait for a native measurement that does not come in a test.
 */
const metrics = { frame: { x: 0, y: 0, width: 390, height: 844 }, insets: { top: 0, right: 0, bottom: 0, left: 0 } };

function SignedIn({ session, children }: { session?: Session; children: ReactNode }) {
  // The default stands in for a missing user, not for null: a session with `user: null` stays
  // without one, and its `accountId` becomes null too. The token remains unless the session sets
  // its own.
  const { user = lin } = session ?? {};
  const known = { token: 'token', accountId: user?.id ?? null, user };
  return (
    <SafeAreaProvider initialMetrics={metrics}>
      <AuthContext value={{ ...known, ...session } as AuthContextValue}>
        <AppThemeProvider>
          <AppAlertHost />
          <PetReactionProvider>
            <ExamLockProvider>
              <FocusSessionLockProvider>
                <DockVisibilityProvider>
                  <DockPreferenceProvider>{children}</DockPreferenceProvider>
                </DockVisibilityProvider>
              </FocusSessionLockProvider>
            </ExamLockProvider>
          </PetReactionProvider>
        </AppThemeProvider>
      </AuthContext>
    </SafeAreaProvider>
  );
}

/** Draws a gate or a piece for a signed-in account. `change` gives it another session. */
export function renderInSession(element: ReactElement, session?: Session) {
  // The wrapper reads the session from this store, so setting it redraws the providers around the
  // same element and keeps the state inside.
  const current = createStore(session);
  const wrapper = ({ children }: { children: ReactNode }) => (
    <SignedIn session={useStore(current)}>{children}</SignedIn>
  );
  const view = render(element, { wrapper });
  // Changes are laid over the session given at first, not over each other: after `change({ token:
  // null })`, a later `change({ user })` brings the first token back.
  return { ...view, change: (change: Session) => act(() => current.set({ ...session, ...change })) };
}

const Stack = createNativeStackNavigator();
const Elsewhere = () => null;

type Place = {
  /** The route's name, for a screen that reads it. */
  route?: string;
  params?: RouteParams;
};

function Opened({ route = 'screen', params, children }: Place & { children: ReactNode }) {
  // The opened route is left out here because a navigator refuses two screens of the same name.
  const others = STACK_ROUTES.filter((name) => name !== route);
  // The screen lies above `Tabs`, so going back has somewhere to lead. When `Tabs` itself is
  // opened it is the single route, and the index below becomes 0 instead of 1.
  const routes = [...(route === 'Tabs' ? [] : [{ name: 'Tabs' }]), { name: route, params }];
  return (
    <NavigationContainer ref={navigationRef} initialState={{ index: routes.length - 1, routes }}>
      <Stack.Navigator screenOptions={{ headerShown: false }}>
        {others.map((name) => (
          <Stack.Screen key={name} name={name} component={Elsewhere} />
        ))}
        <Stack.Screen name={route}>{() => children}</Stack.Screen>
      </Stack.Navigator>
    </NavigationContainer>
  );
}

// biome-ignore lint/suspicious/noExplicitAny: each screen types the parameters that it reads
function Page({ screen: Screen }: { screen: ComponentType<any> }) {
  // The hooks need a navigator around them, so they are called here, inside the stack, and passed
  // on as the props a registered screen would get.
  return <Screen navigation={useNavigation()} route={useRoute()} />;
}

/**
 * Opens a screen above the home tab, signed in. Where it leads tells `navigationRef.getCurrentRoute()`; every other page
 * is blank.
 */
export const renderScreen = (
  // biome-ignore lint/suspicious/noExplicitAny: each screen types the parameters that it reads
  screen: ComponentType<any>,
  { session, ...place }: Place & { session?: Session } = {},
) =>
  renderInSession(
    <Opened {...place}>
      <Page screen={screen} />
    </Opened>,
    session,
  );

/** For `renderHook`: what a hook finds on an open screen. */
export const onScreen = ({ children }: { children: ReactNode }) => (
  <SignedIn>
    <Opened>{children}</Opened>
  </SignedIn>
);
