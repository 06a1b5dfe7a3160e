import { Paths } from 'expo-file-system';
import { type DeviceFolders, fromDeviceAddress, toDeviceAddress } from './addresses';

let folders: DeviceFolders | null = null;

function deviceFolders(): DeviceFolders {
  folders ??= { document: Paths.document.uri, cache: Paths.cache.uri };
  return folders;
}

/** Where the phone keeps one of the app's addresses: what a native module has to be told. */
export const deviceAddress = (address: string) => toDeviceAddress(address, deviceFolders());

/** The app's address of what a native module named. */
export const appAddress = (address: string) => fromDeviceAddress(address, deviceFolders());
