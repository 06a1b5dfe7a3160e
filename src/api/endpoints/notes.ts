import { call, query, seg, whenSet } from '../call';
import { requestDocumentWorkshopFile } from '../transfers';

export const notes = {
  getCollection: (token: string, collectionId: string) => call('GET', `/collections/${seg(collectionId)}`, token),
  addCollection: (token: string, item: object) => call('POST', '/collections', token, item),
  deleteCollection: (token: string, collectionId: string) => call('DELETE', `/collections/${seg(collectionId)}`, token),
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
  generateNotesDiagram: (
    token: string,
    kind: string,
    text: string,
    references: readonly unknown[] = [],
    templateId?: string,
  ) => call('POST', '/notes/diagram', token, { kind, text, references, templateId }, { hint: 90_000 }),
  refineNotesDiagram: (token: string, request: object) =>
    call('POST', '/notes/diagram/refine', token, request, { hint: 90_000, noFallback: true }),
  getDocumentWorkshopCapabilities: (token: string) => call('GET', '/document-workshop/capabilities', token),
  generateDocumentWorkshop: (token: string, request: object) =>
    call('POST', '/document-workshop/generate', token, request),
  generateDrugCard: (token: string, query: string) =>
    call('POST', '/drug-cards/generate', token, { query }, { noFallback: true }),

  getCollections: (token: string, { kind, q, limit }: { kind?: string; q?: string; limit?: number } = {}) =>
    call('GET', `/collections${query({ kind: whenSet(kind), q: whenSet(q?.trim()), limit: whenSet(limit) })}`, token),
  renderDocumentWorkshopFile: requestDocumentWorkshopFile,
};
