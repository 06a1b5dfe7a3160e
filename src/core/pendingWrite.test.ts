/*
 * Runs pending writes against an in-memory store, following what the slot holds when a send
 * succeeds, fails without a clear answer or is refused. Slots made over the same store share its
 * record, as after a restart.
 */
import { describe, expect, it } from 'vitest';
import { createPendingSlot, executePendingWrite } from './pendingWrite';
import { createMemoryStore } from './storage';

type Request = { clientRequestId: string; amount: number };
const first: Request = { clientRequestId: 'r1', amount: 5 };

function slotOver(store = createMemoryStore()) {
  // The fixed clock makes savedAt exactly 7.
  return createPendingSlot<Request, number>({ store, key: 'slot', decode: (text) => JSON.parse(text), now: () => 7 });
}

describe('a write that survives a crash', () => {
  it('leaves its slot only after the answer is settled', async () => {
    const slot = slotOver();
    const seen: unknown[] = [];
    const answer = await executePendingWrite({
      slot,
      request: first,
      send: async (request) => request.amount * 2,
      receiptOf: (sent) => sent,
      // Loads the slot during settling, when the record must still be there with its receipt, 5 *
      // 2 = 10.
      settle: async () => void seen.push(await slot.load()),
    });
    expect(answer).toBe(10);
    expect(seen).toEqual([{ savedAt: 7, request: first, receipt: 10 }]);
    expect(await slot.load()).toBeNull();
  });

  it('keeps an unclear write for a repeat and forgets a refused one', async () => {
    const store = createMemoryStore();
    const run = (request: Request, refused: boolean) =>
      executePendingWrite({
        slot: slotOver(store),
        request,
        send: async () => Promise.reject(new Error('no answer')),
        receiptOf: () => 0,
        isRefused: () => refused,
      });
    await expect(run(first, false)).rejects.toThrow('no answer');
    // The failed first run left r1 in the store, so save refuses this one before anything is sent.
    await expect(run({ clientRequestId: 'r2', amount: 5 }, false)).rejects.toThrow('pending_request_exists');
    await expect(run({ ...first, amount: 6 }, false)).rejects.toThrow('request_id_body_changed');
    // The unchanged request passes save and is sent again; this time the error counts as a
    // refusal, which empties the slot.
    await expect(run(first, true)).rejects.toThrow('no answer');
    expect(await slotOver(store).load()).toBeNull();
  });

  it('never takes an unreadable slot for an empty one', async () => {
    // Both calls read before they change anything, so the parse error stops them.
    const slot = slotOver(createMemoryStore({ slot: '{"half' }));
    await expect(slot.save(first)).rejects.toThrow();
    await expect(slot.clear()).rejects.toThrow();
  });
});
