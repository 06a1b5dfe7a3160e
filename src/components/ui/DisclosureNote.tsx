/*
 * Draws one passage of tiny muted text, with a hairline and some padding above it when `separated`
 * is set.
 */
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, Text, type TextStyle } from 'react-native';
import { useAppTheme } from './ThemeProvider';
import { createThemedStyles, font, spacing } from './theme';

type DisclosureNoteProps = {
  children: ReactNode;
  align?: 'left' | 'center';
  /** Sets it apart from what stands above. */
  separated?: boolean;
  style?: StyleProp<TextStyle>;
};

export function DisclosureNote({ children, align = 'left', separated = false, style }: DisclosureNoteProps) {
  useAppTheme();
  // Later entries win, so a caller's `style` can override `align`, the muted colour and the
  // separator; `separated` being false adds nothing.
  return <Text style={[styles.note, { textAlign: align }, separated && styles.separated, style]}>{children}</Text>;
}

const styles = createThemedStyles((colors) => ({
  note: { alignSelf: 'stretch', fontSize: font.tiny, lineHeight: 17, color: colors.muted },
  separated: { paddingTop: spacing.sm, borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: colors.line },
}));
