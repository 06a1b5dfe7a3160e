/*
 * Checks that files, secrets and reminders in a browser outlast the modules that wrote them.
 * `fake-indexeddb/auto` provides a database that lives as long as the test run, while
 * `vi.resetModules` and a new import give modules without any memory of their own. Together they
 * act as a reload of the page, or as a second window on the same data.
 */
import 'fake-indexeddb/auto';
import { entries, createStore as openStore } from 'idb-keyval';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { NotificationTrigger } from './notifications.types';

const reload = async () => {
  vi.resetModules();
  // `prepareFiles` has to finish before the store is handed out, because `size`, `list` and
  // `exists` answer without a promise.
  const { files, prepareFiles } = await import('./files.web');
  await prepareFiles();
  return files;
};

describe('files in a browser', () => {
  beforeEach(async () => {
    const files = await reload();
    // The database outlives each test, so the folder they share is emptied first.
    await files.delete('file:///document/t');
  });

  it('answers at once after a reload and has the same bytes', async () => {
    const before = await reload();
    const uri = before.uri('document', 't', '深', '图.bin');
    await before.write(uri, new Uint8Array([1, 2, 3]));
    await before.append(uri, new Uint8Array([4]));

    const files = await reload();
    expect(files.size(uri)).toBe(4);
    expect(files.isDirectory('file:///document/t/深/')).toBe(true);
    expect(files.list('file:///document/t/深')).toEqual([{ name: '图.bin', uri, isDirectory: false, size: 4 }]);
    // The file holds 1, 2, 3, 4. From offset 2 only two bytes are left, and a length of 9 is cut
    // to those.
    expect(await files.readBytes(uri, { offset: 2, length: 9 })).toEqual(new Uint8Array([3, 4]));
  });

  it('never overwrites unless told to, and a refused move loses nothing', async () => {
    const files = await reload();
    await files.write('file:///document/t/a', 'a');
    await files.write('file:///document/t/b', 'b');
    await expect(files.move('file:///document/t/a', 'file:///document/t/b')).rejects.toThrow('exists already');
    await expect(files.copy('file:///document/t/missing', 'file:///document/t/c')).rejects.toThrow('no file');
    // Both refusals left everything as it was: `a` and `b` are still there and no `c` has
    // appeared.
    expect(files.list('file:///document/t').map((entry) => entry.name)).toEqual(['a', 'b']);

    await files.move('file:///document/t/a', 'file:///document/t/b', { replace: true });
    expect(files.exists('file:///document/t/a')).toBe(false);
    expect(await files.readText('file:///document/t/b')).toBe('a');
  });

  it('deletes a folder with all it holds, and not its namesake', async () => {
    const files = await reload();
    await files.write('file:///document/t/one/deep/x', 'x');
    // This name begins with the text of the deleted folder's name, so a deletion by bare prefix
    // would take it too.
    await files.write('file:///document/t/one2', 'x');
    await files.delete('file:///document/t/one');
    // Listed after another reload, so the deletion must have reached the database and not just the
    // memory.
    expect((await reload()).list('file:///document/t').map((entry) => entry.name)).toEqual(['one2']);
  });
});

describe('secrets in a browser', () => {
  it('come back after a reload but cannot be read in the database', async () => {
    const { secureStore } = await import('./secureStore.web');
    await secureStore.set('zounpet.token', 'a-secret-token');
    // The new module instance has neither key nor value in memory and must find both in the
    // database.
    vi.resetModules();
    const again = (await import('./secureStore.web')).secureStore;
    expect(await again.get('zounpet.token')).toBe('a-secret-token');

    const kept = await entries<string, { data: ArrayBuffer }>(openStore('norvane-secrets', 'values'));
    expect(kept).toHaveLength(1);
    expect(Buffer.from(kept[0][1].data).includes('secret')).toBe(false);
    // The key lies in a database of its own as a `CryptoKey`. The code can use it, but exporting
    // its bytes must fail.
    const [[, key]] = await entries<string, CryptoKey>(openStore('norvane-secret-key', 'keys'));
    await expect(crypto.subtle.exportKey('raw', key)).rejects.toThrow();
  });
});

describe('reminders in a browser with two windows', () => {
  const shown: string[] = [];
  // Takes the place of the browser's `Notification` and notes each title. `remind` uses the id as
  // title, so `shown` lists the ids that came up.
  class Noted {
    static permission = 'granted';
    constructor(title: string) {
      shown.push(title);
    }
  }
  const openWindow = async () => {
    vi.resetModules();
    return (await import('./notifications.web')).notifications;
  };
  const remind = (id: string, trigger: NotificationTrigger) => ({ id, title: id, body: '', channelId: '', trigger });

  it('come once, and not at all when one window has withdrawn them', async () => {
    // The clock starts one minute before the reminders are due. Only the date and these timers are
    // faked; others stay real, so that awaited database work can go on while the clock stands
    // still.
    vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'], now: new Date('2026-03-05T12:59:00') });
    vi.stubGlobal('Notification', Noted);
    const windows = [await openWindow(), await openWindow()];
    await windows[0].schedule(remind('daily', { kind: 'daily', hour: 13, minute: 0 }));
    await windows[0].schedule(remind('once', { kind: 'at', time: Date.parse('2026-03-05T13:00') }));
    await windows[0].schedule(remind('gone', { kind: 'at', time: Date.parse('2026-03-05T13:00') }));
    await windows[1].scheduled();
    // Withdrawn in the window that did not schedule it, so the other one has to heed that as well.
    await windows[1].cancel('gone');
    // 12:59 and 60 seconds make 13:00, when both windows reach the due time together. Each
    // remaining reminder may still come up only once.
    vi.advanceTimersByTime(60_000);
    await Promise.all(windows.map((window) => window.scheduled()));
    expect(shown.sort()).toEqual(['daily', 'once']);
    // A day later the daily one is due again, while `once` is used up and gone from the list.
    vi.advanceTimersByTime(24 * 60 * 60_000);
    const [, left] = await Promise.all(windows.map((window) => window.scheduled()));
    expect(left.map(({ id }) => id)).toEqual(['daily']);
    expect(shown.sort()).toEqual(['daily', 'daily', 'once']);
    vi.useRealTimers();
  });
});
