/*
 * Runs the outbox against a memory store and a fake server, so that a test can choose when the
 * network fails and which ids are refused. `setUp` joins the two and adds helpers that enqueue for
 * one account and wait until background delivery has settled. The tests then compare the snapshot,
 * the ids that reached the server and the stored text.
 */
import { expect, it, vi } from 'vitest';
import type { PracticeAnswerSyncInput } from '@/contracts/practiceAnswer';
import { createMemoryStore } from '@/core/storage';
import { createPracticeAnswerOutbox, practiceAnswerOutboxKey } from './practiceAnswerOutbox';

const KEY = practiceAnswerOutboxKey('lin');
/**
 * The id depends on the number alone, so giving a number twice makes a repeat, and changing
 * another field makes a conflict.
 */
const idOf = (number: number) => `answer-number-${String(number).padStart(4, '0')}`;
const answer = (number: number, more: Partial<PracticeAnswerSyncInput> = {}): PracticeAnswerSyncInput => ({
  clientRequestId: idOf(number),
  questionId: `q${number}`,
  selectedAnswer: 0,
  examType: 'physician',
  subject: '',
  mode: 'daily',
  ...more,
});

/** An outbox whose server answers by `respond`: a status refuses, 0 stands for no network. */
function setUp(stored?: unknown) {
  const store = createMemoryStore(stored === undefined ? {} : { [KEY]: JSON.stringify(stored) });
  const sent: string[] = [];
  const statuses = new Map<string, number>();
  const server = { offline: false };
  const outbox = createPracticeAnswerOutbox(store, async (_, { clientRequestId }) => {
    if (server.offline) throw new Error('offline');
    // Noted before the status is looked up: a refused attempt counts as sent, an offline one does
    // not.
    sent.push(clientRequestId);
    const status = statuses.get(clientRequestId);
    if (status) throw Object.assign(new Error('refused'), { status });
    return { petMessage: clientRequestId };
  });
  // `enqueue` resolves before delivery is over, so the state has to be polled until `syncing` is
  // false.
  const shows = (state: object) =>
    vi.waitFor(() => expect(outbox.getSnapshot()).toMatchObject({ syncing: false, ...state }));
  const give = (number: number, more?: Partial<PracticeAnswerSyncInput>) =>
    outbox.enqueue('lin', 'token', answer(number, more));
  return { store, sent, statuses, server, outbox, shows, give };
}

it('keeps answers while there is no network and delivers them in order', async () => {
  const { store, sent, server, outbox, shows, give } = setUp();
  server.offline = true;
  outbox.activate('lin', 'token');
  for (const number of [1, 2, 3]) await give(number);
  await shows({ pending: 3, error: expect.stringContaining('联网后会继续同步') });

  server.offline = false;
  const heard = vi.fn();
  // Answer 3 is already stored with equal content, so this adds no fourth entry. It registers the
  // callback and starts the delivery of all three, hence revision 3.
  await outbox.enqueue('lin', 'token', answer(3), heard);
  await shows({ pending: 0, revision: 3, error: null });
  expect(sent).toEqual([1, 2, 3].map(idOf));
  expect(heard).toHaveBeenCalledExactlyOnceWith({ petMessage: idOf(3) });
  // Once the last answer is confirmed, the key is removed instead of holding an empty list.
  expect(await store.keys()).toEqual([]);
});

it('goes past a refused answer, and tries it again only when asked to', async () => {
  const { sent, statuses, outbox, shows, give } = setUp();
  statuses.set(idOf(1), 409);
  outbox.activate('lin', 'token');
  await give(1);
  await give(2);
  // 409 is a refusal: answer 1 stays behind as blocked while answer 2 is confirmed, which leaves
  // one pending and one counted in `revision`.
  await shows({ pending: 1, revision: 1, error: expect.stringContaining('反馈') });
  // Without `force` the blocked entry is skipped, so `sent` doesn't grow.
  await outbox.flush();
  expect(sent).toEqual([1, 2].map(idOf));

  statuses.clear();
  await outbox.flush(true);
  expect(outbox.getSnapshot()).toMatchObject({ pending: 0, error: null });
});

it('lets nothing pass an answer that the server may still take', async () => {
  const { sent, statuses, outbox, shows, give } = setUp();
  statuses.set(idOf(1), 503);
  outbox.activate('lin', 'token');
  await Promise.all([give(1), give(2)]);
  await shows({ pending: 2, error: expect.stringContaining('联网后会继续同步') });
  // Compared as a set because both calls start a flush, and answer 1 may be tried more than once.
  // Answer 2 must not appear, since 503 is no refusal and ends the round.
  expect(new Set(sent)).toEqual(new Set([idOf(1)]));
});

it('takes an id once, and refuses it for another answer', async () => {
  const { server, outbox, give } = setUp();
  server.offline = true;
  outbox.activate('lin', 'token');
  await give(1);
  await give(1);
  await expect(give(1, { selectedAnswer: 3 })).rejects.toThrow('practice_request_conflict');
  expect(outbox.getSnapshot().pending).toBe(1);
});

it('is full with 1000 answers', async () => {
  // Blocked entries are not delivered on activation, so the list is still full when the answer
  // with the new id 1000 arrives.
  const entries = Array.from({ length: 1000 }, (_, number) => ({ request: answer(number), blocked: true }));
  const { outbox, give } = setUp({ version: 1, entries });
  outbox.activate('lin', 'token');
  await expect(give(1000)).rejects.toThrow('待同步答案已满');
});

it.each([
  ['of a later version', { version: 2, entries: [] }],
  ['with an answer twice', { version: 1, entries: [{ request: answer(1) }, { request: answer(1) }] }],
  ['with a broken answer', { version: 1, entries: [{ request: answer(1, { questionId: '' }) }] }],
])('neither reads nor overwrites a record %s', async (_, stored) => {
  const { store, outbox, give } = setUp(stored);
  outbox.activate('lin', 'token');
  await expect(give(2)).rejects.toThrow(/practice_storage_invalid|invalid_practice_record/);
  // The message comes from the flush that `activate` started; the rejected `enqueue` publishes
  // nothing itself.
  await vi.waitFor(() => expect(outbox.getSnapshot().error).toContain('原记录不会被覆盖'));
  expect(outbox.getSnapshot().ready).toBe(false);
  expect(await store.get(KEY)).toBe(JSON.stringify(stored));
});

it('belongs to the active session, and stays empty for a deleted account', async () => {
  const { store, server, outbox, give } = setUp();
  server.offline = true;
  await expect(give(1)).rejects.toThrow('practice_session_changed');
  outbox.activate('lin', 'token');
  await give(1);
  outbox.activate('zhou', 'other');
  await expect(give(2)).rejects.toThrow('practice_session_changed');
  // Switching accounts leaves the first account's answer in storage; only its delivery stops.
  expect(await store.keys()).toEqual([KEY]);

  await outbox.erase('lin');
  // An erased account is not activated again by the same outbox, even with its old token.
  outbox.activate('lin', 'token');
  expect([await store.keys(), outbox.isActiveToken('token')]).toEqual([[], false]);
});
