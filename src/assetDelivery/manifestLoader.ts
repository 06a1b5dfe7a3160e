import type { RemoteAssetManifestLoader } from './manifestRounds';

const MANIFEST_TIMEOUT_MS = 8000;

/** Gives up on a fetch that takes too long, and ends it. */
export function createRemoteAssetManifestLoader(
  fetchManifest: (signal: AbortSignal) => Promise<unknown>,
): RemoteAssetManifestLoader {
  return () => {
    const abort = new AbortController();
    return new Promise((resolve, reject) => {
      const timer = setTimeout(() => {
        abort.abort();
        reject(new Error('asset_manifest_timeout'));
      }, MANIFEST_TIMEOUT_MS);
      Promise.resolve()
        .then(() => fetchManifest(abort.signal))
        .finally(() => clearTimeout(timer))
        .then(resolve, reject);
    });
  };
}

/** A plain request: no session, no other address to fall back on, no second try. */
export async function fetchRemoteAssetManifest(apiBaseUrl: string, signal: AbortSignal): Promise<unknown> {
  const url = `${apiBaseUrl.replace(/\/+$/u, '')}/assets/manifest`;
  const response = await fetch(url, { headers: { Accept: 'application/json' }, signal });
  if (!response.ok) throw new Error(`asset_manifest_http_${response.status}`);
  return response.json();
}
