/*
 * Lets the user choose a folder in the system's dialog, makes empty documents in it, and passes
 * filling and opening them to an optional native module. A created document stays empty until its
 * address goes to the copy operation.
 */
import { Directory } from 'expo-file-system';
import { deviceAddress } from './deviceFolders';
import { optionalModule } from './optionalModule';
import type { ContentUriFile, UserFolder } from './userFolder.types';

export type { ContentUriFile } from './userFolder.types';

/**
 * Code and message are tested as one text, in either spelling and any letter case.
 */
const isCancelled = (error: unknown) =>
  error instanceof Error && /cancell?ed/iu.test(`${(error as { code?: unknown }).code} ${error.message}`);

export const userFolder: UserFolder = {
  async pick() {
    try {
      return (await Directory.pickDirectoryAsync()).uri;
    } catch (error) {
      if (isCancelled(error)) return null;
      throw error;
    }
  },
  createDocument: async (folderUri, name, mimeType) => new Directory(folderUri).createFile(name, mimeType).uri,
};

/**
 * An operation that the module lacks stays undefined below, so callers can test for it.
 */
const phoneModule = optionalModule<ContentUriFile>('ContentUriFile');

/** Null in a build without the module. */
export const contentUriFile: ContentUriFile | null = phoneModule && {
  copyPrivateFileToContentUri:
    phoneModule.copyPrivateFileToContentUri &&
    (async (fileUri, contentUri) =>
      (await phoneModule.copyPrivateFileToContentUri?.(deviceAddress(fileUri), contentUri)) ?? false),
  openSavedDocument:
    phoneModule.openSavedDocument &&
    (async (contentUri, mimeType) => (await phoneModule.openSavedDocument?.(contentUri, mimeType)) ?? false),
};
