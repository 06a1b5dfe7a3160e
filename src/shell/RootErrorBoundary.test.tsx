/*
 * Checks that a child that throws while drawing gives way to the fallback page, and that the
 * button there draws the child again.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { Text } from 'react-native';
import { expect, it, vi } from 'vitest';
import { RootErrorBoundary } from './RootErrorBoundary';

let broken = true;
function Home() {
  if (broken) throw new TypeError('no pet');
  return <Text>珀珀</Text>;
}

it('replaces a broken app by a page from which it starts afresh', () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => undefined);
  render(
    <RootErrorBoundary>
      <Home />
    </RootErrorBoundary>,
  );
  expect(screen.getByText('我这边卡住了')).toBeTruthy();
  expect(logged.mock.calls.some(([text, name]) => text === '[fatal] root boundary' && name === 'TypeError')).toBe(true);
  // The cause has to be gone before the press, or Home would throw again and the fallback page
  // would return.
  broken = false;
  fireEvent.click(screen.getByRole('button', { name: '重新来过' }));
  expect(screen.getByText('珀珀')).toBeTruthy();
});
