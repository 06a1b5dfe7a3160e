import type { Permission } from './permissions';

/** The phone's photo library, to add to only. A browser downloads the picture instead. */
export interface Gallery {
  permission(): Promise<Permission>;
  requestPermission(): Promise<Permission>;
  save(uri: string): Promise<void>;
}
