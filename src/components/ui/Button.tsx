/*
 * Draws a labelled button in four looks and three sizes. The size picks a row of measures that are
 * multiplied by the layout's scale, while the variant picks the background and the matching text
 * colour. Being disabled and loading are merged into one off state, which blocks presses, fades
 * the button and removes its shadow.
 */
import { ActivityIndicator, Pressable, type StyleProp, StyleSheet, Text, type ViewStyle } from 'react-native';
import { Icon, type IconName } from './Icon';
import { useResponsiveLayout } from './responsive';
import { useAppTheme } from './ThemeProvider';
import { createThemedStyles, font, radius, shadow } from './theme';
import { accentWash, pageText } from './themeGrounds';

export type ButtonProps = {
  label: string;
  onPress(): void;
  /**
   * Used as a key into both the styles and the text colours, so a new variant needs an entry in
   * each.
   */
  variant?: 'primary' | 'secondary' | 'ghost' | 'danger';
  size?: 'sm' | 'md' | 'lg';
  disabled?: boolean;
  /** Shows a spinner in place of the label, in the same size, and takes no presses. */
  loading?: boolean;
  icon?: IconName;
  /** Takes the whole width of its container. */
  full?: boolean;
  accessibilityLabel?: string;
  /**
   * Applied last, so it wins over everything set here, including the scaled paddings.
   */
  style?: StyleProp<ViewStyle>;
};

/**
 * Measures before scaling, except hitSlop, which is used as it is and extends the touch area on
 * each side. At a scale of 1, sm reaches 40 + 2 × 3 = 46 and md 46 + 2 × 1 = 48.
 */
const SIZES = {
  sm: { vertical: 8, horizontal: 14, fontSize: font.small, minHeight: 40, hitSlop: 3 },
  md: { vertical: 12, horizontal: 18, fontSize: font.body, minHeight: 46, hitSlop: 1 },
  lg: { vertical: 15, horizontal: 22, fontSize: font.h3, minHeight: 52, hitSlop: 1 },
};

export function Button({
  label,
  onPress,
  variant = 'primary',
  size = 'md',
  disabled = false,
  loading = false,
  icon,
  full = false,
  accessibilityLabel,
  style,
}: ButtonProps) {
  const { colors } = useAppTheme();
  const { uiScale } = useResponsiveLayout();
  const { vertical, horizontal, fontSize, minHeight, hitSlop } = SIZES[size];
  // Accessibility gets the two apart: both count as disabled, but only loading is reported as
  // busy.
  const off = disabled || loading;
  const color = {
    primary: colors.onBrand,
    secondary: colors.brandDark,
    ghost: pageText(colors.muted, colors),
    danger: colors.dangerText,
  }[variant];
  // While loading, icon and label turn transparent but remain in the layout, and the spinner lies
  // over them without taking room. Removing them instead would make the button shrink and its
  // neighbours jump. Scaled measures are rounded: 46 at 1.1 becomes 51.
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel ?? label}
      accessibilityState={{ disabled: off, busy: loading }}
      aria-busy={loading}
      disabled={off}
      hitSlop={hitSlop}
      onPress={onPress}
      style={({ pressed }) => [
        styles.button,
        styles[variant],
        {
          minHeight: Math.round(minHeight * uiScale),
          paddingVertical: Math.round(vertical * uiScale),
          paddingHorizontal: Math.round(horizontal * uiScale),
        },
        variant === 'primary' && !off && shadow.soft,
        full && styles.full,
        off && styles.off,
        pressed && styles.pressed,
        style,
      ]}
    >
      {icon ? (
        <Icon name={icon} size={(fontSize + 2) * uiScale} color={color} style={loading && styles.unseen} />
      ) : null}
      <Text style={[styles.label, { fontSize: fontSize * uiScale, color }, loading && styles.unseen]}>{label}</Text>
      {loading ? <ActivityIndicator size="small" color={color} style={StyleSheet.absoluteFill} /> : null}
    </Pressable>
  );
}

/**
 * A button is as wide as its content because of flex-start; full comes later in the style list and
 * so overrides it.
 */
const styles = createThemedStyles((colors) => ({
  button: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    alignSelf: 'flex-start',
    gap: 6,
    borderRadius: radius.md,
  },
  primary: { backgroundColor: colors.brand },
  secondary: { backgroundColor: accentWash(colors) },
  ghost: { borderWidth: 1, borderColor: colors.line },
  danger: { backgroundColor: colors.dangerTint },
  full: { alignSelf: 'stretch' },
  off: { opacity: 0.45 },
  pressed: { opacity: 0.88, transform: [{ scale: 0.985 }] },
  unseen: { opacity: 0 },
  label: { fontWeight: font.w_semibold, textAlign: 'center', flexShrink: 1 },
}));
