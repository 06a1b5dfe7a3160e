import { toBase64 } from '@/core/bytes';
import { PackagedFileError, type ReadPackagedFile } from './packagedFile.types';

export { PackagedFileError } from './packagedFile.types';

/** In the browser the package is the site that the app came from. */
export const readPackagedFile: ReadPackagedFile = async (file) => {
  const response = await fetch(String(file)).catch(() => null);
  if (!response?.ok) throw new PackagedFileError('not_packaged');
  const bytes = new Uint8Array(await response.arrayBuffer());
  if (bytes.length === 0) throw new PackagedFileError('empty');
  const [, type = ''] = (response.headers.get('Content-Type') ?? '').split(/[/;]/u);
  return { base64: toBase64(bytes), type };
};
