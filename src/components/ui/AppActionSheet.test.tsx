import { fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { renderInSession } from '@/screens/testScreen';
import { AppActionSheet, type AppActionSheetProps } from './AppActionSheet';

beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }));
afterEach(() => void vi.useRealTimers());

test('a choice is told by its key; every other way out closes', () => {
  const onSelect = vi.fn();
  const onClose = vi.fn();
  const sheet: AppActionSheetProps = {
    visible: true,
    title: '这条计划',
    actions: [
      { key: 'move', label: '改到明天' },
      { key: 'share', label: '分享', disabled: true },
    ],
    cancelLabel: '先不动',
    onSelect,
    onClose,
  };
  const { rerender } = renderInSession(<AppActionSheet {...sheet} />);
  const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }));
  press('分享');
  press('改到明天');
  expect(onSelect.mock.calls).toEqual([['move']]);

  vi.setSystemTime(Date.now() + 1000);
  for (const way of ['先不动', '关闭', '关闭这条计划']) press(way);
  fireEvent.keyDown(document.body, { key: 'Escape' });
  expect(onClose).toHaveBeenCalledTimes(4);
  expect(screen.queryByRole('dialog', { name: '这条计划' })).not.toBeNull();

  rerender(<AppActionSheet {...sheet} cancelLabel={undefined} />);
  expect(screen.queryByText('先不动')).toBeNull();
});
