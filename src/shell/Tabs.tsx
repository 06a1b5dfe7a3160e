import { createBottomTabNavigator } from '@react-navigation/bottom-tabs';
import type { ComponentType } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useAppTheme } from '@/components/ui/ThemeProvider';
import { routeTopInset } from '@/navigation/pageChrome';
import { TAB_ROUTES, type TabParamList, type TabRouteName } from '@/navigation/routes';
import { HomeScreen } from '@/screens/home/HomeScreen';
import { BookkeepingScreen, ChatScreen, ExamScreen, FootprintScreen, TasksScreen } from './lazyScreens';

const Tab = createBottomTabNavigator<TabParamList>();

const tabs: Record<TabRouteName, { component: ComponentType<object>; title?: string }> = {
  宠物: { component: HomeScreen, title: '搭子' },
  聊天: { component: ChatScreen },
  足迹: { component: FootprintScreen },
  任务: { component: TasksScreen, title: '计划' },
  学习: { component: ExamScreen },
  记账首页: { component: BookkeepingScreen, title: '记账' },
};

export function Tabs() {
  const { colors } = useAppTheme();
  const { top } = useSafeAreaInsets();
  return (
    <Tab.Navigator
      screenOptions={({ route }) => ({
        headerShown: false,
        freezeOnBlur: true,
        sceneStyle: { paddingTop: routeTopInset(route.name, top), backgroundColor: colors.bg },
        tabBarHideOnKeyboard: false,
        tabBarActiveTintColor: colors.brand,
        tabBarInactiveTintColor: colors.faint,
        tabBarIcon: () => null,
      })}
    >
      {TAB_ROUTES.map((name) => (
        <Tab.Screen key={name} name={name} component={tabs[name].component} options={{ title: tabs[name].title }} />
      ))}
    </Tab.Navigator>
  );
}
