/*
 * Checks how calls made before the art runtime is loaded reach it later, and how a failed load or
 * a silent manifest request ends. Each test hands in its own load function, so neither a real
 * runtime nor a network takes part. The last test replaces the clock, and the hook after each test
 * puts the real one back.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { createRemoteAssetManifestLoader } from './manifestLoader';
import type { RemoteAssetRuntime } from './remoteAssetRuntime';
import { createLateRemoteAssets } from './remoteAssets';

afterEach(() => {
  vi.useRealTimers();
});

it('passes on what was asked before the runtime was there, in order', async () => {
  const calls: unknown[] = [];
  const note =
    (name: string) =>
    (...args: unknown[]) => {
      calls.push([name, args[0]]);
      return () => calls.push(['unsubscribe', args[0]]);
    };
  const late = createLateRemoteAssets(
    async () => ({ subscribe: note('subscribe'), request: note('request') }) as unknown as RemoteAssetRuntime,
  );
  // Left at once, while the load is still pending: its wanted flag is false when the runtime
  // opens, so this key never shows up in calls.
  late.subscribe('left early', () => {})();
  const unsubscribe = late.subscribe('a', () => {});
  late.request('a', 'interactive');
  expect(calls).toEqual([]);
  await vi.waitFor(() => expect(calls).toHaveLength(2));
  unsubscribe();
  expect(calls).toEqual([
    ['subscribe', 'a'],
    ['request', 'a'],
    ['unsubscribe', 'a'],
  ]);
});

it('lets screens settle on their stand-in when the runtime cannot be loaded, and tries again later', async () => {
  // The rejection is used up by the first load; later loads get the runtime set as the default
  // below.
  const load = vi.fn<() => Promise<RemoteAssetRuntime>>().mockRejectedValueOnce(new Error('offline'));
  const runtime = { cachedUri: () => 'a', hasGivenUp: () => false, request() {} };
  load.mockResolvedValue(runtime as unknown as RemoteAssetRuntime);
  const late = createLateRemoteAssets(load);
  const told = vi.fn();
  late.subscribe('a', told);
  // A failed load makes ensure answer null instead of rejecting, and the listener is told once so
  // that a screen looks again.
  expect(await late.ensure('a')).toBeNull();
  expect(told).toHaveBeenCalledOnce();
  expect(late.hasGivenUp('a')).toBe(true);

  late.request('a', 'interactive');
  await vi.waitFor(() => expect(late.cachedUri('a')).toBe('a'));
  expect(late.hasGivenUp('a')).toBe(false);
});

it('waits eight seconds for the manifest, then ends the request', async () => {
  vi.useFakeTimers();
  let asked: AbortSignal | undefined;
  const load = createRemoteAssetManifestLoader((signal) => {
    asked = signal;
    // Never settles, so only the timeout can end the wait.
    return new Promise(() => {});
  });
  const outcome = load().catch((error: Error) => error.message);
  await vi.advanceTimersByTimeAsync(7999);
  expect(asked?.aborted).toBe(false);
  await vi.advanceTimersByTimeAsync(1);
  expect(await outcome).toBe('asset_manifest_timeout');
  expect(asked?.aborted).toBe(true);
});
