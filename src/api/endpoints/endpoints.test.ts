/*
 * Checks the request methods by what reaches a stubbed `fetch`. One test compares the method names
 * in the family modules with the keys of `api`, a table pins verb, path and JSON body, and the
 * last test records the addresses tried when the connection fails. `fake-indexeddb/auto` comes
 * first, so that an IndexedDB global exists before the api modules are evaluated.
 */
import 'fake-indexeddb/auto';
import { expect, it, vi } from 'vitest';
import { api } from '..';
import { baseUrls } from '../baseUrls';
import { pet } from './pet';

/**
 * `eager` yields loaded modules instead of loader functions. `index.ts` is left out because its
 * re-exports would list the same methods twice. A plain object exported from a matched module
 * counts as a family, and its keys as method names.
 */
const files = import.meta.glob<Record<string, Record<string, unknown>>>(['./*.ts', '!./index.ts', '!./*.test.ts'], {
  eager: true,
});

it('lists every family, and gives every method a name of its own', () => {
  const names = Object.values(files).flatMap((file) => Object.values(file).flatMap((family) => Object.keys(family)));
  // `indexOf` gives the first position of a name, so only repeats remain: `['a', 'b', 'a']` leaves
  // `['a']`.
  expect(names.filter((name, at) => names.indexOf(name) !== at)).toEqual([]);
  expect(Object.keys(api).sort()).toEqual(names.sort());
});

it.each<[string, () => Promise<unknown>, string, unknown?]>([
  [
    'no code',
    () => api.register('a@b.cn', 'p', 'n', true, undefined, 2000, 1, ''),
    'POST /auth/register',
    {
      email: 'a@b.cn',
      password: 'p',
      displayName: 'n',
      agreedToTerms: true,
      birthYear: 2000,
      birthMonth: 1,
    },
  ],
  [
    'a default',
    () => api.requestEmailCode('a@b.cn'),
    'POST /auth/email-code',
    { email: 'a@b.cn', purpose: 'register' },
  ],
  ['no body', () => api.syncHolidays('t'), 'POST /tasks/sync-holidays'],
  ['no version', () => api.deleteNote('t', 'n/1'), 'DELETE /notes/v2/n%2F1'],
  ['no query', () => api.getFootprints('t', { favorite: false, q: '  ' }), 'GET /footprints'],
  ['a trimmed query', () => api.getFootprints('t', { q: ' 夜班 ' }), 'GET /footprints?q=%E5%A4%9C%E7%8F%AD'],
  ['a bare question mark', () => api.getActivitySignals('t'), 'GET /footprints/activity?'],
  ['a mark', () => api.getActivitySignals('t', 5), 'GET /footprints/activity?&after=5'],
  ['a clamped limit', () => api.getLearningCardSession('t', { limit: 250 }), 'GET /learning/card-session?limit=100'],
  ['only what is set', () => api.getScheduleAgenda('t', 1, 2), 'GET /schedule/agenda?from=1&to=2'],
  ['a memory query', () => api.getMemoryHighlights('t', 'home'), 'GET /memory/highlights?purpose=home&query=&limit=4'],
  ['an empty scope', () => api.getPracticeScopeInventory('t', { subject: '' }), 'GET /exam/practice-inventory?'],
])('sends %s', async (_what, send, request, body) => {
  const sent: { url: string; init: RequestInit }[] = [];
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
    sent.push({ url, init });
    return Response.json({});
  });
  await send();
  const [{ url, init }] = sent;
  // Scheme and host are cut off, so the cases hold for whichever base address is current.
  expect(`${init.method} ${url.replace(/^https?:\/\/[^/]+/u, '')}`).toBe(request);
  expect(init.body === undefined ? undefined : JSON.parse(String(init.body))).toEqual(body);
});

it('sends no change of the pet to a second address', async () => {
  await baseUrls.adopt('http://current.example');
  const sent: string[] = [];
  vi.stubGlobal('fetch', async (url: string) => {
    sent.push(new URL(url).origin);
    throw new TypeError('connection lost');
  });
  // Names starting with `get` count as reads; a changing method named that way would escape this
  // test.
  const changes = Object.entries(pet).filter(([name]) => !name.startsWith('get'));
  for (const [, send] of changes) {
    await expect((send as (token: string, id: string) => Promise<unknown>)('token', 'id')).rejects.toThrow();
  }
  // One entry for each change: a second attempt would make the list longer, even at the same
  // address.
  expect(sent).toEqual(changes.map(() => 'http://current.example'));
});
