const BASE64 = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/';

export const utf8Bytes = (text: string) => new TextEncoder().encode(text);
export const utf8Text = (bytes: Uint8Array) => new TextDecoder().decode(bytes);

export function latin1Bytes(text: string): Uint8Array {
  return Uint8Array.from(text, (character) => character.charCodeAt(0) & 0xff);
}

export function latin1Text(bytes: Uint8Array): string {
  let text = '';
  for (let at = 0; at < bytes.length; at += 8192) text += String.fromCharCode(...bytes.subarray(at, at + 8192));
  return text;
}

export function toBase64(bytes: Uint8Array): string {
  if (typeof btoa === 'function') return btoa(latin1Text(bytes));
  const parts: string[] = [];
  for (let at = 0; at < bytes.length; at += 3) {
    const [a, b = 0, c = 0] = bytes.subarray(at, at + 3);
    const left = bytes.length - at;
    parts.push(
      BASE64[a >> 2] +
        BASE64[((a & 3) << 4) | (b >> 4)] +
        (left > 1 ? BASE64[((b & 15) << 2) | (c >> 6)] : '=') +
        (left > 2 ? BASE64[c & 63] : '='),
    );
  }
  return parts.join('');
}

/** Reads standard base64, white space allowed. Anything else throws. */
export function fromBase64(text: string): Uint8Array {
  const clean = text.replace(/\s+/gu, '');
  if (!/^(?:[A-Za-z0-9+/]{4})*(?:[A-Za-z0-9+/]{2}==|[A-Za-z0-9+/]{3}=)?$/u.test(clean)) {
    throw new Error('Not base64 text');
  }
  const padding = clean.endsWith('==') ? 2 : clean.endsWith('=') ? 1 : 0;
  const bytes = new Uint8Array((clean.length / 4) * 3 - padding);
  for (let at = 0, to = 0; at < clean.length; at += 4) {
    const [a, b, c, d] = [0, 1, 2, 3].map((step) => Math.max(0, BASE64.indexOf(clean[at + step])));
    const value = (a << 18) | (b << 12) | (c << 6) | d;
    for (const shift of [16, 8, 0]) if (to < bytes.length) bytes[to++] = (value >> shift) & 0xff;
  }
  return bytes;
}
