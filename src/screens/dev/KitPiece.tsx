import type { ReactNode } from 'react';
import { View } from 'react-native';
import { SectionHeader, spacing } from '@/components/ui';
import { createThemedStyles } from '@/components/ui/theme';

/** One piece of the kit: its name, when to take it, and what it looks like. */
export function KitPiece({ name, use, children }: { name: string; use: string; children: ReactNode }) {
  return (
    <View>
      <SectionHeader title={name} subtitle={use} />
      <View style={styles.shown}>{children}</View>
    </View>
  );
}

/** Side by side for as long as there is room. */
export function KitRow({ children }: { children: ReactNode }) {
  return <View style={styles.row}>{children}</View>;
}

const styles = createThemedStyles(() => ({
  shown: { gap: spacing.md },
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: spacing.sm },
}));
