/*
 * Draws the bottom tabs as a floating bar of glass and turns presses into navigation. The
 * navigator's state and the dock preference decide which routes get a button, and the focused
 * route's place among them sets both the button colours and the spot where the glass bends the
 * light. A long press on a slot tab opens a sheet for choosing what that place holds; the choice
 * comes back through the preference, and useFollowPreference moves the user to the new tab.
 */
import type { BottomTabBarProps } from '@react-navigation/bottom-tabs';
import { useEffect, useRef, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { useActivitySignals } from '@/components/ActivitySignalsProvider';
import { isSlotTab, slotTabOf, useDockPreference, visibleDockRoutes } from '@/components/dock/DockPreferenceProvider';
import { DockPreferenceSheet } from '@/components/dock/DockPreferenceSheet';
import { createThemedStyles, font, PRODUCT_DOCK_GLASS_PRESET, useAppTheme, useResponsiveLayout } from '@/components/ui';
import type { DockGeometry } from '@/navigation/dockGeometry';
import type { TabRouteName } from '@/navigation/routes';
import { DockRouteIcon } from './DockIcon';
import { GlassDockBackground } from './GlassDockBackground';
import type { DockBlur } from './useDockBlur';

/**
 * The glass light is placed by this number while the buttons share the width by flex. It has to
 * equal the number of visible routes, or the light drifts away from the focused button.
 */
const PLACES = 5;

export type LiquidDockBarProps = Pick<BottomTabBarProps, 'state' | 'descriptors' | 'navigation'> & {
  blur: DockBlur;
  geometry: DockGeometry;
  bottomInset: number;
  /** An exam or a focus session keeps the user where they are. */
  locked: boolean;
  /**
   * The bar stays mounted while hidden, so its state survives. It turns transparent and is closed
   * to touch, keyboard focus and screen readers.
   */
  hidden: boolean;
  reducedMotion: boolean;
};

export function LiquidDockBar({
  state,
  descriptors,
  navigation,
  blur,
  geometry,
  bottomInset,
  locked,
  hidden,
  reducedMotion,
}: LiquidDockBarProps) {
  const { colors } = useAppTheme();
  const { isTablet, uiScale } = useResponsiveLayout();
  const { unreadCount, pendingPlanCount } = useActivitySignals();
  const preference = useDockPreference();
  const [choosing, setChoosing] = useState(false);
  const focusedRoute = state.routes[state.index];
  const routes = visibleDockRoutes(state.routes, focusedRoute?.key, preference.value);
  // A focused route that has no button gives -1, which becomes 0, so the light rests under the
  // first place. The light aims at the middle of a place: for the third button that is (2 + 0.5) /
  // 5 = 0.5, the centre of the bar.
  const focusedPlace = Math.max(
    0,
    routes.findIndex((route) => route.key === focusedRoute?.key),
  );
  useFollowPreference(preference.value, focusedRoute?.name, locked, navigation);

  // A count of zero gives false and other routes give undefined; either way there is no dot and
  // the spoken label is the title alone.
  const badges: Record<string, string | false> = {
    足迹: unreadCount > 0 && '有新足迹消息',
    任务: pendingPlanCount > 0 && '有未完成计划',
  };
  // The bottom inset is added to this padding inside the fixed height, which lifts the buttons
  // clear of the screen's edge: 5 on top and an inset of 20 make 25 below.
  const padding = isTablet ? 8 : 5;
  const margin = isTablet ? 24 : 12;

  function press(route: (typeof routes)[number], focused: boolean) {
    // The event goes out before the navigation, so a listener can prevent the move. It is sent for
    // the focused tab too, where a page may respond to a second press although no navigation
    // follows.
    const event = navigation.emit({ type: 'tabPress', target: route.key, canPreventDefault: true });
    if (!focused && !event.defaultPrevented) navigation.navigate(route.name, route.params);
  }

  // Listeners hear of each long press, but the sheet opens only on a slot tab and only while
  // nothing is locked.
  function longPress(route: (typeof routes)[number]) {
    navigation.emit({ type: 'tabLongPress', target: route.key });
    if (!locked && isSlotTab(route.name)) setChoosing(true);
  }

  return (
    <View
      accessibilityRole="tablist"
      aria-hidden={hidden}
      pointerEvents={hidden ? 'none' : 'auto'}
      style={[
        styles.bar,
        {
          left: margin,
          right: margin,
          bottom: geometry.bottomGap,
          height: geometry.height,
          borderRadius: isTablet ? 31 : 27,
          paddingTop: padding,
          paddingBottom: padding + bottomInset,
          opacity: hidden ? 0 : 1,
        },
      ]}
    >
      <GlassDockBackground
        {...blur}
        liquidFocus={(focusedPlace + 0.5) / PLACES}
        liquidStrength={PRODUCT_DOCK_GLASS_PRESET.liquidStrength}
        fallbackColor={colors.glass}
        reducedMotion={reducedMotion}
      />
      {routes.map((route) => {
        // Keys are compared rather than indexes, because a place in the visible list need not
        // match the index in the navigator's state.
        const focused = route.key === focusedRoute?.key;
        const title = descriptors[route.key]?.options.title ?? route.name;
        const badge = badges[route.name];
        const color = focused ? colors.brand : colors.muted;
        return (
          <Pressable
            key={route.key}
            accessibilityRole="tab"
            tabIndex={hidden ? -1 : 0}
            accessibilityState={{ selected: focused }}
            aria-selected={focused}
            accessibilityLabel={badge ? `${title}，${badge}` : title}
            accessibilityHint={isSlotTab(route.name) ? '长按更换底部常用功能' : undefined}
            onPress={() => press(route, focused)}
            onLongPress={() => longPress(route)}
            style={({ pressed }) => [styles.button, pressed && styles.pressed]}
          >
            <View>
              <DockRouteIcon
                routeName={route.name as TabRouteName}
                focused={focused}
                locked={locked}
                reducedMotion={reducedMotion}
                focusBackgroundColor={colors.brandTintStrong}
                focusBorderColor={colors.glassLine}
                color={color}
                mutedColor={colors.muted}
                size={isTablet ? 26 : 24}
              />
              {badge ? <View style={styles.badge} /> : null}
            </View>
            <Text
              numberOfLines={1}
              // The bar keeps its height, so its labels grow only as far as it has room.
              maxFontSizeMultiplier={1.3}
              style={[styles.label, { color, fontSize: font.tiny * uiScale, marginTop: isTablet ? 2 : 0 }]}
            >
              {title}
            </Text>
          </Pressable>
        );
      })}
      <DockPreferenceSheet visible={choosing} onClose={() => setChoosing(false)} />
    </View>
  );
}

/** When the choice for the last place changes while that place is on screen, its new tab takes over. */
function useFollowPreference(
  value: 'learning' | 'bookkeeping',
  focusedName: string | undefined,
  locked: boolean,
  navigation: BottomTabBarProps['navigation'],
) {
  // Holds the last preference dealt with. It starts with the current one, so mounting moves
  // nobody, and a rerun caused by a new focus or lock stops at the comparison.
  const seen = useRef(value);
  useEffect(() => {
    if (seen.current === value) return;
    // Marked as seen before the checks below. A change that arrives under a lock, or while another
    // tab is open, is therefore not made up for later.
    seen.current = value;
    if (isSlotTab(focusedName) && !locked) navigation.navigate(slotTabOf(value));
  }, [focusedName, locked, navigation, value]);
}

const styles = createThemedStyles((colors) => ({
  bar: {
    position: 'absolute',
    zIndex: 100,
    flexDirection: 'row',
    overflow: 'hidden',
    boxShadow: '0px 10px 28px rgba(32,48,42,0.16), 0px 1px 4px rgba(32,48,42,0.1)',
  },
  button: { flex: 1, alignItems: 'center', justifyContent: 'center', borderRadius: 22 },
  pressed: { opacity: 0.72, transform: [{ scale: 0.96 }] },
  badge: {
    position: 'absolute',
    top: 1,
    right: 3,
    width: 8,
    height: 8,
    borderRadius: 4,
    borderWidth: 1,
    borderColor: colors.surface,
    backgroundColor: colors.brand,
  },
  label: { fontWeight: font.w_semibold, textAlign: 'center', includeFontPadding: false },
}));
