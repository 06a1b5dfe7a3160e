/*
 * Runs the manager, downloader, storage and transport together against a local server, with
 * fake-indexeddb in place of the browser's database. Words in an entry's path choose how the
 * server behaves, and the ranges it was asked for and the pauses of the downloader are recorded
 * for comparison. The files are cleared before each test, so a second startApp within a test finds
 * what the first one left, as after a restart. The later tests call the functions for manifests,
 * plans, progress and error messages directly.
 */
import 'fake-indexeddb/auto';
import { createHash } from 'node:crypto';
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import { assetDownloadUrl, LOCAL_ART_HOST } from '@/assetDelivery/assetHosts';
import { startArtServer } from '@/assetDelivery/testArt';
import { files, prepareFiles } from '@/native/files';
import type { MipoOfflineTts } from '@/native/speech.types';
import {
  computeVoicePackProgress,
  formatVoicePackEta,
  httpStatusFromError,
  isVoicePackAbortError,
  planVoicePackDownload,
} from './downloadPolicy';
import { parseVoicePackManifest, type VoicePackManifestEntry } from './manifest';
import { OfflineVoicePackManager } from './OfflineVoicePackManager';
import { auditVoicePackLicenses, pickVoicePackForLanguages, requiredVoicePackFiles } from './presets';
import { createVoicePackStorage, voicePackPartialFile } from './storage';
import { createVoicePackTransport } from './transport';
import { VoicePackDownloader } from './VoicePackDownloader';

const PACK = 'zh-en-melo';
const ROOT = 'file:///document/Speech';

/** An archive as the engine below unpacks it: the names of its files, and then so much more that it comes in pieces. */
const archiveOf = (names: string[]) => Buffer.from(`${JSON.stringify(names)}\n`.padEnd(100_000, 'x'));
const whole = archiveOf(requiredVoicePackFiles(PACK));
/**
 * Lacks `tokens.txt` and `date.fst`, the two names that the failure message is expected to give.
 */
const incomplete = archiveOf(['model.onnx', 'lexicon.txt', 'number.fst', 'phone.fst']);
/**
 * As long as `whole` and with the same first line, but with other bytes from 50,000 on. It would
 * even unpack, so only the hash gives it away.
 */
const altered = Buffer.from(whole).fill('y', 50_000);

const engine = {
  async unpackArchive(archive: string, folder: string) {
    const names: string[] = JSON.parse((await files.readText(archive)).split('\n')[0]);
    // Each file gets its own name as content, because an empty one would count as missing.
    for (const name of names) await files.write(`${folder}/${name}`, name);
    return { ok: true };
  },
} as MipoOfflineTts;

/**
 * Size and hash are those of the archive passed in, whatever the server then sends. `files` may
 * name a single file here, since completeness is judged by requiredVoicePackFiles and not by the
 * entry.
 */
const entryOf = (path: string, archive = whole): VoicePackManifestEntry => ({
  packId: PACK,
  version: '1.0',
  url: `https://${LOCAL_ART_HOST}/${path}`,
  totalBytes: archive.length,
  sha256: createHash('sha256').update(archive).digest('hex'),
  files: ['model.onnx'],
});

let server: Awaited<ReturnType<typeof startArtServer>>;
/**
 * The Range header of each request since the test began; undefined stands for a request from the
 * start.
 */
