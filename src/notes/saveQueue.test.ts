/*
 * Checks the save queue's order, failure and end with writes that the test itself settles. A call
 * of `write` lands in `writes` with an `end` that resolves or rejects it, while `reports` gathers
 * the states in the order they are told. `beforeEach` empties both, so `writes[0]` is the first
 * write of the running test.
 */
import { beforeEach, expect, test } from 'vitest';
import { createNoteSaveQueue, type NoteDraft } from './saveQueue';

const text = (body: string): NoteDraft => ({ title: '', body });

let reports: string[];
let writes: { body: string; end: (error?: Error) => void }[];
const open = (initial?: NoteDraft) =>
  createNoteSaveQueue({
    initial,
    write: ({ body }) =>
      new Promise((resolve, reject) => {
        writes.push({ body, end: (error) => (error ? reject(error) : resolve()) });
      }),
    onState: (state, error) => void reports.push(error ? `${state}: ${(error as Error).message}` : state),
  });
/**
 * A timer fires only after the waiting promise callbacks have run. `flush` starts its first write
 * in such a callback, so `writes[0]` does not exist before a turn.
 */
const turn = () => new Promise((resolve) => setTimeout(resolve));

beforeEach(() => {
  reports = [];
  writes = [];
});

test('writes one after another, each time the newest text', async () => {
  const queue = open();
  queue.replaceDraft(text('a'));
  const saved = queue.flush();
  expect(queue.flush()).toBe(saved);
  await turn();
  queue.replaceDraft(text('ab'));
  queue.replaceDraft(text('abc'));
  queue.hydrate(text('from elsewhere'));
  writes[0].end();
  await turn();
  writes[1].end();
  expect(await saved).toBe(true);
  expect(writes.map(({ body }) => body)).toEqual(['a', 'abc']);
  // One 'saving' for the write of 'a', two for the drafts typed meanwhile, and a fourth as the
  // loop goes on to 'abc'. The ignored `hydrate` reports nothing.
  expect(reports).toEqual(['dirty', 'saving', 'saving', 'saving', 'saving', 'saved']);
  expect(queue.isDirty()).toBe(false);
});

test('keeps the text of a failed write, and writes nothing that was taken back', async () => {
  const queue = open(text('a'));
  queue.replaceDraft(text('ab'));
  const failed = queue.flush();
  await turn();
  writes[0].end(new Error('offline'));
  expect(await failed).toBe(false);
  expect(queue.isDirty()).toBe(true);
  // This is the text last written. The change still reports 'dirty', but the next `flush` finds no
  // difference and goes straight to 'saved'.
  queue.replaceDraft(text('a'));
  expect(await queue.flush()).toBe(true);
  expect(writes).toHaveLength(1);
  expect(reports).toEqual(['dirty', 'saving', 'failed: offline', 'dirty', 'saved']);
});

test('is silent once disposed, also about a write under way', async () => {
  const queue = open();
  queue.replaceDraft(text('a'));
  const saved = queue.flush();
  await turn();
  queue.dispose();
  writes[0].end();
  expect(await saved).toBe(false);
  queue.replaceDraft(text('b'));
  queue.hydrate(text('c'));
  expect(await queue.flush()).toBe(false);
  expect(queue.draft()).toEqual(text('a'));
  expect(reports).toEqual(['dirty', 'saving']);
});
