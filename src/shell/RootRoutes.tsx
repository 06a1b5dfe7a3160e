/*
 * Draws the native stack of the signed-in app: the tabs first, which makes them the starting page,
 * then one screen for each entry of stackScreens. The shared screenOptions hold for all of them,
 * and an entry that names a background puts its own content style over those.
 */
import { type RouteProp, useIsFocused } from '@react-navigation/native';
import { createNativeStackNavigator, type NativeStackNavigationOptions } from '@react-navigation/native-stack';
import { memo, type ReactNode } from 'react';
import { ThemeInSight } from '@/components/ui';
import { routeTopInset } from '@/navigation/pageChrome';
import type { RootStackParamList } from '@/navigation/routes';
import { type StackScreen, stackScreens } from './stackScreens';
import { Tabs } from './Tabs';

const Stack = createNativeStackNavigator<RootStackParamList>();
const screens = Object.entries(stackScreens) as [keyof typeof stackScreens, StackScreen][];

function Page({ children }: { children: ReactNode }) {
  return <ThemeInSight shown={useIsFocused()}>{children}</ThemeInSight>;
}
/**
 * useIsFocused is a hook and needs a component to run in, hence Page. Standing outside the
 * component, this function stays the same between renders.
 */
const pageLayout = ({ children }: { children: ReactNode }) => <Page>{children}</Page>;

export type RootStackScreensProps = {
  screenOptions(props: { route: RouteProp<RootStackParamList> }): NativeStackNavigationOptions;
  surfaceColor: string;
  pageBackgroundColor: string;
  topInset: number;
};

export const RootStackScreens = memo(function RootStackScreens({
  screenOptions,
  surfaceColor,
  pageBackgroundColor,
  topInset,
}: RootStackScreensProps) {
  // A screen's contentStyle replaces the shared one as a whole, which is why the top padding is
  // given again beside the colour below.
  const background = { page: pageBackgroundColor, surface: surfaceColor };
  return (
    <Stack.Navigator screenOptions={screenOptions} screenLayout={pageLayout}>
      <Stack.Screen name="Tabs" component={Tabs} />
      {screens.map(([name, screen]) => (
        <Stack.Screen
          key={name}
          name={name}
          component={screen.component}
          initialParams={screen.initialParams}
          options={
            screen.background && {
              contentStyle: {
                paddingTop: routeTopInset(name, topInset),
                backgroundColor: background[screen.background],
              },
            }
          }
        />
      ))}
    </Stack.Navigator>
  );
});
