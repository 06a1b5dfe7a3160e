import { toHex } from '@/core/bytes';
import { sha256InPieces } from '@/core/sha256';
import { FileDownloadError, type Files } from '@/native/files.types';
import type { RemoteAssetCacheEntry } from './cachePolicies';
import type { RemoteAssetStorage, RemoteAssetTransport, RemoteAssetTransportResult } from './downloadRemoteAsset';
import { REMOTE_ASSET_MAX_BYTES } from './manifest';
import {
  parseRemoteAssetFileName,
  REMOTE_ASSET_FILES_DIR,
  REMOTE_ASSET_ROOT_DIR,
  REMOTE_ASSET_STAGING_DIR,
} from './paths';

const CANCEL_POLL_MS = 250;

/** What is known about the keys of installed files. */
export type KnownAssets = {
  /** Digest prefix of the version that the manifest names now. */
  currentShaPrefixes: ReadonlyMap<string, string>;
  lastUsedAtMs: ReadonlyMap<string, number>;
};

type Ports = {
  files: Files;
  /** The platform's SHA-256, 32 bytes. May fail; the digest is then worked out here. */
  sha256(bytes: Uint8Array): Promise<Uint8Array>;
  /** Where a file of the manifest is fetched from. */
  addressOf(url: string): string;
};

/** All art on the device, below one folder that only the app sees. */
export function createAssetFiles({ files, sha256, addressOf }: Ports) {
  const uriOf = (relativePath: string) => files.uri('document', REMOTE_ASSET_ROOT_DIR, ...relativePath.split('/'));
  const remove = (relativePath: string) => files.delete(uriOf(relativePath));
  const discard = (relativePath: string) => remove(relativePath).catch(() => {});
  /** An empty file is what a power loss left of one. */
  const exists = (relativePath: string) => {
    try {
      return files.size(uriOf(relativePath)) > 0;
    } catch {
      return false;
    }
  };
  let purged: Promise<void> = Promise.resolve();

  /** Null for a file that is missing, too large, of another size than expected, or that changes meanwhile. */
  async function hash(relativePath: string, expectedBytes?: number): Promise<string | null> {
    try {
      const uri = uriOf(relativePath);
      const size = files.size(uri);
      if (size <= 0 || size > REMOTE_ASSET_MAX_BYTES || (expectedBytes !== undefined && size !== expectedBytes)) {
        return null;
      }
      const bytes = await files.readBytes(uri);
      if (bytes.length !== size) return null;
      const digest = await sha256(bytes).then(hexOfDigest, () => null);
      const hex = digest ?? (await sha256InPieces((offset) => bytes.subarray(offset)));
      return files.size(uri) === size ? hex : null;
    } catch {
      return null;
    }
  }

  const transport: RemoteAssetTransport = {
    async download({ url, stagingPath, signal }) {
      if (signal?.aborted) return { ok: false, kind: 'network' };
      const abort = new AbortController();
      const poll = setInterval(() => {
        if (signal?.aborted) abort.abort();
      }, CANCEL_POLL_MS);
      try {
        // What an earlier run left is gone before the first new file comes.
        await purged;
        await remove(stagingPath);
        await files.download(addressOf(url), uriOf(stagingPath), { signal: abort.signal });
      } catch (error) {
        await discard(stagingPath);
        return failureOf(error);
      } finally {
        clearInterval(poll);
      }

      const bytes = files.size(uriOf(stagingPath));
      const digest = bytes > 0 ? await hash(stagingPath) : null;
      if (digest) return { ok: true, bytes, sha256: digest };
      await discard(stagingPath);
      return { ok: false, kind: bytes > 0 ? 'storage' : 'network' };
    },
  };

  const storage: RemoteAssetStorage = {
    async install({ stagingPath, relativePath }) {
      // Equal names hold equal art, unless the file there was cut to nothing.
      if (exists(relativePath)) await discard(stagingPath);
      else await files.move(uriOf(stagingPath), uriOf(relativePath), { replace: true });
    },
    discardStaging: discard,
    removeInstalled: remove,
  };

  /** Every installed file, in the order in which the platform lists them. */
  function scan({ currentShaPrefixes, lastUsedAtMs }: KnownAssets): RemoteAssetCacheEntry[] {
    const below = (folder: string): RemoteAssetCacheEntry[] =>
      files.list(uriOf(folder)).flatMap(({ name, isDirectory, size }) => {
        const relativePath = `${folder}/${name}`;
        if (isDirectory) return below(relativePath);
        const read = parseRemoteAssetFileName(relativePath);
        return {
          assetKey: read?.assetKey ?? relativePath,
          groupId: read?.assetKey.split('/')[0] ?? '',
          relativePath,
          bytes: size,
          lastUsedAtMs: (read && lastUsedAtMs.get(read.assetKey)) ?? 0,
          current: read !== null && currentShaPrefixes.get(read.assetKey) === read.shaPrefix,
        };
      });
    return below(REMOTE_ASSET_FILES_DIR);
  }

  return {
    transport,
    storage,
    documentUri: uriOf,
    exists,
    hash,
    scanCache: scan,
    purgeStaging() {
      purged = discard(REMOTE_ASSET_STAGING_DIR);
    },
  };
}

function failureOf(error: unknown): RemoteAssetTransportResult {
  const status = error instanceof FileDownloadError ? error.status : 0;
  return status >= 100 && status <= 599
    ? { ok: false, kind: 'http', httpStatus: status }
    : { ok: false, kind: 'network' };
}

function hexOfDigest(digest: Uint8Array): string | null {
  return digest.length === 32 ? toHex(digest) : null;
}
