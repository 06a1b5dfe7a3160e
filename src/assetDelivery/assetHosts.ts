import { DEFAULT_API_URL, WEBSITE_URL } from '@/core/hosts';

/**
 * File addresses must be https without a port, which a server on one's own computer cannot offer. It names its files
 * under this host instead, which leads nowhere; the app then fetches them from the API's own address.
 */
export const LOCAL_ART_HOST = 'art.localhost';

const hostOf = (url: string) => /^https:\/\/([^/:?#]+)/iu.exec(url)?.[1].toLowerCase();
const website = hostOf(WEBSITE_URL);

/** The hosts that the app fetches art from. */
export const REMOTE_ASSET_ALLOWED_HOSTS: readonly string[] = Object.freeze(
  [website, website && `www.${website}`, hostOf(DEFAULT_API_URL), LOCAL_ART_HOST].filter((host) => host !== undefined),
);

/** Where a file of the manifest is fetched from. */
export function assetDownloadUrl(url: string, apiBaseUrl: string): string {
  return hostOf(url) === LOCAL_ART_HOST ? apiBaseUrl + url.replace(/^https:\/\/[^/]+/iu, '') : url;
}
