/*
 * Connects the photo store to the phone: each account's index is a key-value entry, its photos are
 * files in a folder named by its scope. Activating, clearing and access all go through the one
 * store made here, so they share its queue and its indexes in memory.
 */
import type { AccountData } from '@/core/account';
import { files } from '@/native/files';
import { keyValue } from '@/native/keyValue';
import { random } from '@/native/random';
import { isSentImageName, isSentImageScope } from './sentImagesIndex';
import { createChatSentImageStore } from './sentImagesStore';

const KEY_PREFIX = 'norvane.chatSentImages.v1:';
const FOLDER = 'chat-sent-images-v1';

function folderOf(scope: string): string {
  if (!isSentImageScope(scope)) throw new Error('chat_image_directory_unavailable');
  return files.uri('document', FOLDER, scope);
}

/**
 * Scope and name both become parts of a path, so any other form throws before a file is touched.
 */
function photoAt(scope: string, name: string): string {
  if (!isSentImageName(name)) throw new Error('chat_image_filename_invalid');
  return `${folderOf(scope)}/${name}`;
}

const store = createChatSentImageStore({
  read: (scope) => keyValue.get(KEY_PREFIX + scope),
  write: (scope, text) => keyValue.set(KEY_PREFIX + scope, text),
  removeIndex: (scope) => keyValue.remove(KEY_PREFIX + scope),
  uri: photoAt,
  newId: random.uuid,
  now: Date.now,
  // An empty file or a directory counts as a failed copy; the throw makes `stage` roll back.
  async copy(scope, from, name) {
    const photo = photoAt(scope, name);
    await files.copy(from, photo);
    const bytes = files.isDirectory(photo) ? 0 : files.size(photo);
    if (bytes <= 0) throw new Error('chat_image_copy_failed');
    return bytes;
  },
  list: async (scope) => files.list(folderOf(scope)).flatMap((entry) => (entry.isDirectory ? [] : entry.name)),
  // Being async turns a throw from the path checks into a rejection, which the store's rollback
  // can catch.
  remove: async (scope, name) => files.delete(photoAt(scope, name)),
  removeAll: async (scope) => files.delete(folderOf(scope)),
});

export const activateChatSentImageAccount = store.activate;
export const clearChatSentImagesForUser = store.clear;
export const accessChatSentImages = store.access;

/** Finishes at start what a clearing of an earlier process left undone. */
export async function resumeChatSentImageCleanup(): Promise<void> {
  // Keys with an ordinary index are passed on too; the store skips those without the marker.
  const keys = (await keyValue.keys()).filter((key) => key.startsWith(KEY_PREFIX));
  await store.resumeCleared(keys.map((key) => key.slice(KEY_PREFIX.length)));
}

export const sentImageData: AccountData = { name: 'sent chat photos', erase: store.clear };
