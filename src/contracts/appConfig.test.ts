/*
 * Checks how the app's configuration and the bodies of failed requests are read: what is filled
 * in, what is dropped in silence, and what is refused with a list of issues. `issuesOf` turns a
 * refusal into a value, so that paths, order and wording can be compared.
 */
import { expect, it } from 'vitest';
import { parseApiErrorResponse, parseAppConfigResponse, parseAppCopyOverrides } from './appConfig';
import { ApiContractValidationError } from './issues';

const release = {
  noticeId: 'n1',
  latestVersion: '1.2.0',
  title: '新版本',
  message: '更稳',
  downloadUrl: 'https://x.cn/a',
};

function issuesOf(read: () => unknown) {
  try {
    read();
  } catch (error) {
    if (error instanceof ApiContractValidationError) return error;
    // Anything else is a fault in the reading itself and must not pass for a refusal.
    throw error;
  }
  // Stands after the catch, so this failure reaches the test instead of being examined there.
  throw new Error('the record was accepted');
}

it('fills in what an older server leaves out', () => {
  // toEqual passes over undefined members, so the texts left out here need no mention.
  expect(parseAppConfigResponse({ liveAiDisabled: false })).toEqual({
    liveAiDisabled: false,
    byokEnabled: false,
    chatMode: 'model',
    chatInputEnabled: true,
  });
  expect(parseAppConfigResponse({ liveAiDisabled: true }).chatMode).toBe('curated');
});

it('keeps null members, and drops release hints that it does not know', () => {
  const nulls = { aiBetaNotice: null, aiDisclosure: null, appRelease: null };
  expect(parseAppConfigResponse({ liveAiDisabled: true, ...nulls })).toMatchObject(nulls);
  const hints = {
    rolloutPhase: 'beta',
    apkSha256: 'A'.repeat(64),
    updateFallback: 'skip',
    signingCertSha256: 'a'.repeat(64),
  };
  // Of the four hints, the upper-case hash and the two unknown words are dropped; the lower-case
  // hash stays, and the two absent booleans become false.
  expect(parseAppConfigResponse({ liveAiDisabled: true, appRelease: { ...release, ...hints } }).appRelease).toEqual({
    ...release,
    required: false,
    enforceMinimumVersion: false,
    signingCertSha256: 'a'.repeat(64),
  });
});

it('reports every problem in reading order and names the first three', () => {
  const error = issuesOf(() =>
    parseAppConfigResponse({
      liveAiDisabled: true,
      chatMode: 'free',
      byokEnabled: 1,
      aiAccessMode: 'beta',
      appRelease: {},
    }),
  );
  // `chatMode` comes before `byokEnabled`, although the parser declares them the other way round:
  // it is among those read first.
  expect(error.issues.map((issue) => issue.path)).toEqual([
    '$.chatMode',
    '$.byokEnabled',
    '$.aiAccessMode',
    ...['noticeId', 'latestVersion', 'title', 'message', 'downloadUrl'].map((key) => `$.appRelease.${key}`),
  ]);
  expect(error.message).toBe(
    'Invalid GET /app/config response: $.chatMode expected "curated" | "model" or undefined, got string; ' +
      '$.byokEnabled expected boolean or undefined, got number; ' +
      '$.aiAccessMode expected "curated" | "invite_beta" | "public" or undefined, got string',
  );
});

it.each([
  [[], 'array'],
  [null, 'null'],
  [7, 'number'],
])('refuses %j as a whole with one issue', (value, actual) => {
  expect(issuesOf(() => parseAppConfigResponse(value)).issues).toEqual([{ path: '$', expected: 'object', actual }]);
});

it('takes at most 200 usable texts', () => {
  const texts = Object.fromEntries(Array.from({ length: 250 }, (_, index) => [`text${index}`, '好']));
  const taken = parseAppCopyOverrides({ '': 'x', count: 3, long: '长'.repeat(2001), ...texts });
  // The three unusable texts are gone before the count begins, so text0 to text199 are left.
  expect(Object.keys(taken)).toEqual(Object.keys(texts).slice(0, 200));
});

it.each([
  [{ error: 'x', appRelease: { noticeId: 1 } }, { error: 'x' }],
  [
    { error: 'x', code: 7, appRelease: null },
    { error: 'x', appRelease: null },
  ],
  [
    { error: 'x', code: 'c', appRelease: release },
    { error: 'x', code: 'c', appRelease: expect.objectContaining(release) },
  ],
  [{ message: 'x' }, null],
])('reads the error body %j', (body, expected) => {
  // A faulty release costs the release alone, null is kept, and a body without `error` gives null.
  expect(parseApiErrorResponse(body)).toEqual(expected);
});
