/*
 * Runs note sessions against an `AppServer` that the tests kill and start again, with a memory
 * store as the device. Calling `startApp` again over the same store plays a restart of the app,
 * since only what was stored is carried over. The tests then compare the bodies on the server, the
 * number of copies and the keys left on the device. This import stands first so that a global
 * IndexedDB exists before the other modules load.
 */
import 'fake-indexeddb/auto';
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { api } from '@/api';
import { setApiBaseUrl } from '@/api/baseUrls';
import { createMemoryStore, type KeyValueStore } from '@/core/storage';
import { AppServer } from '../../tools/appServer';
import { createNoteSession } from './noteSession';
import { createUnsentNotes } from './unsentNotes';

let server: AppServer;
let token: string;
let device: KeyValueStore;
let copies: number;

beforeEach(async () => {
  server = new AppServer();
  // Registered before the start, so the server is removed even if starting it fails.
  onTestFinished(() => server.remove());
  await server.start();
  await setApiBaseUrl(server.address);
  ({ token } = await server.signUp());
  device = createMemoryStore();
  copies = 0;
});

/**
 * Never reset, so two app starts that share a device cannot hand out the same id.
 */
let ids = 0;
/** The app as it is after a start: it knows only what the device has kept. */
const startApp = () => createUnsentNotes(device, () => `text-${++ids}`);
const openNote = (unsent = startApp(), noteId?: string) =>
  createNoteSession({
    accountId: 'lin',
    noteId,
    folderId: null,
    token: () => token,
    onState() {},
    onCopied() {
      copies += 1;
    },
    unsent,
  });
/**
 * Sorted, so that the expectations do not depend on the order of the list.
 */
async function notes() {
  const { notes: rows } = await api.listNotes(token);
  const whole = await Promise.all(rows.map(({ id }) => api.getNote(token, id)));
  return whole.map(({ note }) => note.body).sort();
}

test('a server that is killed again and again under a typing hand has the whole text in the end, once', {
  timeout: 60_000,
}, async () => {
  const note = openNote();
  await note.open();
  let body = '';
  let typing = true;
  const type = async () => {
    while (typing) {
      // Each piece is the length of the text before it: "0 2 4 6 8 10 ". A lost or repeated piece
      // would therefore show in the comparison at the end.
      body += `${body.length} `;
      note.edit({ title: '', body });
      // Not awaited, so typing goes on while a save is running or failing. Edits 3 ms apart keep
      // pushing the autosave back, which leaves the sending to these calls.
      void note.save();
      await new Promise((resolve) => setTimeout(resolve, 3));
    }
  };
  const typed = type();
  for (let round = 0; round < 4; round++) {
    await new Promise((resolve) => setTimeout(resolve, 60));
    await server.kill();
    await server.start();
  }
  typing = false;
  await typed;
  // Saves during an outage may fail; only this one, with the server up again, has to succeed.
  expect(await note.save()).toBe(true);
  expect(await notes()).toEqual([body]);
  expect(copies).toBe(0);
  expect(await device.keys()).toEqual([]);
  note.close();
});

test('an app that dies gives the text back, also beside what another device has written since', async () => {
  const { note } = await api.createNote(token, { title: '', body: 'a' });
  const before = openNote(startApp(), note.id);
  await before.open();
  await server.kill();
  before.edit({ title: '', body: 'from the phone' });
  expect(await before.save()).toBe(false);
  // Stores the text without waiting for an idle moment. `before` is never closed, just as in an
  // app that dies.
  await before.keep();

  const after = openNote(startApp(), note.id);
  // The server is still down, so this text can only come from the device.
  expect(await after.open()).toEqual({ title: '', body: 'from the phone' });
  expect(await after.save()).toBe(false);
  await server.start();
  // Both devices build on version 1. The tablet gets there first, so the phone's save finds a
  // newer note and puts its text beside it as a copy.
  await api.updateNote(token, note.id, { title: '', body: 'from the tablet', baseVersion: 1 });
  expect(await after.save()).toBe(true);
  expect(copies).toBe(1);
  expect(await notes()).toEqual(['from the phone', 'from the tablet']);
  expect(await device.keys()).toEqual([]);
});

test('what was left behind is sent by the next visit, once, and only for its own account', async () => {
  await server.kill();
  const left = openNote();
  await left.open();
  left.edit({ title: '', body: 'written in a tunnel' });
  await left.save();
  left.close();
  await server.start();
  const app = startApp();
  await app.sendAll('somebody else', () => token);
  expect(await notes()).toEqual([]);
  // Two visits send at the same moment. The length says only that both finished; the single note
  // on the next line shows that the text went out once.
  expect(await Promise.all([app.sendAll('lin', () => token), app.sendAll('lin', () => token)])).toHaveLength(2);
  expect(await notes()).toEqual(['written in a tunnel']);
  expect(await device.keys()).toEqual([]);
});

test('nothing is made of a note that stays blank, and a deleted account leaves no text here', async () => {
  const note = openNote();
  await note.open();
  note.edit({ title: '', body: ' \n' });
  // Blank text counts as saved although no note is created.
  expect(await note.save()).toBe(true);
  expect(await notes()).toEqual([]);
  await server.kill();
  note.edit({ title: '', body: 'a' });
  // With the server down the text cannot be sent, so one key has to remain for `erase` to remove.
  await note.keep();
  expect(await device.keys()).toHaveLength(1);
  await startApp().erase('lin');
  expect(await device.keys()).toEqual([]);
});
