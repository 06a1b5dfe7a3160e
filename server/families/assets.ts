import { createHash } from 'node:crypto';
import { readdir, readFile, stat } from 'node:fs/promises';
import { extname, join, relative, sep } from 'node:path';
import { LOCAL_ART_HOST } from '@/assetDelivery/assetHosts';
import { parseRemoteAssetManifest } from '@/assetDelivery/manifest';
import { notFound } from '../errors';
import type { Family } from '../family';
import { createFolder } from '../webApp';

const FILES = '/assets/files';

/** The pictures of a folder as a manifest: `group/name.webp` is the file of the key `group/name`. */
function createManifest(folder: string) {
  const known = new Map<string, { version: string; bytes: number; sha256: string }>();

  async function describe(path: string) {
    const { mtimeMs, size } = await stat(path);
    const version = `${mtimeMs}:${size}`;
    let file = known.get(path);
    if (file?.version !== version) {
      const content = await readFile(path);
      file = { version, bytes: content.length, sha256: createHash('sha256').update(content).digest('hex') };
      known.set(path, file);
    }
    const name = relative(folder, path).split(sep).join('/');
    const ext = extname(name).slice(1);
    return {
      assetKey: name.slice(0, -ext.length - 1),
      groupId: name.split('/')[0],
      url: `https://${LOCAL_ART_HOST}${FILES}/${name}`,
      bytes: file.bytes,
      sha256: file.sha256,
      ext,
    };
  }

  return async () => {
    // Without pictures the app shows what it has.
    const found = await readdir(folder, { recursive: true, withFileTypes: true }).catch(() => []);
    const pictures = found.filter((file) => file.isFile() && /\.(?:webp|png)$/u.test(file.name));
    const entries = await Promise.all(pictures.map((file) => describe(join(file.parentPath, file.name))));
    // What ships with the app lies in the same folder and is not for download.
    const reading = parseRemoteAssetManifest({ entries });
    return { entries: reading.ok ? reading.manifest.entries : [] };
  };
}

/** The art that the app downloads when it needs it. */
export default {
  name: 'assets',
  routes(route, { artDir }) {
    const manifest = createManifest(artDir);
    const send = createFolder(artDir, () => 'no-cache');
    route.open('GET', '/assets/manifest', manifest);
    route.open('GET', `${FILES}/*`, async ({ params, request, reply }) => {
      if (!(await send(`/${params['*']}`, request, reply))) throw notFound('这张图片');
      return reply;
    });
  },
} satisfies Family;
