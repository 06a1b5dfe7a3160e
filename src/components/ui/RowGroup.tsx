import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { useAppTheme } from './ThemeProvider';
import { createThemedStyles, font, radius, shadow, spacing } from './theme';

/** The card that holds the rows of one subject: `NavRow`, `SwitchRow`, `StepperRow`. The last one is told so. */
export function RowGroup({ title, children }: { title?: string; children: ReactNode }) {
  useAppTheme();
  return (
    <View>
      {title ? (
        <Text accessibilityRole="header" style={styles.title}>
          {title}
        </Text>
      ) : null}
      <View style={styles.card}>
        {/* Rounds the ground of a pressed row; on the card itself it would cut the shadow. */}
        <View style={styles.rows}>{children}</View>
      </View>
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  title: {
    marginBottom: spacing.sm,
    paddingHorizontal: spacing.xs,
    fontSize: font.small,
    fontWeight: font.w_semibold,
    color: colors.muted,
  },
  card: {
    borderWidth: 1,
    borderColor: colors.hairline,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
    ...shadow.soft,
  },
  rows: { borderRadius: radius.lg - 1, overflow: 'hidden' },
}));
