/*
 * Runs the transfers against local HTTP servers, so that addresses, headers, form bodies and
 * leftover files are checked as a real exchange leaves them. The servers come from serve, which
 * notes them for closing after the test, and transfersOver builds the transfers on one or two of
 * them in a set order of preference. The file store is shared by the tests and not emptied between
 * them, so a test writes or deletes its own source and compares folders with care. This import
 * stands first because it puts the IndexedDB globals in place before the later modules are
 * evaluated.
 */
import 'fake-indexeddb/auto';
import { afterEach, beforeAll, describe, expect, it, vi } from 'vitest';
import { systemClock } from '@/core/clock';
import { createMemoryStore } from '@/core/storage';
import { files, prepareFiles } from '@/native/files';
import { createBaseUrls } from './baseUrls';
import { setUnauthorizedHandler } from './errors';
import { sendJson, startTestServer } from './testServer';
import { documentFileName, uploadFileName } from './transferNames';
import { createTransfers } from './transfers';

type TestServer = Awaited<ReturnType<typeof startTestServer>>;
/**
 * Emptied by splice(0) after each test, so a server is handed to the closing step once. The test
 * of the slow server also closes its own by hand, so close must bear a second call.
 */
const servers: TestServer[] = [];
/**
 * The ending matters: a file that comes without a name takes .pdf from here.
 */
const SOURCE = 'file:///cache/picked/笔记.pdf';

async function serve(...parameters: Parameters<typeof startTestServer>) {
  const server = await startTestServer(...parameters);
  servers.push(server);
  return server;
}

/** Node has fetch but not the older kind of request that the app sends forms with. */
const upload: typeof files.upload = async (url, uri, { headers, signal, fieldName = '', name, mimeType } = {}) => {
  const body = new FormData();
  body.append(fieldName, new Blob([await files.readText(uri)], { type: mimeType }), name);
  const response = await fetch(url, { method: 'POST', headers, signal, body });
  // The body is read to its end before the result is handed over, and header looks names up
  // without regard to case, as Headers does.
  return { status: response.status, body: await response.text(), header: (key) => response.headers.get(key) };
};

/**
 * With two servers the first is also the first to be tried: the second is made the default
 * address, and the first is then adopted over it. A new memory store for each call keeps one
 * test's preferred address out of the next.
 */
async function transfersOver(first: TestServer, second?: TestServer, clock = systemClock) {
  const urls = { defaultUrl: (second ?? first).url, retiredUrl: '' };
  const baseUrls = createBaseUrls(createMemoryStore(), urls);
  if (second) await baseUrls.adopt(first.url);
  // Only upload is replaced; reading, writing, copying and deleting go through the real file
  // module. No fetch is passed, so the global one of Node is used.
  return { baseUrls, ...createTransfers({ baseUrls, files: { ...files, upload }, clock }) };
}

beforeAll(prepareFiles);
// A handler left in place would be called by a refused token in a later test, so it is reset
// together with the servers.
afterEach(async () => {
  setUnauthorizedHandler(null);
  await Promise.all(servers.splice(0).map((server) => server.close()));
});

describe('a text', () => {
  it('comes from the first address that serves it, which then stays the first choice', async () => {
    // A 500 is a failure like a lost connection for a text, so the next address gets its turn.
    const broken = await serve((response) => response.writeHead(500).end('坏了'));
    const sound = await serve((response) => response.end('BEGIN:VCALENDAR'));
    const { requestText, baseUrls } = await transfersOver(broken, sound);
    expect(await requestText('/schedule/export.ics', 't')).toBe('BEGIN:VCALENDAR');
    // The transfer does not wait for the adoption to be stored, so this also shows that the new
    // address is current by the time the text arrives.
    expect(baseUrls.current()).toBe(sound.url);
    expect(sound.seen[0].headers.authorization).toBe('Bearer t');
  });

  it('that is refused fails with what the server said', async () => {
    const server = await serve((response) => response.writeHead(404).end('没有这个日程本'));
    const { requestText } = await transfersOver(server);
    await expect(requestText('/x', 't')).rejects.toMatchObject({ status: 404, message: '没有这个日程本' });
  });
});

