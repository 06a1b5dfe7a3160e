/*
 * Starts a real server on a throwaway web folder and checks what a client sees over HTTP: caching,
 * path handling, origins, limits, local-only routes and states switched on for a test. Before each
 * test the folder is filled and then served; afterwards the server closes before the folder is
 * removed. Tests that need other options start a second server and give its closing to
 * onTestFinished, which runs even when an expectation fails.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { connect } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, onTestFinished, test } from 'vitest';
import { startTestServer } from './testing';

let folder: string;
let server: Awaited<ReturnType<typeof startTestServer>>;
let url: string;

beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'norvane-'));
  // The inner web folder matches the address /web/app-1a2b.js, since webDir is already the outer
  // one.
  mkdirSync(join(folder, 'web/web'), { recursive: true });
  writeFileSync(join(folder, 'web/index.html'), '<title>澄屿</title>');
  // 30 bytes taken 200 times make a 6,000-byte script, long and repetitive enough for compression
  // to pay off.
  writeFileSync(join(folder, 'web/web/app-1a2b.js'), 'export const text = "珀珀";\n'.repeat(200));
  server = await startTestServer({ webDir: join(folder, 'web') });
  url = server.url;
});
afterEach(async () => {
  await server.close();
  rmSync(folder, { recursive: true });
});

test('serves the app and the API from one address', async () => {
  const page = await fetch(url);
  expect(await page.text()).toBe('<title>澄屿</title>');
  expect(page.headers.get('cache-control')).toBe('no-cache');
  const again = await fetch(url, { headers: { 'If-None-Match': page.headers.get('etag') ?? '' } });
  expect(again.status).toBe(304);

  const script = await fetch(`${url}/web/app-1a2b.js`, { headers: { 'Accept-Encoding': 'gzip, br' } });
  // fetch unpacks the body itself but leaves this header in place, so the text below is compared
  // after decompression.
  expect(script.headers.get('content-encoding')).toBe('br');
  expect(script.headers.get('cache-control')).toContain('immutable');
  expect(await script.text()).toContain('珀珀');

  const api = await fetch(`${url}/app/config`);
  expect(api.headers.get('x-request-id')).toMatch(/^req-[a-z0-9]{1,16}$/);
  expect(api.headers.get('x-server-duration-ms')).toMatch(/^\d+$/);
});

// An encoded slash keeps the dots inside one segment, so fetch does not resolve them before
// sending. %00 is a NUL byte, which Node's file functions reject with an error, and that must
// still end as 404.
test.each(['/%2e%2e/secret', '/..%2fsecret', '/web/%2e%2e%2f%2e%2e%2fsecret', '/%00'])(
  'never leaves its folder: %s',
  async (path) => {
    // The file lies beside webDir, so a path that climbed out would find something real. Without
    // it, 404 would prove nothing.
    writeFileSync(join(folder, 'secret'), 'secret');
    const answer = await fetch(url + path);
    expect(answer.status).toBe(404);
  },
);

test('only pages of the app may read answers, and nobody may frame them', async () => {
  const app = await startTestServer({
    origins: ['https://app.example', 'http://localhost:*'],
    webDir: join(folder, 'web'),
  });
  onTestFinished(() => app.close());
  // Node's fetch does not enforce CORS, so the header is compared with the origin that was sent,
  // as a browser would do.
  const readable = async (Origin: string) => {
    const answer = await fetch(`${app.url}/health`, { headers: { Origin } });
    return answer.headers.get('access-control-allow-origin') === Origin;
  };
  expect(await readable('https://app.example')).toBe(true);
  expect(await readable('http://localhost:5173')).toBe(true);
  // Near misses: a host that merely begins with localhost, an allowed host on another port, and
  // the "null" that browsers send for opaque origins.
  for (const foreign of [
    'https://evil.example',
    'http://localhost.evil.example:80',
    'https://app.example:81',
    'null',
  ]) {
    expect([foreign, await readable(foreign)]).toEqual([foreign, false]);
  }
  expect((await fetch(app.url)).headers.get('content-security-policy')).toContain("frame-ancestors 'none'");
});

test('does not wait for ever for a request that is never finished', async () => {
  const app = await startTestServer({ patienceMs: 500 });
  onTestFinished(() => app.close());
  const head = 'POST /auth/login HTTP/1.1\r\nHost: localhost\r\n';
  // The data listener keeps the socket flowing; unread data could hold back the close event that
  // resolves this promise.
  const ended = (text: string) =>
    new Promise((resolve) => {
      const socket = connect(Number(new URL(app.url).port), '127.0.0.1', () => socket.write(text));
      socket.on('data', () => {}).on('close', resolve);
    });
  // One request stops before the blank line that ends its headers, the other promises 9 bytes of
  // body and sends 1.
  await Promise.all([ended(head), ended(`${head}Content-Type: application/json\r\nContent-Length: 9\r\n\r\n{`)]);
});

test('tells who sends too much, or too deep, instead of breaking', async () => {
  const { token } = await server.signUp();
  const picture = 'x'.repeat(70_000);
  // About 100,000 characters of valid JSON. The expected 400 rather than 413 shows that depth, not
  // size, is refused here.
  const nested = `{"clientRequestId":"deep","nested":${'['.repeat(50_000)}${']'.repeat(50_000)}}`;
  expect((await server.call('POST', '/auth/login', { email: 'a', password: picture })).status).toBe(413);
  expect((await server.call('POST', '/nowhere', { picture }, token)).status).toBe(413);
  expect((await server.call('POST', '/tasks', { picture })).status).toBe(401);
  expect((await server.call('POST', '/tasks', { description: '读书', picture }, token)).status).toBe(200);
  const headers = { 'Content-Type': 'application/json', Authorization: `Bearer ${token}` };
  expect((await fetch(`${url}/tasks`, { method: 'POST', headers, body: nested })).status).toBe(400);
});

test('the outbox answers this machine only', async () => {
  const outbox = `${url}/local/outbox`;
  expect((await fetch(outbox)).status).toBe(200);
  const strangers = {
    'X-Forwarded-For': '203.0.113.7',
    'Sec-Fetch-Site': 'cross-site',
    Origin: 'https://evil.example',
  };
  for (const header of Object.entries(strangers)) {
    expect((await fetch(outbox, { headers: [header] })).status).toBe(403);
  }
  // A foreign name that was made to point at this machine.
  const foreign = await server.app.inject({ url: '/local/outbox', headers: { host: 'evil.example' } });
  expect(foreign.statusCode).toBe(403);
  expect((await fetch(outbox)).headers.get('access-control-allow-origin')).toBeNull();
});

test('shows the situations that a healthy server never has', async () => {
  // A switch stays on until it is turned off, so the order of the calls below matters. This call
  // must also get through while restarting or maintenance is on.
  const turn = (name: string, on: boolean) => server.call('POST', '/local/switches', { name, on });
  await turn('restarting', true);
  const edge = await server.call('GET', '/health');
  expect([edge.status, edge.headers.get('x-norvane-error-code')]).toEqual([503, 'SERVICE_UNAVAILABLE']);
  await turn('restarting', false);
  expect((await server.call('GET', '/health')).status).toBe(200);

  await turn('maintenance', true);
  const notice = await server.call('GET', '/.well-known/norvane-maintenance.json');
  expect(notice).toMatchObject({ status: 200, body: { active: true } });
  expect(await server.call('GET', '/app/config')).toMatchObject({ status: 503, body: { active: true } });
  await turn('maintenance', false);

  const ask = () => server.call('POST', '/ai/vision/analyze');
  await turn('crisis', true);
  expect(await ask()).toMatchObject({ status: 200, body: { crisis: { level: 'crisis' } } });
  // crisis is still on here, so the 403 shows that missing consent is answered first.
  await turn('consentRequired', true);
  expect(await ask()).toMatchObject({ status: 403, body: { code: 'consent_required' } });
});
