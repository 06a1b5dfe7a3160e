import type { FileRoot } from './addresses';

export type FileEntry = { name: string; uri: string; isDirectory: boolean; size: number };

export type TransferOptions = { headers?: Record<string, string>; signal?: AbortSignal };

export type DownloadOptions = TransferOptions & {
  onProgress?(bytesWritten: number, totalBytes: number | null): void;
};

export type UploadOptions = TransferOptions & {
  method?: 'POST' | 'PUT';
  /** Form field of the file; "file" by default. */
  fieldName?: string;
  /** Name that the server sees; the file's own by default. */
  name?: string;
  mimeType?: string;
  /** Further text fields, before the file. */
  fields?: Record<string, string>;
};

export type UploadAnswer = { status: number; body: string; header(name: string): string | null };

/**
 * The app's files. Addresses are those of `addresses.ts`; the phone's own addresses (`content:`, a picked folder) are
 * taken too. What the app asks while it draws is answered at once; what reads or changes bytes takes its time.
 * Folders above a file come into being with it.
 */
export interface Files {
  /** Address of a file or folder below a root; each name is one folder or file. */
  uri(root: FileRoot, ...names: string[]): string;
  exists(uri: string): boolean;
  isDirectory(uri: string): boolean;
  /** Bytes of a file; 0 when there is none. */
  size(uri: string): number;
  /** Direct children; empty when the folder is missing. */
  list(uri: string): FileEntry[];
  /** Space left for the app, where the system tells. */
  freeBytes(): number | null;

  readText(uri: string): Promise<string>;
  readBase64(uri: string): Promise<string>;
  /** All bytes, or those from `offset` on, at most `length`; empty past the end. */
  readBytes(uri: string, range?: { offset: number; length: number }): Promise<Uint8Array>;
  /** Replaces what was there. */
  write(uri: string, content: string | Uint8Array): Promise<void>;
  append(uri: string, content: Uint8Array): Promise<void>;
  makeDirectory(uri: string): Promise<void>;
  /** Copies a file. Fails when the target exists, unless it is to be replaced. */
  copy(from: string, to: string, options?: { replace?: boolean }): Promise<void>;
  /** Moves a file. Fails when the target exists, unless it is to be replaced. */
  move(from: string, to: string, options?: { replace?: boolean }): Promise<void>;
  /** Deletes a file, or a folder with all it holds. What is missing already is fine. */
  delete(uri: string): Promise<void>;

  /** Fetches an address into a file, replacing it. A status other than success fails with a `FileDownloadError`. */
  download(url: string, uri: string, options?: DownloadOptions): Promise<void>;
  /** Sends one file as a multipart form. Any answer of the server resolves; no answer rejects. */
  upload(url: string, uri: string, options?: UploadOptions): Promise<UploadAnswer>;
}

export class FileDownloadError extends Error {
  override name = 'FileDownloadError';
  constructor(readonly status: number) {
    super(`The response has status: ${status}`);
  }
}

export function abortError(): Error {
  const error = new Error('The transfer was aborted.');
  error.name = 'AbortError';
  return error;
}
