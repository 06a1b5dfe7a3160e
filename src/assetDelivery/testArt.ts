/*
 * Makes manifest entries whose size and hash fit a given text, and runs a local HTTP server that
 * leaves each answer to a callback.
 */
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { sha256Hex } from '@/core/sha256';
import { LOCAL_ART_HOST } from './assetHosts';
import type { RemoteAssetManifestEntry } from './manifest';

/** For tests: an item of the manifest whose file holds this text. */
export function artEntry(assetKey: string, content = assetKey, bytes = Buffer.byteLength(content)) {
  // artEntry('pets/a') gets the group 'pets' and 6 bytes; a size passed in replaces the measured
  // one.
  const entry: RemoteAssetManifestEntry = {
    assetKey,
    groupId: assetKey.split('/')[0],
    url: `https://${LOCAL_ART_HOST}/${assetKey}.webp`,
    bytes,
    sha256: sha256Hex(content),
    ext: 'webp',
  };
  return entry;
}

/** A server of one's own; it counts what is asked for by path. */
export async function startArtServer(
  answer: (path: string, count: number, response: ServerResponse, request: IncomingMessage) => void,
) {
  const asked = new Map<string, number>();
  const server = createServer((request, response) => {
    const path = request.url ?? '';
    // Counts from 1 and includes the present request, so a callback can treat a first try and a
    // repeat differently.
    const count = (asked.get(path) ?? 0) + 1;
    asked.set(path, count);
    answer(path, count, response, request);
  });
  // Port 0 lets the system pick a free port, which can be read only once the server listens.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  return {
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    asked,
    close() {
      // close waits for open connections, so an answer left hanging would hold it up.
      server.closeAllConnections();
      return new Promise((resolve) => server.close(resolve));
    },
  };
}
