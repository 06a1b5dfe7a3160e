/*
 * Registers identities of a build and reads back the headers that result. The headers live in
 * module state, so they are cleared after each test to keep one identity from showing up in the
 * next.
 */
import { afterEach, expect, it } from 'vitest';
import { getAppBuildIdentityHeaders, registerAppBuildIdentityHeaders } from './appBuildIdentityHeaders';

const digest = 'a1'.repeat(32);
const valid = { packageName: ' app.norvane ', buildNumber: '42', signingCertificateSha256: digest };

afterEach(() => registerAppBuildIdentityHeaders(null));

it('names package, build and signer in their one spelling', () => {
  // Puts a colon after each pair except the last, giving `a1:a1:…:a1`. Blanks, colons and lower
  // case must all be gone from the headers.
  registerAppBuildIdentityHeaders({ ...valid, signingCertificateSha256: digest.replace(/..(?=.)/gu, '$&:') });
  expect(getAppBuildIdentityHeaders()).toEqual({
    'X-Norvane-App-Package': 'app.norvane',
    'X-Norvane-App-Build': '42',
    'X-Norvane-App-Signer-SHA256': digest.toUpperCase(),
  });
});

// Each row but the first spoils one field of a valid identity, which must be enough to drop all
// three headers.
it.each([
  ['no module', null],
  ['a blank package', { ...valid, packageName: '  ' }],
  ['a build with a dot', { ...valid, buildNumber: '1.0' }],
  ['a build that is a number', { ...valid, buildNumber: 42 }],
  ['a short digest', { ...valid, signingCertificateSha256: digest.slice(1) }],
  ['a digest with other letters', { ...valid, signingCertificateSha256: `g${digest.slice(1)}` }],
])('sends nothing with %s', (_, identity) => {
  registerAppBuildIdentityHeaders(identity);
  expect(getAppBuildIdentityHeaders()).toEqual({});
});
