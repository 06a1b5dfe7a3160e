/*
 * Checks how the save sheet behaves when answers are lost or come late. The first test works with
 * a real app server and a fetch that loses one answer, and counts the notes that are stored in the
 * end. The second holds back the answer of createNote by hand, so that the sheet can be closed and
 * opened for another capture in between.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { api } from '@/api';
import { setApiBaseUrl } from '@/api/baseUrls';
import { renderInSession } from '@/screens/testScreen';
import { AppServer } from '../../tools/appServer';
import { SaveToMipoNotesModal } from './SaveToMipoNotesModal';

const server = new AppServer();
beforeAll(async () => {
  await server.start();
  await setApiBaseUrl(server.address);
});
afterAll(() => server.remove());

test('a capture is one note, also when it is pressed twice and its first answer gets lost', async () => {
  const { token } = await server.signUp('student');
  const send = globalThis.fetch;
  let answersLost = 0;
  // The request still reaches the server, and only then is the answer dropped. So the note may
  // exist although the app sees a failure. Only the first POST is treated this way.
  vi.stubGlobal('fetch', async (...call: Parameters<typeof fetch>) => {
    const response = await send(...call);
    if (call[1]?.method !== 'POST' || answersLost > 0) return response;
    answersLost += 1;
    throw new TypeError('Failed to fetch');
  });
  const events: unknown[] = [];
  const sheet = (visible: boolean) => (
    <SaveToMipoNotesModal
      visible={visible}
      token={token}
      source={{ id: 'm1', type: 'chat', title: '心衰', excerpt: '先利尿' }}
      onClose={() => events.push('closed')}
      onSaved={(result) => events.push(result)}
    />
  );
  // Waits until no save is running, then clicks twice in a row to act out a double press.
  const press = async () => {
    const button = await screen.findByRole('button', { name: '保存到笔记' });
    await waitFor(() => expect(button.getAttribute('aria-busy')).toBe('false'));
    fireEvent.click(button);
    fireEvent.click(button);
  };
  const notes = async () => (await api.listNotes(token)).notes;

  const view = renderInSession(sheet(true));
  await press();
  await screen.findByText('这次没有保存好，原内容不受影响，请稍后再试。');
  expect(events).toEqual([]);
  await press();
  await waitFor(() => expect(events).toHaveLength(2));
  // Four clicks and one lost answer must leave a single note, so the rest of the list has to be
  // empty.
  const [{ id, ...note }, ...more] = await notes();
  expect(events).toEqual([{ noteId: id, added: true }, 'closed']);
  expect(note).toMatchObject({ title: '心衰', excerpt: '先利尿 —— 摘自澄屿聊天', source: 'study_save' });
  expect(more).toEqual([]);

  // Opening the sheet again starts a new capture: the same content now makes a second note.
  view.rerender(sheet(false));
  view.rerender(sheet(true));
  await press();
  await waitFor(async () => expect(await notes()).toHaveLength(2));
});

test('a save that was left stays out of the next capture', async () => {
  type Saved = Awaited<ReturnType<typeof api.createNote>>;
  let answer = (_: Saved) => {};
  // The executor of a promise runs at once, so answer is already the real resolver when the button
  // is clicked.
  vi.spyOn(api, 'createNote').mockReturnValueOnce(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  const onClose = vi.fn();
  const onSaved = vi.fn();
  const sheet = (title: string | null) => (
    <SaveToMipoNotesModal
      visible={title !== null}
      token="token"
      source={title === null ? null : { id: title, type: 'chat', title, excerpt: '' }}
      onClose={onClose}
      onSaved={onSaved}
    />
  );
  const view = renderInSession(sheet('心衰'));
  fireEvent.click(await screen.findByRole('button', { name: '保存到笔记' }));
  view.rerender(sheet(null));
  view.rerender(sheet('房颤'));
  answer({ note: { id: 'n1' } } as Saved);
  await waitFor(() => expect(onSaved).toHaveBeenCalledWith({ noteId: 'n1', added: true }));
  // onClose would be called in the same step as onSaved, so no further waiting is needed before
  // this check.
  expect(onClose).not.toHaveBeenCalled();
});
