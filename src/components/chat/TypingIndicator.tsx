/*
 * Shows a row of dots while a reply is awaited, pulsing or still according to the reduced-motion
 * setting. The rules and timing come from the typingIndicator module; this component supplies the
 * animated values, the React Native animation functions and the drawing. The resolved presentation
 * feeds both the effect that starts the animation and the opacity of each dot.
 */
import { useEffect, useState } from 'react';
import { Animated, View } from 'react-native';
import {
  type AnimationRuntime,
  createAnimatedTypingDotsAnimator,
  resolveTypingIndicatorAccessibilityLabel,
  resolveTypingIndicatorPresentation,
  startTypingDotsEffect,
  TYPING_INDICATOR_DOT_COUNT,
  TYPING_INDICATOR_DOT_MIN_OPACITY,
  TYPING_INDICATOR_DOT_RESTING_VALUE,
  TYPING_INDICATOR_DOT_STATIC_OPACITY,
} from '@/chat/typingIndicator';
import { createThemedStyles, useAppTheme } from '@/components/ui';
import { useNativeDriver } from '@/native/animation';
import { useReducedMotion } from '@/native/motion';

/**
 * Hands React Native's animation functions to the animator, which is written against the
 * AnimationRuntime type rather than Animated itself.
 */
const runtime: AnimationRuntime<Animated.Value, Animated.CompositeAnimation> = {
  change: (value, toValue, duration) => Animated.timing(value, { toValue, duration, useNativeDriver }),
  delay: Animated.delay,
  sequence: Animated.sequence,
  // Passes on the step only, so Animated.loop keeps its default settings and repeats until
  // stopped.
  loop: (step) => Animated.loop(step),
};

/** The dots that pulse while the pet writes. */
export function TypingIndicator({ awaitingReply, petName }: { awaitingReply: boolean; petName: string }) {
  useAppTheme();
  const reducedMotion = useReducedMotion();
  // Made once, by the state initialiser, and kept for the component's life. New values at each
  // drawing would change the effect's dependencies and restart the pulse.
  const [values] = useState(() =>
    Array.from({ length: TYPING_INDICATOR_DOT_COUNT }, () => new Animated.Value(TYPING_INDICATOR_DOT_RESTING_VALUE)),
  );
  const { visible, animated, dotCount } = resolveTypingIndicatorPresentation({ awaitingReply, reducedMotion });
  useEffect(
    () =>
      startTypingDotsEffect({
        presentation: { visible: true, animated, dotCount },
        createAnimator: () => createAnimatedTypingDotsAnimator({ runtime, values, dotCount }),
      }),
    [animated, dotCount, values],
  );

  // Has to come after the hooks above, since React needs the same hooks to run in each render.
  if (!visible) return null;
  return (
    <View
      accessible
      accessibilityRole="progressbar"
      accessibilityLabel={resolveTypingIndicatorAccessibilityLabel(petName)}
      accessibilityLiveRegion="polite"
      style={styles.dots}
    >
      {values.slice(0, dotCount).map((value, index) => {
        // A value of 0 gives the minimum opacity and 1 gives full opacity, with a straight line
        // between. Without animation the values are ignored and the dots share one fixed opacity.
        const opacity = animated
          ? value.interpolate({ inputRange: [0, 1], outputRange: [TYPING_INDICATOR_DOT_MIN_OPACITY, 1] })
          : TYPING_INDICATOR_DOT_STATIC_OPACITY;
        // biome-ignore lint/suspicious/noArrayIndexKey: a dot is its place
        return <Animated.View key={index} style={[styles.dot, { opacity }]} />;
      })}
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  dots: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  dot: { width: 6, height: 6, borderRadius: 3, backgroundColor: colors.brand },
}));