describe('a document', () => {
  // An account that stays current throughout; tests that need another one override a part of it.
  const guard = { userId: 'u1', assertCurrent: () => {} };
  // The slash and the colon each have to become an underscore, or the title would add a folder to
  // the path.
  const payload = { manuscript: { title: '病例/小结:1' } };

  it('is kept in the folder of its account', async () => {
    // The byte 255 never occurs in UTF-8, so these bytes would come out changed if the document
    // passed through a text on its way to the file.
    const server = await serve((response) => response.end(Buffer.from([80, 75, 0, 255])));
    const { requestDocumentWorkshopFile } = await transfersOver(server);
    const file = await requestDocumentWorkshopFile('t', 'docx', payload, guard);
    expect(file.filename).toBe('病例_小结_1.docx');
    // The folder of 64 hex digits is the SHA-256 of the user id, and the digits before the hyphen
    // are the clock's time. The URI may hold the Chinese characters percent-encoded, so it is
    // decoded before the comparison.
    expect(decodeURIComponent(file.uri)).toMatch(
      /^file:\/\/\/cache\/DocumentWorkshopExports\/[0-9a-f]{64}\/\d+-病例_小结_1\.docx$/u,
    );
    expect(await files.readBytes(file.uri)).toEqual(new Uint8Array([80, 75, 0, 255]));
    expect(server.seen[0]).toMatchObject({ url: '/document-workshop/render/docx', body: JSON.stringify(payload) });
  });

  it('is dropped at once when its account or screen is gone, also while the other address waits', async () => {
    const first = await serve((response) => response.writeHead(500).end());
    const second = await serve((response) => response.end('x'));
    const { requestDocumentWorkshopFile } = await transfersOver(first, second);
    // Passes until the first server has seen the request, then throws on each call. The change of
    // account thus falls into the exchange itself: the check after fetch throws, the one after the
    // failure throws again, and the second address is never asked.
    const assertCurrent = () => {
      if (first.seen.length > 0) throw new Error('账号已切换');
    };
    // The export of the test above may still lie here, so the list is compared with its earlier
    // state and not with an empty one.
    const before = files.list('file:///cache/DocumentWorkshopExports');
    await expect(requestDocumentWorkshopFile('t', 'pptx', payload, { userId: 'u2', assertCurrent })).rejects.toThrow(
      '账号已切换',
    );
    expect(second.seen).toHaveLength(0);
    expect(files.list('file:///cache/DocumentWorkshopExports')).toEqual(before);
    // Here assertCurrent lets the call pass, so the refusal comes from the account scope, before a
    // request is made.
    const anonymous = { ...guard, userId: 'anonymous' };
    await expect(requestDocumentWorkshopFile('t', 'pptx', {}, anonymous)).rejects.toThrow('请先登录后再打开文稿');
  });

  // A plain filename= is ignored, and the title steps in. Slashes hidden as %2F are decoded first
  // and replaced afterwards. 79 letters and an emoji make 81 UTF-16 units; a cut at 80 would split
  // the emoji, so it goes as a whole. 80 characters of three bytes plus .docx make 245 bytes, and
  // 75 of them make exactly the 230 allowed.
  it.each([
    ["attachment; filename=a.docx; filename*=utf-8''%E7%97%85%E4%BE%8B.docx", '题', '病例.docx'],
    ['attachment; filename="plain.docx"', '题', '题.docx'],
    ["filename*=UTF-8''..%2F..%2Fevil%00.docx", '题', '.._.._evil_.docx'],
    ["filename*=UTF-8''", '', '澄屿文稿.docx'],
    [null, `${'a'.repeat(79)}😀`, `${'a'.repeat(79)}.docx`],
    [null, '长'.repeat(80), `${'长'.repeat(75)}.docx`],
  ])('gets from %s and a title a name that every phone can store', (header, title, name) => {
    expect(documentFileName(header, title, 'docx')).toBe(name);
  });
});

