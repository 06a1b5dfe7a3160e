/*
 * Checks and normalises the identity of the build, then keeps the resulting headers in module
 * state for later requests. Each registration replaces the earlier headers as a whole; before the
 * first one, and after an invalid identity, the getter returns an empty object.
 */
import type { AppBuildIdentity } from '@/native/buildIdentity';

let headers: Readonly<Record<string, string>> = {};

/** Called once at the start of the process. The server gets all three headers or none. */
export function registerAppBuildIdentityHeaders(identity: AppBuildIdentity | null): void {
  const packageName = textOf(identity?.packageName).trim();
  const build = textOf(identity?.buildNumber).trim();
  // Accepts a digest with or without colons: `a1:a1:…` becomes `A1A1…`, which must then be exactly
  // 64 hex digits.
  const signer = textOf(identity?.signingCertificateSha256).replaceAll(':', '').trim().toUpperCase();
  const valid = packageName !== '' && /^[0-9]+$/u.test(build) && /^[0-9A-F]{64}$/u.test(signer);
  headers = valid
    ? {
        'X-Norvane-App-Package': packageName,
        'X-Norvane-App-Build': build,
        'X-Norvane-App-Signer-SHA256': signer,
      }
    : {};
}

export const getAppBuildIdentityHeaders = (): Readonly<Record<string, string>> => headers;

/**
 * Values are checked at run time despite their types: a build number of 42 instead of `'42'`
 * becomes empty and fails the digit test.
 */
const textOf = (value: unknown) => (typeof value === 'string' ? value : '');
