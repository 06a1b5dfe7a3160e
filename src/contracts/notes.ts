import type { JsonRecord } from '@/core/text';

/** A row of the shelf. Texts of notes come one at a time. */
export type NoteRow = {
  id: string;
  /** May be empty. */
  title: string;
  excerpt: string;
  folderId: string | null;
  /** "study_save" for what was captured elsewhere in the app. */
  source: string;
  /** Whoever changes the note names the version that they have seen, as `baseVersion`. */
  version: number;
  updatedAt: number;
};
export type TrashedNoteRow = NoteRow & { deletedAt: number };
export type NoteRecord = NoteRow & { body: string };
export type NoteFolder = { id: string; name: string };
export type NoteList = { notes: NoteRow[]; folders: NoteFolder[] };

/**
 * Who sends a text, so that the server knows one writer's repeated and late requests from somebody else's changes. A
 * new note is created under its writer's id: sent again after a lost answer, it is still one note.
 */
export type NoteWriterMark = {
  writerId: string;
  /** When the text was typed; a request that was held up never replaces a newer text. */
  writtenAt: number;
};

export type NewNote = {
  title: string;
  body: string;
  folderId?: string | null;
  source?: string;
} & Partial<NoteWriterMark>;
export type NoteUpdate = { title: string; body: string; baseVersion: number } & Partial<NoteWriterMark>;

export const NOTE_VERSION_CONFLICT = 'note_version_conflict';

export type CapturedNoteSourceType =
  | 'question'
  | 'wrong_question'
  | 'knowledge_tree'
  | 'knowledge_card'
  | 'chat'
  | 'footprint'
  | 'clinical_tool'
  | 'collection'
  | 'personal_study_pack'
  | 'document_workshop';

/** Study content that a screen offers to `SaveToMipoNotesModal`. */
export type CapturedNoteSource = {
  id: string;
  type: CapturedNoteSourceType;
  title: string;
  excerpt: string;
  detail?: string;
  /** The page that it comes from. */
  route?: string;
  routeParams?: JsonRecord;
  createdAt?: number;
};
