/*
 * Carries out the app's file operations on the phone with expo-file-system. Addresses are turned
 * into the phone's own before a File or Directory is made, and list turns those of the children
 * back. What may create a file goes through withFolder, which makes the folders above it first.
 */
import { Directory, File, FileMode, Paths } from 'expo-file-system';
import { addressName, fileAddress } from './addresses';
import { appAddress, deviceAddress } from './deviceFolders';
import { FileDownloadError, type Files } from './files.types';
import { mimeTypeOf } from './mimeTypes';
import { sendForm } from './sendForm';

export { FileDownloadError } from './files.types';

const fileAt = (uri: string) => new File(deviceAddress(uri));
const folderAt = (uri: string) => new Directory(deviceAddress(uri));

function withFolder(uri: string): File {
  const address = deviceAddress(uri);
  if (address.startsWith('file:')) {
    new Directory(address.slice(0, address.lastIndexOf('/'))).create({ intermediates: true, idempotent: true });
  }
  return new File(address);
}

export const files: Files = {
  uri: fileAddress,
  exists: (uri) => fileAt(uri).exists || folderAt(uri).exists,
  isDirectory: (uri) => folderAt(uri).exists,
  size: (uri) => {
    const file = fileAt(uri);
    return file.exists ? (file.size ?? 0) : 0;
  },
  list(uri) {
    const folder = folderAt(uri);
    if (!folder.exists) return [];
    return folder.list().map((child) => {
      const isDirectory = child instanceof Directory;
      // Slashes at the end are cut, so that folders and files get addresses of the same form.
      const address = appAddress(child.uri.replace(/\/+$/u, ''));
      return { name: addressName(address), uri: address, isDirectory, size: isDirectory ? 0 : (child.size ?? 0) };
    });
  },
  freeBytes: () => Paths.availableDiskSpace,

  readText: async (uri) => fileAt(uri).text(),
  readBase64: async (uri) => fileAt(uri).base64(),
  async readBytes(uri, range) {
    const file = fileAt(uri);
    if (!range) return file.bytes();
    const handle = file.open(FileMode.ReadOnly);
    try {
      // With 10 bytes in the file, offset 9 still reads one and offset 10 gives an empty array.
      if (range.offset >= (handle.size ?? 0)) return new Uint8Array();
      handle.offset = range.offset;
      return handle.readBytes(range.length);
    } finally {
      // Runs after the early return and after a failed read too, so that no handle stays open.
      handle.close();
    }
  },
  write: async (uri, content) => withFolder(uri).write(content),
  async append(uri, content) {
    const file = withFolder(uri);
    // A first append creates the file empty, and the added bytes become its whole content.
    if (!file.exists) file.create();
    file.write(content, { append: true });
  },
  makeDirectory: async (uri) => folderAt(uri).create({ intermediates: true, idempotent: true }),
  copy: async (from, to, options) => fileAt(from).copy(withFolder(to), { overwrite: options?.replace ?? false }),
  move: async (from, to, options) => fileAt(from).move(withFolder(to), { overwrite: options?.replace ?? false }),
  async delete(uri) {
    // Only the kind that is really there gets deleted, so a missing address causes no error.
    for (const found of [fileAt(uri), folderAt(uri)]) if (found.exists) found.delete();
  },

  async download(url, uri, { headers, signal, onProgress } = {}) {
    try {
      await File.downloadFileAsync(url, withFolder(uri), {
        headers,
        signal,
        idempotent: true,
        // The phone tells -1 while the server has not named the size.
        onProgress:
          onProgress &&
          (({ bytesWritten, totalBytes }) => onProgress(bytesWritten, totalBytes > 0 ? totalBytes : null)),
      });
    } catch (error) {
      // The status is read out of the error's text: "status: 404" becomes a FileDownloadError with
      // 404. Failures without such a text, such as a lost connection, are thrown on as they came.
      const status = /status: (\d{3})\b/u.exec(error instanceof Error ? error.message : '')?.[1];
      throw status ? new FileDownloadError(Number(status)) : error;
    }
  },
  upload(url, uri, options = {}) {
    // The name sent to the server also settles the type when the caller gives none.
    const name = options.name ?? addressName(uri);
    const part = { uri: deviceAddress(uri), name, type: options.mimeType ?? mimeTypeOf(name) };
    // The phone's forms take a record that names the file, and stream it from there.
    return sendForm(url, (form) => form.append(options.fieldName ?? 'file', part as unknown as Blob), options);
  },
};

/** To be awaited before the root mounts: until then the browser cannot answer at once. */
export async function prepareFiles(): Promise<void> {}
