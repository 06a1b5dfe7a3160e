import type { ImageStyle, StyleProp } from 'react-native';

/** A picture of the bundle (what importing it gives), any address, or a server address that needs headers. */
export type AppImageSource = string | number | { uri: string; headers?: Record<string, string> };

export type AppImageProps = {
  source: AppImageSource | null | undefined;
  style?: StyleProp<ImageStyle>;
  /** "cover" by default. */
  contentFit?: 'cover' | 'contain' | 'fill';
  /** Without one the picture is decoration and hidden from screen readers. */
  accessibilityLabel?: string;
  onLoad?(size: { width: number; height: number }): void;
  onError?(): void;
  testID?: string;
};
