/*
 * Runs the draft hook on the shared draft store and checks two promises: setters build on the held
 * value and stay the same functions while the account stays, and what was handed out before a
 * sign-out stays shut for good.
 */
import { act, renderHook } from '@testing-library/react';
import { afterEach, expect, it } from 'vitest';
import { activateChatDraftAccount, clearChatSessionDrafts } from '@/chat/draft';
import { useChatSessionDraft } from './useChatSessionDraft';

// The drafts live outside the hook, so without this one test would leak into the next.
afterEach(clearChatSessionDrafts);
const photo = (uri: string) => ({ uri, source: 'library' });

it('adds to what is there, and keeps its functions while the account stays', () => {
  activateChatDraftAccount('lin');
  const { result } = renderHook(() => useChatSessionDraft('lin'));
  const first = result.current;
  act(() => first.setImages([photo('file:///1')]));
  act(() => first.setImages((held) => [...held, photo('file:///2')]));
  expect(result.current.images.map(({ uri }) => uri)).toEqual(['file:///1', 'file:///2']);
  expect(result.current.setImages).toBe(first.setImages);
  act(() => void first.acknowledgeImages([photo('file:///1')]));
  expect(result.current.images).toHaveLength(1);
});

it('shuts out what began before a sign-out, also when the same account is back', () => {
  activateChatDraftAccount('lin');
  const { result, rerender } = renderHook(() => useChatSessionDraft('lin'));
  // Keeps the old operations, while `result.current` moves on with each render.
  const before = result.current;
  act(() => before.setImages([photo('file:///1')]));
  act(clearChatSessionDrafts);
  expect([result.current.images, before.isCurrent()]).toEqual([[], false]);
  activateChatDraftAccount('lin');
  // The hook picks its accessor while rendering, so the new sign-in shows only after this.
  rerender();
  act(() => before.setImages([photo('file:///2')]));
  expect([result.current.images, result.current.isCurrent(), before.isCurrent()]).toEqual([[], true, false]);
});
