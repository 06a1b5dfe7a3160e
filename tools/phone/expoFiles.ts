/*
 * Answers the app's file calls with Node's own file functions, below one folder. `phone` does the
 * work on real paths, and the classes made by `run` are thin shells that pass it their address;
 * `pathOf` turns each address into a path. Reads, copies, moves and downloads go through `answer`,
 * while the other calls return or throw directly.
 */
import { cpSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { get } from 'node:http';
import { join } from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';
import type { Loose, World } from './world';

/** The module behind `expo-file-system`, on a real folder. Like the phone, it lets the app into its own folders only. */
export function expoFiles({ run, json, bytes, answer, error }: World, folder: string, reach: (url: string) => string) {
  const address = (name: string) => `${pathToFileURL(join(folder, name)).href}/`;
  for (const name of ['files', 'cache']) mkdirSync(join(folder, name), { recursive: true });
  const pathOf = (uri: string) => {
    const path = uri.startsWith('file:///') ? fileURLToPath(uri) : '';
    if (!path.startsWith(folder)) throw error(`The app may not touch ${uri}`);
    return path;
  };
  // A missing entry gives undefined instead of an exception, which the callers turn into false or
  // null. An address that `pathOf` refuses still throws.
  const statOf = (uri: string) => statSync(pathOf(uri), { throwIfNoEntry: false });
  const relocate = (work: (from: string, to: string) => void) => (from: Loose, to: Loose, options?: Loose) =>
    answer(() => {
      // Without `overwrite`, anything at the destination stops the work before a file is touched.
      if (statOf(to.uri) && !options?.overwrite) throw error('The destination exists');
      work(pathOf(from.uri), pathOf(to.uri));
    });

  const phone = {
    isFile: (uri: string) => statOf(uri)?.isFile() ?? false,
    isFolder: (uri: string) => statOf(uri)?.isDirectory() ?? false,
    size: (uri: string) => statOf(uri)?.size ?? null,
    read: (uri: string, as: BufferEncoding) => answer(() => readFileSync(pathOf(uri), as)),
    bytes: (uri: string) => answer(() => bytes(readFileSync(pathOf(uri)))),
    // `create()` of a file comes here with an empty text and no options, so it empties a file that
    // is already there.
    write: (uri: string, content: string | Uint8Array, options?: Loose) =>
      writeFileSync(pathOf(uri), content, { flag: options?.append ? 'a' : 'w' }),
    makeFolder: (uri: string, options?: Loose) => mkdirSync(pathOf(uri), { recursive: options?.intermediates }),
    copy: relocate((from, to) => cpSync(from, to, { recursive: true })),
    move: relocate(renameSync),
    remove: (uri: string) => rmSync(pathOf(uri), { recursive: true }),
    list: (uri: string) =>
      json(
        readdirSync(pathOf(uri), { withFileTypes: true }).map((entry) => {
          const isDirectory = entry.isDirectory();
          // Folders end in a slash and files do not, just as the `uri` getters below give them.
          return { isDirectory, uri: pathToFileURL(join(pathOf(uri), entry.name)).href + (isDirectory ? '/' : '') };
        }),
      ),
  };
  // The classes keep the address as given in `at` and settle its last slash in `uri`. `copy` and
  // `move` hand over the object itself, so `relocate` reads `uri` on both sides.
  const classes = run(`(phone) => {
    class Place extends expo.SharedObject {
      constructor(uri) { super(); this.at = uri; }
      validatePath() {}
      copy(to, options) { return phone.copy(this, to, options); }
      move(to, options) { return phone.move(this, to, options); }
      delete() { phone.remove(this.at); }
    }
    class FileSystemFile extends Place {
      get uri() { return this.at.replace(/[/]$/, ''); }
      get exists() { return phone.isFile(this.at); }
      get size() { return phone.size(this.at); }
      create() { phone.write(this.at, ''); }
      write(content, options) { phone.write(this.at, content, options); }
      text() { return phone.read(this.at, 'utf8'); }
      base64() { return phone.read(this.at, 'base64'); }
      bytes() { return phone.bytes(this.at); }
    }
    class FileSystemDirectory extends Place {
      get uri() { return this.at.replace(/[/]?$/, '/'); }
      get exists() { return phone.isFolder(this.at); }
      create(options) { phone.makeFolder(this.at, options); }
      listAsRecords() { return phone.list(this.at); }
    }
    return { FileSystemFile, FileSystemDirectory };
  }`)(phone);

  return {
    ...classes,
    documentDirectory: address('files'),
    cacheDirectory: address('cache'),
    availableDiskSpace: 5e10,
    // The whole body is gathered in memory first, and nothing is written unless the status is 200.
    // `get` follows no redirects, so a redirect rejects like any other status.
    downloadFileAsync: (url: string, to: Loose) =>
      answer(
        () =>
          new Promise((resolve, reject) => {
            get(reach(url), async (response) => {
              const parts: Uint8Array[] = [];
              for await (const part of response) parts.push(part);
              if (response.statusCode !== 200) return reject(new Error(`response has status: ${response.statusCode}`));
              writeFileSync(pathOf(to.uri), Buffer.concat(parts));
              resolve(to.uri);
            }).on('error', reject);
          }),
      ),
  };
}