let ranges: (string | undefined)[] = [];
beforeAll(async () => {
  server = await startArtServer((path, count, response, request) => {
    const range = request.headers.range;
    ranges.push(range);
    const archive = path.includes('incomplete') ? incomplete : whole;
    // `bytes=40000-` gives 40000. A `stubborn` path ignores the header and begins at 0 again.
    const start = range && !path.includes('stubborn') ? Number(/\d+/.exec(range)?.[0]) : 0;
    // The first match decides. `short` ends its answer properly after 40,000 bytes, so only the
    // size shows that something is lacking. `slow` sends ten bytes and leaves the answer open,
    // which gives a test time to cancel.
    if (path.includes('refused')) response.writeHead(404).end();
    else if (path.includes('full')) response.writeHead(503).end();
    else if (path.includes('altered') && (count === 1 || path.includes('always'))) response.end(altered);
    else if (path.includes('short') && count === 1) response.end(archive.subarray(0, 40_000));
    else if (path.includes('slow')) response.writeHead(200).write(archive.subarray(0, 10));
    else response.writeHead(start > 0 ? 206 : 200).end(archive.subarray(start));
  });
  await prepareFiles();
});
afterAll(() => server.close());
beforeEach(async () => {
  ranges = [];
  await files.delete(ROOT);
});

/** The app after a start, with a server that offers these packs. */
function startApp(entries: unknown[]) {
  const waits: number[] = [];
  const storage = createVoicePackStorage(engine);
  const transport = createVoicePackTransport({ addressOf: (url) => assetDownloadUrl(url, server.url) });
  // Notes the pause and returns at once, so that retries cost the tests no time.
  const sleep = async (ms: number) => void waits.push(ms);
  const manager = new OfflineVoicePackManager({
    downloader: new VoicePackDownloader({ storage, transport, sleep, now: Date.now }),
    installation: storage,
    fetchManifest: async () => ({ entries }),
    // An unknown network is enough for planNetworkGate to ask for confirmation, which a later test
    // expects.
    probeNetwork: async () => 'unknown',
    now: Date.now,
  });
  return { manager, storage, waits };
}

/**
 * Gives bare names without their folders, which is enough to compare what lies on the device.
 */
const filesBelow = (folder: string): string[] =>
  files.list(folder).flatMap(({ name, uri, isDirectory }) => (isDirectory ? filesBelow(uri) : [name]));

// The columns are the path, the ranges asked for and the pauses in milliseconds. A short answer is
// continued without a pause. After a wrong hash the archive is fetched from the start again,
// following a pause of 1000.
it.each([
  ['good', [undefined], []],
  // Goes on where the first answer ended.
  ['short', [undefined, 'bytes=40000-'], []],
  // The server sends all of it again.
  ['short-stubborn', [undefined, 'bytes=40000-'], []],
  ['altered-once', [undefined, undefined], [1000]],
])('installs a pack whose archive comes %s, once it is whole', async (path, asked, pauses) => {
  const { manager, waits } = startApp([entryOf(path)]);
  const phases = new Set<unknown>();
  // The set keeps the order of first appearance and drops repeats, so `altered-once`, which is
  // verified twice, shows the same three phases as the others.
  manager.subscribe(({ phase }) => phase && phases.add(phase));
  expect(await manager.startDownload(PACK)).toEqual({
    ok: true,
    packId: PACK,
    version: '1.0',
    alreadyInstalled: false,
  });
  expect([ranges, waits]).toEqual([asked, pauses]);
  expect([...phases]).toEqual(['downloading', 'verifying', 'installing']);
  // The archive and its state must be gone as well, so the whole speech folder is listed.
  expect(filesBelow(ROOT).sort()).toEqual([...requiredVoicePackFiles(PACK), 'voice-pack.json'].sort());

  // After the next start it is found again, and gone once it was removed.
  const { manager: later } = startApp([entryOf(path)]);
  expect((await later.refresh()).state).toEqual({ status: 'installed', packId: PACK, version: '1.0' });
  expect(await later.startDownload(PACK)).toMatchObject({ ok: true, alreadyInstalled: true });
  // The receipt is still there, which shows that it alone does not make a pack installed.
  await files.delete(`${later.modelDirPath(PACK)}/tokens.txt`);
  expect((await later.refresh()).state).toEqual({ status: 'corrupt', packId: PACK });
  await later.remove(PACK);
  expect([later.getPackState().status, filesBelow(ROOT)]).toEqual(['absent', []]);
});

