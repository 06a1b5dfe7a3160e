/*
 * Runs whole downloads against a small local server and looks at what ends up in the file store,
 * then checks hashing, scanning and file naming on the same store. The name of the art decides how
 * the server misbehaves, and fetchArt gathers the result, the waits and the files left behind. The
 * fake IndexedDB is imported first, so that it is in place before the other modules load.
 */
import 'fake-indexeddb/auto';
import { createHash } from 'node:crypto';
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { files, prepareFiles } from '@/native/files';
import { createAssetFiles } from './assetFiles';
import { assetDownloadUrl } from './assetHosts';
import { downloadRemoteAsset } from './downloadRemoteAsset';
import { REMOTE_ASSET_MAX_BYTES } from './manifest';
import { parseRemoteAssetFileName, remoteAssetRelativePath, remoteAssetStagingPath } from './paths';
import { artEntry, startArtServer } from './testArt';

let server: Awaited<ReturnType<typeof startArtServer>>;
beforeAll(async () => {
  // Faults tied to a count of 1 strike the first request only, so the second attempt gets the
  // whole file.
  server = await startArtServer((path, count, response) => {
    const text = path.slice(1).replace('.webp', '');
    // Each fault reaches a different check: "short" lacks one character and fails on size, while
    // "altered" keeps its length in capitals and fails only on the digest. "slow" never ends its
    // response, so only a cancel can finish it.
    if (path.includes('missing')) response.writeHead(404).end();
    else if (path.includes('busy')) response.writeHead(503).end();
    else if (path.includes('slow')) response.writeHead(200).write('…');
    else if (path.includes('empty')) response.end();
    else if (path.includes('huge')) response.end(Buffer.alloc(REMOTE_ASSET_MAX_BYTES + 1));
    else if (path.includes('short') && count === 1) response.end(text.slice(1));
    else if (path.includes('altered') && count === 1) response.end(text.toUpperCase());
    else if (path.includes('broken') && count === 1) {
      // Announces the full length, sends one character less and then cuts the connection.
      response.writeHead(200, { 'content-length': text.length }).write(text.slice(1), () => response.destroy());
    } else response.end(text);
  });
  await prepareFiles();
});
afterAll(() => server.close());
// Leftovers would spoil the tests that expect no file, and the scan that expects exactly three.
beforeEach(() => files.delete('file:///document/RemoteAssets'));

const art = createAssetFiles({
  files,
  sha256: async (bytes) => createHash('sha256').update(bytes).digest(),
  // Entries carry addresses under the local art host; this turns them into addresses of the test
  // server.
  addressOf: (url) => assetDownloadUrl(url, server.url),
});

async function fetchArt(name: string, signal = { aborted: false }) {
  // The clock notes each wait instead of sleeping, so retries follow at once and their delays can
  // be compared.
  const waits: number[] = [];
  const entry = artEntry(`receipt-scenes/${name}`);
  // No cached record is passed, so every call really downloads, even if a file is already in
  // place.
  const result = await downloadRemoteAsset(
    { entry, intent: 'interactive', network: 'unknown', signal },
    { ...art, clock: { sleep: async (ms) => void waits.push(ms) } },
  );
  const path = remoteAssetRelativePath(entry);
  const staged = files.exists(art.documentUri(remoteAssetStagingPath(entry)));
  return { result, waits, staged, text: art.exists(path) ? await files.readText(art.documentUri(path)) : null };
}

// One failed attempt costs one wait of 1000 ms; a good file costs none.
it.each([
  ['good', []],
  ['short', [1000]],
  ['altered', [1000]],
  ['broken', [1000]],
])('installs a %s file once it is whole', async (name, waits) => {
  const done = await fetchArt(name);
  expect(done).toMatchObject({ result: { status: 'installed' }, waits, staged: false, text: `receipt-scenes/${name}` });
});

// A 404 and a file over the size limit end at the first attempt, because trying again cannot help.
// A 503 and an empty answer are tried three times and then reported as network trouble.
it.each([
  ['missing', 'fatal', 1],
  ['busy', 'network', 3],
  ['empty', 'network', 3],
  ['huge', 'storage', 1],
])('gives up a %s file and leaves nothing behind', async (name, reason, attempts) => {
  const done = await fetchArt(name);
  expect(done).toMatchObject({ result: { status: 'failed', reason, attempts }, staged: false, text: null });
});

