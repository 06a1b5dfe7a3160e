import { useEffect, useState } from 'react';
import { onceUntilFailure } from '@/core/overlap';
import { networkBack } from '@/native/networkBack';
import type { RemoteAssetIntent } from './fetchPolicies';
import type { RemoteAssetRuntime } from './remoteAssetRuntime';

/** What the app asks of its downloadable art. */
export type RemoteAssets = Pick<
  RemoteAssetRuntime,
  | 'cachedUri'
  | 'hasGivenUp'
  | 'subscribe'
  | 'request'
  | 'ensure'
  | 'prefetchForRoute'
  | 'warmupEquipped'
  | 'refreshManifest'
>;

/**
 * Stands in for the runtime until its code is there, so that the first screen need not wait for it. No art can be
 * served before files and manifest were read anyway; what is asked meanwhile is passed on in its order.
 */
export function createLateRemoteAssets(load: () => Promise<RemoteAssetRuntime>): RemoteAssets {
  let runtime: RemoteAssetRuntime | null = null;
  let failed = false;
  const open = onceUntilFailure(async () => {
    failed = false;
    try {
      runtime = await load();
      return runtime;
    } catch (error) {
      failed = true;
      throw error;
    }
  });
  const pass = (task: (runtime: RemoteAssetRuntime) => void) => {
    if (runtime) task(runtime);
    else open().then(task, () => {});
  };

  return {
    cachedUri(assetKey) {
      if (runtime) return runtime.cachedUri(assetKey);
      pass((opened) => opened.cachedUri(assetKey));
      return null;
    },
    hasGivenUp: (assetKey) => runtime?.hasGivenUp(assetKey) ?? failed,
    subscribe(assetKey, listener) {
      if (runtime) return runtime.subscribe(assetKey, listener);
      let wanted = true;
      let unsubscribe = () => {};
      open().then(
        (opened) => {
          if (wanted) unsubscribe = opened.subscribe(assetKey, listener);
        },
        () => {
          if (wanted) listener();
        },
      );
      return () => {
        wanted = false;
        unsubscribe();
      };
    },
    request: (assetKey, intent) => pass((opened) => opened.request(assetKey, intent)),
    ensure: (assetKey, timeoutMs) =>
      open().then(
        (opened) => opened.ensure(assetKey, timeoutMs),
        () => null,
      ),
    prefetchForRoute: (routeName, enabled) => pass((opened) => opened.prefetchForRoute(routeName, enabled)),
    warmupEquipped: (warmup) => pass((opened) => opened.warmupEquipped(warmup)),
    refreshManifest: () =>
      open().then(
        (opened) => opened.refreshManifest(),
        () => {},
      ),
  };
}

/** The app's downloadable art. */
export const remoteAssets = createLateRemoteAssets(async () => (await import('./openRemoteAssets')).openRemoteAssets());

/** Asks for a picture while its place is shown, and again when the network is back. The listener hears of every change. */
export function followRemoteAsset(assetKey: string, intent: RemoteAssetIntent, listener: () => void): () => void {
  let unsubscribe = () => {};
  const ask = () => {
    unsubscribe();
    unsubscribe = remoteAssets.subscribe(assetKey, listener);
    remoteAssets.request(assetKey, intent);
  };
  ask();
  const stopRetries = networkBack.subscribe(ask);
  return () => {
    unsubscribe();
    stopRetries();
  };
}

const look = (assetKey: string | null | undefined) => ({
  assetKey,
  uri: assetKey ? remoteAssets.cachedUri(assetKey) : null,
});

/** Address of a picture once it is on the device; null until then, and when it cannot be had. */
export function useRemoteAssetUri(assetKey: string | null | undefined): string | null {
  const [found, setFound] = useState(() => look(assetKey));

  useEffect(() => {
    const update = () => {
      const next = look(assetKey);
      setFound((before) => (before.assetKey === next.assetKey && before.uri === next.uri ? before : next));
      return next.uri;
    };
    if (update() || !assetKey) return;
    return followRemoteAsset(assetKey, 'interactive', update);
  }, [assetKey]);
  // Never the picture of the key before.
  return (found.assetKey === assetKey ? found : look(assetKey)).uri;
}
