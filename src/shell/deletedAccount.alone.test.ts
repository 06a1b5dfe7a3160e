/*
 * Checks that deleting an account leaves nothing of it on the device, even if the app dies part
 * way through. Storage is an in-memory IndexedDB whose put and delete throw once a budget of
 * changes is spent. Each round fills the device for two accounts, deletes the second under a
 * budget one larger than before, then starts the app again and compares what is stored with what
 * the first account had left.
 */
import { IDBFactory, IDBObjectStore } from 'fake-indexeddb';
import 'fake-indexeddb/auto';
import { expect, it, vi } from 'vitest';
import type { AccountData } from '@/core/account';

/** How many changes the device still takes before the app dies. */
let changesLeft = Number.POSITIVE_INFINITY;
// The wrapper sits on the prototype, so it also covers the fresh IDBFactory of each round. With a
// budget of 3, three puts or deletes go through and the fourth throws before it touches the store.
for (const name of ['put', 'delete'] as const) {
  const change = IDBObjectStore.prototype[name] as (...input: unknown[]) => unknown;
  IDBObjectStore.prototype[name] = function (this: unknown, ...input: unknown[]) {
    if (changesLeft <= 0) throw new Error('The app is dead');
    changesLeft -= 1;
    return change.apply(this, input);
  } as never;
}

/** The app as it is after a start: nothing is left but what the device has stored. */
async function startApp() {
  // Without the reset the imports below would return the modules of the previous start, with their
  // state still in memory.
  vi.resetModules();
  // A restarted app may write again, or it could not finish a deletion that was cut short.
  changesLeft = Number.POSITIVE_INFINITY;
  const [{ api }, { createDeviceSession }, stores, { files, prepareFiles }, { keyValue }] = await Promise.all([
    import('@/api'),
    import('@/session/deviceSession'),
    import('./accountData'),
    import('@/native/files'),
    import('@/native/keyValue'),
  ]);
  const accountData: AccountData[] = Object.values(stores);
  await prepareFiles();
  const answer = (id: string) => ({ token: `token of ${id}`, user: { id, displayName: id } });
  vi.spyOn(api, 'login').mockImplementation(async (id) => answer(id) as never);
  vi.spyOn(api, 'getMe').mockImplementation(async (token) => answer(token.slice('token of '.length)).user as never);
  const session = createDeviceSession(accountData);
  await session.restore();
  const operations = () => session.operations(session.state.get().token);
  return { session, operations, accountData, files, keyValue };
}

type App = Awaited<ReturnType<typeof startApp>>;

/** Signs in and leaves something in every store that an account has. */
async function live(id: string, { operations, accountData, files, keyValue }: App) {
  await operations().login(id, 'quiet-pond');
  const { accessChatSentImages } = await import('@/chat/sentImages');
  const { footprintShareAccountDirectory } = await import('@/footprint/shareCache');
  const { writeScreenSnapshot } = await import('@/cache/screenSnapshots');
  await files.write('file:///cache/picked.jpg', 'jpg');
  const photos = accessChatSentImages(id);
  await photos.accept(await photos.stage('hello', ['file:///cache/picked.jpg'], []));
  await files.delete('file:///cache/picked.jpg');
  await files.write(`${footprintShareAccountDirectory(id)}/1.png`, 'png');
  await writeScreenSnapshot(id, 'chat-history', 1, 'hello');
  const { practiceAnswerOutboxKey } = await import('@/exam/practiceAnswerOutbox');
  await keyValue.set(practiceAnswerOutboxKey(id), id);
  await files.write('file:///cache/norvane-my-data-export.json', id);
  for (const key of accountData.flatMap(({ keys }) => keys?.(id) ?? [])) await keyValue.set(key, id);
}

/**
 * Looks two levels deep under the account roots, so an empty account folder adds nothing to the
 * list.
 */
const leftOnDevice = async ({ files, keyValue }: App) => [
  ...(await keyValue.keys()),
  ...['file:///document/chat-sent-images-v1', 'file:///cache/Footprints/PrivateImageCache']
    .flatMap((root) => files.list(root))
    .flatMap((folder) => files.list(folder.uri))
    .concat(files.list('file:///cache').filter(({ isDirectory }) => !isDirectory))
    .map(({ uri }) => uri),
];

it('a deleted account leaves nothing on the device, whenever the app dies', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  // Ends with the first deletion that has budget to spare. If a deletion takes 7 changes, round 7
  // finishes at 0 and still counts as dead, and round 8 ends the loop with 1 left.
  for (let changes = 1, survived = false; !survived; changes++) {
    vi.stubGlobal('indexedDB', new IDBFactory());
    const app = await startApp();
    await live('zhou', app);
    await app.operations().logout();
    // What an ordinary logout keeps for the first account is the yardstick: the deletion must not
    // take that away either.
    const ofOthers = await leftOnDevice(app);
    await live('lin', app);
    await app.keyValue.set('zounpet.savedEmail', 'lin@example.com');
    expect((await leftOnDevice(app)).length).toBeGreaterThan(ofOthers.length + 5);

    changesLeft = changes;
    await app
      .operations()
      .logout({ accountDeleted: true })
      .catch(() => undefined);
    survived = changesLeft > 0;
    if (survived) expect(await leftOnDevice(app)).toEqual(ofOthers);

    const next = await startApp();
    expect(next.session.state.get()).toMatchObject({ token: null, loading: false });
    expect(await leftOnDevice(next)).toEqual(ofOthers);
  }
}, 180_000);
