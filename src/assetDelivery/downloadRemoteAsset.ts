/*
 * Takes one manifest entry from plan to installed file. It first asks whether the cached file will
 * do, then whether the network may be used, and only then downloads to a staging path, checks the
 * content and moves it into place. Failed attempts are cleaned up and repeated as the retry plan
 * allows. Expected outcomes come back as a status, and transport and storage are passed in, so the
 * policy can run without a real network or disk.
 */
import { verifyDownloadIntegrity } from './downloadRules';
import {
  planRemoteAssetFetch,
  planRemoteAssetNetworkGate,
  planRemoteAssetRetry,
  type RemoteAssetCachedRecord,
  type RemoteAssetIntent,
  type RemoteAssetNetworkKind,
} from './fetchPolicies';
import type { RemoteAssetManifestEntry } from './manifest';
import { remoteAssetRelativePath, remoteAssetStagingPath } from './paths';

/** Shared by whoever may interrupt a download and whoever carries it out. */
export type RemoteAssetCancelFlag = { aborted: boolean };

/**
 * "ok" only means that the transfer finished. The size and digest describe what arrived and are
 * still to be compared with the manifest.
 */
export type RemoteAssetTransportResult =
  | { ok: true; bytes: number; sha256: string }
  | { ok: false; kind: 'network' | 'http' | 'storage'; httpStatus?: number };

export type RemoteAssetTransport = {
  download(file: {
    url: string;
    stagingPath: string;
    expectedBytes: number;
    signal?: RemoteAssetCancelFlag;
  }): Promise<RemoteAssetTransportResult>;
};

export type RemoteAssetStorage = {
  install(file: { stagingPath: string; relativePath: string }): Promise<void>;
  discardStaging(stagingPath: string): Promise<void>;
  removeInstalled(relativePath: string): Promise<void>;
};

export type RemoteAssetDownloadResult =
  | { status: 'cached'; relativePath: string }
  | { status: 'installed'; relativePath: string; bytes: number }
  | { status: 'deferred'; reason: 'offline' | 'metered' }
  | { status: 'needs_confirmation' | 'blocked'; message: string }
  | { status: 'failed'; reason: 'network' | 'storage' | 'fatal' | 'integrity'; attempts: number }
  | { status: 'cancelled' };

export type RemoteAssetDownloadRequest = {
  entry: RemoteAssetManifestEntry;
  intent: RemoteAssetIntent;
  /** What is installed already. */
  cached?: RemoteAssetCachedRecord | null;
  network: RemoteAssetNetworkKind;
  /**
   * The same object is handed on to the transport, so setting it during a transfer is seen there
   * too.
   */
  signal?: RemoteAssetCancelFlag;
  meteredAllowed?: boolean;
};

export type RemoteAssetDownloadServices = {
  transport: RemoteAssetTransport;
  storage: RemoteAssetStorage;
  clock: { sleep(ms: number): Promise<void> };
  maxAttempts?: number;
};

/** Fetches one file, and installs it only when its size and digest are those of the manifest. */
export async function downloadRemoteAsset(
  { entry, intent, cached, network, signal, meteredAllowed }: RemoteAssetDownloadRequest,
  { transport, storage, clock, maxAttempts }: RemoteAssetDownloadServices,
): Promise<RemoteAssetDownloadResult> {
  const relativePath = remoteAssetRelativePath(entry);
  // Comes before the network gate, so that a file already held is served without a connection.
  const plan = planRemoteAssetFetch({ entry, cached });
  if (plan.action === 'use_cache') return { status: 'cached', relativePath };
  if (plan.action === 'replace' && cached) {
    const replaced = remoteAssetRelativePath({ ...cached, ext: entry.ext });
    // Failing to remove the old version must not stop the new one from being fetched.
    await storage.removeInstalled(replaced).catch(() => {});
  }

  const gate = planRemoteAssetNetworkGate({
    intent,
    network,
    remainingBytes: entry.bytes,
    meteredAllowed: meteredAllowed === true,
  });
  if (gate.action === 'defer') return { status: 'deferred', reason: gate.reason };
  if (gate.action === 'confirm_metered') return { status: 'needs_confirmation', message: gate.message };
  if (gate.action === 'blocked') return { status: 'blocked', message: gate.message };

  const stagingPath = remoteAssetStagingPath(entry);
  // Errors are swallowed, so that a failed clean-up never hides the result being reported.
  const discard = () => storage.discardStaging(stagingPath).catch(() => {});
  // The flag is read before each attempt. A cancel during the wait between attempts therefore
  // takes effect when that wait is over.
  for (let attempt = 1; !signal?.aborted; attempt++) {
    const fetched = await transport.download({ url: entry.url, stagingPath, expectedBytes: entry.bytes, signal });
    if (fetched.ok && isIntact(entry, fetched)) {
      try {
        await storage.install({ stagingPath, relativePath });
        return { status: 'installed', relativePath, bytes: fetched.bytes };
      } catch {
        // A failed install is not retried: the content was right, so another download would not
        // help.
        await discard();
        return { status: 'failed', reason: 'storage', attempts: attempt };
      }
    }

    // The staged file goes before the retry is planned, so neither giving up nor the next attempt
    // meets leftovers.
    await discard();
    // A transfer that finished but did not match has no kind of its own, so it is named here; the
    // retry rules treat it as worth repeating.
    const kind = fetched.ok ? 'integrity' : fetched.kind;
    const httpStatus = fetched.ok ? undefined : fetched.httpStatus;
    const retry = planRemoteAssetRetry({ kind, httpStatus, attempt, maxAttempts });
    if (retry.action === 'give_up_for_now') {
      // The retry plan only tells hopeless from used up, and the kind supplies the rest: a 404
      // becomes "fatal", a 503 after its last attempt "network", a digest that stays wrong
      // "integrity".
      const fatal = kind === 'storage' ? 'storage' : 'fatal';
      const exhausted = kind === 'integrity' ? 'integrity' : 'network';
      return { status: 'failed', reason: retry.reason === 'fatal' ? fatal : exhausted, attempts: attempt };
    }
    await clock.sleep(retry.delayMs);
  }
  // Reached only through the cancel flag, possibly before any attempt was made.
  await discard();
  return { status: 'cancelled' };
}

/**
 * A wrong size and a wrong digest are not told apart here; both count as an integrity failure.
 */
const isIntact = (entry: RemoteAssetManifestEntry, fetched: { bytes: number; sha256: string }) =>
  verifyDownloadIntegrity({
    expectedBytes: entry.bytes,
    actualBytes: fetched.bytes,
    expectedSha256: entry.sha256,
    actualSha256: fetched.sha256,
  }).ok;
