/*
 * Draws a centred text that acts as a button, at least 44 high so that it is easy to hit. It has
 * no state beyond being pressed.
 */
import { Pressable, type StyleProp, Text, type ViewStyle } from 'react-native';
import { useAppTheme } from './ThemeProvider';
import { createThemedStyles, font, spacing } from './theme';

type TextLinkProps = {
  label: string;
  onPress(): void;
  disabled?: boolean;
  /**
   * Without it, listeners hear the visible label.
   */
  accessibilityLabel?: string;
  /**
   * Applied after the link's own style but before the faded one, so an `opacity` given here gives
   * way while the link is pressed or disabled.
   */
  style?: StyleProp<ViewStyle>;
};

/** A step aside from the main action. */
export function TextLink({ label, onPress, disabled, accessibilityLabel, style }: TextLinkProps) {
  // Keeps the link in step with the theme; the returned value is not used.
  useAppTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      accessibilityState={{ disabled: !!disabled }}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [styles.link, style, (pressed || disabled) && styles.pressed]}
    >
      <Text style={styles.linkText}>{label}</Text>
    </Pressable>
  );
}

const styles = createThemedStyles((colors) => ({
  link: { minHeight: 44, alignSelf: 'center', justifyContent: 'center', paddingHorizontal: spacing.md },
  linkText: { color: colors.brand, fontSize: font.body, fontWeight: font.w_medium, textAlign: 'center' },
  pressed: { opacity: 0.6 },
}));
