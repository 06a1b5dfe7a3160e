/*
 * Gives each test an empty art folder and a server that reads from it, then draws files and
 * fetches them as the app does: the manifest through the app's own parser, the file at the address
 * that the manifest names. The hash ties the two together, as what is sent must match what was
 * listed.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { assetDownloadUrl } from '@/assetDelivery/assetHosts';
import { parseRemoteAssetManifest } from '@/assetDelivery/manifest';
import { sha256Hex } from '@/core/sha256';
import { startTestServer } from './testing';

let artDir: string;
let server: Awaited<ReturnType<typeof startTestServer>>;
const draw = (path: string, content: string) => {
  mkdirSync(join(artDir, path, '..'), { recursive: true });
  writeFileSync(join(artDir, path), content);
};

beforeEach(async () => {
  artDir = mkdtempSync(join(tmpdir(), 'norvane-art-'));
  server = await startTestServer({ artDir });
});
afterEach(async () => {
  await server.close();
  rmSync(artDir, { recursive: true });
});

test('lists the art for download as the app reads it, and sends what it listed', async () => {
  expect((await server.call('GET', '/assets/manifest')).body).toEqual({ entries: [] });
  // Three files are drawn and one is listed: the app icon and the manifest file itself are left
  // out.
  draw('character-skins-alternate/nurse/idle.webp', 'nurse');
  draw('app-icons/icon.png', 'comes with the app');
  draw('manifest.json', '{}');

  const list = async () => {
    const reading = parseRemoteAssetManifest((await server.call('GET', '/assets/manifest')).body);
    if (!reading.ok || reading.issues.length > 0) throw new Error(reading.issues.join());
    return reading.manifest.entries;
  };
  const [nurse, ...others] = await list();
  expect(others).toEqual([]);
  expect(nurse.assetKey).toBe('character-skins-alternate/nurse/idle');
  const sent = await fetch(assetDownloadUrl(nurse.url, server.url));
  expect(sent.headers.get('content-type')).toBe('image/webp');
  expect(sha256Hex(await sent.text())).toBe(nurse.sha256);

  // Same path, new content: the hash has to follow, so an earlier listing must not be given out
  // again.
  draw('character-skins-alternate/nurse/idle.webp', 'nurse, redrawn');
  expect((await list())[0].sha256).toBe(sha256Hex('nurse, redrawn'));
  // Encoded slashes reach the server as they are, while `fetch` would resolve a plain `../` before
  // sending.
  expect((await fetch(`${server.url}/assets/files/..%2f..%2fetc/passwd`)).status).toBe(404);
});
