/*
 * Finds the stored keys under one prefix, reads their values as download ids, has the phone remove
 * each distinct id, then deletes the keys and returns the counts. A rejected promise at one step
 * is replaced by a fallback value, so the later steps still run.
 */
import type { KeyValueStore } from '@/core/storage';
import { type AppUpdate, appUpdate } from '@/native/appUpdate';
import { keyValue } from '@/native/keyValue';

const PREFIX = 'appReleaseDownload:';

/** Earlier versions fetched updates themselves; what they left behind is taken away. Never fails. */
export async function cleanupLegacyAppUpdateDownloads(
  store: KeyValueStore = keyValue,
  phone: AppUpdate | null = appUpdate,
): Promise<{ storedKeys: number; validDownloadIds: number; removedDownloads: number }> {
  const keys = (await store.keys().catch(() => [])).filter((key) => key.startsWith(PREFIX));
  if (keys.length === 0) return { storedKeys: 0, validDownloadIds: 0, removedDownloads: 0 };
  const values = await store.getMany(keys).catch(() => []);
  // An empty value turns into 0 and text into NaN; both drop out here, as does a fraction such as
  // 1.5.
  const ids = new Set(values.map(Number).filter((id) => Number.isSafeInteger(id) && id > 0));
  // Without a phone, or without this method on it, the result is undefined and counts as not
  // removed.
  const removed = await Promise.all([...ids].map(async (id) => phone?.removeDownload?.(id).catch(() => false)));
  await store.removeMany(keys).catch(() => undefined);
  return { storedKeys: keys.length, validDownloadIds: ids.size, removedDownloads: removed.filter(Boolean).length };
}
