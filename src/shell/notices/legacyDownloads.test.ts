/*
 * Runs the cleanup against an in-memory store and a fake phone that records which ids it was asked
 * to remove.
 */
import { expect, it } from 'vitest';
import { createMemoryStore } from '@/core/storage';
import { cleanupLegacyAppUpdateDownloads } from './legacyDownloads';

it('takes away each old download once and forgets all its keys', async () => {
  // Four keys give one id: '12' stands there twice and counts once, 'abc' becomes NaN, and '-3' is
  // not above zero.
  const store = createMemoryStore({
    'appReleaseDownload:a': '12',
    'appReleaseDownload:b': '12',
    'appReleaseDownload:c': 'abc',
    'appReleaseDownload:d': '-3',
    other: '5',
  });
  const phone = {
    removed: [] as number[],
    async removeDownload(id: number) {
      return this.removed.push(id);
    },
  };
  const counts = await cleanupLegacyAppUpdateDownloads(store, phone);
  expect(counts).toEqual({ storedKeys: 4, validDownloadIds: 1, removedDownloads: 1 });
  expect(phone.removed).toEqual([12]);
  expect(await store.keys()).toEqual(['other']);
});
