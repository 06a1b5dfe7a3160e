/*
 * Shows a settings row that opens its content in a bottom sheet. The row and the sheet read one
 * flag, `open`, and both ask for a change through `change`. That flag comes from the owner if
 * `expanded` is given and from local state otherwise, so the component works with or without an
 * owner that controls it.
 */
import { type ReactNode, useState } from 'react';
import { type LayoutChangeEvent, Pressable, Text, View } from 'react-native';
import { AppBottomSheet } from './AppBottomSheet';
import { Icon } from './Icon';
import { useAppTheme } from './ThemeProvider';
import { createThemedStyles, radius, spacing } from './theme';

type SettingsDisclosureProps = {
  title: string;
  summary?: string;
  children?: ReactNode;
  /** Given, it decides; the owner changes it in `onExpandedChange`. */
  expanded?: boolean;
  /**
   * Hears each request to open or close, also when the component keeps the state itself.
   */
  onExpandedChange?(expanded: boolean): void;
  onLayout?(event: LayoutChangeEvent): void;
};

/** One row of a settings page; what belongs to it opens in a sheet. */
export function SettingsDisclosure({
  title,
  summary,
  children,
  expanded,
  onExpandedChange,
  onLayout,
}: SettingsDisclosureProps) {
  const { colors } = useAppTheme();
  // Starts closed. It is written even while the owner decides, so it holds the last request if
  // `expanded` later becomes undefined.
  const [own, setOwn] = useState(false);
  // With `??` a given `false` still counts and keeps the sheet closed; `||` would let the local
  // state open it.
  const open = expanded ?? own;
  // With `expanded` at false, a press sets `own` to true and reports true, yet the sheet stays
  // shut until the owner passes true. Closing works the same way.
  function change(next: boolean) {
    setOwn(next);
    onExpandedChange?.(next);
  }
  return (
    <View onLayout={onLayout} style={styles.disclosure}>
      <Pressable
        accessibilityRole="button"
        accessibilityState={{ expanded: open }}
        aria-expanded={open}
        onPress={() => change(!open)}
        style={({ pressed }) => [styles.disclosureRow, pressed && styles.disclosurePressed]}
      >
        <View style={styles.fill}>
          <Text style={styles.disclosureTitle}>{title}</Text>
          {summary ? <Text style={styles.summary}>{summary}</Text> : null}
        </View>
        <Icon name="chevron-forward" size={18} color={colors.muted} />
      </Pressable>
      <AppBottomSheet visible={open} title={title} onClose={() => change(false)}>
        {children}
      </AppBottomSheet>
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  fill: { flex: 1 },
  disclosure: { paddingVertical: 6 },
  disclosureRow: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    minHeight: 64,
    paddingHorizontal: 16,
    paddingVertical: 12,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
  },
  disclosurePressed: { backgroundColor: colors.cardTint },
  disclosureTitle: { fontSize: 16, lineHeight: 22, fontWeight: '600', color: colors.ink },
  summary: { marginTop: 4, fontSize: 12, lineHeight: 18, color: colors.muted },
}));
