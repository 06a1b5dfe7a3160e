/*
 * Checks how the address in use is chosen from the remembered one, the default and a newly adopted
 * one. Each test builds its own instance on a memory store, so no address carries over.
 */
import { expect, it } from 'vitest';
import { createMemoryStore } from '@/core/storage';
import { createBaseUrls } from './baseUrls';

const KEY = 'zounpet.api_base_url';
const hosts = { defaultUrl: 'https://api.test', retiredUrl: 'https://old.test' };

// The last two columns are the address in use and what the store holds afterwards. An untidy
// address is cleaned for use but stays stored as written; only the retired one is overwritten,
// with the default.
it.each([
  ['nothing', undefined, hosts.defaultUrl, undefined],
  ['blanks', '  ', hosts.defaultUrl, '  '],
  ['another host, untidily written', ' https://other.test// ', 'https://other.test', ' https://other.test// '],
  ['the retired host', 'https://old.test/', hosts.defaultUrl, hosts.defaultUrl],
])('starts with what the phone remembers: %s', async (_, stored, current, storedAfter) => {
  const store = createMemoryStore(stored === undefined ? {} : { [KEY]: stored });
  const urls = createBaseUrls(store, hosts);
  expect(await urls.load()).toBe(current);
  expect(await store.get(KEY)).toBe(storedAfter ?? null);
});

it('tries the adopted address first and the default after it', async () => {
  const urls = createBaseUrls(createMemoryStore(), hosts);
  expect(urls.toTry()).toEqual([hosts.defaultUrl]);
  // Both inputs clean down to nothing, and `adopt` must then leave the current address alone.
  for (const nothing of ['  ', '/']) await urls.adopt(nothing);
  expect(urls.toTry()).toEqual([hosts.defaultUrl]);
  await urls.adopt('https://other.test/');
  expect(urls.toTry()).toEqual(['https://other.test', hosts.defaultUrl]);
});

it('goes on with the default when the store is broken', async () => {
  // Only reading fails here; `load` must still resolve.
  const store = { ...createMemoryStore(), get: () => Promise.reject(new Error('disk')) };
  expect(await createBaseUrls(store, hosts).load()).toBe(hosts.defaultUrl);
});
