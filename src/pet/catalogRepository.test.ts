/*
 * Checks when a catalog comes from memory, from the server or from the last known copy. Each phone
 * has a clock and an answer that the test can change, and it counts its requests. A restart is a
 * second phone built on the first one's store: the device record survives, the memory does not.
 */
import { expect, test } from 'vitest';
import { createMemoryStore } from '@/core/storage';
import { createPetCatalogRepository, petCatalogData } from './catalogRepository';

const catalog = (name: string) => ({ jobs: [], foods: [], toys: [], skins: [{ id: name, name }] });
/**
 * The account ID is percent-encoded, so its slash becomes `%2F`.
 */
const KEY = 'norvane.pet.catalog.v2.%E6%9E%97%2F1';

/** A phone with a server that answers what the test says, or not at all. */
function phone(store = createMemoryStore()) {
  const world = { now: 1_000_000, answer: catalog('first') as unknown, asked: 0 };
  const load = createPetCatalogRepository({
    store,
    now: () => world.now,
    async fetchCatalog() {
      world.asked += 1;
      if (world.answer === null) throw new Error('offline');
      return world.answer;
    },
  });
  return { world, store, load };
}

test('a catalog is served for five minutes and then fetched again', async () => {
  const { world, load } = phone();
  await load('token', ' 林/1 ');
  // Exactly five minutes still counts as fresh.
  world.now += 300_000;
  expect(await load('token', '林/1')).toMatchObject({ source: 'memory', readOnly: false });
  expect(await load('token', '林/1', { forceRefresh: true })).toMatchObject({ source: 'network' });
  // The forced refresh restarted the period, so this is one millisecond past it.
  world.now += 300_001;
  expect(await load('token', '林/1')).toMatchObject({ source: 'network' });
  // The first load, the forced one and the expired one; the answer from memory cost no request.
  expect(world.asked).toBe(3);
});

test('without a server the last known catalog can be looked at, also after a restart', async () => {
  const { load, store } = phone();
  await load('token', '林/1');
  expect(petCatalogData.keys?.('林/1')).toEqual([KEY]);

  const later = phone(store);
  // A failed request and an answer without `toys` both fall back to the stored copy.
  for (const answer of [null, { jobs: [], foods: [], skins: [] }]) {
    later.world.answer = answer;
    expect(await later.load('token', '林/1')).toMatchObject({
      catalog: { skins: [{ id: 'first' }] },
      source: 'last_known',
      readOnly: true,
    });
  }
  // No copy exists for this account, so the error of the last answer comes through.
  await expect(later.load('token', 'other')).rejects.toThrow('pet_catalog_invalid');
  await expect(later.load('token', ' ')).rejects.toThrow('pet_catalog_invalid');
});

test.each([
  ['another schema', { schema: 2, savedAt: 1, catalog: catalog('old') }],
  ['no time', { schema: 1, savedAt: '1', catalog: catalog('old') }],
  ['half a catalog', { schema: 1, savedAt: 1, catalog: { jobs: [] } }],
])('a record with %s counts as none', async (_, record) => {
  // The rejected record leaves nothing to fall back on, so the network error surfaces.
  const { world, load } = phone(createMemoryStore({ [KEY]: JSON.stringify(record) }));
  world.answer = null;
  await expect(load('token', '林/1')).rejects.toThrow('offline');
});
