import { queueOf } from './queue';
import type { KeyValueStore } from './storage';

/** A write that has to survive a crash: it is kept before it is sent and leaves only once its answer is settled. */
export type PendingWrite<Request, Receipt> = {
  readonly savedAt: number;
  readonly request: Request;
  /** Null while nobody knows whether the server has carried it out. */
  readonly receipt: Receipt | null;
};

type Identified = { clientRequestId: string };

export type PendingSlot<Request extends Identified, Receipt> = {
  load(): Promise<PendingWrite<Request, Receipt> | null>;
  /** Fills the slot. The same request again gives the record already there; any other is refused. */
  save(request: Request): Promise<PendingWrite<Request, Receipt>>;
  recordReceipt(clientRequestId: string, receipt: Receipt): Promise<PendingWrite<Request, Receipt> | null>;
  /** Empties the slot when it holds this request, or whatever it holds when none is named. */
  clear(clientRequestId?: string): Promise<boolean>;
};

export type PendingSlotOptions<Request, Receipt> = {
  store: Pick<KeyValueStore, 'get' | 'set' | 'remove'>;
  key: string;
  /** Unlike a preference, an unreadable slot is an error, never a default: throw for anything that is not a record. */
  decode(text: string): PendingWrite<Request, Receipt>;
  encode?(record: PendingWrite<Request, Receipt>): string;
  conflict?(reason: 'pending_request_exists' | 'request_id_body_changed'): Error;
  now?(): number;
};

export function createPendingSlot<Request extends Identified, Receipt>({
  store,
  key,
  decode,
  encode = JSON.stringify,
  conflict = (reason) => new Error(reason),
  now = Date.now,
}: PendingSlotOptions<Request, Receipt>): PendingSlot<Request, Receipt> {
  const inLane = queueOf(store);

  async function read() {
    const text = await store.get(key);
    return text === null ? null : decode(text);
  }

  async function write(record: PendingWrite<Request, Receipt>) {
    await store.set(key, encode(record));
    return record;
  }

  return {
    load: () => inLane(key, read),
    save: (request) =>
      inLane(key, async () => {
        const held = await read();
        if (!held) return write({ savedAt: now(), request, receipt: null });
        if (held.request.clientRequestId !== request.clientRequestId) throw conflict('pending_request_exists');
        if (JSON.stringify(held.request) !== JSON.stringify(request)) throw conflict('request_id_body_changed');
        return held;
      }),
    recordReceipt: (clientRequestId, receipt) =>
      inLane(key, async () => {
        const held = await read();
        return held?.request.clientRequestId === clientRequestId ? write({ ...held, receipt }) : null;
      }),
    clear: (clientRequestId) =>
      inLane(key, async () => {
        const held = await read();
        if (!held || (clientRequestId !== undefined && held.request.clientRequestId !== clientRequestId)) return false;
        await store.remove(key);
        return true;
      }),
  };
}

export type PendingWriteRun<Request extends Identified, Receipt, Answer> = {
  slot: PendingSlot<Request, Receipt>;
  request: Request;
  send(request: Request): Promise<Answer>;
  receiptOf(answer: Answer): Receipt;
  /** Brings the views up to date before the slot is emptied, so that a crash here is noticed at the next start. */
  settle?(answer: Answer): Promise<void>;
  /** True for answers that say the server has refused the request for good: nothing is left to repeat. */
  isRefused?(error: unknown): boolean;
};

/** Kept first, sent with its request id, receipt stored, settled, cleared. An unclear end leaves the record in its slot. */
export async function executePendingWrite<Request extends Identified, Receipt, Answer>({
  slot,
  request,
  send,
  receiptOf,
  settle,
  isRefused = () => false,
}: PendingWriteRun<Request, Receipt, Answer>): Promise<Answer> {
  const { request: kept } = await slot.save(request);
  let answer: Answer;
  try {
    answer = await send(kept);
  } catch (error) {
    if (isRefused(error)) await slot.clear(kept.clientRequestId);
    throw error;
  }
  try {
    await slot.recordReceipt(kept.clientRequestId, receiptOf(answer));
  } catch (error) {
    // The write itself has succeeded; without the receipt it is only asked about again.
    console.warn('[pendingWrite] receipt not kept', error);
  }
  await settle?.(answer);
  await slot.clear(kept.clientRequestId);
  return answer;
}
