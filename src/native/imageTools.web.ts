import { toBase64 } from '@/core/bytes';
import { fileAddress } from './addresses';
import { canvasBlob, drawPicture } from './canvas.web';
import { files } from './files';
import type { ImageTools } from './imageTools.types';
import { decodePicture, pictureBlob } from './picture.web';
import { random } from './random';

export const imageTools: ImageTools = {
  dimensions: async (uri) =>
    decodePicture(await pictureBlob(uri), ({ naturalWidth, naturalHeight }) => ({
      width: naturalWidth,
      height: naturalHeight,
    })),
  convert: async (uri, { width, height, format = 'jpeg', quality = 1, base64 = false } = {}) =>
    decodePicture(await pictureBlob(uri), async (picture) => {
      const { naturalWidth, naturalHeight } = picture;
      const ratio = naturalWidth / naturalHeight;
      const newWidth = Math.max(1, Math.round(width ?? (height === undefined ? naturalWidth : height * ratio)));
      const newHeight = Math.max(1, Math.round(height ?? (width === undefined ? naturalHeight : width / ratio)));
      const canvas = drawPicture(newWidth, newHeight, (context) => {
        if (format === 'jpeg') {
          // JPEG has no see-through parts; they would turn black.
          context.fillStyle = '#ffffff';
          context.fillRect(0, 0, newWidth, newHeight);
        }
        context.drawImage(picture, 0, 0, newWidth, newHeight);
      });
      const blob = await canvasBlob(canvas, `image/${format}`, quality);
      const bytes = new Uint8Array(await blob.arrayBuffer());
      const target = fileAddress('cache', 'ImageTools', `${random.uuid()}.${format === 'png' ? 'png' : 'jpg'}`);
      await files.write(target, bytes);
      return { uri: target, width: newWidth, height: newHeight, base64: base64 ? toBase64(bytes) : null };
    }),
};
