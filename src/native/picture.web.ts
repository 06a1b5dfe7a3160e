/*
 * Fetches a picture as a blob, from the app's own files or over the network, and lends its decoded
 * image to a callback.
 */
import { isAppAddress } from './addresses';
import { webFile } from './webFile.web';

export async function pictureBlob(uri: string, headers?: Record<string, string>): Promise<Blob> {
  if (isAppAddress(uri)) return webFile(uri);
  const response = await fetch(uri, { headers });
  if (!response.ok) throw new Error(`The picture's response has status: ${response.status}`);
  return response.blob();
}

/** Decodes a picture, turned the way its camera was held. */
export async function decodePicture<T>(blob: Blob, use: (picture: HTMLImageElement) => T | Promise<T>): Promise<T> {
  const url = URL.createObjectURL(blob);
  try {
    const picture = new Image();
    picture.src = url;
    await picture.decode();
    // The `await` keeps the address alive until `use` has settled; without it, `finally` would
    // revoke the address while an asynchronous callback still runs.
    return await use(picture);
  } finally {
    URL.revokeObjectURL(url);
  }
}
