import { isRecord } from '@/core/text';
import { findAssetGroup } from './assetGroups';
import { REMOTE_ASSET_ALLOWED_HOSTS } from './assetHosts';

export const REMOTE_ASSET_MAX_ENTRIES = 1200;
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

export type RemoteAssetManifestReading =
  { ok: true; manifest: RemoteAssetManifest; issues: readonly string[] } | { ok: false; issues: readonly string[] };

const trimmed = (value: unknown) => (typeof value === 'string' ? value.trim() : '');
const extension = (value: unknown) => trimmed(value).toLowerCase().replace(/^\./u, '');

/** The entry, or what is wrong with it. */
function readEntry(item: unknown): RemoteAssetManifestEntry | string {
  if (!isRecord(item)) return ' 不是对象';

  const assetKey = trimmed(item.assetKey).toLowerCase();
  if (!/^[a-z0-9][a-z0-9._/-]{0,119}$/u.test(assetKey) || assetKey.includes('..')) {
    return `.assetKey 不合法：${String(item.assetKey)}`;
  }

  const groupId = trimmed(item.groupId);
  const group = findAssetGroup(groupId);
  if (!group) return `.groupId 未知：${groupId || '(空)'}`;
  if (group.tier !== 'on_demand') return `.groupId ${groupId} 已打进安装包，不接受远端下发`;

  const url = trimmed(item.url);
  const host = /^https:\/\/([a-z0-9.-]{1,253})(?:\/[^\s?#]{0,300})?$/iu.exec(url)?.[1].toLowerCase();
  if (!host) return '.url 必须是 https 绝对地址（不带查询串）';
  if (!REMOTE_ASSET_ALLOWED_HOSTS.includes(host)) return `.url 的 host ${host} 不在白名单内`;

  const bytes = item.bytes as number;
  if (!Number.isSafeInteger(bytes) || bytes < 1 || bytes > REMOTE_ASSET_MAX_BYTES) {
    return `.bytes 不合法：${String(item.bytes)}`;
  }

  const sha256 = trimmed(item.sha256).toLowerCase();
  if (!/^[0-9a-f]{64}$/u.test(sha256)) return '.sha256 必须是 64 位小写 hex';

  const ext = extension(item.ext);
  if (ext !== 'webp' && ext !== 'png') return '.ext 只支持 webp / png';
  return Object.freeze({ assetKey, groupId, url, bytes, sha256, ext });
}

/** Reads what the server published. One bad entry costs only itself. */
export function parseRemoteAssetManifest(document: unknown): RemoteAssetManifestReading {
  const items = isRecord(document) ? document.entries : null;
  if (!Array.isArray(items)) return { ok: false, issues: ['清单缺少 entries 数组'] };

  const issues: string[] = [];
  if (items.length > REMOTE_ASSET_MAX_ENTRIES) {
    issues.push(`entries 超过 ${REMOTE_ASSET_MAX_ENTRIES} 条，只取前 ${REMOTE_ASSET_MAX_ENTRIES} 条`);
  }
  const read: RemoteAssetManifestEntry[] = [];
  for (const [index, item] of items.slice(0, REMOTE_ASSET_MAX_ENTRIES).entries()) {
    const entry = readEntry(item);
    if (typeof entry === 'string') issues.push(`entries[${index}]${entry}`);
    else read.push(entry);
  }

  const byKey = new Map<string, RemoteAssetManifestEntry>();
  for (const entry of read) {
    if (byKey.has(entry.assetKey)) issues.push(`entries 中 ${entry.assetKey} 重复，已忽略后一条`);
    else byKey.set(entry.assetKey, entry);
  }
  if (byKey.size === 0) return { ok: false, issues: issues.length > 0 ? issues : ['清单里没有可用条目'] };
  return { ok: true, manifest: Object.freeze({ entries: Object.freeze([...byKey.values()]) }), issues };
}

export const indexRemoteAssetManifest = ({ entries }: RemoteAssetManifest) =>
  new Map(entries.map((entry) => [entry.assetKey, entry]));

export const remoteAssetGroupBytes = ({ entries }: RemoteAssetManifest, groupId: string) =>
  entries.reduce((sum, entry) => (entry.groupId === groupId ? sum + entry.bytes : sum), 0);
