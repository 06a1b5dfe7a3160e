/*
 * Keeps the app's files in IndexedDB and answers questions about them from an index in memory.
 * prepareFiles fills that index and has to finish before exists, size or list can be relied on.
 * Changes are committed to the database first and noted in the index afterwards, so a failed
 * transaction leaves the index as it was. write, append, copy, move and download all end in
 * `change`, which keeps files and folders from sharing an address.
 */
import { createStore as openStore, promisifyRequest } from 'idb-keyval';
import { joinBytes, toBase64, utf8Bytes, utf8Text } from '@/core/bytes';
import { onceUntilFailure } from '@/core/overlap';
import { addressName, canonicalAddress, fileAddress, isAppAddress, parentAddresses } from './addresses';
import { abortError, FileDownloadError, type Files } from './files.types';
import { mimeTypeOf } from './mimeTypes';
import { sendForm } from './sendForm';

export { FileDownloadError } from './files.types';

/**
 * IndexedDB holds two records per file: its line of the index (`i` and the address) and its bytes (`d` and the address).
 * Both are written in one transaction. The index is kept in memory, so that exists, size and list answer at once.
 */
type IndexLine = { size: number } | 'folder';

/**
 * Each call runs its callback in a transaction of its own. IndexedDB ends a transaction once no
 * request is pending, so a callback may await requests of its store but nothing slow from
 * elsewhere, such as a fetch.
 */
const database = openStore('norvane-files', 'files');
const index = new Map<string, IndexLine>();
/** Counts the changes of a file, so that a picture drawn from it can be renewed. */
const versions = new Map<string, number>();
let freeSpace: number | null = null;

/**
 * The counts live only as long as the page: 0 means no change since it was loaded, not that the
 * file is missing.
 */
export const fileVersion = (uri: string) => versions.get(canonicalAddress(uri)) ?? 0;

/** To be awaited before the root mounts: until then the browser cannot answer at once. */
export const prepareFiles: () => Promise<void> = onceUntilFailure(async () => {
  const [keys, lines] = await database('readonly', (store) => {
    // Takes the keys from "i" up to, but not including, "j": the index lines alone, without
    // loading the bytes of any file.
    const range = IDBKeyRange.bound('i', 'j', false, true);
    return Promise.all([promisifyRequest(store.getAllKeys(range)), promisifyRequest(store.getAll(range))]);
  });
  // Both lists come from one transaction and in the order of the keys, so the same position in
  // each belongs to the same file.
  for (const [at, key] of keys.entries()) {
    const address = String(key).slice(1);
    if (!index.has(address)) index.set(address, lines[at]);
  }
  noteFreeSpace();
});

/**
 * Nobody waits for this. The free space stays null until the browser has answered, and also where
 * it has no estimate or refuses one.
 */
function noteFreeSpace() {
  void globalThis.navigator?.storage?.estimate?.().then(
    ({ quota, usage }) => {
      freeSpace = quota === undefined ? null : quota - (usage ?? 0);
    },
    () => {},
  );
}

/**
 * The two roots count as folders even while nothing is stored below them, and no file can be
 * written in their place.
 */
const isRoot = (address: string) => address === 'file:///document' || address === 'file:///cache';

/** What lies at an address; nothing when it is no address of the app's files. */
function lineOf(uri: string): IndexLine | undefined {
  if (!isAppAddress(uri)) return undefined;
  const address = canonicalAddress(uri);
  return isRoot(address) ? 'folder' : index.get(address);
}

async function bytesOf(uri: string): Promise<Uint8Array> {
  const address = canonicalAddress(uri);
  const bytes = await database('readonly', (store) =>
    promisifyRequest<Uint8Array | undefined>(store.get(`d${address}`)),
  );
  if (!bytes) throw new Error(`There is no file ${address}`);
  return bytes;
}

/** Changes one file in one transaction; `change` gets the bytes that were there. Without a result the file goes. */
async function change(address: string, decide: (store: IDBObjectStore) => Promise<Uint8Array>): Promise<void> {
  // The checks below read the index, so it has to be filled first.
  await prepareFiles();
  const parents = parentAddresses(address);
  if (isRoot(address) || index.get(address) === 'folder') throw new Error(`${address} is a folder`);
  if (parents.some((parent) => typeof index.get(parent) === 'object')) throw new Error(`${address} lies below a file`);
  const size = await database('readwrite', async (store) => {
    // Made before the work starts, so that its handlers are in place whenever the transaction
    // ends.
    const done = promisifyRequest(store.transaction);
    // Whoever decides may give up; the transaction then ends without a change.
    const bytes = await decide(store).catch((error) => {
      // Aborting rejects `done` as well; unhandled, that would be reported beside the real error,
      // which is thrown on below.
      done.catch(() => {});
      store.transaction.abort();
      throw error;
    });
    store.put(bytes, `d${address}`);
    store.put({ size: bytes.byteLength }, `i${address}`);
    for (const parent of parents) store.put('folder', `i${parent}`);
    // The puts are only queued until here. The index may change only after the transaction has
    // completed.
    await done;
    return bytes.byteLength;
  });
  for (const parent of parents) index.set(parent, 'folder');
  index.set(address, { size });
  versions.set(address, (versions.get(address) ?? 0) + 1);
}

/**
 * Copies by writing the source's bytes at the target. For a move the source's records go in the
 * same transaction, so a failure leaves the file where it was.
 */
