/*
 * Applies the pose as plain styles and leaves the movement to a CSS transition, which reduced
 * motion omits so that a new pose shows at once.
 */
import { StyleSheet, View, type ViewStyle } from 'react-native';
import type { SpringViewProps } from './springPose';

/** The browser moves it by itself, beside the page's own thread. */
export function SpringView({ pose, reducedMotion, style, children }: SpringViewProps) {
  const { opacity = 1, x = 0, y = 0, scale = 1 } = pose;
  const transform = [{ translateX: x }, { translateY: y }, { scale }];
  return <View style={[style, !reducedMotion && styles.springy, { opacity, transform }]}>{children}</View>;
}

/**
 * The 1.25 in the curve carries it slightly past the goal before it settles.
 */
const styles = StyleSheet.create({
  springy: {
    transitionProperty: 'opacity, transform',
    transitionDuration: '320ms',
    transitionTimingFunction: 'cubic-bezier(0.3, 1.25, 0.5, 1)',
  } as ViewStyle,
});
