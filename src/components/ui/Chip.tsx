/*
 * Draws a small pill that acts as a button, as one radio choice or as a mere label. Whether
 * onPress is given decides between control and label: without it the role and the states are
 * withheld and presses are off. The selected state is the owner's and changes both the colours and
 * what is reported to accessibility.
 */
import { Pressable, Text } from 'react-native';
import { Icon, type IconName } from './Icon';
import { useResponsiveLayout } from './responsive';
import { useAppTheme } from './ThemeProvider';
import { createThemedStyles, font, radius, spacing } from './theme';
import { pageText } from './themeGrounds';

type ChipProps = {
  label: string;
  selected?: boolean;
  /** Without it the chip only shows something. */
  onPress?(): void;
  /**
   * Works only together with onPress, because a chip without that is disabled as a whole.
   */
  onLongPress?(): void;
  icon?: IconName;
  /**
   * Shows only while the chip is selected; unselected chips look alike in both tones.
   */
  tone?: 'brand' | 'neutral';
  /** Where the label alone would not tell a listener what the press does. */
  accessibilityLabel?: string;
  /** "radio" for one of several of which one is chosen, in a `radiogroup`. */
  role?: 'button' | 'radio';
  /** Takes the same share of its row as the other chips there. */
  shared?: boolean;
  disabled?: boolean;
};

export function Chip({
  label,
  selected = false,
  onPress,
  onLongPress,
  icon,
  tone = 'brand',
  accessibilityLabel,
  role = 'button',
  shared = false,
  disabled = false,
}: ChipProps) {
  const { colors } = useAppTheme();
  const { uiScale } = useResponsiveLayout();
  const fill = tone === 'brand' ? colors.brand : colors.inkSoft;
  // Null when unselected, so that icon and label fall back to two different colours, the icon
  // being the fainter. When selected they share this one.
  const ink = selected ? (tone === 'brand' ? colors.onBrand : colors.white) : null;
  const radio = role === 'radio';
  // A radio reports itself as checked, a button as selected and pressed. Only the disabled prop
  // fades the chip, so one that merely shows something keeps its full strength though it takes no
  // presses.
  return (
    <Pressable
      accessibilityRole={onPress && role}
      accessibilityLabel={accessibilityLabel}
      accessibilityState={onPress && { disabled, ...(radio ? { checked: selected } : { selected }) }}
      aria-pressed={onPress && !radio ? selected : undefined}
      aria-checked={onPress && radio ? selected : undefined}
      disabled={disabled || !onPress}
      onPress={onPress}
      onLongPress={onLongPress}
      style={({ pressed }) => [
        styles.chip,
        { minHeight: Math.round(38 * uiScale) },
        shared && styles.shared,
        selected && { backgroundColor: fill, borderColor: fill },
        disabled && styles.disabled,
        pressed && styles.pressed,
      ]}
    >
      {icon ? <Icon name={icon} size={Math.round(13 * uiScale)} color={ink ?? colors.faint} /> : null}
      <Text style={[styles.text, { fontSize: font.small * uiScale, color: ink ?? pageText(colors.muted, colors) }]}>
        {label}
      </Text>
    </Pressable>
  );
}

/**
 * The shared style cuts the side padding to 2, which leaves the words more room when several chips
 * divide a row.
 */
const styles = createThemedStyles((colors) => ({
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.xs,
    paddingHorizontal: spacing.md,
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: radius.pill,
    backgroundColor: colors.glass,
  },
  shared: { flex: 1, justifyContent: 'center', paddingHorizontal: 2 },
  disabled: { opacity: 0.45 },
  pressed: { opacity: 0.82, transform: [{ scale: 0.975 }] },
  text: { flexShrink: 1, textAlign: 'center', fontWeight: font.w_medium },
}));
