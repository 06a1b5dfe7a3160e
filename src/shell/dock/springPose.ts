import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

/** Where something is to come to rest. What is left out is as it would be without it. */
export type SpringPose = { opacity?: number; x?: number; y?: number; scale?: number };

export type SpringViewProps = {
  pose: SpringPose;
  /** Takes each new pose at once. */
  reducedMotion: boolean;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
};
