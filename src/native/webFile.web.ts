import { addressName } from './addresses';
import { files } from './files';
import { mimeTypeOf } from './mimeTypes';

/** One of the app's files as the browser's own kind of file. */
export async function webFile(uri: string, mimeType?: string): Promise<File> {
  const name = addressName(uri);
  const bytes = (await files.readBytes(uri)) as Uint8Array<ArrayBuffer>;
  return new File([bytes], name, { type: mimeType ?? mimeTypeOf(name) });
}
