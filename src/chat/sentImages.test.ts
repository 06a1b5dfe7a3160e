/*
 * Runs the photo store against a disk kept in memory that outlives any single store, so calling
 * `start` again on it plays a restart of the app. Most tests stage and accept photos through
 * `send`, hand the store a history with `project`, and then look at the stored index and the photo
 * files that remain. Ports can be made to fail by name, to see what an interrupted clearing leaves
 * and how the next start finishes it.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { sha256Hex } from '@/core/sha256';
import { CLEARED_MARKER } from './sentImagesIndex';
import { type ChatSentImagePorts, createChatSentImageStore } from './sentImagesStore';

/**
 * The store keys everything by the digest of the account id, so the tests reach its index and
 * files for account "a" through the same digest.
 */
const SCOPE = sha256Hex('a');
const PHOTO = 'file:///cache/picked.jpg';

/** What outlives a process: the stored index and the photo files of each account. */
function createDisk() {
  // Indexes are keyed by scope, photos by "scope/name" with their size as the value.
  const texts = new Map<string, string>();
  const photos = new Map<string, number>();
  let made = 0;
  const disk = {
    texts,
    photos,
    /** Size of the next copied photos. */
    size: 1000,
    /** Fails each call of these ports, as a full or broken disk would. */
    broken: new Set<keyof ChatSentImagePorts>(),
    names: () => [...photos.keys()].map((path) => path.split('/')[1]),
  };
  const ports: ChatSentImagePorts = {
    read: async (scope) => texts.get(scope) ?? null,
    write: async (scope, text) => void texts.set(scope, text),
    removeIndex: async (scope) => void texts.delete(scope),
    uri: (scope, name) => `file:///document/${scope}/${name}`,
    // Without its dashes this is 32 hex digits, the form that a ticket must have, and the counter
    // makes each one different.
    newId: () => `00000000-0000-4000-8000-${String(made++).padStart(12, '0')}`,
    // Time moves on only when an id is made, so each later send is saved with a higher time and
    // the order of eviction is fixed.
    now: () => made,
    copy: async (scope, _, name) => {
      photos.set(`${scope}/${name}`, disk.size);
      return disk.size;
    },
    list: async (scope) =>
      [...photos.keys()].filter((path) => path.startsWith(scope)).map((path) => path.split('/')[1]),
    remove: async (scope, name) => void photos.delete(`${scope}/${name}`),
    removeAll: async (scope) => {
      for (const path of photos.keys()) if (path.startsWith(scope)) photos.delete(path);
    },
  };
  /** A fresh process on the same disk, with account "a" signed in. */
  function start() {
    // The set is consulted at each call and not at the start, so a test can break a port halfway
    // through and mend it again.
    const failing = Object.fromEntries(
      Object.entries(ports).map(([name, port]) => [
        name,
        (...args: never[]) => {
          if (disk.broken.has(name as keyof ChatSentImagePorts)) throw new Error(`${name} failed`);
          return (port as (...args: never[]) => unknown)(...args);
        },
      ]),
    ) as ChatSentImagePorts;
    const store = createChatSentImageStore(failing);
    store.activate('a');
    return { store, images: store.access('a') };
  }
  // The spread copies `size` as it is now, while the ports read it from `disk` itself. A test that
  // changes the size has to set it on `disk`.
  return { ...disk, disk, start };
}

const user = (id: string, content: string) => ({ id, role: 'user', content });

let disk: ReturnType<typeof createDisk>['disk'];
let start: ReturnType<typeof createDisk>['start'];
let images: ReturnType<typeof start>['images'];
beforeEach(() => {
  ({ disk, start } = createDisk());
  ({ images } = start());
});

/**
 * The history given here is the one before the send. Its ids go into the entry, so that those
 * messages are no candidates for the new photos.
 */
