import { readScreenSnapshot, writeScreenSnapshot } from '@/cache/screenSnapshots';
import type { NoteList } from '@/contracts/notes';
import { isRecord } from '@/core/text';

const NAME = 'notes-shelf';
const VERSION = 1;

/** What the shelf showed last. A list without notes is none: the shelf then waits for the server. */
export async function readShelfSnapshot(userId: string | null): Promise<NoteList | null> {
  const list = await readScreenSnapshot(userId, NAME, VERSION);
  if (!isRecord(list) || !Array.isArray(list.notes) || list.notes.length === 0) return null;
  return { notes: list.notes, folders: Array.isArray(list.folders) ? list.folders : [] };
}

export const writeShelfSnapshot = (userId: string | null, list: NoteList) =>
  writeScreenSnapshot(userId, NAME, VERSION, list);

/** After a note went to the trash, came back or was deleted: the list that is kept would show it wrongly. */
export const forgetShelfSnapshot = (userId: string | null) => writeShelfSnapshot(userId, { notes: [], folders: [] });
