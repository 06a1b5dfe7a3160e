import { utf8Bytes } from './bytes';

const ROUND = Uint32Array.from(primes(64), (prime) => fraction(Math.cbrt(prime)));
const START = Uint32Array.from(primes(8), (prime) => fraction(Math.sqrt(prime)));

function primes(count: number): number[] {
  const found: number[] = [];
  for (let next = 2; found.length < count; next++) if (found.every((prime) => next % prime)) found.push(next);
  return found;
}

function fraction(value: number): number {
  return Math.floor((value - Math.floor(value)) * 2 ** 32);
}

const rotate = (value: number, by: number) => (value >>> by) | (value << (32 - by));

/** SHA-256 fed piece by piece, for files that are too large to hold at once. */
export function createSha256() {
  const state = Uint32Array.from(START);
  const words = new Uint32Array(64);
  const block = new Uint8Array(64);
  let held = 0;
  let total = 0;

  function take(view: Uint8Array, at: number) {
    for (let i = 0; i < 16; i++) {
      const from = at + i * 4;
      words[i] = (view[from] << 24) | (view[from + 1] << 16) | (view[from + 2] << 8) | view[from + 3];
    }
    for (let i = 16; i < 64; i++) {
      const x = words[i - 15];
      const y = words[i - 2];
      const s0 = rotate(x, 7) ^ rotate(x, 18) ^ (x >>> 3);
      const s1 = rotate(y, 17) ^ rotate(y, 19) ^ (y >>> 10);
      words[i] = words[i - 16] + s0 + words[i - 7] + s1;
    }
    let [a, b, c, d, e, f, g, h] = state;
    for (let i = 0; i < 64; i++) {
      const s1 = rotate(e, 6) ^ rotate(e, 11) ^ rotate(e, 25);
      const t1 = (h + s1 + ((e & f) ^ (~e & g)) + ROUND[i] + words[i]) | 0;
      const s0 = rotate(a, 2) ^ rotate(a, 13) ^ rotate(a, 22);
      const t2 = (s0 + ((a & b) ^ (a & c) ^ (b & c))) | 0;
      [h, g, f, e, d, c, b, a] = [g, f, e, (d + t1) | 0, c, b, a, (t1 + t2) | 0];
    }
    [a, b, c, d, e, f, g, h].forEach((value, i) => {
      state[i] += value;
    });
  }

  function update(bytes: Uint8Array) {
    total += bytes.length;
    let at = 0;
    if (held > 0) {
      at = Math.min(64 - held, bytes.length);
      block.set(bytes.subarray(0, at), held);
      held += at;
      if (held < 64) return;
      take(block, 0);
      held = 0;
    }
    for (; at + 64 <= bytes.length; at += 64) take(bytes, at);
    block.set(bytes.subarray(at));
    held = bytes.length - at;
  }

  return {
    update,
    hex(): string {
      const bits = total * 8;
      const end = new Uint8Array((held < 56 ? 56 : 120) - held + 8);
      end[0] = 0x80;
      const view = new DataView(end.buffer);
      view.setUint32(end.length - 8, Math.floor(bits / 2 ** 32));
      view.setUint32(end.length - 4, bits >>> 0);
      update(end);
      return Array.from(state, (word) => word.toString(16).padStart(8, '0')).join('');
    },
  };
}

/** The same digest on the phone, in the browser and on the server, at once and without a secure context. */
export function sha256Hex(data: string | Uint8Array): string {
  const hash = createSha256();
  hash.update(typeof data === 'string' ? utf8Bytes(data) : data);
  return hash.hex();
}

/** The app's own digest takes a phone about a second for a mebibyte; this much it hardly notices. */
const PIECE_BYTES = 32_768;

/** The digest of what `read` gives from an offset on, up to nothing, with a breath after each small piece of it. */
export async function sha256InPieces(read: (offset: number) => Uint8Array | Promise<Uint8Array>): Promise<string> {
  const hash = createSha256();
  let offset = 0;
  for (let block = await read(offset); block.length > 0; block = await read(offset)) {
    for (let at = 0; at < block.length; at += PIECE_BYTES) {
      hash.update(block.subarray(at, at + PIECE_BYTES));
      await new Promise((resolve) => setTimeout(resolve, 0));
    }
    offset += block.length;
  }
  return hash.hex();
}
