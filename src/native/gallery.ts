import { Asset, getPermissionsAsync, requestPermissionsAsync } from 'expo-media-library';
import { deviceAddress } from './deviceFolders';
import type { Gallery } from './gallery.types';

export const gallery: Gallery = {
  async permission() {
    const { granted, canAskAgain } = await getPermissionsAsync(true);
    return { granted, canAskAgain };
  },
  async requestPermission() {
    const { granted, canAskAgain } = await requestPermissionsAsync(true);
    return { granted, canAskAgain };
  },
  save: async (uri) => void (await Asset.create(deviceAddress(uri))),
};
