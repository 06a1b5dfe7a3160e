import { memo, useEffect, useRef, useState } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import type { AppImageProps, AppImageSource } from './AppImage.types';
import { useNetworkRetry } from './networkBack';
import { holdPictureUrl, pictureKey, readyPictureUrl } from './pictureUrls.web';

export type { AppImageProps, AppImageSource } from './AppImage.types';

/** The address to load. While a new one is being fetched, the picture before stays. */
function usePictureUrl(
  source: AppImageSource | null | undefined,
  attempt: number,
  onFailed: () => void,
): string | null {
  const request = typeof source === 'object' ? source : source ? { uri: String(source) } : null;
  const key = request && pictureKey(request);
  const [, setArrived] = useState(() => key && readyPictureUrl(key));
  const shown = useRef<string | null>(null);
  const latest = useRef({ request, onFailed });
  latest.current = { request, onFailed };

  // biome-ignore lint/correctness/useExhaustiveDependencies: each attempt fetches anew
  useEffect(() => {
    const wanted = latest.current.request;
    if (!key || !wanted) return;
    let current = true;
    const held = holdPictureUrl(key, wanted);
    held.loading.then(
      (url) => current && setArrived(url),
      () => current && latest.current.onFailed(),
    );
    return () => {
      current = false;
      held.release();
    };
  }, [key, attempt]);
  shown.current = request && (key ? (readyPictureUrl(key) ?? shown.current) : request.uri);
  return shown.current;
}

/**
 * Every picture of the app that has an address is drawn by this one: files, server pictures, pictures of the bundle. It
 * leaves the time of decoding to the browser, which then swaps one picture for the next without an empty frame.
 */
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
  const failed = () => {
    fail();
    onError?.();
  };
  const url = usePictureUrl(source, attempt, failed);
  return (
    <View style={[styles.frame, style as ViewStyle]} testID={testID}>
      {url ? (
        <img
          key={attempt}
          src={url}
          alt={accessibilityLabel ?? ''}
          draggable={false}
          style={{ position: 'absolute', inset: 0, width: '100%', height: '100%', objectFit: contentFit }}
          onLoad={({ currentTarget }) =>
            onLoad?.({ width: currentTarget.naturalWidth, height: currentTarget.naturalHeight })
          }
          onError={failed}
        />
      ) : null}
    </View>
  );
});

const styles = StyleSheet.create({ frame: { overflow: 'hidden' } });
