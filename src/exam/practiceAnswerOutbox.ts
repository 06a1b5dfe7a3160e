import {
  type PracticeAnswerSyncInput,
  type PracticeAnswerSyncResult,
  parsePracticeAnswerSyncInput,
} from '@/contracts/practiceAnswer';
import { createKeyedQueue } from '@/core/queue';
import { createStore } from '@/core/signals';
import type { KeyValueStore } from '@/core/storage';
import { isRecord } from '@/core/text';

const MAX_ENTRIES = 1000;
const MAX_STORED_LENGTH = 2_000_000;

const FULL = '待同步答案已满，请先联网同步后再继续作答';
const BLOCKED = '有作答暂时无法同步，记录仍保留在本机。可重试或到设置反馈。';
const RETRY = '答案已保存在本机，联网后会继续同步，也可以点重试。';
const STORAGE = '本机作答记录暂时无法读写，请重试；原记录不会被覆盖。';

type Entry = {
  request: PracticeAnswerSyncInput;
  /** The server has refused it. It waits for the user to try again. */
  blocked?: true;
};
export type PracticeAnswerOutboxRecord = { version: 1; entries: Entry[] };

export type PracticeAnswerSyncSnapshot = {
  userId: string | null;
  /** The stored answers of the account have been read. */
  ready: boolean;
  pending: number;
  syncing: boolean;
  error: string | null;
  /** Rises with every answer that the server has confirmed. */
  revision: number;
};

type OnComplete = (reply: PracticeAnswerSyncResult) => void;

/** One stretch of one session. Whatever waits checks afterwards that it is still the active one. */
type Account = {
  readonly userId: string;
  readonly token: string;
  entries: readonly Entry[];
  loaded: boolean;
  running: boolean;
  readonly callbacks: Map<string, OnComplete>;
};

const INACTIVE: PracticeAnswerSyncSnapshot = {
  userId: null,
  ready: false,
  pending: 0,
  syncing: false,
  error: null,
  revision: 0,
};

export const practiceAnswerOutboxKey = (userId: string) =>
  `norvane.practice-answer-outbox.v1:${encodeURIComponent(userId)}`;

const sessionChanged = () => new Error('practice_session_changed');

/** Answers are never lost for being unreadable: what can't be read stays as it is, and nothing is added to it. */
function decode(text: string): Entry[] {
  const invalid = () => new Error('practice_storage_invalid');
  if (text.length > MAX_STORED_LENGTH) throw invalid();
  const stored: unknown = JSON.parse(text);
  if (!isRecord(stored) || stored.version !== 1 || !Array.isArray(stored.entries)) throw invalid();
  if (stored.entries.length > MAX_ENTRIES) throw invalid();
  const entries = stored.entries.map((entry: unknown): Entry => {
    const { request, blocked } = isRecord(entry) ? entry : {};
    return { request: parsePracticeAnswerSyncInput(request), ...(blocked === true && { blocked }) };
  });
  if (new Set(entries.map(({ request }) => request.clientRequestId)).size < entries.length) throw invalid();
  return entries;
}

/** The server will say the same however often it is asked. Anything else may pass. */
const isRefusal = (error: unknown) => [400, 404, 409, 422].includes((error as { status?: number } | null)?.status ?? 0);

/**
 * Practice answers on their way to the server. An answer counts as given once it is stored here; it leaves when the
 * server has confirmed it. The server gets them one at a time, in their order, and knows a repeated one by its id.
 */
