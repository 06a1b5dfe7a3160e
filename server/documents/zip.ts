import { inflateRawSync } from 'node:zlib';

const END = 0x06054b50;
const ENTRY = 0x02014b50;
const END_SIZE = 22;
const LONGEST_COMMENT = 0xffff;
const DEFLATED = 8;

/**
 * One file out of a zip archive, null when there is none of that name. Its size is measured while it is unpacked, since
 * what the archive says of itself may be wrong; more than `maxBytes` fail.
 */
export function unpackOne(archive: Buffer, name: string, maxBytes: number): Buffer | null {
  let at = archive.length - END_SIZE;
  const earliest = Math.max(0, at - LONGEST_COMMENT);
  while (at >= earliest && archive.readUInt32LE(at) !== END) at--;
  if (at < earliest) throw new Error('not a zip archive');
  let count = archive.readUInt16LE(at + 10);
  at = archive.readUInt32LE(at + 16);
  for (; count > 0 && archive.readUInt32LE(at) === ENTRY; count--) {
    const [nameLength, extraLength, commentLength] = [28, 30, 32].map((offset) => archive.readUInt16LE(at + offset));
    if (archive.toString('utf8', at + 46, at + 46 + nameLength) === name) return unpack(archive, at, maxBytes);
    at += 46 + nameLength + extraLength + commentLength;
  }
  return null;
}

function unpack(archive: Buffer, entry: number, maxBytes: number): Buffer {
  const packedSize = archive.readUInt32LE(entry + 20);
  const local = archive.readUInt32LE(entry + 42);
  const start = local + 30 + archive.readUInt16LE(local + 26) + archive.readUInt16LE(local + 28);
  const packed = archive.subarray(start, start + packedSize);
  if (archive.readUInt16LE(entry + 10) === DEFLATED) return inflateRawSync(packed, { maxOutputLength: maxBytes });
  if (packed.length > maxBytes) throw new Error('too large');
  return packed;
}
