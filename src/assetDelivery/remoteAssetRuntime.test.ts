/*
 * Drives the real runtime through fake ports and checks what it serves, downloads, keeps and gives
 * up on. The disk is a map from path to content, the clock moves only when a test moves it, and
 * the manifest loader fails until a test sets the published entries. A transfer stays open until
 * the test ends it, which makes overtaking, interruption and a manifest change in mid-download
 * repeatable. A typical test publishes a manifest, asks for keys, looks at the open downloads,
 * ends some of them and then checks addresses or disk content.
 */
import { describe, expect, it, vi } from 'vitest';
import { sha256Hex } from '@/core/sha256';
import type { RemoteAssetTransportResult } from './downloadRemoteAsset';
import type { RemoteAssetManifestEntry } from './manifest';
import { parseRemoteAssetFileName, remoteAssetRelativePath, remoteAssetStagingPath } from './paths';
import { RemoteAssetRuntime } from './remoteAssetRuntime';
import { artEntry } from './testArt';

type Download = { key: string; stagingPath: string; signal?: { aborted: boolean }; end(as?: 'good' | 404): void };

/** A runtime over a disk in memory, whose downloads end when the test says so. */
function openRuntime({ stored }: { stored?: RemoteAssetManifestEntry[] } = {}) {
  const disk = new Map<string, string>();
  const downloads: Download[] = [];
  // `now` reads `at` on each call, so a test can move time by assigning to it. Sleeping returns at
  // once, so waits between attempts take no real time.
  const clock = { at: 100_000, now: () => clock.at, sleep: async () => {} };
  const published: { entries: RemoteAssetManifestEntry[] | null } = { entries: null };
  const loader = vi.fn(async () => {
    if (!published.entries) throw new Error('offline');
    return { entries: published.entries };
  });

  const runtime = new RemoteAssetRuntime({
    clock,
    transport: {
      download: ({ url, stagingPath, signal }) =>
        new Promise<RemoteAssetTransportResult>((resolve) => {
          // Strips the host and the extension, which leaves the asset key.
          const key = url.replace(/^https:\/\/[^/]+\/|\.webp$/gu, '');
          // The body of a file is its own key, fixed when the transfer starts. A manifest
          // published later therefore does not change what an open download delivers.
          const content = published.entries?.find(({ assetKey }) => assetKey === key)?.assetKey ?? '';
          downloads.push({
            key,
            stagingPath,
            signal,
            end(as = 'good') {
              // The 404 is checked before the cancel flag, so it is reported for an interrupted
              // transfer too. Otherwise an interrupted transfer fails as a network error and
              // writes nothing to staging.
              if (as === 404) resolve({ ok: false, kind: 'http', httpStatus: 404 });
              else if (signal?.aborted) resolve({ ok: false, kind: 'network' });
              else {
                disk.set(stagingPath, content);
                resolve({ ok: true, bytes: content.length, sha256: sha256Hex(content) });
              }
            },
          });
        }),
    },
    storage: {
      async install({ stagingPath, relativePath }) {
        disk.set(relativePath, disk.get(stagingPath) ?? '');
        disk.delete(stagingPath);
      },
      discardStaging: async (path) => void disk.delete(path),
      removeInstalled: async (path) => void disk.delete(path),
    },
    documentUri: (path) => `file:///${path}`,
    // An empty string counts as no file, in keeping with the port's demand for at least one byte.
    exists: (path) => !!disk.get(path),
    scanCache: ({ currentShaPrefixes, lastUsedAtMs }) =>
      [...disk].map(([relativePath, content]) => {
        // A name that cannot be parsed is listed under its own path, so stray files still count in
        // the scan.
        const { assetKey = relativePath, shaPrefix } = parseRemoteAssetFileName(relativePath) ?? {};
        return {
          assetKey,
          groupId: assetKey.split('/')[0],
          relativePath,
          bytes: content.length,
          lastUsedAtMs: lastUsedAtMs.get(assetKey) ?? 0,
          current: currentShaPrefixes.get(assetKey) === shaPrefix,
        };
      }),
    purgeStaging() {},
    manifestStore: {
      load: async () => (stored ? { version: 1, revision: 1, fetchedAt: 5, entries: stored } : null),
      save: async () => {},
    },
    verifyInstalled: async (entry, path) => sha256Hex(disk.get(path) ?? '') === entry.sha256,
  });
  // Has to come before the first question, because the runtime ignores a new loader once it has
  // booted.
  runtime.setManifestLoader(loader);

  // Boots first and lets that round end, so that on a fresh runtime the entries arrive with a
  // later refresh and not with the boot. On a booted runtime it is simply the next manifest.
  const publish = async (...entries: RemoteAssetManifestEntry[]) => {
    runtime.boot();
    await settled();
    published.entries = entries;
    await runtime.refreshManifest();
    await settled();
  };
  // Lists keys in the order their transfers started, without those that ended or were interrupted.
  const open = () => downloads.filter((download) => running(download)).map(({ key }) => key);
  const ended = new Set<Download>();
  const running = (download: Download) => !ended.has(download) && !download.signal?.aborted;
  const end = async (key: string, as?: 'good' | 404) => {
    // Interrupted transfers are found as well, since a test must be able to end them. With two
    // transfers for one key, the older unfinished one is taken.
    const download = downloads.find((one) => one.key === key && !ended.has(one));
    if (!download) throw new Error(`${key} is not being downloaded`);
    ended.add(download);
    download.end(as);
    await settled();
  };
  return { runtime, disk, downloads, clock, published, loader, publish, open, end };
}

