/*
 * Draws the signed-in app and steers its navigation. The container reports each change of route;
 * the name goes up through onRouteName and comes back as a prop, from which the page chrome, the
 * status bar and the ground colour follow. An active focus session can hold the user on its route,
 * and then neither pending navigation nor the exploration bar gets its turn. Notices and safety
 * dialogs are drawn after the container, outside its navigation context.
 */
import { DefaultTheme, NavigationContainer, type RouteProp } from '@react-navigation/native';
import { useCallback, useLayoutEffect, useMemo, useRef } from 'react';
import { View } from 'react-native';
import { SafeAreaView, useSafeAreaInsets } from 'react-native-safe-area-context';
import { remoteAssets } from '@/assetDelivery/remoteAssets';
import { useAppTheme } from '@/components/ui';
import { type IdleRequest, runWhenIdle } from '@/core/idle';
import { useExamLock } from '@/exam/ExamLockProvider';
import { useFocusSessionLock } from '@/focus/FocusSessionLockProvider';
import { settledFocusTabsReset } from '@/focus/focusRestore';
import { backHandler } from '@/native/backHandler';
import { navigationRef } from '@/navigation/navigationRef';
import { pageChromeForRoute, routeTopInset } from '@/navigation/pageChrome';
import { pendingNavigation, pushDestination } from '@/navigation/pendingNavigation';
import type { Destination } from '@/navigation/quickLinks';
import type { RootStackParamList } from '@/navigation/routes';
import { OnboardingExplorationBar, OnboardingExplorationContext } from '@/screens/account/OnboardingExploration';
import { WELCOME_LETTER_PAGE_COLOR } from '@/screens/account/welcomeLetterSeen';
import { AiBudgetGuideHost } from './dialogs/AiBudgetGuideHost';
import { SafetyDialogs, type SafetyState } from './dialogs/SafetyDialogs';
import { StartupNotices, type StartupNoticesState } from './notices/StartupNotices';
import { RootStackScreens } from './RootRoutes';
import { RootStatusBar } from './RootStatusBar';
import { resetRoot, type useFocusHold } from './root/useFocusHold';
import { BarBelowTabs } from './Tabs';

/**
 * Compared with the reported route name, so it must be spelled exactly as in the navigator;
 * otherwise the letter would quietly lose its colours.
 */
const WELCOME_LETTER_ROUTE = '给你的一封信';

/**
 * Carries its user, so that an exploration begun under one account does not show under the next.
 */
export type Exploration = { userId: string; destination: Destination };

type SignedInShellProps = {
  userId: string | null;
  focus: ReturnType<typeof useFocusHold>;
  notices: StartupNoticesState;
  safety: SafetyState;
  routeName: string | null;
  onRouteName(name: string | null): void;
  exploration: Exploration | null;
  onExplore(destination: Destination | null): void;
};

/** Fetches the art of a route when the app is idle; only the newest wish counts. */
function useRouteArt() {
  const pending = useRef<IdleRequest | null>(null);
  return useCallback((routeName: string) => {
    // Passing from page A through B to C before the app is idle fetches the art of C alone.
    pending.current?.cancel();
    pending.current = runWhenIdle(() => {
      try {
        remoteAssets.prefetchForRoute(routeName);
      } catch {
        // The art is fetched when it is drawn.
      }
    });
  }, []);
}

/** Back leads one page back. Set up before any page, so that a page that holds the user is asked first. */
function useBackKey() {
  useLayoutEffect(
    () =>
      backHandler.subscribe(() => {
        // False says that the press was not used here, which is so on the first page and before
        // the navigator is ready. The ready check comes first because the ref cannot answer for a
        // navigator that is not there yet.
        if (!navigationRef.isReady() || !navigationRef.canGoBack()) return false;
        navigationRef.goBack();
        return true;
      }),
    [],
  );
}

