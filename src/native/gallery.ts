import { Asset, getPermissionsAsync, requestPermissionsAsync } from 'expo-media-library';
import { deviceAddress } from './deviceFolders';
import type { Gallery } from './gallery.types';

export const gallery: Gallery = {
  permission: () => getPermissionsAsync(true),
  requestPermission: () => requestPermissionsAsync(true),
  save: async (uri) => void (await Asset.create(deviceAddress(uri))),
};
