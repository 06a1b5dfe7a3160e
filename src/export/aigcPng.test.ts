/*
 * Builds a tiny PNG with sharp, then checks that a label put into it reads back unchanged, and
 * that damaged files and labels that break the rules are refused. Both tests share the picture and
 * the label, so neither writes into them.
 */
import sharp from 'sharp';
import { beforeAll, expect, it } from 'vitest';
import { aigcMetadata, embedAigcMetadataInPng, readAigcMetadataFromPng } from './aigcPng';

const label = aigcMetadata('reply-<1>&2-0', 'chat-reply');
let png: Uint8Array;

beforeAll(async () => {
  const picture = sharp({ create: { width: 2, height: 2, channels: 3, background: '#f2ad52' } });
  png = Uint8Array.from(await picture.png().toBuffer());
});

it('labels a picture that other programs still read', async () => {
  const labelled = embedAigcMetadataInPng(png, label);
  expect(JSON.stringify(readAigcMetadataFromPng(labelled))).toBe(JSON.stringify(label));
  expect((await sharp(labelled).metadata()).width).toBe(2);
  // IEND takes 12 bytes and is the one chunk that moves; everything before it must stay byte for
  // byte.
  expect(labelled.subarray(0, png.length - 12)).toEqual(png.subarray(0, png.length - 12));
  expect(() => embedAigcMetadataInPng(labelled, label)).toThrow('拒绝覆盖或重复写入');
});

it('refuses damaged pictures and untrue labels', () => {
  const broken = png.slice();
  // The IHDR data starts at byte 16, so this flips a bit inside it and the stored checksum no
  // longer fits.
  broken[20] ^= 1;
  const cases: [Uint8Array, object, string][] = [
    [png.subarray(0, 19), {}, '缺少 IEND'],
    [png.subarray(1), {}, '不是有效 PNG'],
    [broken, { Label: '0' }, '校验值不正确'],
    [png.subarray(0, png.length - 13), {}, '数据不完整'],
    [Uint8Array.from([...png, 0]), {}, '结尾结构异常'],
    [png, { Label: '0' }, '必须标记为人工智能生成'],
    [png, { ContentProducer: 'Someone' }, '必须为 Norvane'],
    [png, { ReservedCode1: 'a b' }, '不允许的字符'],
    [png, { PropagateID: 'x' }, '必须相同且非空'],
  ];
  for (const [bytes, change, message] of cases) {
    expect(() => embedAigcMetadataInPng(bytes, { ...label, ...change })).toThrow(message);
  }
  expect(readAigcMetadataFromPng(broken)).toBeNull();
  expect(readAigcMetadataFromPng(png)).toBeNull();
});
