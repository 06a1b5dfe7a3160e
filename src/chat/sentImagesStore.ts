import { createAccountEpoch } from '@/core/account';
import { type ClearingSteps, durableClear, finishClearing } from '@/core/durableClear';
import { createKeyedQueue } from '@/core/queue';
import { sha256Hex } from '@/core/sha256';
import {
  CHAT_SENT_IMAGE_LIMITS,
  type ChatHistoryMessage,
  CLEARED_MARKER,
  entriesBeyondLimits,
  isChatMessageId,
  isSentImageName,
  isSentImageScope,
  isSentImageTicket,
  MAX_HISTORY,
  MAX_MESSAGE_IMAGES,
  matchEntriesToHistory,
  readSentImageIndex,
  type SentImageEntry,
  sentImageName,
  writeSentImageIndex,
} from './sentImagesIndex';

/** Storage of the photos. A scope is the digest of an account's id: the id itself stands in no key or path. */
export type ChatSentImagePorts = {
  read(scope: string): Promise<string | null>;
  write(scope: string, text: string): Promise<void>;
  removeIndex(scope: string): Promise<void>;
  uri(scope: string, name: string): string;
  newId(): string;
  now(): number;
  /** Copies a file into the account's folder and answers its size in bytes. */
  copy(scope: string, from: string, name: string): Promise<number>;
  list(scope: string): Promise<string[]>;
  remove(scope: string, name: string): Promise<void>;
  removeAll(scope: string): Promise<void>;
};

/** The copied photos of one send. Only the very record that `stage` gave is taken back. */
export type ChatImageTicket = { readonly id: string; readonly imageUris: readonly string[] };

/**
 * The photos that the user has sent in the chat. The server keeps a message's text, the phone its photos: they are
 * copied before the send, tied to the message once the server's history shows it, and dropped with it. A stop of the
 * app at any point leaves nothing behind for good: the next first use removes what no message owns.
 */
