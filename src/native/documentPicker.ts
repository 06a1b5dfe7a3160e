/*
 * Opens the system's document dialog and returns the picked files under the app's own addresses.
 */
import { getDocumentAsync } from 'expo-document-picker';
import { appAddress } from './deviceFolders';
import type { DocumentPicker } from './documentPicker.types';
import { files } from './files';

export type { PickedDocument } from './documentPicker.types';

export const documentPicker: DocumentPicker = {
  async pick({ types = ['*/*'], multiple = false } = {}) {
    // The copy in the cache is what `files` can read later; a closed dialog has no assets and
    // gives an empty list.
    const result = await getDocumentAsync({ type: types, multiple, copyToCacheDirectory: true });
    return (result.assets ?? []).map((asset) => {
      const uri = appAddress(asset.uri);
      return { uri, name: asset.name, mimeType: asset.mimeType ?? null, sizeBytes: asset.size ?? files.size(uri) };
    });
  },
};
