import { useEffect, useRef } from 'react';
import { Animated, Easing } from 'react-native';
import { fullPose, type Loop, type LoopViewProps } from './loop';

function cycle(value: Animated.Value, { ms, pauseMs = 0, pace }: Loop) {
  const go = (toValue: number, duration: number, easing: (value: number) => number) =>
    Animated.timing(value, { toValue, duration, easing, useNativeDriver: true });
  const steps =
    pace === 'turn'
      ? [go(1, ms, Easing.linear), Animated.delay(pauseMs), go(0, 0, Easing.linear)]
      : [go(1, ms / 2, Easing.inOut(Easing.sin)), go(0, ms / 2, Easing.inOut(Easing.sin)), Animated.delay(pauseMs)];
  return Animated.loop(Animated.sequence(steps));
}

/** Moves its content for ever without costing the event thread a frame. Still while it is not active. */
export function LoopView({ loop, active, style, children }: LoopViewProps) {
  const progress = useRef(new Animated.Value(0)).current;
  const { ms, pauseMs, pace } = loop;
  useEffect(() => {
    if (!active) return;
    const animation = cycle(progress, { ms, pauseMs, pace, poses: [] });
    animation.start();
    return () => {
      animation.stop();
      progress.setValue(0);
    };
  }, [active, ms, pace, pauseMs, progress]);

  const poses = loop.poses.map(fullPose);
  const inputRange = poses.map((_, at) => at / Math.max(1, poses.length - 1));
  const along = (part: 'opacity' | 'x' | 'y' | 'scale') =>
    progress.interpolate({ inputRange, outputRange: poses.map((pose) => pose[part]) });
  const rotate = progress.interpolate({ inputRange, outputRange: poses.map(({ turn }) => `${turn}deg`) });
  return (
    <Animated.View
      renderToHardwareTextureAndroid={active}
      style={[
        style,
        {
          opacity: along('opacity'),
          transform: [{ translateX: along('x') }, { translateY: along('y') }, { rotate }, { scale: along('scale') }],
        },
      ]}
    >
      {children}
    </Animated.View>
  );
}
