import { View, type ViewStyle } from 'react-native';
import type { BlurTargetProps, BlurViewProps } from './blur.types';

export type { BlurTargetRef, BlurViewProps } from './blur.types';

/** Frames the content that a `BlurView` elsewhere on the page shows blurred. */
export function BlurTarget(props: BlurTargetProps) {
  return <View {...props} />;
}

export function BlurView({ blurTarget: _, intensity, style, ...props }: BlurViewProps) {
  const filter = { backdropFilter: `blur(${(intensity * 0.2).toFixed(1)}px) saturate(1.4)` };
  return <View {...props} style={[style, filter as ViewStyle]} />;
}
