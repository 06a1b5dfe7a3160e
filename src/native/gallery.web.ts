import type { Gallery } from './gallery.types';
import { webFile } from './webFile.web';

const allowed = async () => ({ granted: true, canAskAgain: true });

export const gallery: Gallery = {
  permission: allowed,
  requestPermission: allowed,
  async save(uri) {
    const file = await webFile(uri);
    const url = URL.createObjectURL(file);
    const link = document.createElement('a');
    link.href = url;
    link.download = file.name;
    link.click();
    // The browser reads the picture after the click; a minute is ample.
    setTimeout(() => URL.revokeObjectURL(url), 60_000);
  },
};
