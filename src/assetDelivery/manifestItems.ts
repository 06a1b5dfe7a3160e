import { isRecord } from '@/core/text';
import { REMOTE_ASSET_ALLOWED_HOSTS } from './assetHosts';

/** What every manifest of downloadable files has in common. */

export const trimmed = (value: unknown) => (typeof value === 'string' ? value.trim() : '');

/** Files are fetched by plain addresses, and from the maker's hosts only. Null when this is one. */
export function fileUrlProblem(url: string): string | null {
  const host = /^https:\/\/([a-z0-9.-]{1,253})(?:\/[^\s?#]{0,300})?$/iu.exec(url)?.[1].toLowerCase();
  if (!host) return '.url 必须是 https 绝对地址（不带查询串）';
  return REMOTE_ASSET_ALLOWED_HOSTS.includes(host) ? null : `.url 的 host ${host} 不在白名单内`;
}

export const isFileSize = (value: unknown, most: number): value is number =>
  Number.isSafeInteger(value) && (value as number) > 0 && (value as number) <= most;

/** In lower case, or null for anything but a digest. */
export function readSha256(value: unknown): string | null {
  const sha256 = trimmed(value).toLowerCase();
  return /^[0-9a-f]{64}$/u.test(sha256) ? sha256 : null;
}

export const SHA256_PROBLEM = '.sha256 必须是 64 位小写 hex';

type Reading<T> = {
  most: number;
  /** The entry, or what is wrong with it. */
  read(item: unknown): T | string;
  keyOf(entry: T): string;
};

/** One bad item costs only itself; of two with one key the first counts. Null when the document has no entries. */
export function readManifestItems<T extends object>(document: unknown, { most, read, keyOf }: Reading<T>) {
  const items = isRecord(document) ? document.entries : null;
  if (!Array.isArray(items)) return null;
  const issues: string[] = [];
  const readable: T[] = [];
  for (const [index, item] of items.slice(0, most).entries()) {
    const entry = read(item);
    if (typeof entry === 'string') issues.push(`entries[${index}]${entry}`);
    else readable.push(entry);
  }
  const byKey = new Map<string, T>();
  for (const entry of readable) {
    const key = keyOf(entry);
    if (byKey.has(key)) issues.push(`entries 中 ${key} 重复，已忽略后一条`);
    else byKey.set(key, entry);
  }
  return { given: items.length, entries: [...byKey.values()], issues };
}

export const NO_ENTRIES = '清单缺少 entries 数组';
export const NO_USABLE_ENTRY = '清单里没有可用条目';
