import { StyleSheet, View, type ViewStyle } from 'react-native';
import type { BlurTargetProps, BlurViewProps } from './blur.types';

export type { BlurTargetRef, BlurViewProps } from './blur.types';

export const blurGoesStale: boolean = false;

/** Frames the content that a `BlurView` elsewhere on the page shows blurred. */
export function BlurTarget(props: BlurTargetProps) {
  return <View {...props} />;
}

/** Browsers leave the last stretch of a strong blur sharp, so a few weak ones lie on top of each other. */
const LAYERS = 3;

export function BlurView({ blurTarget: _, intensity, style, ...props }: BlurViewProps) {
  const radius = (intensity * 0.2) / Math.sqrt(LAYERS);
  const filter = { backdropFilter: `blur(${radius.toFixed(1)}px) saturate(1.2)` } as ViewStyle;
  return (
    <View {...props} style={[style, styles.clip]}>
      {Array.from({ length: LAYERS }, (_, layer) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the layers are all alike
        <View key={layer} style={[StyleSheet.absoluteFill, filter]} />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({ clip: { overflow: 'hidden' } });
