import { imagePicker, type PickedImage } from '@/native/imagePicker';
import { imageTools } from '@/native/imageTools';

const SIDE = 200;

/** A square cut out of one photo; null when the user thinks better of it. */
export async function pickAvatar(): Promise<PickedImage | null> {
  const [picture] = await imagePicker.fromLibrary({ limit: 1, quality: 0.8, square: true });
  return picture ?? null;
}

/** The picture as it is sent and kept. */
export async function avatarData(picture: PickedImage): Promise<string> {
  const options = { width: SIDE, height: SIDE, format: 'jpeg', quality: 0.6, base64: true } as const;
  const { base64 } = await imageTools.convert(picture.uri, options);
  if (!base64) throw new Error('图片处理失败');
  return `data:image/jpeg;base64,${base64}`;
}
