import { useEffect, useRef } from 'react';
import { Animated, Pressable, View } from 'react-native';
import { useNativeDriver } from '@/native/animation';
import { isMotionReduced } from '@/native/motion';
import { useAppTheme } from './ThemeProvider';
import { createThemedStyles, radius } from './theme';
import { controlEdge } from './themeGrounds';

const MOVE_MS = 140;
const WAY = 18;

type SwitchProps = {
  /** It shows this and nothing else: a press only asks for the other. */
  value: boolean;
  onValueChange(next: boolean): void;
  accessibilityLabel: string;
  disabled?: boolean;
};

/** On or off, at once. In a row of its own take a `SwitchRow`, which can be pressed all over. */
export function Switch({ value, onValueChange, accessibilityLabel, disabled = false }: SwitchProps) {
  return (
    <Pressable
      role="switch"
      aria-checked={value}
      aria-disabled={disabled}
      aria-label={accessibilityLabel}
      disabled={disabled}
      hitSlop={10}
      onPress={() => onValueChange(!value)}
    >
      <SwitchFace on={value} disabled={disabled} />
    </Pressable>
  );
}

/** The picture alone, for what can be pressed as a whole. */
export function SwitchFace({ on, disabled }: { on: boolean; disabled: boolean }) {
  useAppTheme();
  const place = useRef(new Animated.Value(on ? 1 : 0)).current;
  useEffect(() => {
    const duration = isMotionReduced() ? 0 : MOVE_MS;
    const run = Animated.timing(place, { toValue: on ? 1 : 0, duration, useNativeDriver });
    run.start();
    return () => run.stop();
  }, [on, place]);
  const translateX = place.interpolate({ inputRange: [0, 1], outputRange: [0, WAY] });
  return (
    <View style={[styles.track, disabled && styles.disabled]}>
      <Animated.View style={[styles.on, { opacity: place }]} />
      <Animated.View style={[styles.knob, { transform: [{ translateX }] }]} />
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  track: {
    width: 46,
    height: 28,
    justifyContent: 'center',
    padding: 3,
    borderRadius: radius.pill,
    overflow: 'hidden',
    backgroundColor: controlEdge(colors),
  },
  on: { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0, backgroundColor: colors.brand },
  knob: { width: 22, height: 22, borderRadius: 11, backgroundColor: colors.white },
  disabled: { opacity: 0.45 },
}));
