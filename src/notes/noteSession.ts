import { api } from '@/api';
import { type Clock, systemClock } from '@/core/clock';
import { type IdleRequest, runWhenIdle } from '@/core/idle';
import { random } from '@/native/random';
import { createNoteWriter, newPlace } from './noteWriter';
import { createNoteSaveQueue, type NoteDraft, type NoteSaveState } from './saveQueue';
import { type UnsentEntry, type UnsentNotes, unsentNotes } from './unsentNotes';

const AUTOSAVE_MS = 1_500;

export type NoteSessionOptions = {
  accountId: string;
  /** Absent for a new note. */
  noteId?: string;
  /** Where a new note, or a copy, is put. */
  folderId: string | null;
  /** Null once another account is signed in, or none. */
  token(): string | null;
  onState(state: NoteSaveState, error?: unknown): void;
  /** The note has changed elsewhere, and the text at hand now stands beside it as a copy. */
  onCopied(): void;
  unsent?: UnsentNotes;
  clock?: Clock;
};

/**
 * One note from its opening to its closing. What is typed goes to the device at the next idle moment and to the server
 * after a pause; the device forgets it once the server has it.
 */
export function createNoteSession({
  accountId,
  noteId,
  folderId,
  token,
  onState,
  onCopied,
  unsent = unsentNotes,
  clock = systemClock,
}: NoteSessionOptions) {
  let key = unsent.newKey(accountId);
  let release = unsent.hold(key);
  let writtenAt = 0;
  let writing = false;
  let cancelSave = () => {};
  let idle: IdleRequest | null = null;

  const writer = createNoteWriter({
    place: newPlace(random.uuid(), folderId),
    token,
    newId: random.uuid,
    parted() {
      // The copy is then made by whoever sends what was left behind.
      if (!queue.isActive()) throw new Error('The note was closed.');
      return store(true);
    },
  });
  const queue = createNoteSaveQueue({
    onState,
    async write(draft) {
      const typedAt = writtenAt;
      writing = true;
      try {
        const { copied } = await writer.write(draft, typedAt);
        if (copied && queue.isActive()) onCopied();
      } finally {
        writing = false;
      }
      await unsent.arrived(key, typedAt).catch(complain);
    },
  });

  const complain = (error: unknown) => console.warn('[notes] draft not kept', error);
  /** False when the device could not take it. */
  async function store(open: boolean): Promise<boolean> {
    idle?.cancel();
    idle = null;
    if (!queue.isDirty() && !writing) return true;
    try {
      await unsent.put(key, { ...queue.draft(), place: writer.place(), writtenAt, open });
      return true;
    } catch (error) {
      complain(error);
      return false;
    }
  }

  function save(): Promise<boolean> {
    cancelSave();
    return queue.flush();
  }

  /** What an earlier visit could not send. It is the newest there is, and can be read without a network. */
  function resume({ key: left, note }: UnsentEntry): NoteDraft {
    release();
    key = left;
    release = unsent.hold(key);
    writer.moveTo(note.place);
    writtenAt = note.writtenAt;
    // Whatever the server has, it is not this text.
    queue.hydrate({ title: note.title, body: `${note.body}\n` });
    queue.replaceDraft(note);
    void save();
    return queue.draft();
  }

  return {
    queue,
    save,
    /** The text to begin with: what was left behind, the server's, or none. */
    async open(): Promise<NoteDraft> {
      const left = await unsent.list(accountId).catch(() => []);
      const mine = left.find(({ note: { place, open } }) =>
        noteId ? place.noteId === noteId : open && place.baseVersion === 0 && place.folderId === folderId,
      );
      if (mine && queue.isActive() && !queue.isDirty()) return resume(mine);
      void unsent.sendAll(accountId, token).catch(complain);
      if (!noteId) return queue.draft();
      const session = token();
      if (!session) throw new Error('请登录后保存笔记');
      const { note } = await api.getNote(session, noteId);
      writer.moveTo({ ...writer.place(), noteId: note.id, baseVersion: note.version });
      queue.hydrate(note);
      return queue.draft();
    },
    isNew: () => writer.place().baseVersion === 0,
    edit(draft: NoteDraft) {
      queue.replaceDraft(draft);
      writtenAt = Math.max(clock.now(), writtenAt + 1);
      idle ??= runWhenIdle(() => void store(true));
      cancelSave();
      cancelSave = clock.after(AUTOSAVE_MS, () => void queue.flush());
    },
    /** Brings the text in safety on the device, at once. */
    keep: () => store(true),
    close() {
      cancelSave();
      // A text of an account that has just been deleted must not come back.
      const kept = token() ? store(false) : Promise.resolve();
      queue.dispose();
      void kept.finally(release);
    },
  };
}

export type NoteSession = ReturnType<typeof createNoteSession>;
