/*
 * Checks that back closes nested pages from the inside out before it leaves the screen, and that a
 * navigation leading elsewhere is not held up.
 */
import { act, fireEvent, screen } from '@testing-library/react';
import { useState } from 'react';
import { Text } from 'react-native';
import { expect, test } from 'vitest';
import { navigationRef } from '@/navigation/navigationRef';
import { renderScreen } from '@/screens/testScreen';
import { useBackCloses } from './useBackCloses';

function Notes() {
  const [open, setOpen] = useState(['笔记', '图片']);
  const closeFrom = (at: number) => () => setOpen((held) => held.slice(0, at));
  // The outer page's hook comes first, so its effect enters it first and the inner page counts as
  // innermost.
  useBackCloses(open.length > 0, closeFrom(0));
  useBackCloses(open.length > 1, closeFrom(1));
  return <Text>{`打开：${open.join('、')}`}</Text>;
}

const shown = () => document.body.textContent;

test('back closes the innermost page first, then the next, then leaves', () => {
  renderScreen(Notes);
  act(() => navigationRef.goBack());
  expect(shown()).toContain('打开：笔记');
  expect(shown()).not.toContain('图片');
  // One page is still open here, and this time a key closes it instead of the navigator.
  fireEvent.keyDown(document.body, { key: 'Escape' });
  expect(screen.getByText('打开：')).toBeTruthy();
  act(() => navigationRef.goBack());
  expect(navigationRef.getCurrentRoute()?.name).toBe('Tabs');
});

test('what leads elsewhere gets through', () => {
  renderScreen(Notes);
  // A reset is neither GO_BACK nor POP, so the hook dispatches it again and both routes arrive.
  act(() => navigationRef.reset({ index: 1, routes: [{ name: 'Tabs' }, { name: '提醒设置' }] }));
  expect(navigationRef.getCurrentRoute()?.name).toBe('提醒设置');
  expect(navigationRef.getRootState()?.routes).toHaveLength(2);
});
