import type { ShareSheet } from './shareSheet.types';
import { webFile } from './webFile.web';

const probe = () => ({ files: [new File(['x'], 'x.png', { type: 'image/png' })] });

export const shareSheet: ShareSheet = {
  available: async () => navigator.canShare?.(probe()) ?? false,
  async share(uri, { mimeType, dialogTitle } = {}) {
    try {
      await navigator.share({ files: [await webFile(uri, mimeType)], title: dialogTitle });
    } catch (error) {
      if (!(error instanceof Error && error.name === 'AbortError')) throw error;
    }
  },
};
