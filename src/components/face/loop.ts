import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

/** How something looks at one moment of its loop. What is left out stays as it is. */
export type LoopPose = {
  opacity?: number;
  /** In points. */
  x?: number;
  y?: number;
  /** In degrees. */
  turn?: number;
  scale?: number;
};

export type Loop = {
  /** Evenly spread over the way, so at least its two ends; the first is also the pose at rest. */
  poses: readonly [LoopPose, LoopPose, ...LoopPose[]];
  ms: number;
  /** Rest between two rounds. */
  pauseMs?: number;
  /** "breathe" goes there and back softly, "turn" goes round at an even pace. */
  pace: 'breathe' | 'turn';
};

export type LoopViewProps = {
  loop: Loop;
  active: boolean;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
};

/** Every pose has all parts, so that no platform has to guess one. */
export const fullPose = ({ opacity = 1, x = 0, y = 0, turn = 0, scale = 1 }: LoopPose) => ({
  opacity,
  x,
  y,
  turn,
  scale,
});
