/*
 * Draws a form line that is one button as a whole: label, current value and a chevron. It keeps no
 * state and opens nothing by itself. A press calls `onPress`, and the owner then hands down the
 * new `value` and `expanded`.
 */
import { Pressable, StyleSheet, Text } from 'react-native';
import { Icon } from './Icon';
import { useAppTheme } from './ThemeProvider';
import { createThemedStyles, font, spacing } from './theme';

type SelectorRowProps = {
  label: string;
  value: string;
  onPress(): void;
  /**
   * Leaves out the hairline below, which otherwise parts this row from the next.
   */
  last?: boolean;
  disabled?: boolean;
  /** Where listeners hear whether the choice is open. */
  expanded?: boolean;
  /**
   * Replaces the whole default text, so it has to name the current value itself if listeners
   * should still hear it.
   */
  accessibilityLabel?: string;
};

/** One line of a form that opens a choice. */
export function SelectorRow({
  label,
  value,
  onPress,
  last = false,
  disabled = false,
  expanded,
  accessibilityLabel = `${label}：${value}，点击选择`,
}: SelectorRowProps) {
  const { colors } = useAppTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      accessibilityState={{ disabled, expanded }}
      aria-expanded={expanded}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [styles.row, !last && styles.rowLine, (pressed || disabled) && styles.faded]}
    >
      <Text style={styles.rowLabel}>{label}</Text>
      <Text style={styles.rowValue}>{value}</Text>
      <Icon name="chevron-down" size={18} color={colors.muted} />
    </Pressable>
  );
}

/**
 * The label wraps at 35% of the width, and the value fills what is left, aligned towards the
 * chevron.
 */
const styles = createThemedStyles((colors) => ({
  row: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm, minHeight: 48, paddingVertical: spacing.xs },
  rowLine: { borderBottomWidth: StyleSheet.hairlineWidth, borderBottomColor: colors.line },
  rowLabel: { maxWidth: '35%', fontSize: font.small, fontWeight: font.w_semibold, color: colors.muted },
  rowValue: {
    flex: 1,
    fontSize: font.body,
    fontWeight: font.w_semibold,
    textAlign: 'right',
    color: colors.brandDark,
  },
  faded: { opacity: 0.55 },
}));