async function send(text: string, count = 1, history: ReturnType<typeof user>[] = []) {
  const ticket = await images.stage(text, Array(count).fill(PHOTO), history);
  await images.accept(ticket);
  return ticket;
}

describe('a sent photo', () => {
  it('shows with its message from then on, after a restart too, and goes with it', async () => {
    const before = [user('m1', '看图')];
    const { imageUris } = await send('看图', 2, before);
    // Both messages have the same text, but m1 was there before the send, which leaves m2 as the
    // only match.
    const history = [...before, user('m2', '看图')];
    const shown = await images.project(history, true);
    expect(shown).toEqual([history[0], { ...history[1], imageUris }]);
    // Lists are compared by identity when the chat redraws.
    expect((await images.project(history, false))[1].imageUris).toBe(shown[1].imageUris);

    // The new store holds no index in memory, so the addresses must come from the stored entry,
    // now bound to m2.
    ({ images } = start());
    expect((await images.project(history, false))[1].imageUris).toEqual(imageUris);
    await images.removeMessages(['m2']);
    expect(disk.names()).toEqual([]);
    // `shown` still carries addresses; projecting removes them because no entry stands behind them
    // any more.
    expect(await images.project(shown, false)).toEqual(history);
  });

  it('is dropped rather than shown with the wrong message when the same text was sent twice', async () => {
    await send('在吗');
    // Neither message was known before the send, so there are two candidates and the entry is left
    // out.
    const history = [user('m1', '在吗'), user('m2', '在吗')];
    expect(await images.project(history, true)).toEqual(history);
    expect(disk.names()).toEqual([]);
  });

  it('goes when the oldest messages have to make room, all photos of a message together', async () => {
    // 11 messages of 9 make 99 photos; 3 more make 102, over the limit of 100. The oldest message
    // goes with all its 9, which leaves 93.
    for (let message = 0; message < 11; message++) await send(`第${message}条`, 9);
    await send('再来三张', 3);
    expect(disk.names()).toHaveLength(93);
    // The large photo leaves 5000 bytes for others, room for no more than five photos of 1000
    // bytes beside it.
    disk.size = 67_108_864 - 5000;
    await send('很大的一张');
    expect(disk.names().length).toBeLessThanOrEqual(6);
  });
});

describe('a history that something has overtaken', () => {
  it('binds and drops nothing', async () => {
    await send('在吗');
    const stillCounts = images.captureHistoryRead();
    images.invalidateHistory();
    // Taken at its word, an empty whole history would drop the entry and its photo. The check
    // fails before anything is bound.
    await expect(images.project([], true, stillCounts)).rejects.toThrow('chat_image_history_superseded');
    expect(disk.names()).toHaveLength(1);
  });

  it('leaves the stored index as it was when it is overtaken while being stored', async () => {
    await send('在吗');
    const stored = disk.texts.get(SCOPE);
    let asked = 0;
    // The check is asked once after loading, once before the index is written and once after. The
    // third answer is no, so the earlier index has to be written back and no photo removed.
    const overtakenLate = () => ++asked < 3;
    await expect(images.project([], true, overtakenLate)).rejects.toThrow('chat_image_history_superseded');
    expect([disk.texts.get(SCOPE), disk.names().length]).toEqual([stored, 1]);
  });
});