// The columns are the path, the archive that the entry describes, the reason, the attempts and a
// part of the message. A 404 ends it after one attempt, a wrong hash after two and a 503 after
// five, while a failure during installation reports 0.
it.each([
  ['refused', whole, 'fatal', 1, '404'],
  ['altered-always', whole, 'integrity', 2, '校验没通过'],
  ['incomplete', incomplete, 'fatal', 0, '语音包缺少文件：tokens.txt、date.fst，'],
  ['full', whole, 'network', 5, '503'],
])(
  'installs nothing of a pack whose archive is %s, and leaves nothing',
  async (path, archive, reason, attempts, why) => {
    // For `incomplete` the entry carries the hash of that very archive, so it passes verification
    // and fails only when it is unpacked.
    const { manager } = startApp([entryOf(path, archive)]);
    const result = await manager.startDownload(PACK);
    expect(result).toMatchObject({ ok: false, reason, attempts });
    const { state, failure, phase } = manager.getSnapshot();
    expect([state.status, failure?.reason, phase]).toEqual(['absent', reason, null]);
    expect(failure?.message).toContain(why);
    expect(filesBelow(ROOT)).toEqual([]);
    manager.dismissFailure();
    expect(manager.getSnapshot().failure).toBeNull();
  },
);

it('keeps what was there when a download is called off, and goes on from it', async () => {
  const { manager, storage } = startApp([entryOf('slow')]);
  const entry = entryOf('slow');
  await files.write(voicePackPartialFile(PACK), whole.subarray(0, 30_000));
  // The version has to match the entry's, or the plan would be to restart and not to resume.
  await storage.writeState({ ...entry, receivedBytes: 30_000, attempts: 0, updatedAt: 1 });
  const running = manager.startDownload(PACK);
  // Waits until the request has reached the server, so that the calls below meet a download that
  // is really running.
  await expect.poll(() => ranges).toEqual(['bytes=30000-']);
  expect(await manager.startDownload(PACK)).toMatchObject({ ok: false, message: '这个语音包已经在下载了。' });
  manager.cancel(PACK);
  expect(await running).toMatchObject({ ok: false, reason: 'cancelled' });
  expect(manager.getSnapshot()).toMatchObject({ state: { status: 'absent' }, failure: null });
  // The few bytes from `slow` went into the chunk and were dropped with it, so the archive is as
  // long as before.
  expect(files.size(voicePackPartialFile(PACK))).toBe(30_000);

  // The address differs from the one in the stored state, yet the download goes on from 30,000:
  // version and content are the same.
  const { manager: later } = startApp([entryOf('good')]);
  const gate = await later.planNetworkGate(PACK, false);
  // The size is that of the preset, 159,556,001 / 1,048,576 or about 152, and not the 100,000
  // bytes of the archive used here.
  expect(gate).toMatchObject({ action: 'confirm_metered', message: expect.stringContaining('152MB') });
  expect(await later.startDownload(PACK)).toMatchObject({ ok: true });
  expect(ranges.at(-1)).toBe('bytes=30000-');
});

it('tells a shelf that is still empty from a server that does not answer', async () => {
  const { manager } = startApp([]);
  // An empty list of entries is a valid answer and makes the catalog `empty`, whereas null is no
  // manifest at all.
  expect(await manager.startDownload(PACK)).toMatchObject({ message: expect.stringContaining('还没有可以下载') });
  expect(manager.catalogStatus()).toBe('empty');
  expect(parseVoicePackManifest(null)).toMatchObject({ ok: false, reason: 'malformed' });
});

