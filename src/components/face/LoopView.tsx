/*
 * Plays a loop of poses with the native animation driver. One progress value runs between 0 and 1;
 * cycle sets its timing and follow turns it into opacity and transform.
 */
import { useEffect, useMemo, useRef } from 'react';
import { Animated, Easing } from 'react-native';
import { fullPose, type Loop, type LoopViewProps } from './loop';

function cycle(value: Animated.Value, { ms, pauseMs = 0, pace }: Loop) {
  const go = (toValue: number, duration: number, easing: (value: number) => number) =>
    Animated.timing(value, { toValue, duration, easing, useNativeDriver: true });
  // A turn runs from 0 to 1, rests at the end and jumps back in no time. A breath spends half of
  // ms each way and rests at the first pose.
  const steps =
    pace === 'turn'
      ? [go(1, ms, Easing.linear), Animated.delay(pauseMs), go(0, 0, Easing.linear)]
      : [go(1, ms / 2, Easing.inOut(Easing.sin)), go(0, ms / 2, Easing.inOut(Easing.sin)), Animated.delay(pauseMs)];
  return Animated.loop(Animated.sequence(steps));
}

/** The styles that follow the progress from pose to pose. */
function follow(progress: Animated.Value, loop: Loop) {
  const poses = loop.poses.map(fullPose);
  // Three poses give 0, 0.5 and 1. A single pose would divide by zero, which the Loop type rules
  // out.
  const inputRange = poses.map((_, at) => at / (poses.length - 1));
  const along = (part: 'opacity' | 'x' | 'y' | 'scale') =>
    progress.interpolate({ inputRange, outputRange: poses.map((pose) => pose[part]) });
  const rotate = progress.interpolate({ inputRange, outputRange: poses.map(({ turn }) => `${turn}deg`) });
  return {
    opacity: along('opacity'),
    transform: [{ translateX: along('x') }, { translateY: along('y') }, { rotate }, { scale: along('scale') }],
  };
}

/** Moves its content for ever without costing the event thread a frame. Still while it is not active. */
export function LoopView({ loop, active, style, children }: LoopViewProps) {
  const progress = useRef(new Animated.Value(0)).current;
  const motion = useMemo(() => follow(progress, loop), [loop, progress]);
  // Cleanup also sets progress back to 0, so a stopped view shows its first pose instead of
  // freezing midway.
  useEffect(() => {
    if (!active) return;
    const animation = cycle(progress, loop);
    animation.start();
    return () => {
      animation.stop();
      progress.setValue(0);
    };
  }, [active, loop, progress]);

  return (
    <Animated.View renderToHardwareTextureAndroid={active} style={[style, motion]}>
      {children}
    </Animated.View>
  );
}
