/*
 * Tests the reference picker with a replaced API and faked timeouts. The tests open the sheet, let
 * time pass in steps to get through loading and the typing pause, and check which requests were
 * made and what is shown or handed over.
 */
import { act, fireEvent, screen } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { api } from '@/api';
import { renderInSession } from '@/screens/testScreen';
import { ChatReferencePicker } from './ChatReferencePicker';

// What the device stores takes its own moments, and the next file waits for it.
beforeEach(() => vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] }));

const note = (id: string, title: string) => ({
  ...{ id, title, excerpt: '正文', folderId: null, source: 'manual' },
  ...{ version: 1, updatedAt: 1 },
});
/**
 * Moves the faked clock inside act, so that state updates are applied before the next check. With
 * 0 it still lets promises that are already settled come through.
 */
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));

/**
 * The default stands in only for undefined, so null really opens the picker without a session.
 */
function open(token: string | null = 'token') {
  const onSelect = vi.fn();
  renderInSession(
    <ChatReferencePicker
      visible
      token={token}
      accountId="lin"
      initialKind="note"
      onClose={() => {}}
      onSelect={onSelect}
    />,
  );
  return onSelect;
}

it('searches notes here, once typing pauses, and hands over the chosen one', async () => {
  // The third note would match the search by its title, but its id is malformed and it must not be
  // offered.
  const list = vi.spyOn(api, 'listNotes').mockResolvedValue({
    notes: [note('n1', '心衰'), note('n2', 'ECG'), note('-bad id', 'ecg')],
    folders: [],
  });
  const onSelect = open();
  await pass(0);
  const search = screen.getByRole('textbox', { name: '搜索笔记' });
  // Three quick changes may lead to one request only. With the one made on opening that gives two
  // calls.
  for (const value of ['e', 'ec', 'ecg']) fireEvent.change(search, { target: { value } });
  await pass(260);
  expect([list.mock.calls.length, screen.queryByRole('button', { name: '引用笔记：心衰' })]).toEqual([2, null]);
  // This query throws when more than one button matches, so it also proves that the malformed note
  // was left out.
  fireEvent.click(screen.getByRole('button', { name: /^引用笔记/u }));
  expect(onSelect).toHaveBeenCalledWith({ kind: 'note', id: 'n2', title: 'ECG', excerpt: '正文', updatedAt: 1 });
});

it('shows only the answer to the latest question, and says why there is none', async () => {
  // Keeps the notes request open, so that its answer can be given after the tab has changed.
  let late = (_: never) => {};
  vi.spyOn(api, 'listNotes').mockReturnValue(
    new Promise((resolve) => {
      late = resolve as never;
    }),
  );
  vi.spyOn(api, 'getCollections').mockRejectedValue(new Error('no'));
  open();
  fireEvent.click(screen.getByRole('tab', { name: '收藏' }));
  await pass(0);
  // The notes arrive when collections are already chosen and have failed. They must neither be
  // listed nor replace the error.
  late({ notes: [note('n1', '心衰')], folders: [] } as never);
  await pass(0);
  expect(screen.getByText('这部分内容暂时没加载出来，稍后再试一次。')).toBeTruthy();
});

// The spy has no replacement answer, as it must not be called at all.
it('asks nobody without a session', async () => {
  const list = vi.spyOn(api, 'listNotes');
  open(null);
  await pass(0);
  expect([screen.queryByText('登录后才能引用自己的内容。') !== null, list.mock.calls]).toEqual([true, []]);
});
