import { StyleSheet, View, type ViewStyle } from 'react-native';
import type { BlurTargetProps, BlurViewProps } from './blur.types';

export type { BlurTargetRef, BlurViewProps } from './blur.types';

/** Frames the content that a `BlurView` elsewhere on the page shows blurred. */
export function BlurTarget(props: BlurTargetProps) {
  return <View {...props} />;
}

/** Browsers leave the last stretch of a strong blur sharp, so it reaches below the frame that clips it. */
const BELOW_FRAME = 48;

export function BlurView({ blurTarget: _, intensity, style, ...props }: BlurViewProps) {
  const filter = { backdropFilter: `blur(${(intensity * 0.2).toFixed(1)}px) saturate(1.4)` };
  return (
    <View {...props} style={[style, { overflow: 'hidden' }]}>
      <View style={[StyleSheet.absoluteFill, { bottom: -BELOW_FRAME }, filter as ViewStyle]} />
    </View>
  );
}
