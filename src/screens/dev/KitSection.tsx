/*
 * Provides the two layout frames that the gallery sections share: a titled block that stacks its
 * children, and a captioned row that sets them side by side. Both take their spacing from the
 * theme's scale.
 */
import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { createThemedStyles, font, SectionHeader, spacing, useAppTheme } from '@/components/ui';

export function KitSection({ title, note, children }: { title: string; note: string; children: ReactNode }) {
  useAppTheme();
  return (
    <View style={styles.section}>
      <SectionHeader title={title} subtitle={note} />
      <View style={styles.body}>{children}</View>
    </View>
  );
}

/** Pieces side by side under the name of what they show. */
export function KitRow({ name, children }: { name: string; children: ReactNode }) {
  // Called for the hook alone, as the colour of the caption comes from styles.name.
  useAppTheme();
  return (
    <View style={styles.row}>
      <Text style={styles.name}>{name}</Text>
      <View style={styles.pieces}>{children}</View>
    </View>
  );
}

/**
 * Sections set their own distance with a top margin, while gaps space whatever is inside. Pieces
 * wrap to a new line when the width runs out, so a row can hold more than fits on a phone.
 */
const styles = createThemedStyles((colors) => ({
  section: { marginTop: spacing.lg },
  body: { gap: spacing.lg },
  row: { gap: spacing.sm },
  name: { color: colors.muted, fontSize: font.tiny, fontWeight: font.w_semibold },
  pieces: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: spacing.sm },
}));
