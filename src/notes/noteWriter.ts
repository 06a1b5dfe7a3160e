import { api } from '@/api';
import { ApiError } from '@/api/errors';
import { NOTE_VERSION_CONFLICT } from '@/contracts/notes';
import type { NoteDraft } from './saveQueue';

/** Where a text belongs on the server, and who writes it there. */
export type NotePlace = {
  /** A new note gets the id of its writer. */
  noteId: string;
  /** The version that the text goes back to; 0 until the server has the note. */
  baseVersion: number;
  /** For a note that is still to be made. */
  folderId: string | null;
  writerId: string;
  /** A copy beside another device's text bears a mark until its writer gives it another title than this. */
  copiedTitle?: string;
};

export const newPlace = (writerId: string, folderId: string | null): NotePlace => ({
  noteId: writerId,
  baseVersion: 0,
  folderId,
  writerId,
});

/** For whoever has typed beside another device. */
export const COPIED_NOTICE = {
  title: '云端有更新的版本',
  tone: 'warning',
  message: '这篇笔记在别处被改过。你手里的内容已另存为「本机冲突副本」，两个版本都在书架上。',
} as const;

export type NoteWriterOptions = {
  place: NotePlace;
  /** Null once the account that the text belongs to is no longer signed in. */
  token(): string | null;
  newId(): string;
  /** Remembers the place of a copy before it is sent: sent again after a crash, it is still one copy. */
  parted(place: NotePlace): Promise<unknown>;
};

const isBlank = ({ title, body }: NoteDraft) => !title.trim() && !body.trim();
const isConflict = (error: unknown) =>
  error instanceof ApiError && (error.status === 409 || error.code === NOTE_VERSION_CONFLICT);

/** Brings one text to the server as often as needed. Where somebody else has changed the note, both texts stay. */
export function createNoteWriter({ place: start, token, newId, parted }: NoteWriterOptions) {
  let place = start;

  /** True when this has made a copy beside somebody else's text. */
  async function send({ title, body }: NoteDraft, writtenAt: number): Promise<boolean> {
    const session = token();
    if (!session) throw new Error('请登录后保存笔记');
    const { noteId, baseVersion, folderId, writerId } = place;
    const makesCopy = baseVersion === 0 && place.copiedTitle !== undefined;
    const copiedTitle = makesCopy ? title : place.copiedTitle;
    const shownTitle = title === copiedTitle ? `${title || '无标题'}（本机冲突副本）` : title;
    const text = { title: shownTitle, body, writerId, writtenAt };
    const { note } =
      baseVersion === 0
        ? await api.createNote(session, { ...text, folderId })
        : await api.updateNote(session, noteId, { ...text, baseVersion });
    place = { ...place, noteId: note.id, baseVersion: note.version, copiedTitle };
    return makesCopy;
  }

  return {
    place: () => place,
    /** Another text takes over. */
    moveTo(next: NotePlace) {
      place = next;
    },
    async write(draft: NoteDraft, writtenAt: number): Promise<{ copied: boolean }> {
      if (place.baseVersion === 0 && isBlank(draft)) return { copied: false };
      try {
        return { copied: await send(draft, writtenAt) };
      } catch (error) {
        if (!isConflict(error)) throw error;
        place = { ...newPlace(newId(), place.folderId), copiedTitle: draft.title };
        await parted(place);
        return { copied: await send(draft, writtenAt) };
      }
    },
  };
}
