import { ImageManipulator, SaveFormat } from 'expo-image-manipulator';
import { appAddress, deviceAddress } from './deviceFolders';
import type { ImageTools } from './imageTools.types';

export const imageTools: ImageTools = {
  async dimensions(uri) {
    const { width, height } = await ImageManipulator.manipulate(deviceAddress(uri)).renderAsync();
    return { width, height };
  },
  async convert(uri, { width, height, format = 'jpeg', quality = 1, base64 = false } = {}) {
    const context = ImageManipulator.manipulate(deviceAddress(uri));
    if (width !== undefined || height !== undefined) context.resize({ width, height });
    const image = await context.renderAsync();
    const saved = await image.saveAsync({
      format: format === 'png' ? SaveFormat.PNG : SaveFormat.JPEG,
      compress: quality,
      base64,
    });
    return { uri: appAddress(saved.uri), width: saved.width, height: saved.height, base64: saved.base64 ?? null };
  },
};
