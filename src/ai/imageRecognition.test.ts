/*
 * Checks image compression and the step from chosen files to text, without a real converter or
 * model. The converter is a spy with scripted results, and the recognition test passes its own
 * prepareImage and requestVision, so order, limits and messages can be read from the returned
 * text.
 */
import { expect, it, vi } from 'vitest';
import { imageTools } from '@/native/imageTools';
import {
  CHAT_VISION_MAX_IMAGE_BASE64_CHARS,
  compressChatVisionImage,
  executeImageRecognition,
} from './imageRecognition';

/**
 * Exactly at the limit, which still counts as fitting; one more character is too many.
 */
const FITS = 'A'.repeat(CHAT_VISION_MAX_IMAGE_BASE64_CHARS);

it.each<[string, (string | null)[], string]>([
  ['the first size that fits', [`${FITS}A`, FITS], '900'],
  ['nothing that is still too large', [`${FITS}A`, `${FITS}A`, `${FITS}A`], 'image_too_large'],
  ['nothing that cannot be encoded', [null, null, null], 'image_encode_failed'],
])('sends %s', async (_, sizes, expected) => {
  // A copy, because each conversion shifts one entry off.
  const answers = [...sizes];
  vi.spyOn(imageTools, 'convert').mockImplementation(async (uri, { width = 0 } = {}) => {
    expect(uri).toBe('photo.jpg');
    // The width doubles as the uri, so '900' as the result shows that the second size was sent.
    return { uri: String(width), width, height: width, base64: answers.shift() ?? null };
  });
  const sent = await compressChatVisionImage('photo.jpg').then(
    ({ uri }) => uri,
    (error: Error) => error.message,
  );
  expect(sent).toBe(expected);
});

it('reads one to nine images in their order, and only with consent', async () => {
  const read = (count: number, imageConsent = true, text = ' 课表 ') =>
    executeImageRecognition({
      plan: { kind: 'vision', purpose: 'transcribe', engine: 'platform', destination: '' },
      uris: Array.from({ length: count }, (_, at) => String(at)),
      imageConsent,
      prepareImage: async (uri) => ({ base64: uri }),
      // Joining the images into the text makes their order visible. An empty text stays empty and
      // leads to the last error below.
      requestVision: async (images) => ({ text: text && images.join() + text }),
    });
  const [first, second] = ['data:image/jpeg;base64,0', 'data:image/jpeg;base64,1'];
  expect(await read(2)).toEqual({ source: 'vision', text: `${first},${second} 课表`, failedImageIndexes: [] });
  for (const count of [0, 10]) await expect(read(count)).rejects.toThrow('请选择 1 到 9 张图片。');
  await expect(read(1, false)).rejects.toThrow('请先确认将这些图片交给 AI 识别。');
  await expect(read(1, true, '')).rejects.toThrow('这次没有得到可用的识别结果，请重试。');
});
