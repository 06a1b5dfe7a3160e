/*
 * Sets the system status bar from the current route, the immersive modes and the theme.
 */
import { memo } from 'react';
import { StatusBar } from 'react-native';
import { useFootprintChromeCollapsed } from '@/footprint/chromeCollapse';

type RootStatusBarProps = {
  activeRouteName: string | null;
  focusImmersive: boolean;
  immersiveSystemBars: boolean;
  welcomeLetterRouteActive: boolean;
  themeBarStyle: 'dark-content' | 'light-content';
  themeTranslucent: boolean;
  themeBackgroundColor: string;
};

/**
 * The first match wins. A collapsed 足迹 page gets dark content even if an immersive flag is set,
 * and the welcome letter counts only when neither flag is. With none of these the theme decides.
 */
function barStyle(props: RootStatusBarProps, journalCollapsed: boolean) {
  if (props.activeRouteName === '足迹' && journalCollapsed) return 'dark-content';
  if (props.focusImmersive || props.immersiveSystemBars) return 'light-content';
  return props.welcomeLetterRouteActive ? 'dark-content' : props.themeBarStyle;
}

/** The system's bar over the signed-in app: readable on whatever the current page shows behind it. */
export const RootStatusBar = memo(function RootStatusBar(props: RootStatusBarProps) {
  // A translucent bar lets the page show through, so the theme's colour is used only for an opaque
  // one.
  const { themeTranslucent, themeBackgroundColor } = props;
  return (
    <StatusBar
      animated
      barStyle={barStyle(props, useFootprintChromeCollapsed())}
      translucent={themeTranslucent}
      backgroundColor={themeTranslucent ? 'transparent' : themeBackgroundColor}
    />
  );
});
