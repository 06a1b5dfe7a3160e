import { useEffect, useRef, useState } from 'react';
import {
  ActivityIndicator,
  Animated,
  Easing,
  type ImageStyle,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native';
import { type AssetGroup, findAssetGroup } from '@/assetDelivery/assetGroups';
import {
  initialRemoteAssetViewState,
  nextRemoteAssetViewState,
  projectRemoteAssetDisplay,
  REMOTE_ASSET_SPINNER_DELAY_MS,
  resolveRemoteAssetPlaceholderTint,
} from '@/assetDelivery/assetView';
import type { RemoteAssetIntent } from '@/assetDelivery/fetchPolicies';
import { followRemoteAsset, remoteAssets } from '@/assetDelivery/remoteAssets';
import { useAppTheme } from '@/components/ui';
import { AppImage, type AppImageSource } from '@/native/AppImage';
import { useNativeDriver } from '@/native/animation';

export type RemoteAssetImageProps = {
  assetKey: string;
  /** Gives the shape of the place and its colour. */
  groupId: string;
  intent?: RemoteAssetIntent;
  /** Width over height; the group's by default. */
  aspectRatio?: number;
  /**
   * Applied last, so it can override the aspect ratio and the background colour of the place.
   */
  style?: StyleProp<ViewStyle>;
  /** For the art and for what stands in for it. */
  imageStyle?: StyleProp<ImageStyle>;
  /** A picture that ships with the app, drawn until the art is there. */
  standIn?: AppImageSource;
  standInDimmed?: boolean;
  resizeMode?: 'cover' | 'contain' | 'stretch';
  accessibilityLabel?: string;
};

/**
 * Takes over when groupId matches no group: a square, unless aspectRatio is given.
 */
const UNKNOWN_GROUP: Pick<AssetGroup, 'placeholder' | 'tint' | 'aspectRatio'> = {
  placeholder: 'tint',
  tint: ['#f2f4f8', '#e6ebf2'],
  aspectRatio: 1,
};

/** A picture that may still have to be downloaded. It has its full size from the first and never moves its page. */
export function RemoteAssetImage(props: RemoteAssetImageProps) {
  // The key forces a new mount for another asset. The state and the opacity are set up at mount
  // only, so without it the former picture would stay on under the new assetKey.
  return <AssetView key={props.assetKey} {...props} />;
}

function AssetView({
  assetKey,
  groupId,
  intent = 'interactive',
  aspectRatio,
  style,
  imageStyle,
  standIn,
  standInDimmed = true,
  resizeMode = 'contain',
  accessibilityLabel,
}: RemoteAssetImageProps) {
  const { colors } = useAppTheme();
  // The cache is read in the initializer, so art that is already there is part of the first
  // render.
  const [state, setState] = useState(() =>
    initialRemoteAssetViewState({ cachedUri: remoteAssets.cachedUri(assetKey), nowMs: Date.now() }),
  );
  // Rendering reads the time from here; only the spinner timer below moves it on.
  const [nowMs, setNowMs] = useState(Date.now);
  const opacity = useRef(new Animated.Value(state.phase === 'cached' ? 1 : 0)).current;

  useEffect(() => {
    // Reads the store afresh instead of relying on what a notice carries, so it can be called at
    // any moment. An address counts before a download that was given up.
    const look = () => {
      const uri = remoteAssets.cachedUri(assetKey);
      const now = Date.now();
      if (uri) setState((before) => nextRemoteAssetViewState(before, { type: 'arrived', uri, nowMs: now }));
      else if (remoteAssets.hasGivenUp(assetKey)) {
        setState((before) => nextRemoteAssetViewState(before, { type: 'gave_up', nowMs: now }));
      }
    };
    const unfollow = followRemoteAsset(assetKey, intent, look);
    // It may have come between the first drawing and the subscription.
    look();
    return unfollow;
  }, [assetKey, intent]);

  const { phase, placeholderShownAtMs } = state;
  // One timer for each stay in the loading phase. When it fires, the new nowMs brings a render in
  // which the spinner can be due.
  useEffect(() => {
    if (phase !== 'loading') return;
    // Were the delay 300 and the placeholder shown at 1000, a timer firing at 1298 would still set
    // 1300. No second timer follows, so a time just short of due would leave the spinner out.
    const due = (placeholderShownAtMs ?? 0) + REMOTE_ASSET_SPINNER_DELAY_MS;
    // Timers may run a little early.
    const timer = setTimeout(() => setNowMs(Math.max(due, Date.now())), REMOTE_ASSET_SPINNER_DELAY_MS);
    return () => clearTimeout(timer);
  }, [phase, placeholderShownAtMs]);

  const group = findAssetGroup(groupId) ?? UNKNOWN_GROUP;
  const { uri, fadeMs, revealNotBeforeMs, showSpinner, ...place } = projectRemoteAssetDisplay({ state, group, nowMs });
  const [fill] = resolveRemoteAssetPlaceholderTint({
    themeSurface: colors.cardTint,
    themeEdge: colors.line,
    fallback: place.tint,
  });
  const contentFit = resizeMode === 'stretch' ? 'fill' : resizeMode;

  // Runs when the picture has loaded. If it may not be revealed before 5000 and it is now 4900,
  // the fade waits 100 ms; a moment already past gives 0.
  function reveal() {
    Animated.timing(opacity, {
      toValue: 1,
      duration: fadeMs,
      delay: Math.max(0, revealNotBeforeMs - Date.now()),
      easing: Easing.out(Easing.quad),
      useNativeDriver,
    }).start();
  }

  return (
    <View
      accessible={accessibilityLabel !== undefined}
      accessibilityRole={accessibilityLabel === undefined ? undefined : 'image'}
      accessibilityLabel={accessibilityLabel}
      style={[styles.place, { aspectRatio: aspectRatio ?? place.aspectRatio, backgroundColor: fill }, style]}
    >
      {standIn ? (
        <AppImage
          source={standIn}
          contentFit={contentFit}
          style={[styles.picture, standInDimmed && styles.dimmed, imageStyle]}
        />
      ) : null}
      {uri ? (
        <Animated.View style={[styles.picture, { opacity }]}>
          <AppImage source={uri} contentFit={contentFit} style={[styles.picture, imageStyle]} onLoad={reveal} />
        </Animated.View>
      ) : null}
      {showSpinner ? (
        <View style={[styles.picture, styles.centred]}>
          <ActivityIndicator size="small" color={colors.faint} />
        </View>
      ) : null}
    </View>
  );
}

/**
 * The layers are positioned absolutely, so none of them can change the size of the place. The
 * spinner layer lets touches through.
 */
const styles = StyleSheet.create({
  place: { overflow: 'hidden', alignItems: 'center', justifyContent: 'center' },
  picture: { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0 },
  dimmed: { opacity: 0.55 },
  centred: { alignItems: 'center', justifyContent: 'center', pointerEvents: 'none' },
});
