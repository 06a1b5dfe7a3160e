import { canvasBlob, drawPicture } from './canvas.web';
import { type ChosenFile, chooseFiles } from './chooseFiles.web';
import { files } from './files';
import type { ImagePicker, PickedImage } from './imagePicker.types';
import { decodePicture } from './picture.web';

export type { PickedImage } from './imagePicker.types';

const allowed = async () => ({ granted: true, canAskAgain: true });

async function measured(chosen: ChosenFile): Promise<PickedImage> {
  const { width, height } = await decodePicture(chosen.file, (picture) => ({
    width: picture.naturalWidth,
    height: picture.naturalHeight,
  }));
  const { uri, name, mimeType, sizeBytes } = chosen;
  return { uri, width, height, fileName: name, mimeType: mimeType || null, sizeBytes };
}

async function cutSquare(image: PickedImage, file: File): Promise<PickedImage> {
  const side = Math.min(image.width, image.height);
  const blob = await decodePicture(file, (picture) =>
    canvasBlob(
      drawPicture(side, side, (context) =>
        context.drawImage(picture, (side - image.width) / 2, (side - image.height) / 2),
      ),
      'image/png',
    ),
  );
  await files.write(image.uri, new Uint8Array(await blob.arrayBuffer()));
  return { ...image, width: side, height: side, mimeType: 'image/png', sizeBytes: blob.size };
}

export const imagePicker: ImagePicker = {
  async fromLibrary({ limit = 1, square = false } = {}) {
    const chosen = await chooseFiles({ accept: 'image/*', limit, folder: 'ImagePicker' });
    const images = await Promise.all(chosen.map(measured));
    return square && images.length === 1 ? [await cutSquare(images[0], chosen[0].file)] : images;
  },
  // Phones open their camera for this; a computer without one offers its files.
  fromCamera: async () => {
    const chosen = await chooseFiles({ accept: 'image/*', limit: 1, folder: 'ImagePicker', camera: true });
    return Promise.all(chosen.map(measured));
  },
  cameraPermission: allowed,
  requestCameraPermission: allowed,
};