async function transfer(from: string, to: string, replace: boolean, removeSource: boolean): Promise<void> {
  const source = canonicalAddress(from);
  const target = canonicalAddress(to);
  // Without this, a replacing move of a file onto itself would write it and then drop it from the
  // index.
  if (source === target) return;
  if (index.has(target) && !replace) throw new Error(`${target} exists already`);
  await change(target, async (store) => {
    // A folder has no bytes of its own, so trying to copy or move one fails here like a missing
    // file.
    const bytes = await promisifyRequest<Uint8Array | undefined>(store.get(`d${source}`));
    if (!bytes) throw new Error(`There is no file ${source}`);
    if (removeSource) {
      store.delete(`d${source}`);
      store.delete(`i${source}`);
    }
    return bytes;
  });
  if (removeSource) index.delete(source);
}

/**
 * The bytes are copied before any waiting, so a caller may reuse the array at once without
 * changing what gets stored.
 */
const copyOf = (content: string | Uint8Array) => (typeof content === 'string' ? utf8Bytes(content) : content.slice());

export const files: Files = {
  uri: fileAddress,
  exists: (uri) => lineOf(uri) !== undefined,
  isDirectory: (uri) => lineOf(uri) === 'folder',
  size: (uri) => {
    const line = lineOf(uri);
    return typeof line === 'object' ? line.size : 0;
  },
  list(uri) {
    const folder = `${canonicalAddress(uri)}/`;
    return [...index]
      .filter(([address]) => address.startsWith(folder) && !address.slice(folder.length).includes('/'))
      .map(([address, line]) => ({
        name: addressName(address),
        uri: address,
        isDirectory: line === 'folder',
        size: line === 'folder' ? 0 : line.size,
      }));
  },
  freeBytes: () => freeSpace,

  readText: async (uri) => utf8Text(await bytesOf(uri)),
  readBase64: async (uri) => toBase64(await bytesOf(uri)),
  async readBytes(uri, range) {
    const bytes = await bytesOf(uri);
    // slice stops at the end by itself: of 10 bytes, offset 8 with length 5 gives the last 2, and
    // offset 12 gives none.
    return range ? bytes.slice(range.offset, range.offset + range.length) : bytes;
  },
  write: async (uri, content) => {
    const bytes = copyOf(content);
    await change(canonicalAddress(uri), async () => bytes);
  },
  append: async (uri, content) => {
    const address = canonicalAddress(uri);
    const added = copyOf(content);
    await change(address, async (store) => {
      // Read inside the writing transaction, so that two appends at the same time cannot both
      // build on the same old bytes.
      const before = await promisifyRequest<Uint8Array | undefined>(store.get(`d${address}`));
      return before ? joinBytes([before, added]) : added;
    });
  },
  async makeDirectory(uri) {
    await prepareFiles();
    const address = canonicalAddress(uri);
    if (isRoot(address)) return;
    const folders = [address, ...parentAddresses(address)];
    // Checked for the whole path before anything is written, so a refusal leaves no half-made
    // path.
    if (folders.some((folder) => typeof index.get(folder) === 'object')) throw new Error(`${address} is a file`);
    await database('readwrite', (store) => {
      for (const folder of folders) store.put('folder', `i${folder}`);
      return promisifyRequest(store.transaction);
    });
    for (const folder of folders) index.set(folder, 'folder');
  },
  copy: (from, to, options) => transfer(from, to, options?.replace ?? false, false),
  move: (from, to, options) => transfer(from, to, options?.replace ?? false, true),
  async delete(uri) {
    await prepareFiles();
    const address = canonicalAddress(uri);
    const gone = [...index.keys()].filter((key) => key === address || key.startsWith(`${address}/`));
    if (gone.length === 0) return;
    await database('readwrite', (store) => {
      for (const key of gone) {
        // Folders have no such record; IndexedDB accepts the deletion of a missing key.
        store.delete(`d${key}`);
        store.delete(`i${key}`);
      }
      return promisifyRequest(store.transaction);
    });
    for (const key of gone) index.delete(key);
  },

  async download(url, uri, { headers, signal, onProgress } = {}) {
    const response = await fetch(url, { headers, signal });
    if (!response.ok) {
      void response.body?.cancel();
      throw new FileDownloadError(response.status);
    }
    // The whole body is in memory before the write begins, so a download that breaks off or is
    // aborted leaves the earlier file untouched.
    const bytes = await readBody(response, onProgress);
    if (signal?.aborted) throw abortError();
    await files.write(uri, bytes);
  },
  async upload(url, uri, options = {}) {
    const name = options.name ?? addressName(uri);
    const bytes = await bytesOf(uri);
    const part = new Blob([bytes as Uint8Array<ArrayBuffer>], { type: options.mimeType ?? mimeTypeOf(name) });
    return sendForm(url, (form) => form.append(options.fieldName ?? 'file', part, name), options);
  },
};

async function readBody(
  response: Response,
  onProgress?: (bytesWritten: number, totalBytes: number | null) => void,
): Promise<Uint8Array> {
  if (!onProgress || !response.body) return new Uint8Array(await response.arrayBuffer());
  // The named length is that of the packed body; it says nothing about an unpacked one.
  const packed = response.headers.get('content-encoding');
  // A missing header counts as 0, and 0 is reported as an unknown total.
  const total = packed ? 0 : Number(response.headers.get('content-length'));
  const parts: Uint8Array[] = [];
  let received = 0;
  const reader = response.body.getReader();
  // With a named length of 1000 and pieces of 400 and 600, the listener hears 400 and then 1000 of
  // 1000.
  for (let step = await reader.read(); !step.done; step = await reader.read()) {
    parts.push(step.value);
    received += step.value.byteLength;
    onProgress(received, total > 0 ? total : null);
  }
  return joinBytes(parts);
}