export function createChatSentImageStore(ports: ChatSentImagePorts) {
  const account = createAccountEpoch();
  const queue = createKeyedQueue();
  const indexes = new Map<string, readonly SentImageEntry[]>();
  /** Rises with every send and deletion, so that a history read before it binds and drops nothing. */
  const historyGenerations = new Map<string, number>();
  const issuedIn = new WeakMap<ChatImageTicket, number>();
  const addresses = new WeakMap<SentImageEntry, readonly string[]>();

  async function save(scope: string, entries: readonly SentImageEntry[]) {
    await ports.write(scope, writeSentImageIndex(entries));
    indexes.set(scope, entries);
  }

  async function removeEntries(scope: string, gone: readonly SentImageEntry[]) {
    if (gone.length === 0) return;
    await save(
      scope,
      (indexes.get(scope) ?? []).filter((entry) => !gone.includes(entry)),
    );
    for (const { name } of gone.flatMap((entry) => entry.images)) await ports.remove(scope, name);
  }

  const clearingSteps = (scope: string): ClearingSteps => ({
    mark: () => ports.write(scope, CLEARED_MARKER),
    erase: () => ports.removeAll(scope),
    unmark: () => ports.removeIndex(scope),
  });

  async function readStored(scope: string): Promise<SentImageEntry[]> {
    const text = await ports.read(scope);
    if (text === null) return [];
    if (text === CLEARED_MARKER) {
      await finishClearing(clearingSteps(scope));
      return [];
    }
    const entries = readSentImageIndex(text);
    if (entries) return entries;
    await ports.removeAll(scope);
    await save(scope, []);
    return [];
  }

  /** The first use in a process also rolls back a send that was cut short, and removes photos that no entry names. */
  async function load(scope: string): Promise<readonly SentImageEntry[]> {
    const held = indexes.get(scope);
    if (held) return held;
    const stored = await readStored(scope);
    const entries = stored.filter((entry) => entry.state !== 'staged');
    if (entries.length < stored.length) await save(scope, entries);
    indexes.set(scope, entries);
    const owned = new Set(entries.flatMap((entry) => entry.images.map((image) => image.name)));
    for (const name of await ports.list(scope)) {
      if (isSentImageName(name) && !owned.has(name)) await ports.remove(scope, name);
    }
    return entries;
  }

  function imageUris(scope: string, entry: SentImageEntry): readonly string[] {
    const known = addresses.get(entry);
    if (known) return known;
    const uris = entry.images.map((image) => ports.uri(scope, image.name));
    addresses.set(entry, uris);
    return uris;
  }

  function access(userId: string | null) {
    const binding = account.bindTo(userId);
    const current = binding.isCurrent;
    const scope = sha256Hex(userId ?? '');
    const generation = () => historyGenerations.get(scope) ?? 0;
    const run = <T>(task: () => Promise<T>) => queue(scope, task);

    function requireCurrent() {
      if (!current()) throw new Error('chat_image_account_changed');
    }

    async function loadCurrent() {
      requireCurrent();
      const entries = await load(scope);
      requireCurrent();
      return entries;
    }

    function invalidateHistory() {
      if (current()) historyGenerations.set(scope, generation() + 1);
    }

    async function copyPhotos(ticket: string, sources: readonly string[]) {
      const images: { name: string; bytes: number }[] = [];
      let total = 0;
      for (const [position, source] of sources.entries()) {
        if (!/^file:\/\//i.test(source)) throw new Error('chat_image_source_invalid');
        const name = sentImageName(ticket, position);
        const bytes = await ports.copy(scope, source, name);
        requireCurrent();
        total += bytes;
        if (!Number.isSafeInteger(bytes) || bytes <= 0 || total > CHAT_SENT_IMAGE_LIMITS.bytes) {
          throw new Error('chat_image_size_invalid');
        }
        images.push({ name, bytes });
      }
      return images;
    }

    /** Undoes a failed stage as far as storage allows; what stays is removed at the next start. */
    async function rollBack(ticket: string, photos: number) {
      const entry = indexes.get(scope)?.find((one) => one.ticket === ticket);
      if (entry) await removeEntries(scope, [entry]).catch(() => {});
      for (let position = 0; position < photos; position++) {
        await ports.remove(scope, sentImageName(ticket, position)).catch(() => {});
      }
    }

    async function stage(
      text: string,
      sources: readonly string[],
      historyBefore: readonly ChatHistoryMessage[],
    ): Promise<ChatImageTicket> {
      requireCurrent();
      if (sources.length < 1 || sources.length > MAX_MESSAGE_IMAGES || historyBefore.length > MAX_HISTORY) {
        throw new Error('chat_image_prepare_invalid');
      }
      const entries = await loadCurrent();
      if (entries.some((entry) => entry.state === 'staged')) throw new Error('chat_image_send_in_progress');
      const id = ports.newId().replaceAll('-', '').toLowerCase();
      if (!isSentImageTicket(id)) throw new Error('chat_image_ticket_invalid');
      if (entries.some((entry) => entry.ticket === id)) throw new Error('chat_image_ticket_duplicate');
      try {
        const entry: SentImageEntry = {
          ticket: id,
          fingerprint: sha256Hex(text),
          beforeIds: historyBefore.map((message) => message.id),
          state: 'staged',
          messageId: null,
          savedAt: ports.now(),
          images: await copyPhotos(id, sources),
        };
        await save(scope, [...entries, entry]);
        requireCurrent();
        const ticket = { id, imageUris: imageUris(scope, entry) };
        issuedIn.set(ticket, binding.epoch);
        return ticket;
      } catch (error) {
        await rollBack(id, sources.length);
        throw error;
      }
    }

    async function accept(ticket: ChatImageTicket): Promise<void> {
      requireCurrent();
      if (issuedIn.get(ticket) !== binding.epoch) throw new Error('chat_image_ticket_foreign');
      const entries = await loadCurrent();
      const staged = entries.find((entry) => entry.ticket === ticket.id && entry.state === 'staged');
      if (!staged) throw new Error('chat_image_ticket_missing');
      const accepted: SentImageEntry = { ...staged, state: 'accepted', savedAt: ports.now() };
      const next = entries.map((entry) => (entry === staged ? accepted : entry));
      await save(scope, next);
      requireCurrent();
      await removeEntries(scope, entriesBeyondLimits(next));
      requireCurrent();
    }

    async function discard(ticket: ChatImageTicket | null): Promise<void> {
      if (!current() || !ticket || issuedIn.get(ticket) !== binding.epoch) return;
      const entries = await load(scope);
      await removeEntries(
        scope,
        entries.filter((entry) => entry.ticket === ticket.id && entry.state === 'staged'),
      );
    }

    /** Ties photos to the server's whole history. `requireApplicable` throws once the history is out of date. */
    async function bind(messages: readonly ChatHistoryMessage[], requireApplicable: () => void) {
      const before = await load(scope);
      const after = matchEntriesToHistory(before, messages, sha256Hex);
      if (after.length === before.length && after.every((entry, index) => entry === before[index])) return;
      requireApplicable();
      await ports.write(scope, writeSentImageIndex(after));
      try {
        requireApplicable();
      } catch (error) {
        await ports.write(scope, writeSentImageIndex(before));
        throw error;
      }
      indexes.set(scope, after);
      const kept = new Set(after.map((entry) => entry.ticket));
      for (const { name } of before.filter((entry) => !kept.has(entry.ticket)).flatMap((entry) => entry.images)) {
        requireApplicable();
        await ports.remove(scope, name);
        requireApplicable();
      }
    }

    function withPhotos<M extends ChatHistoryMessage>(
      message: M,
      entries: readonly SentImageEntry[],
    ): M & ChatHistoryMessage {
      const copy: M & ChatHistoryMessage = { ...message };
      delete copy.imageUris;
      const entry = message.role === 'user' && entries.find((one) => one.messageId === message.id);
      if (entry && entry.fingerprint === sha256Hex(message.content)) copy.imageUris = imageUris(scope, entry);
      return copy;
    }

    async function project<M extends ChatHistoryMessage>(
      messages: readonly M[],
      authoritative: boolean,
      isApplicable: () => boolean,
    ): Promise<(M & ChatHistoryMessage)[]> {
      const requireApplicable = () => {
        requireCurrent();
        if (!isApplicable()) throw new Error('chat_image_history_superseded');
      };
      await loadCurrent();
      requireApplicable();
      if (authoritative) await bind(messages, requireApplicable);
      const entries = await load(scope);
      requireApplicable();
      return messages.map((message) => withPhotos(message, entries));
    }

    return {
      current,
      /** Called before a send or a deletion: histories read earlier no longer count. */
      invalidateHistory,
      /** Taken before a history is read; the answer tells whether that history still counts. */
      captureHistoryRead(): () => boolean {
        const mine = generation();
        return () => current() && generation() === mine;
      },
      stage: (text: string, sources: readonly string[], historyBefore: readonly ChatHistoryMessage[]) =>
        run(() => stage(text, sources, historyBefore)),
      accept: (ticket: ChatImageTicket) => run(() => accept(ticket)),
      /** Takes back a send that was not accepted. Anything else stays as it is. */
      discard: (ticket: ChatImageTicket | null) => run(() => discard(ticket)),
      removeMessages(messageIds: readonly string[]): Promise<void> {
        invalidateHistory();
        return run(async () => {
          requireCurrent();
          if (!messageIds.every(isChatMessageId)) throw new Error('chat_image_deleted_ids_invalid');
          const entries = await loadCurrent();
          await removeEntries(
            scope,
            entries.filter(({ messageId }) => messageId !== null && messageIds.includes(messageId)),
          );
          requireCurrent();
        });
      },
      /** The messages with their photos. `authoritative`: they are the server's whole current history. */
      project: <M extends ChatHistoryMessage>(
        messages: readonly M[],
        authoritative: boolean,
        isApplicable: () => boolean = () => true,
      ) => run(() => project(messages, authoritative, isApplicable)),
    };
  }

  async function clear(userId: string | null): Promise<void> {
    if (!userId) return;
    if (userId === account.current()) account.activate(null);
    const scope = sha256Hex(userId);
    await queue(scope, () => {
      indexes.delete(scope);
      return durableClear(clearingSteps(scope));
    });
  }

  return {
    access,
    clear,
    activate(userId: string | null): void {
      const previous = account.current();
      // A clearing that fails leaves its marker, and the next start makes up for it.
      if (account.activate(userId)) void clear(previous).catch(() => {});
    },
    /** Goes on with clearings that an earlier process did not finish. One that fails does not keep the others waiting. */
    async resumeCleared(scopes: readonly string[]): Promise<void> {
      const failures: unknown[] = [];
      for (const scope of scopes.filter(isSentImageScope)) {
        const resumed = queue(scope, async () => {
          if ((await ports.read(scope)) !== CLEARED_MARKER) return;
          indexes.delete(scope);
          await finishClearing(clearingSteps(scope));
        });
        await resumed.catch((error) => failures.push(error));
      }
      if (failures.length > 0) throw failures[0];
    },
  };
}