it('takes only packs that the app knows, from hosts that it trusts', () => {
  const good = entryOf('a');
  // Each change spoils one field of an otherwise good entry. The limit for the size is 600 MiB, or
  // 629,145,600 bytes, and one byte more is refused.
  const bad = [
    { packId: 'other' },
    { version: ' ' },
    { url: 'https://elsewhere.example/a' },
    { url: `${good.url}?x=1` },
    { totalBytes: 0 },
    { totalBytes: 629_145_601 },
    { totalBytes: '100' },
    { sha256: good.sha256.slice(1) },
    { files: ['model.onnx', '../../token'] },
    { files: [] },
  ].map((change) => ({ ...good, ...change }));
  // Of the two good entries, which differ only in the case of the hash, one may remain, with its
  // hash in lower case. The other adds an issue to the ten bad ones, which makes eleven.
  const reading = parseVoicePackManifest({ entries: [...bad, { ...good, sha256: good.sha256.toUpperCase() }, good] });
  expect(reading).toMatchObject({ ok: true, manifest: { entries: [good] } });
  expect(reading.issues).toHaveLength(bad.length + 1);
  // Both packs speak Chinese, so the smaller download wins, 31,559,701 bytes against 159,556,001.
  // English, on the next line, leaves only the larger one.
  expect(pickVoicePackForLanguages([])?.packId).toBe('zh-lite-aishell3');
  expect(pickVoicePackForLanguages(['zh-CN', 'en-US'])?.packId).toBe(PACK);
  expect(pickVoicePackForLanguages(['fr'])).toBeUndefined();
  expect(auditVoicePackLicenses()).toEqual([]);
});

it('plans by what lies on the device', () => {
  const entry = entryOf('a');
  const state = { ...entry, receivedBytes: 0, attempts: 0, updatedAt: 0 };
  const plan = (partialBytes: number, known: typeof state | null = state) =>
    planVoicePackDownload({ entry, state: known, partialBytes });
  expect([plan(0, null), plan(0)]).toEqual(Array(2).fill({ action: 'start', rangeStart: 0 }));
  // Bytes without a state cannot be assigned to any version, so they are not continued.
  expect(plan(9, null)).toEqual({ action: 'restart', reason: 'orphan_partial' });
  expect(plan(9, { ...state, version: '2' })).toEqual({ action: 'restart', reason: 'content_changed' });
  // A range counts whole bytes, so half a byte is cut off.
  expect(plan(9.5)).toEqual({ action: 'resume', rangeStart: 9 });
  expect(plan(entry.totalBytes)).toEqual({ action: 'verify' });
  expect(plan(entry.totalBytes + 1)).toEqual({ action: 'restart', reason: 'partial_overflow' });
});

it('says how far it is and how long it takes', () => {
  // Half of 20 MiB in 2 seconds is 5,242,880 bytes a second, which leaves 2 seconds for the other
  // half. After only 1.4 seconds no estimate is given yet.
  const half = { receivedBytes: 10_485_760, totalBytes: 20_971_520, startedAtMs: 0 };
  const seen = { percent: 50, receivedLabel: '10MB', totalLabel: '20MB' };
  expect(computeVoicePackProgress({ ...half, nowMs: 2000 })).toEqual({
    ...seen,
    etaLabel: '还剩约 2 秒',
    bytesPerSecond: 5_242_880,
  });
  expect(computeVoicePackProgress({ ...half, nowMs: 1400 })).toMatchObject({ ...seen, etaLabel: null });
  // 0.2 seconds still reads as one second. 90 seconds are 1.5 minutes and become 2, and 3570 are
  // 59.5 minutes, which become 60 and are told as an hour.
  expect([0.2, 59, 90, 3570].map(formatVoicePackEta)).toEqual([
    '还剩约 1 秒',
    '还剩约 59 秒',
    '还剩约 2 分钟',
    '还剩约 1 小时',
  ]);
});

it('reads what platforms say of a broken transfer', () => {
  // A bare number is not enough: `error 500` gives null, because nothing in it marks the number as
  // a status.
  const messages = ['HTTP 404', 'Request failed with status code 503', 'code=416', 'error 500', ''];
  expect(messages.map((message) => httpStatusFromError(new Error(message)))).toEqual([404, 503, 416, null, null]);
  expect(['Aborted by user', 'aborting', 'laborious'].map((text) => isVoicePackAbortError(new Error(text)))).toEqual([
    true,
    true,
    false,
  ]);
});
