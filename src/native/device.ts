/*
 * Describes the app on an Android phone; the font scale is read anew at each call, the rest once.
 */
import { PixelRatio, Platform } from 'react-native';
import { appVersion, versionCode } from '@/core/appManifest';
import type { Device } from './device.types';

export const device: Device = {
  platform: 'android',
  apiLevel: typeof Platform.Version === 'number' ? Platform.Version : null,
  appVersion,
  versionCode,
  fontScale: () => PixelRatio.getFontScale(),
};