describe('a file to send', () => {
  // What is left of the staged copies; an empty list means that their folders went too.
  const folders = () => files.list('file:///cache/PersonalStudyPackUploads');

  it('goes out as a form and leaves no copy behind', async () => {
    await files.write(SOURCE, '肝硬化');
    const server = await serve((response) => sendJson(response, 200, { text: '肝硬化' }));
    const { uploadPersonalStudyPackSourceFile: send } = await transfersOver(server);
    const source = { uri: SOURCE, name: ' 第1/2章.pdf ', mimeType: 'application/pdf' };
    expect(await send('t', source, '复习 一', { pdfPages: true })).toEqual({ text: '肝硬化' });
    // Without a purpose and options the address must carry no query at all, not even a question
    // mark.
    await send('t', source);
    const [full, bare] = server.seen;
    expect(full.url).toBe('/personal-study-packs/extract?purpose=%E5%A4%8D%E4%B9%A0+%E4%B8%80&pdfPages=1');
    // Checks the raw form: the name is trimmed and its slash replaced, and the type is the one the
    // picker gave.
    expect(full.body).toContain(
      'name="file"; filename="第1_2章.pdf"\r\nContent-Type: application/pdf\r\n\r\n肝硬化\r\n',
    );
    expect(bare.url).toBe('/personal-study-packs/extract');
    expect(folders()).toEqual([]);
  });

  it('is refused once, by the first server that answers', async () => {
    await files.write(SOURCE, 'x');
    // For an upload any answer is final, so a 401 ends it here and the second address, which would
    // accept the file, is not asked.
    const refusing = await serve((response) => sendJson(response, 401, { error: '请重新登录', code: 'gone' }));
    const other = await serve((response) => sendJson(response, 200, {}));
    const { uploadPersonalStudyPackSourceFile: send } = await transfersOver(refusing, other);
    const signedOut = vi.fn();
    setUnauthorizedHandler(signedOut);
    await expect(send('t', { uri: SOURCE, name: 'a' })).rejects.toMatchObject({
      status: 401,
      message: '请重新登录',
      code: 'gone',
    });
    expect(signedOut).toHaveBeenCalledExactlyOnceWith('t');
    expect(other.seen).toHaveLength(0);
    expect(folders()).toEqual([]);
  });

  // A size of null means that no file is written. 10 MiB are 10,485,760 bytes: that size still
  // passes the limit and fails only at the answer, while one byte more is refused with a 413 made
  // on the device.
  it.each([
    ['a missing file', null, 0, '无法读取这个文件。请先把它保存到手机本地，再重新选择。'],
    ['an empty file', 0, 0, '无法读取这个文件。请先把它保存到手机本地，再重新选择。'],
    ['a file over 10 MiB', 10_485_761, 413, '单个文件不能超过10MB'],
    [
      'a file of 10 MiB, which the server then answers with a page',
      10_485_760,
      0,
      '服务器没有返回可识别的文字，请稍后重试。',
    ],
  ])('may fail as %s', async (_, size, status, message) => {
    // The rows share one path, so the file of the row before has to go first, or the missing file
    // would exist.
    await files.delete(SOURCE);
    if (size !== null) await files.write(SOURCE, new Uint8Array(size));
    const server = await serve((response) => response.end('<html>'));
    const { uploadPersonalStudyPackSourceFile: send } = await transfersOver(server);
    await expect(send('t', { uri: SOURCE, name: 'a' })).rejects.toMatchObject({ status, message });
  });

  it('tells a slow server from a missing one', async () => {
    await files.write(SOURCE, 'x');
    // Accepts the request and never answers, so only the time limit can end the wait.
    const silent = await serve(() => {});
    // Puts 50 ms in place of whatever delay is asked for, so the limit of 90 seconds is reached at
    // once while the rest of the clock stays real.
    const hurried = { ...systemClock, after: (_: number, run: () => void) => systemClock.after(50, run) };
    const slow = await transfersOver(silent, undefined, hurried);
    await expect(slow.uploadPersonalStudyPackSourceFile('t', { uri: SOURCE, name: 'a' })).rejects.toThrow(
      '文件处理超时',
    );
    // From here on the same address refuses connections, so the upload fails without being aborted
    // and gets the other message.
    await silent.close();
    const gone = await transfersOver(silent);
    await expect(gone.uploadPersonalStudyPackSourceFile('t', { uri: SOURCE, name: 'a' })).rejects.toThrow(
      '暂时无法连接服务器。',
    );
  });

  it('has a name even when it came without one', () => {
    expect(uploadFileName('  ', SOURCE)).toBe('学习资料.pdf');
    expect(uploadFileName('', 'content://docs/17')).toBe('学习资料');
  });
});
