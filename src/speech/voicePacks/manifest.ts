/*
 * Fetches the list of voice packs on offer and checks it before use. Fetching gives the raw
 * document, and parsing turns it into entries whose fields have passed their checks, together with
 * a list of issues. The two are separate, so the caller can send a failed fetch through the parser
 * as null. The token set beforehand is module state and goes along with each request until it is
 * replaced.
 */
import { getAppBuildIdentityHeaders } from '@/api/appBuildIdentityHeaders';
import { getApiBaseUrl } from '@/api/baseUrls';
import {
  fileUrlProblem,
  isFileSize,
  NO_ENTRIES,
  NO_USABLE_ENTRY,
  readManifestItems,
  readSha256,
  SHA256_PROBLEM,
  trimmed,
} from '@/assetDelivery/manifestItems';
import { withTimeout } from '@/core/clock';
import { withoutEndSlashes } from '@/core/hosts';
import { isRecord } from '@/core/text';
import { findVoicePackPreset } from './presets';

export const VOICE_PACK_MANIFEST_ROUTE = '/tts/voice-packs';
const TIMEOUT_MS = 10_000;
const MOST_ENTRIES = 20;
/**
 * 629,145,600 bytes; an entry has to declare a size that isFileSize accepts with this limit.
 */
const MOST_BYTES = 600 * 1024 * 1024;

/** Where a pack that the app knows is to be had, and what it must be. */
export type VoicePackManifestEntry = {
  packId: string;
  version: string;
  url: string;
  totalBytes: number;
  /** 64 lower-case hexadecimal digits. */
  sha256: string;
  files: string[];
};

export type VoicePackManifest = { entries: VoicePackManifestEntry[] };

export type VoicePackManifestReading =
  | { ok: true; manifest: VoicePackManifest; issues: string[] }
  | { ok: false; reason: 'malformed' | 'empty'; issues: string[] };

/**
 * Accepts relative paths of 1 to 120 characters such as 'model/tokens.txt'. A leading slash is
 * refused, and so are two dots in a row anywhere, since they could lead out of a directory; that
 * also rules out 'a..b'.
 */
const isPackPath = (path: unknown): path is string =>
  typeof path === 'string' && /^(?!\/)[\w./-]{1,120}$/.test(path) && !path.includes('..');

/** The entry, or what is wrong with it. */
function readEntry(item: unknown): VoicePackManifestEntry | string {
  if (!isRecord(item)) return ' 不是对象';
  const { packId, totalBytes, files } = item;
  // A pack without a preset in the app is refused, even if the rest of its entry is sound.
  if (typeof packId !== 'string' || !findVoicePackPreset(packId)) return `.packId 未知：${String(packId)}`;
  const version = trimmed(item.version);
  // The length is taken after trimming; 40 characters pass and 41 do not.
  if (version === '' || version.length > 40) return '.version 缺失或过长';
  const url = trimmed(item.url);
  const urlProblem = fileUrlProblem(url);
  if (urlProblem) return urlProblem;
  if (!isFileSize(totalBytes, MOST_BYTES)) return '.totalBytes 不合法';
  const sha256 = readSha256(item.sha256);
  if (!sha256) return SHA256_PROBLEM;
  // One bad path rejects the whole entry, as does an empty list.
  if (!Array.isArray(files) || files.length === 0 || !files.every(isPackPath)) return '.files 为空或含非法路径';
  return { packId, version, url, totalBytes, sha256, files };
}

export function parseVoicePackManifest(document: unknown): VoicePackManifestReading {
  const reading = readManifestItems(document, {
    most: MOST_ENTRIES,
    read: readEntry,
    // Entries are identified by their pack, which is also how the manager looks them up.
    keyOf: ({ packId }) => packId,
  });
  if (!reading) return { ok: false, reason: 'malformed', issues: [NO_ENTRIES] };
  const { entries, issues } = reading;
  // One usable entry is enough; the issues of others are handed on without making the reading
  // fail.
  if (entries.length > 0) return { ok: true, manifest: { entries }, issues };
  // Always carries at least one issue, so an empty catalog does not go unexplained.
  return { ok: false, reason: 'empty', issues: issues.length > 0 ? issues : [NO_USABLE_ENTRY] };
}

let authToken: string | null = null;

/** For the next requests. Whoever gives it takes it back with null. */
export function setVoicePackAuthToken(token: string | null | undefined) {
  // Spaces around the token are cut off, and a token of nothing but spaces counts as null, which
  // leaves out the Authorization header.
  authToken = token?.trim() || null;
}

/** A plain request: one address, one try. Null when the server has no manifest to give. */
export async function fetchVoicePackManifest(): Promise<unknown> {
  // Spreading null adds nothing, so a request without a token simply lacks that header.
  const headers = {
    Accept: 'application/json',
    ...getAppBuildIdentityHeaders(),
    ...(authToken && { Authorization: `Bearer ${authToken}` }),
  };
  const url = `${withoutEndSlashes(getApiBaseUrl())}${VOICE_PACK_MANIFEST_ROUTE}`;
  // The body is read inside the timed work too, and the signal is passed on so that the request
  // can be aborted.
  return withTimeout(TIMEOUT_MS, async (signal) => {
    const answer = await fetch(url, { headers, signal });
    // A refusal gives null, while a broken connection or invalid JSON rejects; the caller has to
    // handle both.
    return answer.ok ? answer.json() : null;
  });
}
