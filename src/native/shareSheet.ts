/*
 * Hands files to expo-sharing, putting each address through `deviceAddress` first.
 */
import { isAvailableAsync, shareAsync } from 'expo-sharing';
import { deviceAddress } from './deviceFolders';
import type { ShareSheet } from './shareSheet.types';

export const shareSheet: ShareSheet = {
  available: () => isAvailableAsync(),
  share: (uri, options) => shareAsync(deviceAddress(uri), options),
};
