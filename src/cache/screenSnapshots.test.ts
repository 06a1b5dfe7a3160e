/*
 * Runs the snapshot functions on a store in memory with a fixed clock, to check whose data comes
 * back, what damaged text reads as, and what clearing leaves.
 */
import { expect, it } from 'vitest';
import { createMemoryStore } from '@/core/storage';
import { createScreenSnapshots } from './screenSnapshots';

it('gives back what was written, to the same account and version only', async () => {
  const { readScreenSnapshot, writeScreenSnapshot } = createScreenSnapshots(createMemoryStore(), () => 7);
  await writeScreenSnapshot('a', 'chat-history', 1, [{ id: 'm1' }]);
  await writeScreenSnapshot(null, 'chat-history', 1, ['nobody']);
  expect(await readScreenSnapshot('a', 'chat-history', 1)).toEqual([{ id: 'm1' }]);
  expect(await readScreenSnapshot('a', 'chat-history', 2)).toBeNull();
  expect(await readScreenSnapshot('b', 'chat-history', 1)).toBeNull();
  expect(await readScreenSnapshot(null, 'chat-history', 1)).toBeNull();
});

// '{' makes the parser throw, while '{"v":1}' has the right version but no value; both must end as
// null.
it.each(['null', '{"v":1}', '{', '[]', '7'])('reads the stored text %s as none', async (text) => {
  const { readScreenSnapshot } = createScreenSnapshots(
    createMemoryStore({ 'norvane.screenSnapshot:a:x': text }),
    () => 7,
  );
  expect(await readScreenSnapshot('a', 'x', 1)).toBeNull();
});

it('clears one account, a write that is still under way included', async () => {
  const store = createMemoryStore();
  const slowToWrite = {
    ...store,
    async set(key: string, value: string) {
      await new Promise((resolve) => setTimeout(resolve, 2));
      await store.set(key, value);
    },
  };
  const { writeScreenSnapshot, clearScreenSnapshotsForUser } = createScreenSnapshots(slowToWrite, () => 7);
  await writeScreenSnapshot('b', 'x', 1, 1);
  // All three calls begin together. Clearing marks the account as signed out at once, so a write
  // whose turn comes later stores nothing, and the erase queued behind them removes what an
  // earlier one stored.
  await Promise.all([
    writeScreenSnapshot('a', 'x', 1, 1),
    writeScreenSnapshot('a', 'y', 1, 1),
    clearScreenSnapshotsForUser('a'),
  ]);
  expect(await store.keys()).toEqual(['norvane.screenSnapshot:b:x']);
});
