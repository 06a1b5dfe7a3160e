/*
 * Draws a picture with React Native's `Image`, after `phoneSource` has passed its address through
 * `deviceAddress`. A failed load is reported to `useNetworkRetry`, whose `attempt` serves as the
 * key of the view. A new attempt thus mounts a new `Image`, which loads from the start.
 */
import { memo } from 'react';
import { Image } from 'react-native';
import type { AppImageProps, AppImageSource } from './AppImage.types';
import { deviceAddress } from './deviceFolders';
import { useNetworkRetry } from './networkBack';

export type { AppImageProps, AppImageSource } from './AppImage.types';

/**
 * A number stands for a picture of the bundle and passes unchanged. In an object only `uri` is
 * replaced; the spread keeps its `headers`.
 */
function phoneSource(source: AppImageSource) {
  if (typeof source === 'number') return source;
  if (typeof source === 'string') return { uri: deviceAddress(source) };
  return { ...source, uri: deviceAddress(source.uri) };
}

/** Every picture of the app that has an address is drawn by this one: files, server pictures, pictures of the bundle. */
export const AppImage = memo(function AppImage({
  source,
  style,
  contentFit = 'cover',
  accessibilityLabel,
  onLoad,
  onError,
  testID,
}: AppImageProps) {
  const { attempt, fail } = useNetworkRetry();
  return (
    <Image
      key={attempt}
      source={source ? phoneSource(source) : undefined}
      style={style}
      resizeMode={contentFit === 'fill' ? 'stretch' : contentFit}
      fadeDuration={0}
      accessible={accessibilityLabel !== undefined}
      accessibilityLabel={accessibilityLabel}
      accessibilityRole={accessibilityLabel === undefined ? undefined : 'image'}
      importantForAccessibility={accessibilityLabel === undefined ? 'no' : 'yes'}
      onLoad={onLoad && (({ nativeEvent }) => onLoad(nativeEvent.source))}
      onError={() => {
        // Runs whether or not the caller gave an `onError`, so every failed picture is reported
        // for a retry.
        fail();
        onError?.();
      }}
      testID={testID}
    />
  );
});