/**
 * A timer fires only after the pending promise callbacks, and those they queue in turn, have run.
 * One wait is therefore enough for a chain of awaits over the fakes.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve, 0));
const scene = (name: string) => artEntry(`receipt-scenes/${name}`);
const keyOf = (name: string) => `receipt-scenes/${name}`;

describe('manifest rounds', () => {
  it('keeps early questions for the first manifest, and lets the rest go', async () => {
    const { runtime, published, loader, open, end } = openRuntime();
    published.entries = [scene('rain')];
    const rain = runtime.ensure(keyOf('rain'));
    const unknown = runtime.ensure(keyOf('unknown'));
    // Until the first round has ended, a missing key is an open question and not a failure.
    expect(runtime.hasGivenUp(keyOf('unknown'))).toBe(false);
    expect(await unknown).toBeNull();
    // Both questions were answered by the one round that booting started.
    expect(loader).toHaveBeenCalledOnce();

    expect(open()).toEqual([keyOf('rain')]);
    await end(keyOf('rain'));
    expect(await rain).toMatch(/^file:\/\/\/files\/receipt-scenes\/rain-[0-9a-f]{16}\.webp$/u);
  });

  it('asks again for a manifest it never had, at most every ten seconds', async () => {
    const { runtime, clock, published, loader, open } = openRuntime();
    runtime.request(keyOf('rain'), 'interactive');
    await settled();
    expect(runtime.hasGivenUp(keyOf('rain'))).toBe(true);

    published.entries = [scene('rain')];
    // The failed round took place at 100,000, so this is one millisecond short of the pause. The
    // request gives up again without calling the loader, and one more millisecond allows the
    // second call.
    clock.at += 9_999;
    runtime.request(keyOf('rain'), 'interactive');
    await settled();
    expect(loader).toHaveBeenCalledOnce();

    clock.at += 1;
    runtime.request(keyOf('rain'), 'interactive');
    await settled();
    expect(loader).toHaveBeenCalledTimes(2);
    expect(open()).toEqual([keyOf('rain')]);
  });

  it('lives on the manifest of the last run until the server brings a new one', async () => {
    const { runtime, published, loader, publish, clock, open } = openRuntime({ stored: [scene('rain')] });
    runtime.request(keyOf('rain'), 'interactive');
    await settled();
    expect(open()).toEqual([keyOf('rain')]);

    // Far more than ten seconds pass, yet the unlisted key does not trigger a refresh: with a
    // manifest in hand, the runtime gives up within the request itself.
    clock.at += 60_000;
    published.entries = [scene('snow')];
    runtime.request(keyOf('snow'), 'interactive');
    expect(runtime.hasGivenUp(keyOf('snow'))).toBe(true);
    expect(loader).toHaveBeenCalledOnce();

    await publish(scene('snow'));
    // The key stayed on the waiting list when it was given up, so the new manifest starts its
    // download without another request.
    expect(open()).toContain(keyOf('snow'));
  });
});

describe('files on disk', () => {
  it('serves a file of an earlier run only after reading it, and replaces an altered one', async () => {
    const { runtime, disk, publish, open } = openRuntime();
    disk.set(remoteAssetRelativePath(scene('rain')), keyOf('rain'));
    disk.set(remoteAssetRelativePath(scene('snow')), 'altered');
    await publish(scene('rain'), scene('snow'));
    // Subscribes after publishing, so the calls counted here come from the check of the files and
    // not from the manifest round.
    const told = vi.fn();
    runtime.subscribe(keyOf('rain'), told);
    // Both answers are null because nothing has been read yet, but asking is what starts the
    // check.
    expect([runtime.cachedUri(keyOf('rain')), runtime.cachedUri(keyOf('snow'))]).toEqual([null, null]);
    await settled();
    expect(told).toHaveBeenCalled();
    expect(runtime.cachedUri(keyOf('rain'))).not.toBeNull();
    expect(open()).toEqual([keyOf('snow')]);
    // The altered file is discarded before its replacement is queued.
    expect(disk.has(remoteAssetRelativePath(scene('snow')))).toBe(false);
  });

  it('never serves what the manifest has replaced meanwhile', async () => {
    const { runtime, publish, open, end } = openRuntime();
    await publish(scene('rain'));
    runtime.request(keyOf('rain'), 'interactive');
    // The key is still downloading, so the new manifest starts no second transfer yet.
    await publish(artEntry(keyOf('rain'), 'new rain'));
    await end(keyOf('rain'));
    expect(runtime.cachedUri(keyOf('rain'))).toBeNull();
    // This is a second transfer. When the old one ended, its digest no longer matched the manifest
    // and the key was requested again.
    expect(open()).toEqual([keyOf('rain')]);
  });

  it('clears what may go and keeps what the pet wears', async () => {
    const { runtime, publish, end } = openRuntime();
    const worn = artEntry('character-skins-alternate/nurse/idle');
    // There is no manifest yet, so the outfit is remembered, then fetched and pinned once one
    // arrives.
    runtime.warmupEquipped({ equippedSkinId: 'nurse' });
    await publish(worn, scene('rain'));
    runtime.request(keyOf('rain'), 'interactive');
    await end(worn.assetKey);
    await end(keyOf('rain'));

    // Both files count, but only the 19 bytes of the rain scene are clearable. The second clear
    // finds nothing left to remove and frees 0.
    expect(runtime.cacheSummary()).toMatchObject({ fileCount: 2, clearableBytes: keyOf('rain').length });
    expect(await runtime.clearCache()).toBe(keyOf('rain').length);
    expect(await runtime.clearCache()).toBe(0);
    expect(runtime.cachedUri(worn.assetKey)).not.toBeNull();
    expect(runtime.cachedUri(keyOf('rain'))).toBeNull();
  });
});

describe('the queue', () => {
  it('lets art that a screen waits for overtake, and takes up the interrupted download once it has ended', async () => {
    const { runtime, disk, downloads, publish, open, end } = openRuntime();
    await publish(...['a', 'b', 'c', 'now'].map(scene));
    for (const name of ['a', 'b', 'c']) runtime.request(keyOf(name), 'prefetch');
    runtime.request(keyOf('now'), 'interactive');
    // All three prefetches were queued at the same clock time, so the tie falls on c, the last
    // key, and it makes way.
    expect(open()).toEqual([keyOf('a'), keyOf('b'), keyOf('now')]);

    // A slot is free, but the interrupted transfer still holds its staging file.
    await end(keyOf('now'));
    expect(open()).toEqual([keyOf('a'), keyOf('b')]);
    await end(keyOf('c'));
    // The interrupted transfer ended in a failure, but the key is back in the queue and must not
    // be reported as given up.
    expect(runtime.hasGivenUp(keyOf('c'))).toBe(false);
    expect(open()).toEqual([keyOf('a'), keyOf('b'), keyOf('c')]);

    const again = downloads.at(-1);
    expect(again?.stagingPath).toBe(remoteAssetStagingPath(scene('c')));
    await end(keyOf('c'));
    expect(disk.get(remoteAssetRelativePath(scene('c')))).toBe(keyOf('c'));
  });

  it('does not get stuck behind keys that a new manifest dropped', async () => {
    const { runtime, publish, open, end } = openRuntime();
    const names = ['a', 'b', 'c', 'gone1', 'gone2', 'gone3', 'last'];
    await publish(...names.map(scene));
    for (const name of names) runtime.request(keyOf(name), 'interactive');
    // The three dropped keys are still queued ahead of "last". They leave the queue when a ends
    // and slots are given out again, so the free slot goes to "last".
    await publish(...['a', 'b', 'c', 'last'].map(scene));
    await end(keyOf('a'));
    expect(open()).toEqual([keyOf('b'), keyOf('c'), keyOf('last')]);
    expect(runtime.hasGivenUp(keyOf('gone2'))).toBe(true);
  });

  it('settles on the stand-in when the art cannot be had, and tries again when asked again', async () => {
    const { runtime, publish, open, end } = openRuntime();
    await publish(scene('rain'));
    const waiting = runtime.ensure(keyOf('rain'));
    await end(keyOf('rain'), 404);
    // The answer comes from giving up, long before the timeout of `ensure`.
    expect(await waiting).toBeNull();
    runtime.request(keyOf('rain'), 'interactive');
    // A new request takes back the earlier verdict at once, and the download starts within the
    // same call.
    expect(runtime.hasGivenUp(keyOf('rain'))).toBe(false);
    expect(open()).toEqual([keyOf('rain')]);
  });

  it('fetches the art of routes and outfits that were asked for before there was a manifest', async () => {
    const { runtime, publish, open, end } = openRuntime();
    runtime.prefetchForRoute(' 足迹 ');
    // A blank route name is dropped and not remembered.
    runtime.prefetchForRoute(' ');
    runtime.warmupEquipped({ selectedBackgroundId: 'lake' });
    const [joy, lake] = [artEntry('footprint-stickers/joy'), artEntry('companion-backgrounds/lake')];
    await publish(joy, lake, scene('rain'));
    // What the pet wears comes first.
    expect(open()).toEqual([lake.assetKey]);
    // The sticker's transfer had started and was then interrupted for the background, so it is
    // missing from the open list but can still be ended. Only then does it start afresh, now
    // behind the background.
    await end(joy.assetKey);
    expect(open()).toEqual([lake.assetKey, joy.assetKey]);
  });
});
