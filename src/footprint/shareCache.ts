import type { AccountData } from '@/core/account';
import { files } from '@/native/files';
import { createFootprintShareLifecycle } from './shareLifecycle';

/** The private footprint image cache, below the app's cache folder. */
export const FOOTPRINT_IMAGE_CACHE_SEGMENTS = ['Footprints', 'PrivateImageCache'] as const;

const isFolderName = (userId: string) => userId.trim() !== '' && userId !== '.' && userId !== '..';

/** The account's folder in the private image cache. An id that would name another folder is refused. */
export function footprintImageCacheUserSegment(userId: string): string {
  if (!isFolderName(userId)) throw new Error('footprint_image_cache_user_invalid');
  return encodeURIComponent(userId);
}

const wholeNumber = (value: number) => Math.max(0, Math.floor(value));

export function footprintImageCacheFileName(footprintId: string, index: number): string {
  return `${encodeURIComponent(footprintId)}-${wholeNumber(index)}.img`;
}

export function footprintCoverCacheFileName(updatedAt: number): string {
  return `profile-cover-${wholeNumber(updatedAt)}.img`;
}

/** Address of the folder that takes every picture this account renders to share. */
export function footprintShareAccountDirectory(userId: string): string {
  if (!isFolderName(userId)) throw new Error('请登录后再分享。');
  return files.uri('cache', ...FOOTPRINT_IMAGE_CACHE_SEGMENTS, footprintImageCacheUserSegment(userId), 'SingleShare');
}

const lifecycle = createFootprintShareLifecycle(async (userId) => files.delete(footprintShareAccountDirectory(userId)));
export const activateFootprintShareAccount = lifecycle.activate;
export const clearFootprintShareCacheForUser = lifecycle.clear;
export const beginFootprintShareRender = lifecycle.begin;

export const footprintShareData: AccountData = { name: 'footprint share pictures', erase: lifecycle.clear };
