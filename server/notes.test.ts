/*
 * Follows notes over HTTP through saves, conflicts, the trash, folders and a second account. A
 * save names its writer, the time of writing and the version it began from; whether an outdated
 * version is accepted depends on who wrote last. Within a test each step relies on the version
 * that the earlier ones left, so the calls cannot be reordered.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { startTestServer } from './testing';

const PHONE = 'writer-of-the-phone';
const TABLET = 'writer-of-the-tablet';

let server: Awaited<ReturnType<typeof startTestServer>>;
let token: string;
let time: number;

beforeEach(async () => {
  time = Date.parse('2026-09-20T12:00:00Z');
  server = await startTestServer({ now: () => time });
  ({ token } = await server.signUp());
});
afterEach(() => server.close());

/**
 * `token` is read at each call, so the default is the account that `beforeEach` has just signed
 * up.
 */
const call = (method: string, path = '', body?: object, as = token) =>
  server.call(method, `/notes/v2${path}`, body, as);
const list = async () => (await call('GET')).body;
const create = (more: object) => call('POST', '', { title: '', body: '', ...more });
const bodyOf = async (id: string) => (await call('GET', `/${id}`)).body.note.body;

test('a repeated or changed first save makes one note, and a late one never replaces newer text', async () => {
  const first = { body: '肾小', writerId: PHONE, writtenAt: 10 };
  const { id } = (await create(first)).body.note;
  expect((await create(first)).body.note.id).toBe(id);
  // Three accepted saves bring the version to 3. The repeat that follows was written at 10, before
  // the 20 now stored, and is refused.
  expect((await create({ ...first, body: '肾小球滤过', writtenAt: 20 })).body.note).toMatchObject({ id, version: 3 });
  expect(await create(first)).toMatchObject({ status: 409, body: { code: 'note_version_conflict' } });
  // The answers to two saves were lost, so the phone still names the first version.
  const late = { title: '肾', body: '肾小球滤过率', baseVersion: 1, writerId: PHONE };
  // Version 1 is outdated, yet the phone wrote everything since and 30 is later than 20, so the
  // save goes through. The next one was written at 25 and must not undo it.
  expect((await call('PUT', `/${id}`, { ...late, writtenAt: 30 })).status).toBe(200);
  expect((await call('PUT', `/${id}`, { ...late, body: '肾小球', writtenAt: 25 })).status).toBe(409);
  expect((await list()).notes).toMatchObject([{ id, title: '肾', excerpt: '肾小球滤过率' }]);
});

test('nobody writes over what somebody else has changed, moved to the trash or deleted', async () => {
  const { id } = (await create({ body: 'a', writerId: PHONE, writtenAt: 10 })).body.note;
  // The time of writing is the same in each of these saves, so the writer and the base version
  // make the difference.
  const put = async (writerId: string | undefined, baseVersion: number, body: string) =>
    (await call('PUT', `/${id}`, { title: '', body, baseVersion, writerId, writtenAt: 50 })).status;
  // The tablet lifts the note to version 2. After that, version 1 is refused to the phone and to a
  // writer without an id, and even a first save with a later time does not get past it.
  expect(await put(TABLET, 1, 'from the tablet')).toBe(200);
  expect(await put(PHONE, 1, 'from the phone')).toBe(409);
  expect(await put(undefined, 1, 'from a page without an id')).toBe(409);
  expect((await create({ body: 'ab', writerId: PHONE, writtenAt: 60 })).status).toBe(409);
  expect(await put(PHONE, 2, 'after a look')).toBe(200);
  expect(await put(TABLET, 2, 'in between')).toBe(409);
  expect(await bodyOf(id)).toBe('after a look');

  expect((await call('DELETE', `/${id}`, { baseVersion: 1 })).status).toBe(409);
  expect((await call('DELETE', `/${id}`, { baseVersion: 3 })).body).toEqual({ ok: true });
  expect(await put(PHONE, 3, 'still typing')).toBe(409);
  const [{ version, deletedAt }] = (await call('GET', '/trash/list')).body.notes;
  const trashed = { baseVersion: version, deletedAt };
  expect((await call('POST', `/${id}/restore`, trashed)).body).toEqual({ ok: true });
  expect(await bodyOf(id)).toBe('after a look');
  // The note has left the trash, so the values that restored it cannot also delete it for good.
  expect((await call('DELETE', `/${id}/permanent`, trashed)).status).toBe(404);
  await call('DELETE', `/${id}`);
  const [again] = (await call('GET', '/trash/list')).body.notes;
  const gone = { baseVersion: again.version, deletedAt: again.deletedAt };
  expect((await call('DELETE', `/${id}/permanent`, gone)).body).toEqual({ ok: true, id });
  expect(await put(PHONE, 6, 'still typing')).toBe(409);
});

test('the shelf shows the newest first, with excerpts and folders, and each their own', async () => {
  const { folder } = (await call('POST', '/folders', { name: '内科' })).body;
  // Heading, bold, checkbox, quote and code marks go and the lines join with a space, but the
  // typed number 1. stays in the excerpt.
  await create({ title: '心衰', body: '## 1. **病因**\n- [x] 冠心病\n> `BNP` 升高', folderId: folder.id });
  time += 1;
  const { id } = (await create({ title: '题目', body: 'b', source: 'study_save' })).body.note;
  expect(await list()).toMatchObject({
    notes: [
      { title: '题目', source: 'study_save', folderId: null },
      { title: '心衰', source: 'user', folderId: folder.id, excerpt: '1. 病因 冠心病 BNP 升高' },
    ],
    folders: [{ name: '内科' }],
  });
  expect((await list()).notes[0]).not.toHaveProperty('body');
  await call('DELETE', `/folders/${folder.id}`);
  expect((await list()).notes[1].folderId).toBeNull();
  // A note that was begun in the folder is still worth saving.
  expect((await create({ body: 'c', folderId: folder.id })).body.note.folderId).toBeNull();

  // To another account the note does not exist: reading and deleting both answer 404.
  const other = await server.signUp();
  expect((await call('GET', `/${id}`, undefined, other.token)).status).toBe(404);
  expect((await call('DELETE', `/${id}`, {}, other.token)).status).toBe(404);
  expect((await call('GET', '', undefined, other.token)).body).toEqual({ notes: [], folders: [] });
});

test('keeps a long text to the letter, and says when it is too long', async () => {
  // One space, 499,998 characters and a line break make exactly 500,000, the longest text allowed.
  // The blanks at both ends would be lost if the server trimmed.
  const body = ` ${'澄'.repeat(499_998)}\n`;
  const { id } = (await create({ body })).body.note;
  expect(await bodyOf(id)).toBe(body);
  expect((await create({ body: `${body}。` })).body.error).toBe('笔记正文最多 500000 个字，请精简后重试。');
});
