import type { Permission } from './permissions';

export type PickedImage = {
  /** In the app's cache, readable with `files`. */
  uri: string;
  width: number;
  height: number;
  fileName: string | null;
  mimeType: string | null;
  sizeBytes: number;
};

export type LibraryOptions = {
  /** How many may be picked; 1 by default. They come in the order of selection. */
  limit?: number;
  /** 0 to 1; below 1 the phone compresses. A browser hands over the pictures as they are. */
  quality?: number;
  /** Lets the user cut out a square; only for one picture. A browser takes the middle. */
  square?: boolean;
};

/** Pictures that the user chooses or takes. Nothing chosen gives an empty list. */
export interface ImagePicker {
  fromLibrary(options?: LibraryOptions): Promise<PickedImage[]>;
  /** Needs the camera permission. */
  fromCamera(options?: { quality?: number }): Promise<PickedImage[]>;
  cameraPermission(): Promise<Permission>;
  requestCameraPermission(): Promise<Permission>;
}
