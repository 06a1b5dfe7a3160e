import type { RemoteAssetManifestEntry } from './manifest';

/**
 * Where art lies: `files/` mirrors the asset keys, `staging/` holds downloads in progress. A file's name carries the
 * start of its digest, so that a new version never overwrites the one in use. All paths are relative to the root.
 */
export const REMOTE_ASSET_ROOT_DIR = 'RemoteAssets';
export const REMOTE_ASSET_FILES_DIR = 'files';
export const REMOTE_ASSET_STAGING_DIR = 'staging';

const MAX_SEGMENTS = 4;
const SEGMENT = '[a-z0-9][a-z0-9._-]{0,63}';
const segmentRule = new RegExp(`^${SEGMENT}$`, 'u');
const installedRule = new RegExp(
  `^${REMOTE_ASSET_FILES_DIR}/((?:${SEGMENT}/){0,${MAX_SEGMENTS - 1}}${SEGMENT})-([0-9a-f]{16})\\.(webp|png)$`,
  'u',
);

export class RemoteAssetPathError extends Error {
  override name = 'RemoteAssetPathError';
}

function refuse(message: string): never {
  throw new RemoteAssetPathError(message);
}

export function remoteAssetKeySegments(assetKey: string): string[] {
  const key = assetKey.trim().toLowerCase();
  if (!key) refuse('素材标识为空');
  if (key.includes('\\')) refuse('素材标识不能含反斜杠');
  if (key.startsWith('/')) refuse('素材标识不能是绝对路径');
  const segments = key.split('/');
  if (segments.length > MAX_SEGMENTS) refuse('素材标识层级过深');
  const bad = segments.find((segment) => !segmentRule.test(segment));
  if (bad !== undefined) refuse(`素材标识里有非法路径片段：${bad || '(空)'}`);
  return segments;
}

export type RemoteAssetFileId = { assetKey: string; sha256: string; ext: string };

export const remoteAssetShaPrefix = (sha256: string) => sha256.slice(0, 16);

export function remoteAssetRelativePath({ assetKey, sha256, ext }: RemoteAssetFileId): string {
  const key = remoteAssetKeySegments(assetKey).join('/');
  const digest = sha256.trim().toLowerCase();
  if (!/^[0-9a-f]{64}$/u.test(digest)) refuse('sha256 不是 64 位小写 hex');
  const extension = ext.trim().toLowerCase().replace(/^\./u, '');
  if (extension !== 'webp' && extension !== 'png') refuse(`不支持的扩展名：${extension || '(空)'}`);
  return `${REMOTE_ASSET_FILES_DIR}/${key}-${remoteAssetShaPrefix(digest)}.${extension}`;
}

/** Null for a key that the manifest may hold but that makes no file name. */
export function remoteAssetRelativePathSafe(entry: RemoteAssetManifestEntry): string | null {
  try {
    return remoteAssetRelativePath(entry);
  } catch {
    return null;
  }
}

export const remoteAssetStagingPath = (file: RemoteAssetFileId) =>
  `${REMOTE_ASSET_STAGING_DIR}${remoteAssetRelativePath(file).slice(REMOTE_ASSET_FILES_DIR.length)}.part`;

/** What an installed path says about its file; null when it is no such path. */
export function parseRemoteAssetFileName(relativePath: string) {
  const path = relativePath.trim().toLowerCase().replaceAll('\\', '/');
  const [, assetKey, shaPrefix, ext] = installedRule.exec(path) ?? [];
  return assetKey ? { assetKey, shaPrefix, ext } : null;
}