describe('a send that comes to nothing', () => {
  it.each<[string, string[], string]>([
    ['without photos', [], 'chat_image_prepare_invalid'],
    ['with ten photos', Array(10).fill(PHOTO), 'chat_image_prepare_invalid'],
    ['with a photo from elsewhere', [PHOTO, 'https://x.cn/a.jpg'], 'chat_image_source_invalid'],
  ])('%s leaves no photo', async (_, sources, code) => {
    await expect(images.stage('看图', sources, [])).rejects.toThrow(code);
    // In the last case the first photo is already copied when the second source is refused, so the
    // rollback has to delete it.
    expect(disk.names()).toEqual([]);
  });

  it('holds up the next one until it is discarded', async () => {
    const ticket = await images.stage('一', [PHOTO], []);
    await expect(images.stage('二', [PHOTO], [])).rejects.toThrow('chat_image_send_in_progress');
    // A copy with equal fields is refused, because tickets are recognised by identity.
    await expect(images.accept({ ...ticket })).rejects.toThrow('chat_image_ticket_foreign');
    await images.discard(ticket);
    expect(disk.names()).toEqual([]);
    await send('二');
  });

  it('is rolled back after a restart, with stray photos but no other file', async () => {
    await images.stage('一', [PHOTO], []);
    // This name has the form of a photo but stands in no entry; notes.txt lacks that form and is
    // therefore left alone.
    disk.photos.set(`${SCOPE}/${'f'.repeat(32)}-0.jpg`, 1);
    disk.photos.set(`${SCOPE}/notes.txt`, 1);
    await start().images.project([], false);
    expect(disk.names()).toEqual(['notes.txt']);
  });
});

describe('a damaged index', () => {
  // Valid on its own, so that each case below breaks just one rule. Any digest of 64 hex digits
  // will do as the fingerprint.
  const entry = (index: number, size = 1) => {
    const ticket = String(index).padStart(32, '0');
    const images = [{ name: `${ticket}-0.jpg`, bytes: size }];
    return { ticket, fingerprint: SCOPE, beforeIds: [], state: 'accepted', messageId: null, savedAt: 1, images };
  };
  const index = (...entries: object[]) => JSON.stringify({ v: 1, entries });
  const entries = (count: number) => Array.from({ length: count }, (_, at) => entry(at));

  // 110 entries are the most that can be read. They also exceed the limit of 100 photos, but that
  // is applied on accepting a send, not on loading, so the text stays the same.
  it.each<[string, string, boolean]>([
    ['whole', index(...entries(110)), true],
    ['no JSON', '{', false],
    ['of another version', '{"v":2,"entries":[]}', false],
    ['with too many entries', index(...entries(111)), false],
    ['with one ticket twice', index(entry(1), entry(1)), false],
    ['with an empty photo', index(entry(1, 0)), false],
    ['with a message id before it is bound', index({ ...entry(1), messageId: 'm1' }), false],
  ])('%s', async (_, text, kept) => {
    await send('在吗');
    disk.texts.set(SCOPE, text);
    ({ images } = start());
    await images.project([], false);
    // A damaged index is replaced by an empty one, a whole one is not rewritten.
    expect(disk.texts.get(SCOPE)).toBe(kept ? text : index());
    // No entry names the photo any more.
    expect(disk.names()).toEqual([]);
  });
});

describe('clearing an account', () => {
  it('is finished by the next start when it was cut short', async () => {
    const { store, images } = start();
    const ticket = await images.stage('一', [PHOTO], []);
    await images.accept(ticket);
    disk.broken.add('removeAll');
    // The marker is written before the photos are deleted, so it is still there when the deletion
    // fails. Signing the account out comes first of all, which is why its access is no longer
    // current.
    await expect(store.clear('a')).rejects.toThrow('removeAll failed');
    expect(images.current()).toBe(false);
    expect(disk.texts.get(SCOPE)).toBe(CLEARED_MARKER);

    disk.broken.clear();
    // The first scope has the wrong form and is skipped; the second still holds the marker, so its
    // clearing is completed.
    await start().store.resumeCleared(['not-a-scope', SCOPE]);
    expect([disk.texts.size, disk.photos.size]).toEqual([0, 0]);
  });

  it('deletes the photos even when storage takes no marker', async () => {
    const { store, images } = start();
    await images.accept(await images.stage('一', [PHOTO], []));
    // The marker only serves to resume a clearing, so failing to write it must not keep the photos
    // on the disk.
    disk.broken.add('write');
    await store.clear('a');
    expect([disk.texts.size, disk.photos.size]).toEqual([0, 0]);
  });
});
