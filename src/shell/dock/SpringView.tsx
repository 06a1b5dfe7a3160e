/*
 * Moves its children to a pose of opacity, offset and scale by native springs. Each part has an
 * Animated.Value that lives as long as the view, and an effect sends all four to the new numbers.
 */
import { useEffect, useState } from 'react';
import { Animated } from 'react-native';
import type { SpringViewProps } from './springPose';

const PARTS = ['opacity', 'x', 'y', 'scale'] as const;
const SPRING = { stiffness: 260, damping: 22, mass: 0.75, useNativeDriver: true };

/** Springs to each new pose without costing the event thread a frame. */
export function SpringView({ pose, reducedMotion, style, children }: SpringViewProps) {
  const { opacity = 1, x = 0, y = 0, scale = 1 } = pose;
  // Built once from the first pose, so the view appears in place without a spring.
  const [parts] = useState(() => ({
    opacity: new Animated.Value(opacity),
    x: new Animated.Value(x),
    y: new Animated.Value(y),
    scale: new Animated.Value(scale),
  }));
  useEffect(() => {
    const rest = { opacity, x, y, scale };
    if (reducedMotion) {
      for (const part of PARTS) parts[part].setValue(rest[part]);
      return;
    }
    const spring = Animated.parallel(
      PARTS.map((part) => Animated.spring(parts[part], { toValue: rest[part], ...SPRING })),
    );
    spring.start();
    // The effect depends on the numbers, so an equal pose in a new object does not restart it.
    return () => spring.stop();
  }, [opacity, parts, reducedMotion, scale, x, y]);
  const transform = [{ translateX: parts.x }, { translateY: parts.y }, { scale: parts.scale }];
  return <Animated.View style={[style, { opacity: parts.opacity, transform }]}>{children}</Animated.View>;
}
