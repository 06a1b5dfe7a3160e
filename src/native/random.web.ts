import { toHex } from '@/core/bytes';
import type { SecureRandom } from './random.types';

const fill: SecureRandom['fill'] = (array) => {
  // The browser gives at most 65536 bytes at a time.
  for (let at = 0; at < array.length; at += 65536) {
    crypto.getRandomValues(array.subarray(at, at + 65536) as Uint8Array<ArrayBuffer>);
  }
  return array;
};

export const random: SecureRandom = {
  bytes: (count) => fill(new Uint8Array(count)),
  fill,
  uuid() {
    // `crypto.randomUUID` is missing on pages that did not come over a safe connection.
    const bytes = fill(new Uint8Array(16));
    bytes[6] = (bytes[6] & 0x0f) | 0x40;
    bytes[8] = (bytes[8] & 0x3f) | 0x80;
    const hex = toHex(bytes);
    return hex.replace(/^(.{8})(.{4})(.{4})(.{4})(.{12})$/u, '$1-$2-$3-$4-$5');
  },
};
