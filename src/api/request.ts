/*
 * Binds the request pipeline to the app's addresses and version, and builds the headers for
 * pictures that are loaded without it.
 */
import { appVersion as manifestVersion } from '@/core/appManifest';
import { getAppBuildIdentityHeaders } from './appBuildIdentityHeaders';
import { baseUrls } from './baseUrls';
import { createRequest } from './pipeline';

export type { Request, RequestMethod, RequestOptions } from './pipeline';

export const appVersion = manifestVersion || 'unknown';

/**
 * Sharing state lives inside each createRequest call, so reads are shared and spoiled only among
 * callers of this one instance.
 */
export const request = createRequest({ baseUrls, appVersion });

/** Headers with which a protected picture is loaded straight from the server; none for a signed-out user. */
export function authenticatedMediaHeaders(token: string | null | undefined): Record<string, string> | undefined {
  return buildAuthenticatedMediaHeaders(token, appVersion, getAppBuildIdentityHeaders());
}

export function buildAuthenticatedMediaHeaders(
  token: string | null | undefined,
  version: string,
  identityHeaders: Readonly<Record<string, string>>,
): Record<string, string> | undefined {
  // A token of nothing but spaces counts as signed out.
  const clean = token?.trim();
  return clean ? { ...identityHeaders, Authorization: `Bearer ${clean}`, 'X-App-Version': version } : undefined;
}
