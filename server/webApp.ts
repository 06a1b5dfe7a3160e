import { createHash } from 'node:crypto';
import { readFile, stat } from 'node:fs/promises';
import { extname, resolve, sep } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';
import type { FastifyReply, FastifyRequest } from 'fastify';

const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.webp': 'image/webp',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.ico': 'image/x-icon',
  '.ttf': 'font/ttf',
  '.woff2': 'font/woff2',
  '.txt': 'text/plain; charset=utf-8',
  '.wasm': 'application/wasm',
};
const COMPRESSIBLE = new Set(['.html', '.js', '.css', '.json', '.svg', '.ttf', '.txt', '.wasm']);

const encoders = {
  br: (data: Buffer) =>
    promisify(brotliCompress)(data, {
      params: { [constants.BROTLI_PARAM_QUALITY]: 9, [constants.BROTLI_PARAM_SIZE_HINT]: data.length },
    }),
  gzip: (data: Buffer) => promisify(gzip)(data),
};
type Encoding = keyof typeof encoders;

type KeptFile = { version: string; etag: string; plain: Buffer; encoded: Partial<Record<Encoding, Promise<Buffer>>> };

/** Room for the whole app and its art. */
const MOST_KEPT_BYTES = 64 * 1024 * 1024;

/** Sends the files of one folder. Each is read and compressed once and kept until it changes on disk. */
export function createFolder(root: string, cacheControl: (path: string) => string) {
  const kept = new Map<string, KeptFile>();
  let keptBytes = 0;
  const base = resolve(root);

  async function load(path: string): Promise<KeptFile | null> {
    const file = resolve(base, `.${path}`);
    if (!file.startsWith(base + sep) || path.includes('\0')) return null;
    const found = await stat(file).catch(() => null);
    if (!found?.isFile()) return null;
    const version = `${found.mtimeMs}:${found.size}`;
    const earlier = kept.get(file);
    if (earlier?.version === version) return earlier;
    const plain = await readFile(file);
    const etag = `"${createHash('sha256').update(plain).digest('base64url').slice(0, 22)}"`;
    const loaded: KeptFile = { version, etag, plain, encoded: {} };
    // Asked anew, since the same file may have been read twice at once.
    keptBytes += plain.length - (kept.get(file)?.plain.length ?? 0);
    kept.set(file, loaded);
    for (const [oldest, { plain: dropped }] of kept) {
      if (keptBytes <= MOST_KEPT_BYTES) break;
      kept.delete(oldest);
      keptBytes -= dropped.length;
    }
    return loaded;
  }

  /** False when the folder has no such file. */
  return async function send(path: string, request: FastifyRequest, reply: FastifyReply): Promise<boolean> {
    const file = await load(path);
    if (!file) return false;
    const extension = extname(path);
    reply.headers({
      'Content-Type': TYPES[extension] ?? 'application/octet-stream',
      'Cache-Control': cacheControl(path),
      ETag: file.etag,
      Vary: 'Accept-Encoding',
    });
    if (request.headers['if-none-match'] === file.etag) {
      reply.code(304).send();
      return true;
    }
    const accepted = String(request.headers['accept-encoding'] ?? '');
    const encoding = (['br', 'gzip'] as const).find((name) => new RegExp(`\\b${name}\\b`).test(accepted));
    if (!encoding || !COMPRESSIBLE.has(extension) || file.plain.length < 1024) {
      reply.send(file.plain);
      return true;
    }
    file.encoded[encoding] ??= encoders[encoding](file.plain);
    reply.header('Content-Encoding', encoding).send(await file.encoded[encoding]);
    return true;
  };
}

/** Built files carry a hash of their content in their name; everything else is asked for again each time. */
export const webAppCaching = (path: string) =>
  path.startsWith('/web/') ? 'public, max-age=31536000, immutable' : 'no-cache';
