import { call, seg } from '../call';

export const notes = {
  listNotes: (token: string) => call('GET', '/notes/v2', token),
  getNote: (token: string, noteId: string) => call('GET', `/notes/v2/${seg(noteId)}`, token),
  createNote: (token: string, note: object) => call('POST', '/notes/v2', token, note),
  updateNote: (token: string, noteId: string, note: object) => call('PUT', `/notes/v2/${seg(noteId)}`, token, note),
  deleteNote: (token: string, noteId: string, baseVersion?: number) =>
    call('DELETE', `/notes/v2/${seg(noteId)}`, token, baseVersion === undefined ? undefined : { baseVersion }),
  listNoteTrash: (token: string) => call('GET', '/notes/v2/trash/list', token),
  restoreNote: (token: string, noteId: string, request: object) =>
    call('POST', `/notes/v2/${seg(noteId)}/restore`, token, request),
  permanentlyDeleteNote: (token: string, noteId: string, request: object) =>
    call('DELETE', `/notes/v2/${seg(noteId)}/permanent`, token, request),
  createNoteFolder: (token: string, name: string) => call('POST', '/notes/v2/folders', token, { name }),
  deleteNoteFolder: (token: string, folderId: string) => call('DELETE', `/notes/v2/folders/${seg(folderId)}`, token),
};
