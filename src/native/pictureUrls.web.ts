import { isAppAddress } from './addresses';
import { fileVersion } from './files.web';
import { pictureBlob } from './picture.web';

/**
 * Addresses that a browser's picture can load, for files and for server pictures that need headers. Whoever draws the
 * same picture shares one address. It outlives its last user a little, so that a list that scrolls back shows it at once.
 */
type Entry = { url: string | null; loading: Promise<string>; users: number; release?: ReturnType<typeof setTimeout> };

const KEPT_AFTER_USE_MS = 30_000;
const entries = new Map<string, Entry>();

export type PictureRequest = { uri: string; headers?: Record<string, string> };

/** Names what has to be fetched first; null when the browser can load the address itself. */
export function pictureKey({ uri, headers }: PictureRequest): string | null {
  if (isAppAddress(uri)) return `${uri}#${fileVersion(uri)}`;
  return headers && Object.keys(headers).length > 0 ? JSON.stringify([uri, headers]) : null;
}

export const readyPictureUrl = (key: string) => entries.get(key)?.url ?? null;

export function holdPictureUrl(key: string, { uri, headers }: PictureRequest) {
  const entry = entries.get(key) ?? open(key, uri, headers);
  clearTimeout(entry.release);
  entry.users += 1;
  return {
    loading: entry.loading,
    release() {
      entry.users -= 1;
      if (entry.users > 0) return;
      entry.release = setTimeout(() => close(key, entry), KEPT_AFTER_USE_MS);
    },
  };
}

function open(key: string, uri: string, headers?: Record<string, string>): Entry {
  const entry: Entry = {
    url: null,
    users: 0,
    loading: pictureBlob(uri, headers).then((blob) => {
      entry.url = URL.createObjectURL(blob);
      return entry.url;
    }),
  };
  entries.set(key, entry);
  // A failure is not kept: the next one to draw the picture tries again.
  entry.loading.catch(() => entries.get(key) === entry && entries.delete(key));
  return entry;
}

function close(key: string, entry: Entry) {
  if (entries.get(key) === entry) entries.delete(key);
  void entry.loading.then(
    (url) => URL.revokeObjectURL(url),
    () => {},
  );
}
