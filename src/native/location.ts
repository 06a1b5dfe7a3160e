import * as Phone from 'expo-location';
// biome-ignore lint/correctness/useReactNativePlatformComponents: the phone is always an Android one
import { PermissionsAndroid } from 'react-native';
import type { DeviceLocation } from './location.types';

export type * from './location.types';

export const deviceLocation: DeviceLocation = {
  servicesEnabled: () => Phone.hasServicesEnabledAsync(),
  permission: () => Phone.getForegroundPermissionsAsync(),
  requestPermission: () => Phone.requestForegroundPermissionsAsync(),
  requestCoarsePermission: (rationale) =>
    PermissionsAndroid.request(PermissionsAndroid.PERMISSIONS.ACCESS_COARSE_LOCATION, rationale),
  lastKnown: (options) => Phone.getLastKnownPositionAsync(options),
  current: ({ accuracy, mayShowSettingsDialog }) =>
    Phone.getCurrentPositionAsync({
      accuracy: accuracy === 'balanced' ? Phone.Accuracy.Balanced : Phone.Accuracy.Lowest,
      mayShowUserSettingsDialog: mayShowSettingsDialog,
    }),
  reverseGeocode: (position) => Phone.reverseGeocodeAsync(position),
};
