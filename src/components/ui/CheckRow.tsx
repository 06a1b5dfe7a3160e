/*
 * Draws a tick box with its sentence as one pressable row. It keeps no state: the box shows the
 * checked prop, and a press reports the opposite value, so the tick moves only once the owner
 * passes that value back.
 */
import type { ReactNode } from 'react';
import { Pressable, Text, View } from 'react-native';
import { Icon } from './Icon';
import { useAppTheme } from './ThemeProvider';
import { createThemedStyles, font, iconSize, spacing } from './theme';
import { controlEdge } from './themeGrounds';

type CheckRowProps = {
  /**
   * Read out as the row's name even when children are drawn in its place, so it should say the
   * same as they do.
   */
  label: string;
  checked: boolean;
  /**
   * Gets the wanted new value, not the current one.
   */
  onChange(checked: boolean): void;
  /** The label as text with links in it. */
  children?: ReactNode;
};

/** A box to tick, with the sentence that is agreed to. */
export function CheckRow({ label, checked, onChange, children }: CheckRowProps) {
  const { colors } = useAppTheme();
  return (
    <Pressable
      accessibilityRole="checkbox"
      accessibilityLabel={label}
      aria-checked={checked}
      onPress={() => onChange(!checked)}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <View style={[styles.box, checked && styles.checked]}>
        {checked ? <Icon name="checkmark" size={iconSize.xs} color={colors.onBrand} /> : null}
      </View>
      <Text style={styles.text}>{children ?? label}</Text>
    </Pressable>
  );
}

/**
 * Text lines are 20 high like the box, which is what aligns the box with the first line when the
 * sentence wraps.
 */
const styles = createThemedStyles((colors) => ({
  // The box stands beside the first line.
  row: { minHeight: 44, flexDirection: 'row', paddingVertical: spacing.md, gap: spacing.sm },
  pressed: { opacity: 0.7 },
  box: {
    width: 20,
    height: 20,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1.5,
    borderColor: controlEdge(colors),
    borderRadius: 6,
    backgroundColor: colors.surface,
  },
  checked: { borderColor: colors.brand, backgroundColor: colors.brand },
  text: { flexShrink: 1, color: colors.inkSoft, fontSize: font.small, lineHeight: 20 },
}));
