/*
 * Draws the tabs of the app with a dock of its own in place of the navigator's standard bar. The
 * table says what each tab shows and TAB_ROUTES gives the order. Insets and device kind go into
 * one geometry, from which both the dock and the room kept free above it are taken, so the two
 * agree. While the lock is on, presses on the tabs other than 学习 are stopped.
 */
import { createBottomTabNavigator } from '@react-navigation/bottom-tabs';
import { type ComponentType, createContext, type ReactNode, useCallback, useContext, useMemo } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useAppDialog, useAppTheme, useResponsiveLayout } from '@/components/ui';
import { blockingSessionMessage, shouldHideDockForBlockingSession } from '@/exam/blockingSession';
import { useExamLock } from '@/exam/ExamLockProvider';
import { useReducedMotion } from '@/native/motion';
import { useDockVisibility } from '@/navigation/DockVisibilityProvider';
import { resolveDockGeometry } from '@/navigation/dockGeometry';
import { routeTopInset } from '@/navigation/pageChrome';
import { TAB_ROUTES, type TabParamList, type TabRouteName } from '@/navigation/routes';
import { HomeScreen } from '@/screens/home/HomeScreen';
import { DockBlurScene } from './dock/DockBlurScene';
import { LiquidDockBar } from './dock/LiquidDockBar';
import { useDockBlur } from './dock/useDockBlur';
import { lazyScreens } from './lazyScreens';

const Tab = createBottomTabNavigator<TabParamList>();

type TabScreen = {
  component: ComponentType<object>;
  title?: string;
  /** The page ends with a fixed bar of its own, which must stay above the dock. */
  reservesBottom?: boolean;
};

/**
 * The Record type asks for an entry for each TabRouteName, so a new route does not compile until
 * it has one here.
 */
const tabs: Record<TabRouteName, TabScreen> = {
  宠物: { component: HomeScreen, title: '搭子' },
  聊天: { component: lazyScreens.ChatScreen, reservesBottom: true },
  足迹: { component: lazyScreens.FootprintScreen },
  任务: { component: lazyScreens.TasksScreen, title: '计划' },
  学习: { component: lazyScreens.ExamScreen },
  记账首页: { component: lazyScreens.BookkeepingScreen, title: '记账', reservesBottom: true },
};

/** Whether a bar of the app lies below the tabs: it keeps clear of the system's own bar, so the dock need not. */
export const BarBelowTabs = createContext(false);

export function Tabs() {
  const { colors } = useAppTheme();
  const insets = useSafeAreaInsets();
  const { isTablet } = useResponsiveLayout();
  const { locked, reason } = useExamLock();
  const { hidden } = useDockVisibility();
  const reducedMotion = useReducedMotion(false);
  const dialog = useAppDialog();
  const blur = useDockBlur();
  // With an inset of 34, the dock reckons with 34 when nothing lies below the tabs and with 0 when
  // a bar does; otherwise the gap would be there twice.
  const bottomInset = useContext(BarBelowTabs) ? 0 : insets.bottom;
  const geometry = resolveDockGeometry({ isTablet, bottomInset });

  // The navigator draws the frames of all pages anew whenever one of these is a new one.
  const { onActiveTarget } = blur;
  // The geometry is worked out in each render, but this number compares by value, so screenLayout
  // stays the same function until the number really changes.
  const { reservedBottom } = geometry;
  const screenLayout = useCallback(
    ({ route, children }: { route: { name: TabRouteName }; children: ReactNode }) => (
      <DockBlurScene
        onActiveTarget={onActiveTarget}
        reserveBottom={tabs[route.name].reservesBottom ? reservedBottom : 0}
      >
        {children}
      </DockBlurScene>
    ),
    [onActiveTarget, reservedBottom],
  );
  // Between changes of colours or top inset, each screen is handed the same options object.
  const optionsOf = useMemo(() => {
    const options = TAB_ROUTES.map((name) => {
      const sceneStyle = { paddingTop: routeTopInset(name, insets.top), backgroundColor: colors.bg };
      return [name, { title: tabs[name].title, headerShown: false, freezeOnBlur: true, sceneStyle }] as const;
    });
    return Object.fromEntries(options);
  }, [colors, insets.top]);

  /** During an exam or a focus session only the learning tab can still be pressed. */
  const stayWhileLocked = {
    tabPress(event: { preventDefault(): void }) {
      // Preventing the event keeps the current tab. That works only as far as the dock sends
      // tabPress and heeds a prevented one, which a custom tabBar has to do itself. Navigation
      // started from code does not pass through here.
      if (!locked) return;
      event.preventDefault();
      dialog.showNotice({ ...blockingSessionMessage(reason), tone: 'warning' });
    },
  };

  // The lock alone does not hide the dock: that takes the visibility provider or a reason that
  // asks for it. The notice is drawn beside the navigator, so it does not depend on which tab is
  // open.
  return (
    <>
      <Tab.Navigator
        detachInactiveScreens
        tabBar={(props) => (
          <LiquidDockBar
            {...props}
            blur={blur}
            geometry={geometry}
            bottomInset={bottomInset}
            locked={locked}
            hidden={hidden || shouldHideDockForBlockingSession(reason)}
            reducedMotion={reducedMotion}
          />
        )}
        screenLayout={screenLayout}
      >
        {TAB_ROUTES.map((name) => (
          <Tab.Screen
            key={name}
            name={name}
            component={tabs[name].component}
            options={optionsOf[name]}
            listeners={name === '学习' ? undefined : stayWhileLocked}
          />
        ))}
      </Tab.Navigator>
      {dialog.dialog}
    </>
  );
}
