import { joinBytes, latin1Bytes, latin1Text, utf8Bytes, utf8Text } from '@/core/bytes';
import { isRecord } from '@/core/text';

/** The label that the national standard asks for on generated content. Writers keep the order of these fields. */
export type AigcMetadata = {
  Label: string;
  ContentProducer: string;
  ProduceID: string;
  ReservedCode1: string;
  ContentPropagator: string;
  PropagateID: string;
  ReservedCode2: string;
};

const PROVIDER = 'Norvane';
const KEYWORD = 'XML:com.adobe.xmp';
const RDF = 'http://www.w3.org/1999/02/22-rdf-syntax-ns#';
const TC260 = 'http://www.tc260.org.cn/ns/AIGC/1.0/';
const SIGNATURE = [137, 80, 78, 71, 13, 10, 26, 10];
/** Length, type and checksum around a chunk's data. */
const CHUNK_FRAME = 12;
const SMALLEST_PNG = SIGNATURE.length + CHUNK_FRAME;

/** The label of one piece made by the app; both numbers are the same, since the app is also the first to spread it. */
export function aigcMetadata(id: string, kind: string): AigcMetadata {
  return {
    Label: '1',
    ContentProducer: PROVIDER,
    ProduceID: id,
    ReservedCode1: kind,
    ContentPropagator: PROVIDER,
    PropagateID: id,
    ReservedCode2: '',
  };
}

