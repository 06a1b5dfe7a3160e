/*
 * Offers the browser's file dialog in the shape of the phone's document picker, leaving the
 * copying to chooseFiles.
 */
import { chooseFiles } from './chooseFiles.web';
import type { DocumentPicker } from './documentPicker.types';

export type { PickedDocument } from './documentPicker.types';

export const documentPicker: DocumentPicker = {
  async pick({ types = ['*/*'], multiple = false } = {}) {
    const accept = types.filter((type) => type !== '*/*' && type !== 'application/octet-stream');
    const chosen = await chooseFiles({
      // A type for "any file" among others means that any file may come.
      accept: accept.length === types.length ? accept.join(',') : '',
      limit: multiple ? Number.POSITIVE_INFINITY : 1,
      folder: 'DocumentPicker',
    });
    return chosen.map(({ uri, name, mimeType, sizeBytes }) => ({ uri, name, mimeType: mimeType || null, sizeBytes }));
  },
};
