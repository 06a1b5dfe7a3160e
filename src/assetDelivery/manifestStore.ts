/*
 * Keeps the last accepted manifest on disk so that it can be loaded after a restart. Saving checks
 * the entries, finds the newest good revision and writes the next one to the other slot; loading
 * reads both slots and takes the higher revision. The store knows slots only by name, and
 * `createManifestSlots` ties them to real files.
 */
import { createKeyedQueue } from '@/core/queue';
import { isRecord } from '@/core/text';
import type { Files } from '@/native/files.types';
import { parseRemoteAssetManifest, type RemoteAssetManifestEntry } from './manifest';
import { REMOTE_ASSET_ROOT_DIR } from './paths';

export const REMOTE_MANIFEST_SLOTS = ['manifest-0.json', 'manifest-1.json'] as const;
/**
 * Applied to the length of the text and, in `createManifestSlots`, to the size of the file.
 */
export const REMOTE_MANIFEST_MAX_BYTES = 1024 * 1024;

export type RemoteAssetManifestSnapshot = {
  version: 1;
  /** One higher at every save, across restarts. */
  revision: number;
  fetchedAt: number;
  entries: readonly RemoteAssetManifestEntry[];
};

export type RemoteAssetManifestStore = {
  /** The newest snapshot that is still good. */
  load(): Promise<RemoteAssetManifestSnapshot | null>;
  save(entries: readonly RemoteAssetManifestEntry[], fetchedAt: number): Promise<void>;
};

type Slots = { read(slot: string): Promise<string | null>; commit(slot: string, text: string): Promise<void> };

const isCount = (value: unknown): value is number => Number.isSafeInteger(value) && Number(value) > 0;

/**
 * Stricter than the parser, which tolerates single bad entries: here one issue rejects the whole
 * list.
 */
function flawlessEntries(document: unknown) {
  const reading = parseRemoteAssetManifest(document);
  return reading.ok && reading.issues.length === 0 ? reading.manifest.entries : null;
}

function readSnapshot(text: string | null): RemoteAssetManifestSnapshot | null {
  if (!text || text.length > REMOTE_MANIFEST_MAX_BYTES) return null;
  // Throws on text that was cut short; `load` catches that and treats the slot as empty.
  const json: unknown = JSON.parse(text);
  if (!isRecord(json) || json.version !== 1 || !isCount(json.revision) || !isCount(json.fetchedAt)) return null;
  const entries = flawlessEntries(json);
  return entries && { version: 1, revision: json.revision, fetchedAt: json.fetchedAt, entries };
}

/** Keeps the last manifest in two slots by turns, so that a write cut short never costs the one before. */
export function createRemoteAssetManifestStore({ read, commit }: Slots): RemoteAssetManifestStore {
  // Saves must run one after another. Two at once would read the same newest revision and write to
  // the same slot.
  const inOrder = createKeyedQueue();

  async function load() {
    const snapshots = await Promise.all(
      REMOTE_MANIFEST_SLOTS.map(async (slot) => {
        // Caught per slot, so a damaged one does not hide the other.
        try {
          return readSnapshot(await read(slot));
        } catch {
          return null;
        }
      }),
    );
    return snapshots.reduce((best, next) => (next && next.revision > (best?.revision ?? 0) ? next : best), null);
  }

  return {
    load,
    async save(given, fetchedAt) {
      // An empty or flawed list gives null, and the save ends without an error or a write.
      const entries = flawlessEntries({ entries: given });
      if (!entries || !isCount(fetchedAt)) return;
      await inOrder('save', async () => {
        // Worked out inside the queue, after earlier saves are done. If the newest is 4 in slot 0,
        // the next is 5 and 5 % 2 picks slot 1, so the newest good snapshot is not the one
        // overwritten.
        const revision = ((await load())?.revision ?? 0) + 1;
        const text = JSON.stringify({ version: 1, revision, fetchedAt, entries });
        if (!isCount(revision) || text.length > REMOTE_MANIFEST_MAX_BYTES) return;
        await commit(REMOTE_MANIFEST_SLOTS[revision % 2], text);
      });
    },
  };
}

export function createManifestSlots(files: Files): Slots {
  const isSlot = (name: string) => (REMOTE_MANIFEST_SLOTS as readonly string[]).includes(name);
  const uriOf = (name: string) => files.uri('document', REMOTE_ASSET_ROOT_DIR, name);
  return {
    async read(slot) {
      // A name that is no slot counts as size 0 and reads as null. The size is checked before the
      // text is loaded.
      const size = isSlot(slot) ? files.size(uriOf(slot)) : 0;
      return size > 0 && size <= REMOTE_MANIFEST_MAX_BYTES ? files.readText(uriOf(slot)) : null;
    },
    async commit(slot, text) {
      if (!isSlot(slot)) throw new Error('Invalid manifest slot');
      // The text goes to a side file first, and the slot is replaced only once the write and the
      // size check have succeeded.
      const temporary = uriOf(`${slot}.tmp`);
      try {
        await files.write(temporary, text);
        if (files.size(temporary) > REMOTE_MANIFEST_MAX_BYTES) throw new Error('Manifest too large');
        await files.move(temporary, uriOf(slot), { replace: true });
      } catch (error) {
        // A failed clean-up is ignored so that the caller sees the original error.
        await files.delete(temporary).catch(() => {});
        throw error;
      }
    },
  };
}
