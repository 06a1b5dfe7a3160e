import { ownEntry } from '@/core/text';
import { files } from '@/native/files';
import { readPackagedFile } from '@/native/packagedFile';
import { type PackagedFile, PackagedFileError, type PackagedFileFailure } from '@/native/packagedFile.types';
import { currentEffectiveMipoSkinId } from '@/pet/effectiveSkin';
import { resolveBundledCharacterFaceSource } from '@/pet/pictures';

/** Exported pages load nothing, so every picture travels inside them. */

const MIME_TYPES: Record<string, string> = {
  webp: 'image/webp',
  png: 'image/png',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
};

const UNREADABLE: Record<PackagedFileFailure, string> = {
  not_packaged: '珀珀没能从应用里取到这张图。把「澄屿」更新到最新版本再试一次；已经是最新版的话，重装一次就能修好。',
  not_unpacked: '这张图没能从应用资源里读出来。更新或重装一次「澄屿」就能修好。',
  empty: '这张图没能完整读出来，多半是手机存储空间不够。清理一些空间后重试；还不行就更新或重装一次「澄屿」。',
};

function dataUri(base64: string, type: string, fallbackMime: string): string {
  const mime = ownEntry(MIME_TYPES, type.trim().toLowerCase().replace(/^\./u, '')) ?? fallbackMime;
  return `data:${mime};base64,${base64}`;
}

/** The address of a file that may come as an address, an absolute path or a bare name in the folder `base`. */
export function absoluteLocalFileUri(value: string, base?: string): string {
  const address = value.trim();
  if (!address) throw new Error('分享卡素材没有可读取的本地地址');
  if (/^[a-z][a-z0-9+.-]*:/iu.test(address)) return address;
  if (address.startsWith('/')) return `file://${address}`;
  const isName = /^[A-Za-z0-9._-]+$/u.test(address) && address !== '.' && address !== '..';
  if (base === undefined || !isName) throw new Error('分享卡素材地址无效，请更新后重试');
  return `${absoluteLocalFileUri(base).replace(/\/+$/u, '')}/${address}`;
}

/** A picture that ships inside the app. */
export async function bundledAssetDataUri(asset: PackagedFile, fallbackMime: string): Promise<string> {
  try {
    const { base64, type } = await readPackagedFile(asset);
    return dataUri(base64, type, fallbackMime);
  } catch (error) {
    throw error instanceof PackagedFileError ? new Error(UNREADABLE[error.reason], { cause: error }) : error;
  }
}

/** A picture that was downloaded. */
export async function localFileDataUri(path: string, fallbackMime: string): Promise<string> {
  const uri = absoluteLocalFileUri(path, files.uri('document'));
  if (!files.exists(uri) || files.size(uri) === 0) {
    throw new Error('这张图还没下载完。连上网络等一会儿再试；一直不行就到设置里清一次素材缓存重新下。');
  }
  const type = path.includes('.') ? path.slice(path.lastIndexOf('.')) : '';
  return dataUri(await files.readBase64(uri), type, fallbackMime);
}

/** The pet's happy face in the outfit it wears, or without one when that picture cannot be read. */
export async function currentMipoShareDataUri(skinId = currentEffectiveMipoSkinId()): Promise<string> {
  const face = (skin: string) => bundledAssetDataUri(resolveBundledCharacterFaceSource(skin, 'happy'), 'image/webp');
  try {
    return await face(skinId);
  } catch (error) {
    if (!skinId || skinId === 'sprout') throw error;
    return face('sprout');
  }
}