function assertMetadata(metadata: Record<string, unknown>) {
  if (metadata.Label !== '1') throw new Error('AIGC 元数据必须标记为人工智能生成合成内容');
  if (metadata.ContentProducer !== PROVIDER || metadata.ContentPropagator !== PROVIDER) {
    throw new Error('AIGC 元数据服务提供者必须为 Norvane');
  }
  // Printable ASCII without the blank, the double quote and the backslash.
  const allowed = (value: unknown) => typeof value === 'string' && /^[!#-[\]-~]*$/u.test(value);
  if (!Object.values(metadata).every(allowed)) throw new Error('AIGC 元数据包含国标字段不允许的字符');
  if (!metadata.ProduceID || metadata.ProduceID !== metadata.PropagateID) {
    throw new Error('AIGC 内容制作编号与首次传播编号必须相同且非空');
  }
}

const CRC_TABLE = Uint32Array.from({ length: 256 }, (_, byte) => {
  let value = byte;
  for (let bit = 0; bit < 8; bit++) value = value & 1 ? (value >>> 1) ^ 0xedb88320 : value >>> 1;
  return value;
});

function crc32(bytes: Uint8Array): number {
  let crc = 0xffffffff;
  for (const byte of bytes) crc = (crc >>> 8) ^ CRC_TABLE[(crc ^ byte) & 0xff];
  return (crc ^ 0xffffffff) >>> 0;
}

const hasSignature = (png: Uint8Array) => SIGNATURE.every((byte, at) => png[at] === byte);

type Chunk = { start: number; end: number; type: string; data: Uint8Array; intact: boolean };

/** The chunks in file order. One that runs past the end of the file is the last, with an end beyond it. */
function* chunksOf(png: Uint8Array): Generator<Chunk> {
  const view = new DataView(png.buffer, png.byteOffset, png.byteLength);
  let start = SIGNATURE.length;
  while (png.length >= SMALLEST_PNG && start + CHUNK_FRAME <= png.length) {
    const end = start + CHUNK_FRAME + view.getUint32(start);
    const complete = end <= png.length;
    yield {
      start,
      end,
      type: latin1Text(png.subarray(start + 4, start + 8)),
      data: png.subarray(start + 8, end - 4),
      intact: complete && view.getUint32(end - 4) === crc32(png.subarray(start + 4, end - 4)),
    };
    if (!complete) return;
    start = end;
  }
}

function isXmp({ type, data }: Chunk): boolean {
  return type === 'iTXt' && latin1Text(data.subarray(0, Math.max(0, data.indexOf(0)))) === KEYWORD;
}

/** Where the last chunk begins. Throws unless the file is whole and carries no label yet. */
function endChunk(png: Uint8Array): number {
  if (png.length < SIGNATURE.length || !hasSignature(png)) throw new Error('分享卡不是有效 PNG，无法写入 AI 内容标识');
  for (const chunk of chunksOf(png)) {
    if (chunk.end > png.length) throw new Error('分享卡 PNG 数据不完整');
    if (!chunk.intact) throw new Error('分享卡 PNG 校验值不正确');
    if (isXmp(chunk)) throw new Error('分享卡 PNG 已包含 XMP，拒绝覆盖或重复写入');
    if (chunk.type !== 'IEND') continue;
    if (chunk.data.length > 0 || chunk.end !== png.length) throw new Error('分享卡 PNG 结尾结构异常');
    return chunk.start;
  }
  throw new Error('分享卡 PNG 缺少 IEND 结尾块');
}

const escapeXml = (text: string) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;');
const unescapeXml = (text: string) => text.replaceAll('&lt;', '<').replaceAll('&gt;', '>').replaceAll('&amp;', '&');

function xmpPacket(metadata: AigcMetadata): string {
  return [
    '<?xpacket begin="\uFEFF" id="W5M0MpCehiHzreSzNTczkc9d"?>',
    '<x:xmpmeta xmlns:x="adobe:ns:meta/">',
    `<rdf:RDF xmlns:rdf="${RDF}">`,
    `<rdf:Description rdf:about="" xmlns:TC260="${TC260}">`,
    `<TC260:AIGC>${escapeXml(JSON.stringify(metadata))}</TC260:AIGC>`,
    '</rdf:Description></rdf:RDF></x:xmpmeta>',
    '<?xpacket end="w"?>',
  ].join('');
}

function chunk(type: string, data: Uint8Array): Uint8Array {
  const bytes = new Uint8Array(data.length + CHUNK_FRAME);
  const view = new DataView(bytes.buffer);
  view.setUint32(0, data.length);
  bytes.set(latin1Bytes(type), 4);
  bytes.set(data, 8);
  view.setUint32(data.length + 8, crc32(bytes.subarray(4, data.length + 8)));
  return bytes;
}

/** A copy of the picture that says it was generated. A picture that already has such data is refused, never merged. */
export function embedAigcMetadataInPng(png: Uint8Array, metadata: AigcMetadata): Uint8Array {
  const at = endChunk(png);
  assertMetadata(metadata);
  const data = joinBytes([latin1Bytes(KEYWORD), new Uint8Array(5), utf8Bytes(xmpPacket(metadata))]);
  return joinBytes([png.subarray(0, at), chunk('iTXt', data), png.subarray(at)]);
}

function labelIn(data: Uint8Array): AigcMetadata | null {
  const from = KEYWORD.length + 5;
  if (data.length < from || data.subarray(KEYWORD.length, from).some((byte) => byte !== 0)) return null;
  const text = utf8Text(data.subarray(from));
  const [open, close] = ['<TC260:AIGC>', '</TC260:AIGC>'];
  const start = text.indexOf(open);
  const end = text.indexOf(close);
  if (!text.includes(`xmlns:TC260="${TC260}"`) || start < 0 || end < start) return null;
  try {
    const metadata: unknown = JSON.parse(unescapeXml(text.slice(start + open.length, end)));
    if (!isRecord(metadata)) return null;
    assertMetadata(metadata);
    return metadata as AigcMetadata;
  } catch {
    return null;
  }
}

/** The label of a picture, or null when it has none that can be trusted. */
export function readAigcMetadataFromPng(png: Uint8Array): AigcMetadata | null {
  if (!hasSignature(png)) return null;
  for (const part of chunksOf(png)) {
    if (!part.intact || part.type === 'IEND') return null;
    if (isXmp(part)) return labelIn(part.data);
  }
  return null;
}