/** The app itself: the navigator with the dock, and everything that may lie over it. */
export function SignedInShell({
  userId,
  focus,
  notices,
  safety,
  routeName,
  onRouteName,
  exploration,
  onExplore,
}: SignedInShellProps) {
  const { colors, systemBars } = useAppTheme();
  const { top } = useSafeAreaInsets();
  const { immersive } = useFocusSessionLock();
  const { locked } = useExamLock();
  const fetchArt = useRouteArt();
  useBackKey();
  const chrome = pageChromeForRoute(routeName);
  // A focus session hides the bar but leaves the exploration itself as it is.
  const exploring = exploration !== null && exploration.userId === userId && !focus.activeSessionId;
  const letterOpen = routeName === WELCOME_LETTER_ROUTE;

  // The defaults are spread first so that colours not named here, such as that of notifications,
  // still have a value.
  const navigationTheme = useMemo(
    () => ({
      ...DefaultTheme,
      colors: {
        ...DefaultTheme.colors,
        primary: colors.brand,
        background: colors.bg,
        card: colors.bg,
        text: colors.ink,
        border: colors.line,
      },
    }),
    [colors],
  );
  // Changes only with the top inset. A new function in each render would defeat the memo around
  // RootStackScreens.
  const screenOptions = useCallback(
    ({ route }: { route: RouteProp<RootStackParamList> }) => ({
      headerShown: false,
      headerBackButtonMenuEnabled: false,
      freezeOnBlur: true,
      contentStyle: { paddingTop: routeTopInset(route.name, top) },
    }),
    [top],
  );

  // With no current route the name goes up as null and no art is fetched. The name is also
  // returned, for stateChanged to pass on to the focus hold.
  function followRoute() {
    const name = navigationRef.getCurrentRoute()?.name;
    onRouteName(name ?? null);
    if (name) fetchArt(name);
    return name;
  }

  function ready() {
    followRoute();
    // When the session takes hold of its route, pending navigation is not drained, as it could
    // lead away from there. Without an active session, or if the hold declines, the drain goes
    // ahead.
    if (focus.activeSessionId && focus.holdFocusRoute(focus.activeSessionId)) return;
    pendingNavigation.drain();
  }

  function stateChanged() {
    // A settled state is applied at once, and this pass then neither reports the route nor asks
    // the focus hold. In all other cases the route is reported first and its name is then checked
    // against the session.
    const settled = settledFocusTabsReset(navigationRef.getRootState(), focus.activeSessionId);
    if (settled) resetRoot(settled);
    else focus.keepOnFocusRoute(followRoute());
  }

  // The order decides: the focus lock beats the chrome of the route, and an immersive backdrop
  // beats the letter's colour. Only after these does the theme give its solid colour or its scrim.
  function pageGround() {
    if (immersive) return colors.focusImmersive;
    if (chrome.backdrop === 'immersive') return 'transparent';
    if (letterOpen) return WELCOME_LETTER_PAGE_COLOR;
    return chrome.backdrop === 'solid' ? systemBars.backgroundColor : systemBars.pageScrimColor;
  }

  function explore(destination: Destination) {
    // Leaves before onExplore, so that no exploration is noted for a page that could not be
    // opened.
    if (!navigationRef.isReady()) return;
    onExplore(destination);
    pushDestination(destination);
  }

  // During an exam lock the exploration bar stays mounted, yet BarBelowTabs says false and the
  // dock keeps its own distance from the system's bar. The bar's key gives another user a fresh
  // one. Startup notices are told to be quiet as soon as there is a crisis or consent is wanted;
  // either is enough.
  return (
    <View style={{ flex: 1, backgroundColor: colors.bg }}>
      <SafeAreaView edges={NO_EDGES} style={{ flex: 1, backgroundColor: pageGround() }}>
        <RootStatusBar
          activeRouteName={routeName}
          focusImmersive={immersive}
          immersiveSystemBars={chrome.systemBars === 'immersiveLight'}
          welcomeLetterRouteActive={letterOpen}
          themeBarStyle={systemBars.barStyle}
          themeTranslucent={systemBars.translucent}
          themeBackgroundColor={systemBars.backgroundColor}
        />
        <NavigationContainer
          ref={navigationRef}
          theme={navigationTheme}
          documentTitle={DOCUMENT_TITLE}
          onReady={ready}
          onStateChange={stateChanged}
        >
          <OnboardingExplorationContext value={onExplore}>
            <BarBelowTabs value={exploring && !locked}>
              <RootStackScreens
                screenOptions={screenOptions}
                surfaceColor={colors.surface}
                pageBackgroundColor={colors.bg}
                topInset={top}
              />
            </BarBelowTabs>
            {exploring ? (
              <OnboardingExplorationBar
                key={userId}
                currentRouteName={routeName}
                onChoose={explore}
                onEnd={() => onExplore(null)}
              />
            ) : null}
            <AiBudgetGuideHost />
          </OnboardingExplorationContext>
        </NavigationContainer>
        <StartupNotices {...notices} quiet={safety.crisis !== null || safety.consentWanted} />
        <SafetyDialogs {...safety} />
      </SafeAreaView>
    </View>
  );
}

/**
 * No edge is padded here, since each page gets its top inset through routeTopInset. Like the title
 * below, it stands outside the component to remain the same object in each render.
 */
const NO_EDGES = [] as const;
/**
 * The formatter ignores the route, so the title is the same on each page.
 */
const DOCUMENT_TITLE = { formatter: () => '澄屿' };
