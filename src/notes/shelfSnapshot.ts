import { writeScreenSnapshot } from '@/cache/screenSnapshots';
import type { NoteList } from '@/contracts/notes';
import { isRecord } from '@/core/text';

const NOTHING: NoteList = { notes: [], folders: [] };

/** What the shelf showed last. A list without notes is no list: the server is waited for. */
export const shelfSnapshot = {
  name: 'notes-shelf',
  version: 1,
  decode: (json: unknown) =>
    isRecord(json) && Array.isArray(json.notes) && json.notes.length > 0 ? (json as NoteList) : null,
};

/** After a note has moved, so that the shelf does not open with a list that is no longer true. */
export const forgetShelfSnapshot = (userId: string | null) =>
  writeScreenSnapshot(userId, shelfSnapshot.name, shelfSnapshot.version, NOTHING);
