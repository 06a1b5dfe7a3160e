/**
 * Where the server lives, as the build says. Both bundlers put the values of these variables in place of their names,
 * so each name must be written out in full.
 */
const CONFIGURED_API = process.env.EXPO_PUBLIC_API_URL;
const CONFIGURED_RETIRED_API = process.env.EXPO_PUBLIC_RETIRED_API_URL;
const CONFIGURED_WEBSITE = process.env.EXPO_PUBLIC_WEBSITE_URL;

/**
 * The local server as a phone sees it that hangs on this computer's cable, after `adb reverse tcp:8787 tcp:8787`.
 * A build for anyone else's phone names its server in EXPO_PUBLIC_API_URL.
 */
const LOCAL_SERVER = 'http://127.0.0.1:8787';

export const withoutEndSlashes = (url: string) => url.trim().replace(/\/+$/u, '');

/** The local server sends the browser app and answers its requests, so there the page's own origin is right. */
function unconfiguredApi(): string {
  const page = process.env.EXPO_OS === 'web' ? globalThis.location?.origin : undefined;
  return page ?? LOCAL_SERVER;
}

export const DEFAULT_API_URL = withoutEndSlashes(CONFIGURED_API ?? '') || unconfiguredApi();

/**
 * Where this build finds the local server, or empty when its server is elsewhere. A page asks its own origin: while one
 * develops, that passes on what only the page's own server may be asked.
 */
export const LOCAL_ORIGIN = /^http:\/\/(localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/i.test(DEFAULT_API_URL)
  ? unconfiguredApi()
  : '';
/** The host of earlier builds; phones that still remember it are moved to the default. Empty when there was none. */
export const RETIRED_API_URL = withoutEndSlashes(CONFIGURED_RETIRED_API ?? '');
/** The maker's website. The local server stands in for it too. */
export const WEBSITE_URL = withoutEndSlashes(CONFIGURED_WEBSITE ?? '') || DEFAULT_API_URL;
