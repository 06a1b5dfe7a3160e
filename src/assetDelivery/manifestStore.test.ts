/*
 * Runs the manifest store over a plain object in place of files. `openStore` can be given the
 * slots of an earlier store, which plays a restart, and `fault` makes the next write fail halfway.
 */
import { expect, it } from 'vitest';
import { createRemoteAssetManifestStore } from './manifestStore';
import { artEntry } from './testArt';

const entries = [artEntry('receipt-scenes/rain')];

function openStore(slots: Record<string, string> = {}) {
  const fault = { next: false };
  const store = createRemoteAssetManifestStore({
    read: async (slot) => slots[slot] ?? null,
    async commit(slot, text) {
      // Fails once, leaving the first 40 characters behind as an interrupted write would.
      if (fault.next) {
        fault.next = false;
        slots[slot] = text.slice(0, 40);
        throw new Error('disk full');
      }
      slots[slot] = text;
    },
  });
  const revisions = () => [0, 1].map((slot) => /"revision":(\d+)/u.exec(slots[`manifest-${slot}.json`] ?? '')?.[1]);
  return { store, slots, fault, revisions };
}

it('writes by turns into two slots and answers the newest, also after a restart', async () => {
  const { store, slots, revisions } = openStore();
  expect(await store.load()).toBeNull();
  // Both saves start together but run in turn: revision 1 goes to slot 1, revision 2 to slot 0.
  await Promise.all([store.save(entries, 10), store.save(entries, 20)]);
  expect(revisions()).toEqual(['2', '1']);

  const restarted = openStore(slots);
  expect(await restarted.store.load()).toEqual({ version: 1, revision: 2, fetchedAt: 20, entries });
  await restarted.store.save(entries, 30);
  expect(revisions()).toEqual(['2', '3']);
});

it('keeps the last good manifest when a write is cut short, and writes over the damage', async () => {
  const { store, fault } = openStore();
  await store.save(entries, 10);
  fault.next = true;
  const failed = store.save(entries, 20);
  // Queued before the failure is known, so it also shows that a failed save does not block the
  // next. The damaged slot does not count, so revision 2 is given out again and lands in the same
  // slot.
  const next = store.save(entries, 30);
  await expect(failed).rejects.toThrow('disk full');
  await next;
  expect(await store.load()).toMatchObject({ revision: 2, fetchedAt: 30 });
});

it('neither writes nor believes a manifest with a flaw', async () => {
  const { store, slots } = openStore();
  await store.save([], 10);
  // A time of 0 is not accepted, and the repeated entry below raises an issue, so neither save
  // writes.
  await store.save(entries, 0);
  await store.save([...entries, ...entries], 10);
  expect(slots).toEqual({});

  // One entry here is good, yet the single issue from `null` is enough to reject the snapshot.
  slots['manifest-1.json'] = JSON.stringify({ version: 1, revision: 5, fetchedAt: 1, entries: [...entries, null] });
  expect(await store.load()).toBeNull();
});
