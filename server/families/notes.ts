/*
 * Stores notes and their folders, with a trash between shelf and final deletion. Writes are
 * guarded by a version that the client sends back: rewrite compares it with the stored one and
 * answers with a conflict if somebody else's change was missed. A writer who missed only versions
 * of their own may still save, which writer_id, writer_since and written_at make possible.
 * Creating a note that already exists under its writer's id goes through the same rewrite. Moving
 * a note to or from the trash raises the version and clears the writer, so older copies can't slip
 * in afterwards.
 */
import {
  NOTE_VERSION_CONFLICT,
  type NoteFolder,
  type NoteRecord,
  type NoteRow,
  type TrashedNoteRow,
} from '@/contracts/notes';
import { type JsonRecord, oneLine, takeUnits } from '@/core/text';
import { ApiFailure, notFound } from '../errors';
import type { Family } from '../family';
import { integer, optional, text } from '../input';
import { newId } from '../sessions';

/**
 * A row as find reads it. The four fields added here are for the checks on the server, and shown
 * takes them out before a note is sent. A deletedAt of null means the note is not in the trash.
 */
type Held = NoteRecord & {
  deletedAt: number | null;
  /** Whoever wrote the newest version, and since which version nobody else has. */
  writerId: string | null;
  writerSince: number;
  writtenAt: number;
};

const conflict = () => new ApiFailure(409, '这篇笔记在别处被改过，请刷新后重试。', NOTE_VERSION_CONFLICT);

const readNote = (body: JsonRecord) => ({
  title: text(body, 'title', { min: 0, max: 400, trim: false, name: '笔记标题' }),
  body: text(body, 'body', { min: 0, max: 500_000, trim: false, name: '笔记正文' }),
});

const count = (body: JsonRecord, key: string) => integer(body, key, 0, Number.MAX_SAFE_INTEGER);
/**
 * A missing writerId becomes null, which rewrite never takes for the same writer, so such a client
 * must send the exact version. A missing writtenAt counts as 0, older than any real time.
 */
const readWriter = (body: JsonRecord) => ({
  writerId: optional(body, 'writerId', () => text(body, 'writerId', { pattern: /^[\w-]{16,64}$/ })) ?? null,
  // The clock of a phone can stand anywhere.
  writtenAt: optional(body, 'writtenAt', () => count(body, 'writtenAt')) ?? 0,
});

