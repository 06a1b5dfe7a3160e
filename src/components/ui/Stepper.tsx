/*
 * Shows a value between a minus and a plus button. It never calculates: a press reports a
 * direction, and the owner works out the new value, formats it and passes it back together with
 * the limits. Both buttons are drawn by `Step`, which knows nothing of directions.
 */
import { Pressable, Text, View } from 'react-native';
import { useAppTheme } from './ThemeProvider';
import { createThemedStyles, font, radius } from './theme';
import { accentWash } from './themeGrounds';

export type StepperProps = {
  /** As it is read, with its unit: "6 次". */
  value: string;
  /** Gets -1 for less and 1 for more; what that means is the owner's. */
  onStep(direction: -1 | 1): void;
  /**
   * Names the button for listeners, since its face is a bare sign.
   */
  lessLabel: string;
  moreLabel: string;
  /**
   * The value is at its lower limit: minus is disabled while plus still works. `atMost` does the
   * reverse, and `disabled` stops both.
   */
  atLeast?: boolean;
  atMost?: boolean;
  disabled?: boolean;
};

/** A value that a few presses set. */
export function Stepper({ value, onStep, lessLabel, moreLabel, atLeast, atMost, disabled }: StepperProps) {
  // The result is not needed, but the call draws the component again when the theme changes.
  useAppTheme();
  return (
    <View style={styles.row}>
      <Step face="−" label={lessLabel} disabled={!!(disabled || atLeast)} onPress={() => onStep(-1)} />
      <Text accessibilityLiveRegion="polite" style={styles.value}>
        {value}
      </Text>
      <Step face="+" label={moreLabel} disabled={!!(disabled || atMost)} onPress={() => onStep(1)} />
    </View>
  );
}

type StepProps = { face: string; label: string; disabled: boolean; onPress(): void };

/**
 * The button is 40 wide and high, and a `hitSlop` of 4 on each side makes 48 that can be pressed.
 * Its sign ignores the system's font scale because the circle cannot grow with it.
 */
function Step({ face, label, disabled, onPress }: StepProps) {
  useAppTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityState={{ disabled }}
      disabled={disabled}
      hitSlop={4}
      onPress={onPress}
      style={({ pressed }) => [styles.step, (pressed || disabled) && styles.faded]}
    >
      <Text allowFontScaling={false} style={styles.face}>
        {face}
      </Text>
    </Pressable>
  );
}

/**
 * Digits of equal width and a `minWidth` of 56 keep the buttons in place while a short value
 * changes, say from 1 to 8.
 */
const styles = createThemedStyles((colors) => ({
  row: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  value: {
    minWidth: 56,
    fontSize: font.body,
    fontWeight: font.w_semibold,
    fontVariant: ['tabular-nums'],
    textAlign: 'center',
    color: colors.ink,
  },
  step: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.pill,
    backgroundColor: accentWash(colors),
  },
  faded: { opacity: 0.45 },
  face: { fontSize: 20, lineHeight: 24, color: colors.brandDark },
}));
