/*
 * Wires the asset runtime to the device's files, the digest function and the API server, and gives
 * it the manifest loader before handing it out. Each call builds a new runtime.
 */
import { getApiBaseUrl } from '@/api/baseUrls';
import { sha256 } from '@/native/digest';
import { files } from '@/native/files';
import { createAssetFiles } from './assetFiles';
import { assetDownloadUrl } from './assetHosts';
import { createRemoteAssetManifestLoader, fetchRemoteAssetManifest } from './manifestLoader';
import { createManifestSlots, createRemoteAssetManifestStore } from './manifestStore';
import { RemoteAssetRuntime } from './remoteAssetRuntime';

/** The runtime over this device's files and the server in use. */
export function openRemoteAssets(): RemoteAssetRuntime {
  const { hash, ...assetFiles } = createAssetFiles({
    files,
    sha256,
    // The base address is asked for on each use, here and in the loader, so a later change takes
    // effect.
    addressOf: (url) => assetDownloadUrl(url, getApiBaseUrl()),
  });
  const runtime = new RemoteAssetRuntime({
    ...assetFiles,
    manifestStore: createRemoteAssetManifestStore(createManifestSlots(files)),
    // Compares the file's computed hash with the digest in the manifest entry.
    verifyInstalled: async (entry, relativePath) => (await hash(relativePath, entry.bytes)) === entry.sha256,
  });
  runtime.setManifestLoader(
    createRemoteAssetManifestLoader((signal) => fetchRemoteAssetManifest(getApiBaseUrl(), signal)),
  );
  return runtime;
}
