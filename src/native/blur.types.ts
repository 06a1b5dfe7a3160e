import type { RefObject } from 'react';
import type { View, ViewProps } from 'react-native';

/** The page whose content shows through the glass. */
export type BlurTargetRef = RefObject<View | null>;

export type BlurTargetProps = ViewProps & { ref?: BlurTargetRef };

export type BlurViewProps = ViewProps & {
  /** Must be attached to a mounted `BlurTarget`. A browser blurs whatever lies behind. */
  blurTarget: BlurTargetRef;
  /** 0 to 100. */
  intensity: number;
};