export function createPracticeAnswerOutbox(
  storage: Pick<KeyValueStore, 'get' | 'set' | 'remove'>,
  send: (token: string, request: PracticeAnswerSyncInput) => Promise<PracticeAnswerSyncResult>,
) {
  const snapshot = createStore(INACTIVE);
  const inLane = createKeyedQueue();
  const erased = new Set<string>();
  let active: Account | null = null;

  const isActive = (account: Account) => account === active;

  function publish(account: Account, change: Partial<PracticeAnswerSyncSnapshot> = {}) {
    if (!isActive(account)) return;
    const { userId, loaded, entries } = account;
    snapshot.set((held) => ({ ...held, userId, ready: loaded, pending: entries.length, ...change }));
  }

  const load = (account: Account) =>
    inLane(account.userId, async () => {
      if (account.loaded || !isActive(account)) return;
      const text = await storage.get(practiceAnswerOutboxKey(account.userId));
      if (!isActive(account)) return;
      account.entries = text === null ? [] : decode(text);
      account.loaded = true;
      publish(account, { error: account.entries.some(({ blocked }) => blocked) ? BLOCKED : null });
    });

  /** Call it inside the lane. The list in memory changes only once the new one is stored. */
  async function store(account: Account, entries: readonly Entry[]) {
    const key = practiceAnswerOutboxKey(account.userId);
    if (entries.length > 0) await storage.set(key, JSON.stringify({ version: 1, entries }));
    else await storage.remove(key);
    account.entries = entries;
  }

  const change = (account: Account, next: (entries: readonly Entry[]) => readonly Entry[]) =>
    inLane(account.userId, async () => {
      if (isActive(account)) await store(account, next(account.entries));
    });

  const nextEntry = (account: Account) =>
    isActive(account) ? account.entries.find(({ blocked }) => !blocked) : undefined;

  /** Delivers one answer. False when the others have to wait behind it. */
  async function deliver(account: Account, { request }: Entry): Promise<boolean> {
    const isThis = (entry: Entry) => entry.request.clientRequestId === request.clientRequestId;
    let reply: PracticeAnswerSyncResult;
    try {
      reply = await send(account.token, request);
    } catch (error) {
      if (!isRefusal(error)) {
        publish(account, { error: RETRY });
        return false;
      }
      await change(account, (entries) => entries.map((entry) => (isThis(entry) ? { request, blocked: true } : entry)));
      publish(account, { error: BLOCKED });
      return true;
    }
    await change(account, (entries) => entries.filter((entry) => !isThis(entry)));
    if (!isActive(account)) return false;
    const { error, revision } = snapshot.get();
    const someBlocked = account.entries.some(({ blocked }) => blocked);
    publish(account, { error: someBlocked ? error : null, revision: revision + 1 });
    const onComplete = account.callbacks.get(request.clientRequestId);
    account.callbacks.delete(request.clientRequestId);
    try {
      onComplete?.(reply);
    } catch (failure) {
      console.warn('[practiceAnswers] a listener failed', failure);
    }
    return true;
  }

  async function flush(force = false) {
    const account = active;
    if (!account || account.running) return;
    account.running = true;
    try {
      await load(account);
      if (force) await change(account, (entries) => entries.map(({ request }) => ({ request })));
      publish(account, { syncing: nextEntry(account) !== undefined, ...(force && { error: null }) });
      // Looked for afresh each time. Nothing waits between the last look and the end, so that no new answer is missed.
      for (let entry = nextEntry(account); entry; entry = nextEntry(account)) {
        if (!(await deliver(account, entry))) break;
      }
    } catch {
      publish(account, { error: STORAGE });
    } finally {
      account.running = false;
      publish(account, { syncing: false });
    }
  }

  function stop() {
    active = null;
    snapshot.set(INACTIVE);
  }

  return {
    getSnapshot: snapshot.get,
    subscribe: snapshot.subscribe,
    isActiveToken: (token: string) => token !== '' && active?.token === token,
    /** Names the signed-in account and begins to deliver what it has left. */
    activate(userId: string, token: string) {
      if (active?.userId === userId && active.token === token) return;
      stop();
      if (erased.has(userId)) return;
      active = { userId, token, entries: [], loaded: false, running: false, callbacks: new Map() };
      publish(active);
      void flush();
    },
    /** Stored answers stay. */
    stop,
    /** `force` also tries again what the server has refused. */
    flush,
    /** Resolves once the answer is on the device. `onComplete` may get the server's reply much later, or never. */
    async enqueue(userId: string, token: string, input: unknown, onComplete?: OnComplete) {
      const account = active;
      if (account?.userId !== userId || account.token !== token) throw sessionChanged();
      const request = parsePracticeAnswerSyncInput(input);
      await load(account);
      await inLane(userId, async () => {
        if (!isActive(account)) throw sessionChanged();
        const known = account.entries.find((entry) => entry.request.clientRequestId === request.clientRequestId);
        if (!known) {
          if (account.entries.length >= MAX_ENTRIES) throw new Error(FULL);
          await store(account, [...account.entries, { request }]);
        } else if (JSON.stringify(known.request) !== JSON.stringify(request)) {
          throw new Error('practice_request_conflict');
        }
        if (onComplete) account.callbacks.set(request.clientRequestId, onComplete);
        publish(account);
      });
      if (!isActive(account)) throw sessionChanged();
      void flush();
    },
    /** Forgets a deleted account for the rest of this run. */
    async erase(userId: string) {
      erased.add(userId);
      if (active?.userId === userId) stop();
      await inLane(userId, () => storage.remove(practiceAnswerOutboxKey(userId)));
    },
  };
}
