import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { startTestServer } from './testing';

let folder: string;
let server: Awaited<ReturnType<typeof startTestServer>>;
let url: string;

beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'norvane-'));
  mkdirSync(join(folder, 'web/web'), { recursive: true });
  writeFileSync(join(folder, 'web/index.html'), '<title>澄屿</title>');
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
  expect(script.headers.get('content-encoding')).toBe('br');
  expect(script.headers.get('cache-control')).toContain('immutable');
  expect(await script.text()).toContain('珀珀');

  const api = await fetch(`${url}/app/config`);
  expect(api.headers.get('x-request-id')).toMatch(/^req-[a-z0-9]{1,16}$/);
  expect(api.headers.get('x-server-duration-ms')).toMatch(/^\d+$/);
});

test.each(['/%2e%2e/secret', '/..%2fsecret', '/web/%2e%2e%2f%2e%2e%2fsecret', '/%00'])(
  'never leaves its folder: %s',
  async (path) => {
    writeFileSync(join(folder, 'secret'), 'secret');
    const answer = await fetch(url + path);
    expect(answer.status).toBe(404);
  },
);

test('the outbox answers this machine only', async () => {
  const outbox = `${url}/local/outbox`;
  expect((await fetch(outbox)).status).toBe(200);
  const strangers = { 'X-Forwarded-For': '203.0.113.7', 'Sec-Fetch-Site': 'cross-site' };
  for (const header of Object.entries(strangers)) {
    expect((await fetch(outbox, { headers: [header] })).status).toBe(403);
  }
  // A foreign name that was made to point at this machine.
  const foreign = await server.app.inject({ url: '/local/outbox', headers: { host: 'evil.example' } });
  expect(foreign.statusCode).toBe(403);
  expect((await fetch(outbox)).headers.get('access-control-allow-origin')).toBeNull();
});

test('shows the situations that a healthy server never has', async () => {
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
  await turn('consentRequired', true);
  expect(await ask()).toMatchObject({ status: 403, body: { code: 'consent_required' } });
});
