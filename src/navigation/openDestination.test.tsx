import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, render } from '@testing-library/react';
import { expect, it } from 'vitest';
import { navigationRef } from './navigationRef';
import { openDestination } from './pendingNavigation';

const Stack = createNativeStackNavigator();
const Page = () => null;

it('goes back to the tabs from a page above them, in place of laying others on top', async () => {
  render(
    <NavigationContainer ref={navigationRef}>
      <Stack.Navigator>
        <Stack.Screen name="Tabs" component={Page} />
        <Stack.Screen name="反馈" component={Page} />
      </Stack.Navigator>
    </NavigationContainer>,
  );
  const open = () => navigationRef.getRootState()?.routes.map(({ name }) => name);
  await act(async () => openDestination({ route: '反馈' }));
  expect(open()).toEqual(['Tabs', '反馈']);
  await act(async () => openDestination({ tab: '任务' }));
  expect(open()).toEqual(['Tabs']);
  expect(navigationRef.getCurrentRoute()?.params).toMatchObject({ screen: '任务' });
});