/** The first words, without the marks that give a text its form. */
const excerptOf = (body: string) =>
  oneLine(takeUnits(body, 1_000).replace(/^[\s>#*+-]+|\*\*|__|`+|\[[ xX]\]/gmu, ' '), 120);

/** What people write down. Every change raises the version of a note, and whoever missed one can't overwrite it. */
export default {
  name: 'notes',
  migrations: [
    `CREATE TABLE note_folders (
      id TEXT PRIMARY KEY,
      user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
      name TEXT NOT NULL
    );
    CREATE INDEX note_folders_by_user ON note_folders (user_id);
    CREATE TABLE notes (
      id TEXT NOT NULL,
      user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
      folder_id TEXT REFERENCES note_folders ON DELETE SET NULL,
      source TEXT NOT NULL,
      title TEXT NOT NULL,
      excerpt TEXT NOT NULL,
      version INTEGER NOT NULL,
      updated_at INTEGER NOT NULL,
      deleted_at INTEGER,
      writer_id TEXT,
      writer_since INTEGER NOT NULL,
      written_at INTEGER NOT NULL,
      body TEXT NOT NULL,
      PRIMARY KEY (user_id, id)
    );
    CREATE INDEX notes_by_time ON notes (user_id, updated_at);
    CREATE INDEX notes_by_folder ON notes (folder_id);`,
  ],
  routes(route, { db, now }) {
    const ROW = 'id, title, excerpt, folder_id AS folderId, source, version, updated_at AS updatedAt';
    const shelf = db.prepare(
      `SELECT ${ROW} FROM notes WHERE user_id = ? AND deleted_at IS NULL ORDER BY updated_at DESC, rowid DESC`,
    );
    const trash = db.prepare(
      `SELECT ${ROW}, deleted_at AS deletedAt FROM notes WHERE user_id = ? AND deleted_at IS NOT NULL
       ORDER BY deleted_at DESC, rowid DESC`,
    );
    const find = db.prepare(
      `SELECT ${ROW}, body, deleted_at AS deletedAt, writer_id AS writerId, writer_since AS writerSince,
         written_at AS writtenAt
       FROM notes WHERE user_id = ? AND id = ?`,
    );
    // The values follow the order of the columns in the table, as no names are given; a new column
    // has to be added here too. The two 1s are the first version and writer_since.
    const add = db.prepare(
      `INSERT INTO notes VALUES (@id, @userId, @folderId, @source, @title, @excerpt, 1, @at, NULL, @writerId, 1,
         @writtenAt, @body)`,
    );
    const change = db.prepare(
      `UPDATE notes SET title = @title, body = @body, excerpt = @excerpt, version = version + 1, updated_at = @at,
         writer_id = @writerId, writer_since = @writerSince, written_at = @writtenAt
       WHERE user_id = @userId AND id = @id`,
    );
    // Serves both ways: a time puts the note in the trash, null takes it out. updated_at stays as
    // it was, so a restored note returns to its old place on the shelf.
    const move = db.prepare(
      `UPDATE notes SET deleted_at = @deletedAt, version = version + 1, writer_id = NULL
       WHERE user_id = @userId AND id = @id`,
    );
    const remove = db.prepare('DELETE FROM notes WHERE user_id = ? AND id = ?');
    const folders = db.prepare('SELECT id, name FROM note_folders WHERE user_id = ? ORDER BY rowid');

    const noteOf = (userId: string, id: string) => find.get(userId, id) as Held | undefined;
    const shown = (userId: string, id: string): { note: NoteRecord } => {
      const held = noteOf(userId, id);
      if (!held || held.deletedAt !== null) throw notFound('这篇笔记');
      const { deletedAt: _, writerId: __, writerSince: ___, writtenAt: ____, ...note } = held;
      return { note };
    };
    // Both the version and the time of deletion must be those the client saw. A note restored and
    // trashed again in the meantime has a higher version, so an old list can't purge it.
    const trashed = (userId: string, id: string, body: JsonRecord) => {
      const held = noteOf(userId, id);
      if (!held || held.deletedAt === null) throw notFound('这篇笔记');
      if (held.version !== body.baseVersion || held.deletedAt !== body.deletedAt) throw conflict();
    };

    /** A note that has gone to the trash or for good was changed elsewhere too: its writer still has the text. */
    function rewrite(userId: string, held: Held | undefined, baseVersion: number, body: JsonRecord) {
      if (!held || held.deletedAt !== null) throw conflict();
      const { writerId, writtenAt } = readWriter(body);
      const sameWriter = writerId !== null && writerId === held.writerId;
      if (baseVersion !== held.version) {
        // writerSince - 1 is the last version before this writer's unbroken run. With version 5
        // and writerSince 3, the same writer may save from 2, 3 or 4; from 1 they would overwrite
        // version 2, which was somebody else's. The text must also be no older than the stored
        // one, while an equal writtenAt passes, so a repeated request goes through.
        const missedOnlyOwn = sameWriter && baseVersion >= held.writerSince - 1;
        if (!missedOnlyOwn || writtenAt < held.writtenAt) throw conflict();
      }
      const note = readNote(body);
      // For a new writer the run begins with the version that this update is about to make: over
      // version 5 it is 6. Without a writerId it begins anew at each save.
      const writerSince = sameWriter ? held.writerSince : held.version + 1;
      change.run({
        ...note,
        userId,
        id: held.id,
        excerpt: excerptOf(note.body),
        at: now(),
        writerId,
        writerSince,
        writtenAt,
      });
      return shown(userId, held.id);
    }

    route('GET', '/notes/v2', ({ userId }) => ({
      notes: shelf.all(userId) as NoteRow[],
      folders: folders.all(userId) as NoteFolder[],
    }));
    route('GET', '/notes/v2/trash/list', ({ userId }) => ({ notes: trash.all(userId) as TrashedNoteRow[] }));
    route('GET', '/notes/v2/:id', ({ userId, params }) => shown(userId, params.id));
    route('POST', '/notes/v2', ({ userId, body }) => {
      const writer = readWriter(body);
      // A writerId doubles as the id of the note it creates, so a creation sent twice finds the
      // first note instead of adding another. The base version 0 then passes only while
      // writerSince is still 1, that is, while nobody else has written and the note was never in
      // the trash.
      const known = writer.writerId === null ? undefined : noteOf(userId, writer.writerId);
      if (known) return rewrite(userId, known, 0, body);
      const note = readNote(body);
      // The wanted folder is looked up among the user's own, so an id that isn't there leaves the
      // note without a folder.
      const wanted = optional(body, 'folderId', () => text(body, 'folderId'));
      // The folder may have gone since the note was begun.
      const folder = (folders.all(userId) as NoteFolder[]).find(({ id }) => id === wanted);
      const id = writer.writerId ?? newId('n');
      const source = optional(body, 'source', () => text(body, 'source', { max: 40 })) ?? 'user';
      const excerpt = excerptOf(note.body);
      add.run({ ...note, ...writer, id, userId, folderId: folder?.id ?? null, source, excerpt, at: now() });
      return shown(userId, id);
    });
    route('PUT', '/notes/v2/:id', ({ userId, params, body }) =>
      rewrite(userId, noteOf(userId, params.id), count(body, 'baseVersion'), body),
    );

    route('DELETE', '/notes/v2/:id', ({ userId, params, body }) => {
      // A trashed note counts as not found here, so deleting twice doesn't renew the time of
      // deletion. The base version may be left out, but one that is sent must match.
      const { note } = shown(userId, params.id);
      if (body.baseVersion !== undefined && body.baseVersion !== note.version) throw conflict();
      move.run({ userId, id: note.id, deletedAt: now() });
      return { ok: true };
    });
    route('POST', '/notes/v2/:id/restore', ({ userId, params, body }) => {
      trashed(userId, params.id, body);
      move.run({ userId, id: params.id, deletedAt: null });
      return { ok: true };
    });
    route('DELETE', '/notes/v2/:id/permanent', ({ userId, params, body }) => {
      // Only a note in the trash can be removed for good; one still on the shelf ends as not
      // found.
      trashed(userId, params.id, body);
      remove.run(userId, params.id);
      return { ok: true, id: params.id };
    });

    route('POST', '/notes/v2/folders', ({ userId, body }) => {
      const folder: NoteFolder = { id: newId('f'), name: text(body, 'name', { max: 120, name: '分组名称' }) };
      db.prepare('INSERT INTO note_folders VALUES (?, ?, ?)').run(folder.id, userId, folder.name);
      return { folder };
    });
    route('DELETE', '/notes/v2/folders/:id', ({ userId, params }) => {
      // The notes in the folder are not deleted with it: their folder_id is declared ON DELETE SET
      // NULL. The user's id in the condition makes somebody else's folder look like one that
      // doesn't exist.
      const { changes } = db.prepare('DELETE FROM note_folders WHERE user_id = ? AND id = ?').run(userId, params.id);
      if (changes === 0) throw notFound('这个分组');
      return { ok: true };
    });
  },
} satisfies Family;
