/*
 * Lists, reads and writes notes and folders, and moves notes through the trash. Deleting can name
 * the version it is based on; restoring and deleting for good must name it, together with the time
 * of deletion.
 */
import type { NewNote, NoteFolder, NoteList, NoteRecord, NoteUpdate, TrashedNoteRow } from '@/contracts/notes';
import { call, seg } from '../call';

/**
 * Both values are required by `restoreNote` and `permanentlyDeleteNote`, which send them unchanged
 * as the body.
 */
type TrashedVersion = { baseVersion: number; deletedAt: number };
/**
 * Both fields are optional, so an empty object also fits this type.
 */
type Confirmation = { ok?: boolean; id?: string };

export const notes = {
  listNotes: (token: string) => call<NoteList>('GET', '/notes/v2', token),
  getNote: (token: string, noteId: string) => call<{ note: NoteRecord }>('GET', `/notes/v2/${seg(noteId)}`, token),
  createNote: (token: string, note: NewNote) => call<{ note: NoteRecord }>('POST', '/notes/v2', token, note),
  updateNote: (token: string, noteId: string, note: NoteUpdate) =>
    call<{ note: NoteRecord }>('PUT', `/notes/v2/${seg(noteId)}`, token, note),
  // Without a version the request has no body at all. The check is against `undefined`, so version
  // 0 is still sent as `{ baseVersion: 0 }`.
  deleteNote: (token: string, noteId: string, baseVersion?: number) =>
    call<Confirmation>(
      'DELETE',
      `/notes/v2/${seg(noteId)}`,
      token,
      baseVersion === undefined ? undefined : { baseVersion },
    ),
  listNoteTrash: (token: string) => call<{ notes: TrashedNoteRow[] }>('GET', '/notes/v2/trash/list', token),
  restoreNote: (token: string, noteId: string, request: TrashedVersion) =>
    call<Confirmation>('POST', `/notes/v2/${seg(noteId)}/restore`, token, request),
  permanentlyDeleteNote: (token: string, noteId: string, request: TrashedVersion) =>
    call<Confirmation>('DELETE', `/notes/v2/${seg(noteId)}/permanent`, token, request),
  createNoteFolder: (token: string, name: string) =>
    call<{ folder: NoteFolder }>('POST', '/notes/v2/folders', token, { name }),
  deleteNoteFolder: (token: string, folderId: string) => call('DELETE', `/notes/v2/folders/${seg(folderId)}`, token),
};
