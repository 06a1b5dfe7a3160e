import { downloadFile } from './download.web';
import type { ShareSheet } from './shareSheet.types';
import { webFile } from './webFile.web';

const named = (error: unknown, name: string) => error instanceof Error && error.name === name;

/** Many browsers share nothing, and most share few kinds of files. The user then gets the file as a download. */
export const shareSheet: ShareSheet = {
  available: async () => true,
  async share(uri, { mimeType, dialogTitle } = {}) {
    const file = await webFile(uri, mimeType);
    const shared = { files: [file], title: dialogTitle };
    try {
      if (navigator.canShare?.(shared)) await navigator.share(shared);
      else downloadFile(file, file.name);
    } catch (error) {
      // Refused when the press that asked lies too far back.
      if (named(error, 'NotAllowedError')) downloadFile(file, file.name);
      else if (!named(error, 'AbortError')) throw error;
    }
  },
};
