import { DefaultTheme, NavigationContainer, type RouteProp } from '@react-navigation/native';
import { useCallback, useMemo } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useAppTheme } from '@/components/ui/ThemeProvider';
import { navigationRef } from '@/navigation/navigationRef';
import { routeTopInset } from '@/navigation/pageChrome';
import type { RootStackParamList } from '@/navigation/routes';
import { RootStackScreens } from '@/shell/RootRoutes';

export function Root() {
  const { colors } = useAppTheme();
  const { top } = useSafeAreaInsets();
  const theme = useMemo(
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
  const screenOptions = useCallback(
    ({ route }: { route: RouteProp<RootStackParamList> }) => ({
      headerShown: false,
      freezeOnBlur: true,
      contentStyle: { paddingTop: routeTopInset(route.name, top) },
    }),
    [top],
  );
  return (
    <NavigationContainer ref={navigationRef} theme={theme}>
      <RootStackScreens
        screenOptions={screenOptions}
        surfaceColor={colors.surface}
        pageBackgroundColor={colors.bg}
        topInset={top}
      />
    </NavigationContainer>
  );
}
