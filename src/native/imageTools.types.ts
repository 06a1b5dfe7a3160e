export type ConvertOptions = {
  /** New width or height; the other side follows. Without either the size stays. */
  width?: number;
  height?: number;
  format?: 'jpeg' | 'png';
  /** 0 to 1, for JPEG. */
  quality?: number;
  /** Asks for the new file's bytes as base64 text too. */
  base64?: boolean;
};

export type ConvertedImage = { uri: string; width: number; height: number; base64: string | null };

export interface ImageTools {
  dimensions(uri: string): Promise<{ width: number; height: number }>;
  /** Writes a resized and encoded copy into the cache; the source stays as it is. */
  convert(uri: string, options?: ConvertOptions): Promise<ConvertedImage>;
}
