import * as Phone from 'expo-image-picker';
import { appAddress } from './deviceFolders';
import { files } from './files';
import type { ImagePicker, PickedImage } from './imagePicker.types';

export type { PickedImage } from './imagePicker.types';

function picked(result: Phone.ImagePickerResult): PickedImage[] {
  return (result.assets ?? []).map((asset) => {
    const uri = appAddress(asset.uri);
    return {
      uri,
      width: asset.width,
      height: asset.height,
      fileName: asset.fileName ?? null,
      mimeType: asset.mimeType ?? null,
      sizeBytes: asset.fileSize ?? files.size(uri),
    };
  });
}

export const imagePicker: ImagePicker = {
  fromLibrary: async ({ limit = 1, quality = 1, square = false } = {}) =>
    picked(
      await Phone.launchImageLibraryAsync({
        mediaTypes: 'images',
        quality,
        allowsMultipleSelection: limit > 1,
        selectionLimit: limit,
        orderedSelection: true,
        allowsEditing: square && limit === 1,
        aspect: square ? [1, 1] : undefined,
      }),
    ),
  fromCamera: async ({ quality = 1 } = {}) => picked(await Phone.launchCameraAsync({ mediaTypes: 'images', quality })),
  cameraPermission: () => Phone.getCameraPermissionsAsync(),
  requestCameraPermission: () => Phone.requestCameraPermissionsAsync(),
};
