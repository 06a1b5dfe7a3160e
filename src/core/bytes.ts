/**
 * Turns text into bytes and back, as UTF-8 or one byte per character, with base64 built on the
 * latter because btoa and atob work on such strings.
 */
export const utf8Bytes = (text: string) => new TextEncoder().encode(text);
export const utf8Text = (bytes: Uint8Array) => new TextDecoder().decode(bytes);

export function latin1Bytes(text: string): Uint8Array {
  const bytes = new Uint8Array(text.length);
  // Keeps the low 8 bits of each code: '€' (0x20AC) would become 0xAC.
  for (let at = 0; at < bytes.length; at += 1) bytes[at] = text.charCodeAt(at);
  return bytes;
}

export function latin1Text(bytes: Uint8Array): string {
  let text = '';
  // Spreading makes every byte an argument, and engines limit their number, hence the slices.
  for (let at = 0; at < bytes.length; at += 8192) text += String.fromCharCode(...bytes.subarray(at, at + 8192));
  return text;
}

export const toHex = (bytes: Uint8Array) => Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
export const toBase64 = (bytes: Uint8Array) => btoa(latin1Text(bytes));
export const fromBase64 = (text: string) => latin1Bytes(atob(text));

export function joinBytes(parts: readonly Uint8Array[]): Uint8Array {
  const whole = new Uint8Array(parts.reduce((length, part) => length + part.length, 0));
  let at = 0;
  for (const part of parts) {
    whole.set(part, at);
    at += part.length;
  }
  return whole;
}
