import { CryptoDigestAlgorithm, digest } from 'expo-crypto';

/** SHA-256 by the platform: much faster than the app's own code, but it needs all bytes at once and may be missing. */
export const sha256 = async (bytes: Uint8Array): Promise<Uint8Array> =>
  new Uint8Array(await digest(CryptoDigestAlgorithm.SHA256, bytes as Uint8Array<ArrayBuffer>));
