import { NetworkError } from '@/api/errors';
import type { AccountData } from '@/core/account';
import { createKeyedQueue } from '@/core/queue';
import { createStoredValue, type KeyValueStore } from '@/core/storage';
import { isRecord } from '@/core/text';
import { keyValue } from '@/native/keyValue';
import { random } from '@/native/random';
import { windowHolds } from '@/native/windowHolds';
import type { WindowHolds } from '@/native/windowHolds.types';
import { createNoteWriter, type NotePlace } from './noteWriter';
import type { NoteDraft } from './saveQueue';

/** A text that the server does not have yet. */
export type UnsentNote = NoteDraft & {
  place: NotePlace;
  /** Rises with every change of the text. */
  writtenAt: number;
  /** It is being written; after a crash this says where the writer was. */
  open: boolean;
};
export type UnsentEntry = { key: string; note: UnsentNote };

const PREFIX = 'norvane.unsentNote';

function decode(json: unknown): UnsentNote | null {
  if (!isRecord(json) || !isRecord(json.place)) return null;
  const { title, body, writtenAt, place } = json;
  const whole = [title, body, place.noteId, place.writerId].every((text) => typeof text === 'string');
  return whole && typeof writtenAt === 'number' ? (json as UnsentNote) : null;
}

/**
 * What was typed, until the server has it: one entry for each text. Signing out leaves them for the next time that the
 * account signs in here.
 */
export function createUnsentNotes(store: KeyValueStore, newId: () => string, windows?: WindowHolds) {
  const storedValue = createStoredValue(store);
  const inLane = createKeyedQueue();
  const valueAt = (key: string) => storedValue({ key, decode });
  /** Those that an editor is at work on; it sends them itself. */
  const held = new Set<string>();

  const keysOf = async (accountId: string) =>
    (await store.keys()).filter((key) => key.startsWith(`${PREFIX}:${accountId}:`));

  /** Without those that another window is at work on: with two hands, one writer would write over itself. */
  async function list(accountId: string): Promise<UnsentEntry[]> {
    const inWindows = await windows?.names();
    const keys = (await keysOf(accountId)).filter((key) => held.has(key) || !inWindows?.has(key));
    const notes = await Promise.all(keys.map((key) => valueAt(key).read()));
    return keys.flatMap((key, at) => (notes[at] ? [{ key, note: notes[at] }] : []));
  }

  const put = (key: string, note: UnsentNote) => valueAt(key).write(note);
  /** The server has the text of that moment, and with it every earlier one. */
  const arrived = (key: string, writtenAt: number) =>
    valueAt(key).update((note) => (note && note.writtenAt > writtenAt ? note : null));

  async function send({ key, note }: UnsentEntry, token: () => string | null): Promise<boolean> {
    const parted = (place: NotePlace) => {
      if (held.has(key)) throw new Error('An editor has taken this text over.');
      return put(key, { ...note, place });
    };
    const { copied } = await createNoteWriter({ place: note.place, token, newId, parted }).write(note, note.writtenAt);
    await arrived(key, note.writtenAt);
    return copied;
  }

  return {
    newKey: (accountId: string) => `${PREFIX}:${accountId}:${newId()}`,
    list,
    put,
    arrived,
    hold(key: string): () => void {
      held.add(key);
      const release = windows?.hold(key);
      return () => {
        held.delete(key);
        release?.();
      };
    },
    /**
     * Sends what earlier visits have left behind. A text whose note has changed elsewhere becomes a copy beside it;
     * `copies` tells how many. What cannot be sent now stays for the next time.
     */
    sendAll: (accountId: string, token: () => string | null): Promise<{ copies: number }> =>
      inLane(accountId, async () => {
        let copies = 0;
        for (const entry of await list(accountId)) {
          if (held.has(entry.key)) continue;
          try {
            if (await send(entry, token)) copies += 1;
          } catch (error) {
            if (error instanceof NetworkError) break;
          }
        }
        return { copies };
      }),
    erase: async (accountId: string) => store.removeMany(await keysOf(accountId)),
  };
}

export type UnsentNotes = ReturnType<typeof createUnsentNotes>;
export const unsentNotes = createUnsentNotes(keyValue, random.uuid, windowHolds);

export const unsentNoteData: AccountData = { name: 'unsent notes', erase: unsentNotes.erase };
