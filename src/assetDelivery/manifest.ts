/*
 * Turns an untrusted document into a frozen manifest of normalised entries plus a list of issues.
 * `readManifestItems` walks the items and removes duplicates, while `readEntry` judges one item
 * and answers with either the entry or a message. Callers then index the result by key or add up
 * the bytes of a group.
 */
import { isRecord } from '@/core/text';
import { findAssetGroup } from './assetGroups';
import {
  fileUrlProblem,
  isFileSize,
  NO_ENTRIES,
  NO_USABLE_ENTRY,
  readManifestItems,
  readSha256,
  SHA256_PROBLEM,
  trimmed,
} from './manifestItems';

export const REMOTE_ASSET_MAX_ENTRIES = 1200;
/**
 * The limit for a single file; exactly 4,194,304 bytes is still accepted.
 */
export const REMOTE_ASSET_MAX_BYTES = 4 * 1024 * 1024;

/** One file that can be downloaded. */
export type RemoteAssetManifestEntry = {
  readonly assetKey: string;
  readonly groupId: string;
  readonly url: string;
  readonly bytes: number;
  /** 64 lower-case hexadecimal digits. */
  readonly sha256: string;
  readonly ext: 'webp' | 'png';
};

export type RemoteAssetManifest = { readonly entries: readonly RemoteAssetManifestEntry[] };

/**
 * `ok` means that at least one entry is usable, not that all were. A caller that needs a flawless
 * document must also check that `issues` is empty.
 */
export type RemoteAssetManifestReading =
  { ok: true; manifest: RemoteAssetManifest; issues: readonly string[] } | { ok: false; issues: readonly string[] };

const extension = (value: unknown) => trimmed(value).toLowerCase().replace(/^\./u, '');

/** The entry, or what is wrong with it. */
function readEntry(item: unknown): RemoteAssetManifestEntry | string {
  // The messages start with a space or a dot because the caller puts `entries[0]` or the like in
  // front.
  if (!isRecord(item)) return ' 不是对象';

  const assetKey = trimmed(item.assetKey).toLowerCase();
  // One leading letter or digit plus up to 119 more characters, 120 in all. Single dots are
  // allowed, so two in a row need their own test.
  if (!/^[a-z0-9][a-z0-9._/-]{0,119}$/u.test(assetKey) || assetKey.includes('..')) {
    return `.assetKey 不合法：${String(item.assetKey)}`;
  }

  const groupId = trimmed(item.groupId);
  const group = findAssetGroup(groupId);
  if (!group) return `.groupId 未知：${groupId || '(空)'}`;
  if (group.tier !== 'on_demand') return `.groupId ${groupId} 已打进安装包，不接受远端下发`;

  const url = trimmed(item.url);
  const urlProblem = fileUrlProblem(url);
  if (urlProblem) return urlProblem;

  const { bytes } = item;
  // No conversion takes place: the text '12' is refused, as are 0 and fractions.
  if (!isFileSize(bytes, REMOTE_ASSET_MAX_BYTES)) return `.bytes 不合法：${String(bytes)}`;

  const sha256 = readSha256(item.sha256);
  if (!sha256) return SHA256_PROBLEM;

  const ext = extension(item.ext);
  if (ext !== 'webp' && ext !== 'png') return '.ext 只支持 webp / png';
  // Built from named fields, so anything else in the item is left behind.
  return Object.freeze({ assetKey, groupId, url, bytes, sha256, ext });
}

/** Reads what the server published. One bad entry costs only itself. */
export function parseRemoteAssetManifest(document: unknown): RemoteAssetManifestReading {
  const reading = readManifestItems(document, {
    most: REMOTE_ASSET_MAX_ENTRIES,
    read: readEntry,
    keyOf: ({ assetKey }) => assetKey,
  });
  if (!reading) return { ok: false, issues: [NO_ENTRIES] };
  const { given, entries, issues } = reading;
  if (given > REMOTE_ASSET_MAX_ENTRIES) {
    // Put in front, so that the cut is reported before the issues of single entries.
    issues.unshift(`entries 超过 ${REMOTE_ASSET_MAX_ENTRIES} 条，只取前 ${REMOTE_ASSET_MAX_ENTRIES} 条`);
  }
  // An empty `entries` array has no issue of its own and gets the general message.
  if (entries.length === 0) return { ok: false, issues: issues.length > 0 ? issues : [NO_USABLE_ENTRY] };
  return { ok: true, manifest: Object.freeze({ entries: Object.freeze(entries) }), issues };
}

export const indexRemoteAssetManifest = ({ entries }: RemoteAssetManifest) =>
  new Map(entries.map((entry) => [entry.assetKey, entry]));

/**
 * A group without entries gives 0.
 */
export const remoteAssetGroupBytes = ({ entries }: RemoteAssetManifest, groupId: string) =>
  entries.reduce((sum, entry) => (entry.groupId === groupId ? sum + entry.bytes : sum), 0);