it('ends a transfer soon after it was called off', async () => {
  const signal = { aborted: false };
  const done = fetchArt('slow', signal);
  // Cancelling before the request is out would end the download before its first attempt and never
  // touch a running transfer.
  await vi.waitFor(() => expect(server.asked.has('/receipt-scenes/slow.webp')).toBe(true));
  signal.aborted = true;
  expect(await done).toMatchObject({ result: { status: 'cancelled' }, staged: false, text: null });
});

it('replaces a file that a power loss has emptied', async () => {
  const path = remoteAssetRelativePath(artEntry('receipt-scenes/good'));
  // An empty file lies where the good one belongs, so installing has to replace it.
  await files.write(art.documentUri(path), '');
  expect((await fetchArt('good')).text).toBe('receipt-scenes/good');
});

it('works out the digest itself where the platform has none', async () => {
  const bytes = new Uint8Array(70_000).fill(7);
  // This digest function always fails, so a right answer can only come from the fallback.
  const own = createAssetFiles({ files, sha256: () => Promise.reject(new Error('none')), addressOf: String });
  await files.write(art.documentUri('files/a.webp'), bytes);
  expect(await own.hash('files/a.webp')).toBe(createHash('sha256').update(bytes).digest('hex'));
  // The second argument is one byte below the real size, and the answer is null, as it is for a
  // file that does not exist.
  expect(await own.hash('files/a.webp', 69_999)).toBeNull();
  expect(await own.hash('files/missing.webp')).toBeNull();
});

it('finds installed files again and marks those that nothing names any more', async () => {
  const [rain, snow] = [artEntry('receipt-scenes/rain'), artEntry('receipt-scenes/snow')];
  for (const entry of [rain, snow]) await files.write(art.documentUri(remoteAssetRelativePath(entry)), 'x');
  // A name that does not fit the pattern is still listed, under its path and without a group, so
  // that its bytes are counted and it can be removed.
  await files.write(art.documentUri('files/Stray File.tmp'), 'stray');

  // Only rain has a current digest prefix; snow is intact on disk but named by nothing, hence not
  // current.
  const known = { currentShaPrefixes: new Map([[rain.assetKey, rain.sha256.slice(0, 16)]]), lastUsedAtMs: new Map() };
  // Sorted by size and then key, so the order in which the folder is read does not matter.
  const found = art.scanCache(known).sort((a, b) => a.bytes - b.bytes || (a.assetKey < b.assetKey ? -1 : 1));
  expect(found.map(({ assetKey, groupId, current }) => [assetKey, groupId, current])).toEqual([
    [rain.assetKey, 'receipt-scenes', true],
    [snow.assetKey, 'receipt-scenes', false],
    ['files/Stray File.tmp', '', false],
  ]);
});

it('makes one safe file name of each key', () => {
  // 64 hex digits in capitals: the path lowers them and keeps the first 16.
  const digest = 'AB'.repeat(32);
  const path = (assetKey: string, ext = '.WEBP', sha256 = digest) => remoteAssetRelativePath({ assetKey, ext, sha256 });
  const installed = 'files/character-skins-alternate/s/idle-abababababababab.webp';
  expect(path(' Character-Skins-Alternate/S/Idle ')).toBe(installed);
  expect(remoteAssetStagingPath({ assetKey: 'one', ext: 'png', sha256: digest })).toBe(
    'staging/one-abababababababab.png.part',
  );
  // Backslashes as separators are read as well.
  expect(parseRemoteAssetFileName(installed.replaceAll('/', '\\'))).toEqual({
    assetKey: 'character-skins-alternate/s/idle',
    shaPrefix: 'abababababababab',
    ext: 'webp',
  });
  // In turn: the wrong folder, too short a digest prefix, an extension that is not supported, and
  // below, too many levels.
  const unreadable = ['staging/a-abababababababab.webp', 'files/a-ababababababab.webp', 'files/a-abababababababab.jpg'];
  for (const name of [...unreadable, 'files/1/2/3/4/a-abababababababab.webp']) {
    expect(parseRemoteAssetFileName(name)).toBeNull();
  }

  const refusals: [string, () => string][] = [
    ['素材标识为空', () => path(' ')],
    ['素材标识不能含反斜杠', () => path('a\\b')],
    ['素材标识不能是绝对路径', () => path('/a')],
    ['素材标识层级过深', () => path('a/b/c/d/e')],
    ['素材标识里有非法路径片段：(空)', () => path('a//b')],
    ['素材标识里有非法路径片段：..', () => path('../x')],
    ['sha256 不是 64 位小写 hex', () => path('a', 'png', 'ab')],
    ['不支持的扩展名：jpg', () => path('a', 'jpg')],
  ];
  for (const [message, make] of refusals) expect(make).toThrow(message);
});
