import { createNavigationContainerRef, NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { Text } from 'react-native';
import { afterEach, expect, test } from 'vitest';
import { useBackCloses } from './useBackCloses';

afterEach(cleanup);

const Stack = createNativeStackNavigator<{ home: undefined; notes: undefined; reminder: undefined }>();

function Notes() {
  const [open, setOpen] = useState(['笔记', '图片']);
  const closeFrom = (at: number) => () => setOpen((held) => held.slice(0, at));
  useBackCloses(open.length > 0, closeFrom(0));
  useBackCloses(open.length > 1, closeFrom(1));
  return <Text>{`打开：${open.join('、')}`}</Text>;
}

const shown = () => document.body.textContent;

function start() {
  const navigation = createNavigationContainerRef<{ home: undefined; notes: undefined; reminder: undefined }>();
  render(
    <NavigationContainer ref={navigation}>
      <Stack.Navigator screenOptions={{ headerShown: false }}>
        <Stack.Screen name="home">{() => <Text>首页</Text>}</Stack.Screen>
        <Stack.Screen name="notes" component={Notes} />
        <Stack.Screen name="reminder">{() => <Text>提醒</Text>}</Stack.Screen>
      </Stack.Navigator>
    </NavigationContainer>,
  );
  act(() => navigation.navigate('notes'));
  return navigation;
}

test('back closes the innermost page first, then the next, then leaves', () => {
  const navigation = start();
  act(() => navigation.goBack());
  expect(shown()).toContain('打开：笔记');
  expect(shown()).not.toContain('图片');
  fireEvent.keyDown(document.body, { key: 'Escape' });
  expect(screen.getByText('打开：')).toBeTruthy();
  act(() => navigation.goBack());
  expect(navigation.getCurrentRoute()?.name).toBe('home');
});

test('what leads elsewhere gets through', () => {
  const navigation = start();
  act(() => navigation.reset({ index: 1, routes: [{ name: 'home' }, { name: 'reminder' }] }));
  expect(navigation.getCurrentRoute()?.name).toBe('reminder');
  expect(navigation.getRootState()?.routes).toHaveLength(2);
});
