/*
 * Describes the app in a browser, with a fixed font scale.
 */
import { appVersion, versionCode } from '@/core/appManifest';
import type { Device } from './device.types';

export const device: Device = { platform: 'web', apiLevel: null, appVersion, versionCode, fontScale: () => 1 };
