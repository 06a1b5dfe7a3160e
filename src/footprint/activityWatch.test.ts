/*
 * Drives the watch with a memory store and a request that stays open until the test answers it.
 * This lets a test act between question and answer, where the order of events matters. The array
 * of counts records both callbacks, with 0 standing for a read.
 */
import { expect, it } from 'vitest';
import type { ActivityAnswer } from '@/contracts/activity';
import { createMemoryStore } from '@/core/storage';
import { activityReadKey, createActivityWatch } from './activityWatch';

function setUp(entries: Record<string, string> = {}) {
  const store = createMemoryStore(entries);
  const asked: (number | null)[] = [];
  const counts: number[] = [];
  let answer: ((value: ActivityAnswer) => void) | null = null;
  const watch = createActivityWatch({
    userId: 'u 1',
    store,
    isForeground: () => true,
    fetchActivity: (after) => {
      asked.push(after);
      return new Promise((resolve) => {
        answer = resolve;
      });
    },
    onCounts: ({ unreadCount }) => counts.push(unreadCount),
    onRead: () => counts.push(0),
  });
  // A timer runs after the promise callbacks already waiting, so the store's reads and the watch's
  // follow-up steps are done by then.
  const settle = () => new Promise((resolve) => setTimeout(resolve));
  const reply = async (unreadCount: number, serverTime = 100) => {
    await settle();
    answer?.({ unreadCount, pendingPlanCount: 0, serverTime });
    await settle();
  };
  return { store, asked, counts, watch, reply, settle };
}

it('starts from the server time of the first answer and keeps it', async () => {
  // A negative mark is not a valid server time and decodes to null, so the first request asks
  // without one.
  const { store, asked, counts, watch, reply } = setUp({ [activityReadKey('u 1')]: '-4' });
  void watch.refresh();
  await reply(3, 50);
  expect(asked).toEqual([null]);
  expect(counts).toEqual([3]);
  expect(await store.get(activityReadKey('u 1'))).toBe('50');
});

it('drops an answer that a newer reading has overtaken and asks again', async () => {
  const { asked, counts, watch, reply, settle } = setUp({ [activityReadKey('u 1')]: '50' });
  void watch.refresh();
  await settle();
  await watch.markRead(80);
  // Not a whole number, so it is ignored: neither a second 0 nor a new mark comes of it.
  await watch.markRead(1.5);
  // This answers the request that asked from 50, so 9 is never reported; the next one asks from
  // 80.
  await reply(9);
  await reply(1);
  expect(asked).toEqual([50, 80]);
  expect(counts).toEqual([0, 1]);
});

it('says nothing once it is over', async () => {
  const { store, counts, watch, reply } = setUp();
  void watch.refresh();
  watch.dispose();
  await reply(5);
  await watch.markRead(70);
  expect(counts).toEqual([]);
  expect(await store.get(activityReadKey('u 1'))).toBeNull();
});
