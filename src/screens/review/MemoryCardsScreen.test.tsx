/*
 * Checks that a failed load is not shown as an empty day, and that a successful retry is.
 */
import { fireEvent, screen } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { renderScreen } from '../testScreen';
import { MemoryCardsScreen } from './MemoryCardsScreen';

afterEach(() => void vi.unstubAllGlobals());

it('says that nothing is due only once it knows', async () => {
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('offline')));
  renderScreen(MemoryCardsScreen);
  const again = await screen.findByRole('button', { name: '重新加载' });
  expect(screen.queryByText('今天没有到期卡')).toBeNull();
  // The screen stays mounted, so the retry button alone has to bring the new answer.
  vi.stubGlobal('fetch', async () => Response.json({ decks: [] }));
  fireEvent.click(again);
  await screen.findByText('今天没有到期卡');
});
