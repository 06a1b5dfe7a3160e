import { downloadFile } from './download.web';
import type { Gallery } from './gallery.types';
import { webFile } from './webFile.web';

const allowed = async () => ({ granted: true, canAskAgain: true });

export const gallery: Gallery = {
  permission: allowed,
  requestPermission: allowed,
  async save(uri) {
    const file = await webFile(uri);
    downloadFile(file, file.name);
  },
};
