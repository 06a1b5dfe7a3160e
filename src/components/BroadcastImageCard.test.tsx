/*
 * Checks that a failed image load is remembered for its own address and not for the card as a
 * whole.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { BroadcastImageCard } from './BroadcastImageCard';

// Rerendering keeps the component's state, so the second picture can appear only if the recorded
// failure no longer matches.
test('a picture that cannot be had does not hide that of the next notice', () => {
  const { rerender } = render(<BroadcastImageCard url="https://a.example/lost.png" alt="海报" />);
  const picture = () => screen.queryByRole('img', { name: '海报' });
  fireEvent.error(document.querySelector('img') as HTMLImageElement);
  expect(picture()).toBeNull();
  rerender(<BroadcastImageCard url="https://a.example/next.png" alt="海报" />);
  expect(picture()).not.toBeNull();
});
